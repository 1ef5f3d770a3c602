// From the seat to the prize with every step spoiled in every way: whatever breaks, each entry ends in a prize, in the fee or
// back with its player. EVERY_FAULT=1 tries them all; without it each step gets another fault than its neighbour.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate as breathe } from 'node:timers/promises';
import { address } from '@solana/kit';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { claimVehicle } from '../protocol/burns.ts';
import type { Call, Reply, Sent } from '../protocol/call.ts';
import {
  answerStake, chargeSeat, paySeat, proposeStake, readMyTable, takeSeat, type TableState,
} from '../protocol/tables.ts';
import { TABLE_SOCKET, type TableResult } from '../protocol/table-race.ts';
import { accountOf } from '../protocol/transactions.ts';
import type { Api } from '../server/api.ts';
import { openMortal, Player } from './server-fixture.ts';
import { clock, Page } from './table-fixture.ts';

/** What can become of a request, of the wallet's answer, and of the server meanwhile. */
const FAULTS = ['cut on the way there', 'cut on the way back', 'sent twice', 'a minute late', 'reload', 'killed before', 'killed after'] as const;
type Fault = (typeof FAULTS)[number];
const STEPS = ['sit', 'propose', 'accept', 'charge', 'transfer', 'pay', 'race', 'prize'] as const;
type Step = (typeof STEPS)[number];

const STAKE = 25_000_000_000n;

/** The page is gone, with all that it had not stored. */
class Reload extends Error {}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  watchThreads();
  // The server's own players leave this table alone.
  vi.spyOn(Math, 'random').mockReturnValue(0.999);
  // A server that is killed complains.
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const sleep = (time: number): Promise<void> => new Promise((wake) => setTimeout(wake, time));

/** What other threads are at: signatures, hashes and keys. */
let busy = 0;

function watchThreads(): void {
  for (const name of ['sign', 'verify', 'digest', 'importKey', 'exportKey', 'generateKey'] as const) {
    const real = crypto.subtle[name].bind(crypto.subtle) as (...given: unknown[]) => Promise<unknown>;
    vi.spyOn(crypto.subtle, name).mockImplementation((async (...given: unknown[]) => {
      busy++;
      return real(...given).finally(() => busy--);
    }) as never);
  }
}

/** Moved milliseconds after which nothing comes any more: the slowest fault is over in ten minutes. */
const PATIENCE = 3_600_000;

/** Moves the clock, by so many milliseconds at a time, but never while it would have to wait for the machine. */
async function run<Result>(work: Promise<Result>, pace = 50): Promise<Result> {
  const under = { way: true };
  void work.catch(() => undefined).finally(() => (under.way = false));
  const end = clock.now + PATIENCE;
  while (under.way) {
    if (clock.now > end) throw new Error('An hour has passed, and nobody gets anywhere.');
    if (!busy) await vi.advanceTimersByTimeAsync(pace);
    await breathe();
  }
  return work;
}

class World {
  api!: Api;
  readonly pages = new Set<Page>();
  readonly data = mkdtempSync(join(tmpdir(), 'tables-'));

  private end!: () => Promise<void>;

  async start(): Promise<void> {
    const { api, kill } = await openMortal({ data: this.data, finality: 5, laps: 1 });
    Object.assign(this, { api, end: kill });
  }

  async kill(): Promise<void> {
    const { close } = this.api;
    await this.end();
    for (const page of this.pages) page.line.cut();
    await Promise.race([close(), sleep(1000)]);
    await this.start();
  }

  async balanceOf(wallet: string): Promise<bigint> {
    const { token, rpc } = this.api.game.chain!;
    return BigInt((await rpc.getTokenAccountBalance(await accountOf(address(wallet), token)).send()).value.amount);
  }
}

/** A page and its player, who goes on until the table is over for them. */
class Guest {
  readonly world: World;
  readonly player: Player;
  /** What the browser keeps over a reload. */
  stored: string | null = null;
  result: TableResult | null = null;
  spoil: { step: Step; fault: Fault } | null = null;

  constructor(world: World, player: Player) {
    this.world = world;
    this.player = player;
  }

  async play(): Promise<void> {
    for (let seated = false; ; ) {
      try {
        const { mesa, pago } = await this.ask(readMyTable, {});
        if (!mesa && seated) return;
        if (!mesa) await this.step('sit', () => this.ask(takeSeat, { modo: 'duel', piloto: 'luna' }));
        else await this.go(mesa, pago);
        seated = true;
      } catch {
        // The player tries again.
      }
      await sleep(2000);
    }
  }

