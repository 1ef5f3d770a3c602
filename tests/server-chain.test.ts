// The chain survives its server, and several servers share one game.
import { once } from 'node:events';
import fs, { appendFileSync, mkdtempSync } from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { confirmBurn, quoteUpgrade, readGarage } from '../protocol/burns.ts';
import { CHAIN } from '../protocol/chain.ts';
import { accountOf } from '../protocol/transactions.ts';
import { findBurns } from '../server/burns/orders.ts';
import { openChain } from '../server/chain/chain.ts';
import { openKeys } from '../server/chain/keys.ts';
import { owe, payPrizes } from '../server/chain/payout.ts';
import type { Game } from '../server/game.ts';
import { serve } from '../server/serve.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';
import { standIn } from './stand-in.ts';

const ENGINE_3 = { piloto: 'luna', niveis: { engine: 3, tires: 0, armor: 0, nitro: 0 } } as const;

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

async function balanceOf({ chain }: Game, player: Player): Promise<bigint> {
  const account = await accountOf(player.signer.address, chain!.token);
  return BigInt((await chain!.rpc.getTokenAccountBalance(account).send()).value.amount);
}

test('a server that was killed in the middle of a line opens with the same chain, and only one may write it', async () => {
  const data = mkdtempSync(join(tmpdir(), 'game-'));
  const killed = await openServer({ data });
  const player = await Player.join(killed);
  const quote = await player.ask(killed, quoteUpgrade, ENGINE_3);
  const assinatura = await player.burn(killed, quote);
  appendFileSync(join(data, 'chain.log'), '{"signature":"hal');

  const opened = await openServer({ data });
  expect(opened.game.settings).toEqual(killed.game.settings);
  expect(await balanceOf(opened.game, player)).toBe(await balanceOf(killed.game, player));
  expect((await player.ask(opened, confirmBurn, { queimaId: quote.queimaId, assinatura })).garagem?.engine).toBe(3);
  await Player.join(opened);
  await expect(player.burn(killed, quote, { memo: 'late' })).rejects.toThrow('is in use by another process');
});

test('a full disk is told in one sentence, and with room again everything goes on', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const data = mkdtempSync(join(tmpdir(), 'game-'));
  const api = await openServer({ data });
  const { database } = api.game;
  const player = await Player.join(api);
  const quote = await player.ask(api, quoteUpgrade, ENGINE_3);
  const before = await balanceOf(api.game, player);
  const sentence = `The disk is full: nothing can be saved in ${data} until there is room.`;

  const { appendFileSync: append, writeFileSync: write } = fs;
  const [pages] = await database.read<{ page_count: number }>('pragma page_count');
  await database.read(`pragma max_page_count = ${pages!.page_count}`);
  const failing = (file: string, line: string): never => {
    write(file, line.slice(0, 100), { flag: 'a' });
    throw Object.assign(new Error('ENOSPC: no space left on device, write'), { code: 'ENOSPC' });
  };
  Object.assign(fs, { appendFileSync: failing, writeFileSync: failing });
  syncBuiltinESMExports();
  await expect(openKeys(join(data, 'new.log'))).rejects.toThrow(sentence);
  const keep = () => database.atomic((query) => query(`insert into pictures values ('large', 'png', $1)`, 'x'.repeat(9000)));
  for (const memo of [quote.memo, 'next']) await expect(player.burn(api, quote, { memo })).rejects.toThrow(sentence);
  for (let time = 0; time < 2; time++) await expect(keep()).rejects.toThrow(sentence);
  expect(new Set(log.mock.calls.flat())).toEqual(new Set([sentence]));

  Object.assign(fs, { appendFileSync: append, writeFileSync: write });
  syncBuiltinESMExports();
  await database.read('pragma max_page_count = 1000000');
  await keep();
  await player.burn(api, quote, { memo: 'last' });
  expect((await player.ask(api, confirmBurn, { queimaId: quote.queimaId, assinatura: null })).garagem?.engine).toBe(3);
  // The first one was under way when the disk was found full; the second never left.
  const opened = await openServer({ data });
  expect(before - (await balanceOf(opened.game, player))).toBe(1_500_000_000n);
  vi.restoreAllMocks();
});

test('where the chain has no runtime, the game opens without paid modes', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  vi.doMock('../server/chain/runtime.ts', () => Promise.reject(new Error('no build for this system')));
  const api = await openServer();
  vi.doUnmock('../server/chain/runtime.ts');
  expect(api.game.settings).toEqual({ server: '/', weather: '' });
  const reply = await api.fetch(new Request('http://game.test/api/mesa/modos'));
  expect(await reply.json()).toMatchObject({ apostaLigada: false });
  vi.restoreAllMocks();
});

