// A backup that is restored after a race was won: nobody is paid twice, and every entry that came since finds its way.
import { randomUUID } from 'node:crypto';
import { mkdtempSync, renameSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { address } from '@solana/kit';
import { afterEach, expect, test, vi } from 'vitest';
import { accountOf } from '../protocol/transactions.ts';
import { openApi, type Api } from '../server/api.ts';
import { give, payGifts } from '../server/chain/gifts.ts';
import { owe, payPrizes } from '../server/chain/payout.ts';
import { reconcile } from '../server/reconcile.ts';
import { keepDeadlines } from '../server/tables/deadlines.ts';
import { cancel, payOut } from '../server/tables/ends.ts';
import { findEntries } from '../server/tables/entries.ts';
import { watchRaces } from '../server/tables/hall.ts';
import { tableOf } from '../server/tables/records.ts';
import { paidTable } from './paid-table.ts';
import { openServer, pass, Player } from './server-fixture.ts';

afterEach(() => void vi.restoreAllMocks());

const tokensOf = async ({ game: { chain } }: Api, wallet: string): Promise<number> => {
  const account = await accountOf(address(wallet), chain!.token);
  return Number((await chain!.rpc.getTokenAccountBalance(account).send()).value.uiAmountString);
};

/** Six minutes of a server's own work. */
async function work({ game }: Api): Promise<void> {
  for (let round = 0; round < 12; round++) {
    pass(30_000);
    for (const job of [keepDeadlines, watchRaces, findEntries]) await job.run(game);
    await payPrizes(game);
  }
}

/** Puts the backup in the database's place, and looks on the chain for what it lacks. */
async function restore(data: string, backup: string) {
  for (const end of ['', '-wal', '-shm']) rmSync(join(data, `game.db${end}`), { force: true });
  renameSync(backup, join(data, 'game.db'));
  const restored = await openServer({ data });
  // Whatever was on its way arrives meanwhile.
  const clock = setInterval(pass, 500, 120_000);
  const reconciled = await reconcile(restored.game);
  // Whoever has lost the list asks for it again.
  expect(await reconcile(restored.game)).toEqual(reconciled);
  clearInterval(clock);
  return { restored, reconciled };
}

test.each([
  ['only one entry was asked for and paid', 2],
  ['the second entry was on its way', 3],
  ['the race was under way', 4],
])('taken when %s', async (_, moment) => {
  const data = mkdtempSync(join(tmpdir(), 'restored-'));
  const backup = join(data, 'backup.db');
  const first = await openApi({ data, finality: 0, idle: true });
  const { game: { database, chain } } = first;
  const won = await paidTable(first, async (step) => step === moment && database.read(`vacuum into '${backup}'`));
  await database.atomic(async (query) => {
    const standings = [0, 1].map((slot) => ({ slot, place: slot + 1, timeMs: 1000 + slot, left: false }));
    await payOut(query, await tableOf(query, won.id), standings, new Set());
  });
  for (let round = 0; round < 2; round++) await payPrizes(first.game);
  // This one is never raced, and the backup doesn't know it.
  const lost = await paidTable(first);
  const stranger = await Player.join(first);
  const board = { token: chain!.token, from: stranger.signer, to: address(chain!.treasury), amount: 7_000_000n, memo: randomUUID() };
  const signature = await stranger.pay(first, board);
  await first.close();
  const { restored, reconciled: { sent, owed, unknown, short } } = await restore(data, backup);
  expect([sent.length, owed.length, short]).toEqual([1, 2, []]);
  expect(unknown).toMatchObject([{ signature, wallet: stranger.wallet, amount: 7_000_000n }]);
  await work(restored);
  const wallets = [...won.players, ...lost.players].map(({ wallet }) => wallet);
  expect(await Promise.all([...wallets, chain!.treasury].map((wallet) => tokensOf(restored, wallet)))).toEqual([
    5_009_000, 4_990_000, 5_000_000, 5_000_000, 5_001_007,
  ]);
  rmSync(data, { recursive: true });
});

test.each([
  [0, 'a crumb', 1n],
  [0, 'the same once more', 10_000_000_000n],
  [1, 'the same once more', 10_000_000_000n],
])('taken after step %i, before entries that went back, each sent behind %s', async (moment, _, amount) => {
  pass(0);
  const data = mkdtempSync(join(tmpdir(), 'restored-'));
  const backup = join(data, 'backup.db');
  const first = await openApi({ data, finality: 0, idle: true });
  const save = async (step: number) => step === moment && first.game.database.read(`vacuum into '${backup}'`);
  await save(0);
  const { id, players } = await paidTable(first, async (step, player, entry) => {
    await save(step);
    if (step % 2 === 0) return;
    await player.pay(first, { ...entry, amount });
    pass(1_000);
  });
  await first.game.database.atomic((query) => cancel(query, { id }));
  await work(first);
  await first.close();
  const { restored } = await restore(data, backup);
  for (let hour = 0; hour < 2; hour++) {
    await work(restored);
    pass(60 * 60_000);
  }
  expect(await Promise.all(players.map(({ wallet }) => tokensOf(restored, wallet)))).toEqual([5_000_000, 5_000_000]);
  rmSync(data, { recursive: true });
});

test.each([0, 4])('after step %i, while a part of what a table had won still waited', async (moment) => {
  const data = mkdtempSync(join(tmpdir(), 'restored-'));
  const backup = join(data, 'backup.db');
  const first = await openApi({ data, finality: 0, idle: true });
  const { game: { database, chain } } = first;
  const save = async (step: number) => step === moment && database.read(`vacuum into '${backup}'`);
  await save(0);
  const { id, players } = await paidTable(first, async (step) => {
    // Somebody was here before, and gave the seat up.
    const left = `insert into stake_seats (id, table_id, slot, wallet, driver, status, amount, state, last_height, made_at, look_at)
      select substr(id, 1, 24) || 'abcdefabcdef', table_id, slot, wallet, driver, 'saiu', amount, state, last_height, made_at, look_at from stake_seats where slot = 0`;
    if (step === 1 && moment) await database.atomic((query) => query(left));
    await save(step);
  });
  pass(1_000);
  // Whoever likes can repeat a memo, and pay for a seat that he gave up.
  for (const seat of await database.read<{ id: string; status: string }>('select id, status from stake_seats')) {
    const amount = seat.status === 'saiu' ? 10_000_000_000n : 1n;
    await players[0]!.pay(first, { token: chain!.token, from: players[0]!.signer, to: address(chain!.treasury), amount, memo: JSON.stringify({ mesa: seat.id }) });
  }
  await database.atomic(async (query) => {
    await payOut(query, await tableOf(query, id), [0, 1].map((slot) => ({ slot, place: slot + 1, timeMs: 1000 + slot, left: false })), new Set());
    await query('update payouts set amount = $1', '15000000000');
  });
  for (let round = 0; round < 2; round++) await payPrizes(first.game);
  await first.close();
  const { reconciled: { short } } = await restore(data, backup);
  expect(short).toMatchObject([{ table: id.slice(0, 24), amount: 4_000_000_000n }]);
  expect(short[0]!.wallets.toSorted()).toEqual(players.map(({ wallet }) => wallet).toSorted());
  rmSync(data, { recursive: true });
});

test.each(['before it was won', 'when it was owed whole', 'when a part was paid'])('a prize of which the chain has some parts, in a backup taken %s', async (moment) => {
  const data = mkdtempSync(join(tmpdir(), 'restored-'));
  const backup = join(data, 'backup.db');
  const first = await openApi({ data, finality: 0, idle: true });
  const { wallet } = await Player.join(first);
  const win = ({ game }: Api) => game.database.atomic((query) => give(query, 'style', 'week', wallet, 50_000_000_000n));
  const round = async ({ game }: Api): Promise<void> => {
    await payGifts(game);
    await payPrizes(game);
    pass(10_000);
  };
  const save = (now: string) => moment === now && first.game.database.read(`vacuum into '${backup}'`);
  await save('before it was won');
  await win(first);
  await save('when it was owed whole');
  await round(first);
  await save('when a part was paid');
  await round(first);
  await first.close();
  const { restored } = await restore(data, backup);
  // The week is over once more.
  await win(restored);
  for (let times = 0; times < 6; times++) await round(restored);
  expect(await tokensOf(restored, wallet)).toBe(5_050_000);
  rmSync(data, { recursive: true });
});

test.each([0, 1])('is not held against a node that has forgotten what was paid since, after %i payouts', async (payouts) => {
  const { game } = await openServer();
  if (payouts) await game.database.atomic((query) => owe(query, 'prize', game.chain!.treasury, 1n));
  for (let round = 0; round < 2; round++) await payPrizes(game);
  const forgetful = () => ({ send: async () => BigInt(Date.now()) });
  const rpc = new Proxy(game.chain!.rpc, { get: (real, name) => (name === 'getFirstAvailableBlock' ? forgetful : real[name as never]) });
  await expect(reconcile({ ...game, chain: { ...game.chain!, rpc } })).rejects.toThrow('has forgotten');
});