  async go(table: TableState, paid: boolean): Promise<void> {
    const mesaId = table.id;
    if (table.status === 'negociando') {
      if (!table.proposta) await this.step('propose', () => this.ask(proposeStake, { mesaId, valor: String(STAKE) }));
      else if (table.proposta.de !== this.player.wallet) await this.step('accept', () => this.ask(answerStake, { mesaId, aceita: true }));
    }
    if (table.status === 'cobrando' && !paid) {
      if (!this.stored) {
        const charge = await this.step('charge', () => this.ask(chargeSeat, { mesaId }));
        expect(charge.rawAmount).toBe(table.valorRaw);
        const entry = this.player.entry(this.world.api, charge);
        this.stored = await this.step('transfer', () => this.player.pay(this.world.api, entry));
      }
      const assinatura = this.stored;
      await this.step('pay', () => this.ask(paySeat, { mesaId, assinatura })).catch((error) => {
        // Only a refusal of this very payment makes the page forget it.
        if (error.code === 'PAGAMENTO_RECUSADO') this.stored = null;
        throw error;
      });
      this.stored = null;
    }
    if (table.status === 'correndo') await this.race(mesaId);
  }

  async race(mesaId: string): Promise<void> {
    const { api } = this.world;
    const page = new Page((guest) => api.welcome(TABLE_SOCKET, guest)!, clock, () => 20, { token: this.player.token, mesaId });
    this.world.pages.add(page);
    const reached = async (there: () => boolean): Promise<void> => {
      while (!there() && !page.errors.length) await sleep(100);
    };
    try {
      await this.step('race', () => reached(() => (page.race?.race.ticks ?? 0) > 900));
      await this.step('prize', () => reached(() => page.end !== null));
    } finally {
      this.world.pages.delete(page);
      page.close();
    }
    if (page.end) this.result = page.end.resultado;
  }

  ask<Of extends Call>(call: Of, sent: Sent<Of>): Promise<Reply<Of>> {
    return this.player.ask(this.world.api, call, sent);
  }

  /** Does it, unless it is to be spoiled: once. */
  async step<Result>(step: Step, act: () => Promise<Result>): Promise<Result> {
    if (this.spoil?.step !== step) return act();
    const { fault } = this.spoil;
    this.spoil = null;
    if (fault === 'cut on the way there') throw new Error(fault);
    if (fault === 'a minute late') await sleep(60_000);
    if (fault === 'killed before') await this.world.kill();
    const [outcome] = await Promise.allSettled(fault === 'sent twice' ? [act(), sleep(1000).then(act)] : [act()]);
    if (fault === 'killed after') await this.world.kill();
    if (fault === 'cut on the way back') throw new Error(fault);
    if (fault === 'reload') throw new Reload();
    if (outcome.status === 'rejected') throw outcome.reason;
    return outcome.value;
  }
}

const spoils = STEPS.flatMap((step, index) =>
  (process.env['EVERY_FAULT'] || step === 'transfer' ? FAULTS : [FAULTS[index % FAULTS.length]!]).map((fault) => [step, fault] as const),
);

test.each<readonly [Step | null, Fault | null]>([[null, null], ...spoils])('every entry has its end: %s %s', async (step, fault) => {
  const world = new World();
  await run(world.start());
  const treasury = world.api.game.chain!.treasury;
  const players = await run(Promise.all([Player.join(world.api), Player.join(world.api)]));
  for (const player of players) await run(player.ask(world.api, claimVehicle, { piloto: 'luna' }));
  const wallets = players.map(({ wallet }) => wallet);
  const before = await run(Promise.all([...wallets, treasury].map((wallet) => world.balanceOf(wallet))));

  const guests = players.map((player) => new Guest(world, player));
  if (step && fault) guests[step === 'accept' ? 1 : 0]!.spoil = { step, fault };
  await run(Promise.all(guests.map((guest) => guest.play())));
  const { read } = world.api.game.database;
  // What came twice is looked for, and what is owed is paid.
  const open = `select id from stake_tables where status not in ('encerrada', 'cancelada') union all
    select id from stake_seats where state = 'open' union all select memo from payouts where paid = 0`;
  while ((await run(read(open))).length) await run(sleep(5000), 250);

  const after = await run(Promise.all([...wallets, treasury].map((wallet) => world.balanceOf(wallet))));
  const results = await read<{ result: string | null }>('select result from stake_tables');
  const fees = results.reduce((sum, { result }) => sum + BigInt(result ? JSON.parse(result).taxaRaw : 0), 0n);
  const changes = after.map((now, index) => now - before[index]!);
  expect(changes[0]! + changes[1]! + changes[2]!).toBe(0n);
  expect(changes[2]).toBe(fees);
  if (!fault) {
    expect(changes.toSorted((a, b) => Number(a - b))).toEqual([-STAKE, 2_500_000_000n, 22_500_000_000n]);
    expect(guests.map(({ result }) => result?.boloRaw)).toEqual([2n * STAKE, 2n * STAKE]);
  }
  await run(world.api.close());
  rmSync(world.data, { recursive: true });
});