test('a player pays at one server and is served at the other', async () => {
  const database = await postgres.database();
  const first = await openServer({ database });
  const site = await serve(0, 'public', first);
  onTestFinished(() => site.close());
  const { token, treasury } = first.game.chain!;
  const second = await openServer({ database, node: site.address, mint: token.mint, treasury });

  const players = await Promise.all(Array.from({ length: 8 }, () => Player.join(first)));
  const before = await balanceOf(second.game, players[0]!);
  await Promise.all(
    players.map(async (player, number) => {
      const quote = await player.ask(number % 2 ? first : second, quoteUpgrade, ENGINE_3);
      const paid = { queimaId: quote.queimaId, assinatura: await player.burn(second, quote) };
      const told = await Promise.all([first, second].map((server) => player.ask(server, confirmBurn, paid)));
      expect(told.map(({ garagem }) => garagem?.engine)).toEqual([3, 3]);
      expect((await player.ask(number % 2 ? second : first, readGarage, {})).garagem['luna']?.engine).toBe(3);
    }),
  );
  expect(before - (await balanceOf(first.game, players[0]!))).toBe(750_000_000n);
  await Promise.all([findBurns.run(first.game), findBurns.run(second.game)]);
});

test('a node that takes requests and says nothing is given up, so that the next payment gets its turn', async () => {
  const silent = await standIn(() => undefined);
  const wait = AbortSignal.timeout;
  const patience = vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => wait(50));
  vi.spyOn(console, 'error').mockReturnValue();
  const chain = await openChain({ node: silent, mint: CHAIN.USDT_MINT });
  await expect(chain!.rpc.getBlockHeight().send()).rejects.toThrow('timeout');
  expect(patience).toHaveBeenCalledWith(20_000);
  vi.restoreAllMocks();
});

test('a line to the database that falls silent is given up, and another one takes its place', async () => {
  const address = new URL(await postgres.database());
  const port = Number(address.port);
  const lines: Socket[] = [];
  const between = createServer((page) => {
    const line = connect(port, '127.0.0.1');
    lines.push(page, line);
    page.pipe(line).pipe(page);
  }).listen(0);
  onTestFinished(() => void between.close());
  await once(between, 'listening');
  address.port = String((between.address() as AddressInfo).port);
  const { database } = (await openServer({ database: address.href })).game;
  const ask = () => database.atomic((query) => query('select 1 as one'));
  expect(await ask()).toEqual([{ one: 1 }]);

  for (const line of lines) line.unpipe().resume();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const lost = expect(ask()).rejects.toThrow('timeout');
  await new Promise(setImmediate);
  await vi.advanceTimersByTimeAsync(30_000);
  vi.useRealTimers();
  await lost;
  expect(await ask()).toEqual([{ one: 1 }]);
});

test('a database that goes away for a moment ends nothing', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const database = await postgres.database();
  const api = await openServer({ database });
  const player = await Player.join(api);
  const broken = api.game.database.atomic(async (query) => {
    const others = 'select pg_terminate_backend(pid) from pg_stat_activity where datname = current_database()';
    await query(others);
    await query('select 1');
  });
  await expect(broken).rejects.toThrow();
  expect((await player.ask(api, quoteUpgrade, ENGINE_3)).rawAmount).toBe(750_000_000n);
  vi.restoreAllMocks();
});

test.each<[string, (send: () => Promise<unknown>) => Promise<unknown>]>([
  ['the line is good', (send) => send()],
  ['the answer gets lost', (send) => send().then(breakDown)],
  ['the line is down until the transaction is too old', breakDown],
])('two servers pay a prize once when %s', async (memo, line) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const api = await openServer({ database: await postgres.database() });
  const { game } = api;
  const winner = await Player.join(api);
  const before = await balanceOf(game, winner);
  await game.database.atomic((query) => owe(query, memo, winner.wallet, 19_000_000_000n));
  let now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  let minute = 0;
  const { rpc } = game.chain!;
  const steady = new Proxy(rpc, {
    get: (real, name) =>
      minute < 4 && name === 'sendTransaction'
        ? (...sent: [never, never]) => ({ send: () => line(() => real.sendTransaction(...sent).send()) })
        : real[name as never],
  });
  const server: Game = { ...game, chain: { ...game.chain!, rpc: steady } };
  // Another server does the whole round while this one holds a blockhash that the other hasn't.
  const overtaken = new Proxy(steady, {
    get: (real, name) =>
      name !== 'getLatestBlockhash'
        ? real[name as never]
        : () => ({
            async send() {
              const latest = await real.getLatestBlockhash().send();
              now += 400;
              await payPrizes(server);
              return latest;
            },
          }),
  });
  for (; minute < 8; minute++, now += 60_000) await payPrizes({ ...game, chain: { ...game.chain!, rpc: overtaken } });
  vi.restoreAllMocks();
  expect((await balanceOf(game, winner)) - before).toBe(19_000_000_000n);
});

test('what the treasury has not got keeps nobody else waiting, and costs no fees', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const api = await openServer();
  const { game } = api;
  const { wallet } = await Player.join(api);
  const feesOf = async (): Promise<bigint> => (await game.chain!.rpc.getBalance(game.chain!.cashier!.address).send()).value;
  await game.database.atomic(async (query) => {
    for (let n = 0; n < 101; n++) await owe(query, `much ${n}`, wallet, 10n ** 18n);
    await owe(query, 'small', wallet, 1n);
  });
  const before = await feesOf();
  let now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  for (let minute = 0; minute < 8; minute++, now += 60_000) await payPrizes(game);
  vi.restoreAllMocks();
  expect(await game.database.read('select memo from payouts where paid > 0')).toEqual([{ memo: 'small' }]);
  expect(before - (await feesOf())).toBe(5000n);
});

async function breakDown(): Promise<never> {
  throw new Error('the line is down');
}
