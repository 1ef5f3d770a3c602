// What leaves the treasury: prizes and refunds first, gifts from what is its own, and nothing twice.
import { address, generateKeyPairSigner } from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import {
  ExtensionType, getCloseAccountInstruction, getEnableMemoTransfersInstruction, getReallocateInstruction,
} from '@solana-program/token-2022';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { enterTokenRace } from '../server/boards/token-race.ts';
import { give, hasten, payGifts } from '../server/chain/gifts.ts';
import { owe, payPrizes } from '../server/chain/payout.ts';
import type { Api } from '../server/api.ts';
import type { Game } from '../server/game.ts';
import { claimVehicle } from '../protocol/burns.ts';
import { chargeSeat, paySeat, takeSeat } from '../protocol/tables.ts';
import { accountOf, instructionsOf, type Payment } from '../protocol/transactions.ts';
import { payOut } from '../server/tables/ends.ts';
import { findEntries } from '../server/tables/entries.ts';
import { keepDeadlines } from '../server/tables/deadlines.ts';
import { tableOf } from '../server/tables/records.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';

const TOKEN = 1_000_000n;
const ENTRY = 10_000n * TOKEN;
const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

let now = 0;
beforeEach(() => {
  now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  vi.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => void vi.restoreAllMocks());

async function tokensOf({ chain }: Game, wallet: string): Promise<bigint> {
  const account = await accountOf(address(wallet), chain!.token);
  return BigInt((await chain!.rpc.getTokenAccountBalance(account).send()).value.amount) / TOKEN;
}

/** The treasury has so many whole tokens, and the rest is out of the way. */
async function leaveInTreasury(api: Api, tokens: bigint): Promise<void> {
  const { token, cashier } = api.game.chain!;
  const amount = (await tokensOf(api.game, cashier!.address) - tokens) * TOKEN;
  await new Player(cashier!).pay(api, { token, from: cashier!, to: token.mint, amount, memo: 'elsewhere' });
}

/** Sends what is due, and sees it arrive. */
async function payAll({ game }: Api, rounds = 2): Promise<void> {
  for (let round = 0; round < rounds; round++) {
    await payPrizes(game);
    await payGifts(game);
  }
  await payPrizes(game);
}

const unpaid = ({ game }: Api) => game.database.read<{ memo: string }>('select memo from payouts where paid = 0').then((rows) => rows.map(({ memo }) => memo));

/** Two who have sat down at a duel and paid for it. */
async function fillDuel(api: Api): Promise<{ players: [Player, Player]; entries: Payment[]; mesaId: string }> {
  const players: [Player, Player] = [await Player.join(api), await Player.join(api)];
  let mesaId = '';
  for (const player of players) {
    await player.ask(api, claimVehicle, { piloto: 'luna' });
    ({ mesaId } = await player.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' }));
  }
  now += 2 * MINUTE;
  await keepDeadlines.run(api.game);
  const entries = [];
  for (const player of players) {
    const entry = player.entry(api, await player.ask(api, chargeSeat, { mesaId }));
    await player.ask(api, paySeat, { mesaId, assinatura: await player.pay(api, entry) });
    entries.push(entry);
  }
  return { players, entries, mesaId };
}

const finishRace = (api: Api, mesaId: string): Promise<unknown> =>
  api.game.database.atomic(async (query) => {
    const standings = [0, 1].map((slot) => ({ slot, place: slot + 1, timeMs: 1000 + slot, left: false }));
    return payOut(query, await tableOf(query, mesaId), standings, new Set());
  });

describe.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('on %s', (_, database) => {
  test('a farm of brought players never gets what others have paid in', async () => {
    const api = await openServer({ database: await database() });
    await leaveInTreasury(api, 0n);
    const farmer = await Player.join(api);
    const { players, mesaId } = await fillDuel(api);
    const before = await tokensOf(api.game, players[0].wallet);
    await api.game.database.atomic(async (query) => {
      for (const name of ['one', 'two']) {
        await query(`insert into profiles (wallet, nick, country, made_at, referrer) values ($1, $1, 'BR', 0, $2)`, name, farmer.wallet);
        await enterTokenRace(query, name, { place: 1, field: 2, won: 0n });
      }
    });
    await payAll(api);
    expect(await unpaid(api)).toEqual(['referral one', 'referral two']);
    await finishRace(api, mesaId);
    await payAll(api);
    expect(await tokensOf(api.game, players[0].wallet) - before).toBe(19_000n);
    expect(await unpaid(api)).toEqual(['referral one', 'referral two']);
    // What a race leaves is the treasury's own: the fees of ten pay for one bonus.
    for (let race = 1; race < 10; race++) await finishRace(api, (await fillDuel(api)).mesaId);
    await payAll(api);
    expect((await unpaid(api)).length).toBe(1);
  });

  test('so much leaves in a day; first for players who race most, and for whoever was given least', async () => {
    const api = await openServer({ database: await database(), bonusBudget: 30_000 });
    const [farm, fan] = [await Player.join(api), await Player.join(api)];
    await api.game.database.atomic(async (query) => {
      for (let n = 0; n < 5; n++) {
        await query(`insert into profiles (wallet, nick, country, made_at, referrer) values ($1, $1, 'BR', 0, $2)`, `new ${n}`, farm.wallet);
        for (let race = 0; race < (n === 4 ? 3 : 1); race++) await enterTokenRace(query, `new ${n}`, { place: 2, field: 2, won: 0n });
      }
      for (const [n, amount] of [100n, 100n, 2_000n].entries()) await give(query, 'share', `farm ${n}`, farm.wallet, amount * TOKEN);
      now++;
      await give(query, 'share', 'fan', fan.wallet, 2_000n * TOKEN);
    });
    const left = async (): Promise<string[]> => (await unpaid(api)).toSorted();
    await payAll(api, 10);
    expect(await left()).toEqual(['referral new 2', 'referral new 3', 'share farm 1', 'share farm 2']);
    // An hour later the next shares, a day later the next friends.
    now += 61 * MINUTE;
    await payAll(api, 10);
    expect(await left()).toEqual(['referral new 2', 'referral new 3']);
    now += DAY - 60 * MINUTE;
    await payAll(api, 10);
    expect(await left()).toEqual([]);
    // Neither a few large shares nor many small ones take every hour.
    const share = async (name: string, tokens: bigint): Promise<void> => {
      const { wallet } = await Player.join(api);
      await api.game.database.atomic((query) => give(query, 'share', name, wallet, tokens * TOKEN));
    };
    for (let n = 0; n < 3; n++) await share('large ' + n, 1300n);
    for (let hour = 0; hour < 2; hour++) {
      now += 60 * MINUTE;
      for (let n = 0; n < 3; n++) await share(`small ${hour} ${n}`, 600n);
      await payAll(api, 10);
    }
    expect((await left()).map((name) => name.slice(6, 11))).toEqual(['large', 'large', 'small', 'small', 'small']);
  });

  test('a prize is paid once and before all else, as the treasury earns it, however many servers pay', async () => {
    const api = await openServer({ database: await database() });
    const [champion, fan] = [await Player.join(api), await Player.join(api)];
    const { chain } = api.game;
    const earn = (tokens: bigint) => fan.pay(api, { token: chain!.token, from: fan.signer, to: address(chain!.treasury), amount: tokens * TOKEN, memo: '' });
    const before = await tokensOf(api.game, champion.wallet);
    const won = async (): Promise<bigint> => (await tokensOf(api.game, champion.wallet)) - before;
    await leaveInTreasury(api, 29_000n);
    await api.game.database.atomic(async (query) => {
      await give(query, 'share', 'small', fan.wallet, TOKEN);
      await give(query, 'style', 'week', champion.wallet, 50_000n * TOKEN);
    });
    const payTogether = async (): Promise<void> => {
      for (let round = 0; round < 6; round++) await Promise.all([payAll(api), payAll(api)]);
    };
    await payTogether();
    expect(await won()).toBe(20_000n);
    expect(await unpaid(api)).toContain('share small');
    await earn(22_000n);
    await payTogether();
    expect([await won(), await unpaid(api)]).toEqual([50_000n, []]);
  });
});

test('whoever closes a token account gets it opened by nobody, and keeps nobody waiting', async () => {
  const api = await openServer();
  const { rpc, cashier, token } = api.game.chain!;
  const { players: [cheat, honest], mesaId } = await fillDuel(api);
  const stash = await Player.join(api);
  const solOf = async (wallet: string): Promise<bigint> => (await rpc.getBalance(address(wallet)).send()).value;
  const close = async (): Promise<void> => {
    const from = cheat.signer;
    const amount = (await tokensOf(api.game, cheat.wallet)) * TOKEN;
    const rest = await instructionsOf({ token, from, to: stash.signer.address, amount, memo: '' });
    const account = await accountOf(from.address, token);
    const shut = getCloseAccountInstruction({ account, destination: from.address, owner: from }, { programAddress: token.program });
    await cheat.send(api, [...rest, shut]);
  };
  await close();
  await finishRace(api, mesaId);
  await api.game.database.atomic(async (query) => {
    await owe(query, 'refund', honest.wallet, ENTRY);
    await give(query, 'share', 'closed', cheat.wallet, TOKEN);
  });
  const before = await solOf(cashier!.address);
  await payAll(api);
  expect(await unpaid(api)).toEqual([expect.stringContaining('prize'), 'share closed']);
  expect(before - (await solOf(cashier!.address))).toBe(5_000n);

  const opened = await instructionsOf({ token, from: stash.signer, to: cheat.signer.address, amount: TOKEN, memo: '' });
  await stash.send(api, opened);
  now += 11 * MINUTE;
  await payAll(api);
  expect(await unpaid(api)).toEqual([]);
  expect(await tokensOf(api.game, cheat.wallet)).toBe(19_002n);
});

test('whoever never had a token account gets it with a gift, but so many an hour with a bonus', async () => {
  const api = await openServer();
  const { rpc, cashier, answer } = api.game.chain!;
  const [champion, ...friends] = await Promise.all(Array.from({ length: 6 }, async () => (await generateKeyPairSigner()).address));
  const { wallet } = await Player.join(api);
  const before = (await rpc.getBalance(cashier!.address).send()).value;
  await api.game.database.atomic(async (query) => {
    for (const [n, friend] of friends.entries()) await give(query, 'referral', `${n}`, friend, TOKEN);
    await give(query, 'referral', 'next', wallet, ENTRY);
  });
  await payAll(api, 10);
  expect(await unpaid(api)).toEqual(['referral 4']);
  expect(before - (await rpc.getBalance(cashier!.address).send()).value).toBeLessThan(9_000_000n);
  await api.game.database.atomic((query) => give(query, 'style', 'week', champion!, TOKEN));
  await payAll(api);
  expect(await unpaid(api)).toEqual(['referral 4']);
  // The last SOL is for the fees of prizes.
  const amount = (await rpc.getBalance(cashier!.address).send()).value - 9_000_000n;
  await new Player(cashier!).send(api, [getTransferSolInstruction({ source: cashier!, destination: address(wallet), amount })]);
  now += 61 * MINUTE;
  await payAll(api);
  expect(await unpaid(api)).toEqual(['referral 4']);
  await answer({ method: 'requestAirdrop', params: [cashier!.address, 0] });
  now += 11 * MINUTE;
  await payAll(api);
  expect(await tokensOf(api.game, friends[4]!)).toBe(1n);
});

test('odd accounts get what is theirs, and a gift that never arrives keeps no other waiting', async () => {
  const api = await openServer({ bonusBudget: 10_000 });
  const { rpc, token } = api.game.chain!;
  const [strict, honest] = [await Player.join(api), await Player.join(api)];
  const { address: friend } = await generateKeyPairSigner();
  const account = await accountOf(strict.signer.address, token);
  await strict.send(api, [
    getReallocateInstruction({ token: account, payer: strict.signer, owner: strict.signer, newExtensionTypes: [ExtensionType.MemoTransfer] }),
    getEnableMemoTransfersInstruction({ token: account, owner: strict.signer }),
    getTransferSolInstruction({ source: strict.signer, destination: await accountOf(friend, token), amount: 900_000n }),
  ]);
  await api.game.database.atomic(async (query) => {
    await owe(query, 'prize', strict.wallet, TOKEN);
    await give(query, 'share', 'first', friend, TOKEN);
    for (const [what, player] of [['lost', strict], ['next', honest]] as const) await give(query, 'referral', what, player.wallet, ENTRY);
    await hasten(query, 'referral', 'lost');
  });
  const deaf = new Proxy(rpc, {
    get: (real, name: string) => (...sent: never[]) => {
      const lost = name === 'sendTransaction' && Buffer.from(sent[0]!, 'base64').includes('referral lost');
      return lost ? { send: () => Promise.reject(new Error('refused')) } : (real[name as never] as (...all: never[]) => object)(...sent);
    },
  });
  for (let minute = 0; minute < 5; minute++, now += MINUTE) await payAll({ ...api, game: { ...api.game, chain: { ...api.game.chain!, rpc: deaf } } });
  expect(await unpaid(api)).toEqual(['referral lost']);
  expect(await tokensOf(api.game, friend)).toBe(1n);
});

test('strangers who send crumbs to the treasury stop no gift, though the node fails now and then', async () => {
  const api = await openServer();
  const { rpc, token, treasury } = api.game.chain!;
  const [troll, player] = [await Player.join(api), await Player.join(api)];
  for (let n = 0; n < 30; n++) await troll.pay(api, { token, from: troll.signer, to: address(treasury), amount: 1n, memo: `crumb ${n}` });
  await api.game.database.atomic((query) => give(query, 'share', 'one', player.wallet, TOKEN));
  let asked = 0;
  const weak = new Proxy(rpc, {
    get: (real, name: string) => (...sent: never[]) =>
      ++asked % 20 ? (real[name as never] as (...all: never[]) => object)(...sent) : { send: () => Promise.reject(new Error('busy')) },
  });
  for (let round = 0; round < 5; round++) await payGifts({ ...api.game, chain: { ...api.game.chain!, rpc: weak } }).catch(() => undefined);
  await payPrizes(api.game);
  expect(await unpaid(api)).toEqual([]);
});

/** A node that knows no transaction. Without more, it was set up a moment ago: it has the newest blocks, and nothing older. */
function young(game: Game, from: () => number, upTo = () => now): Game {
  const slot = (time: number): bigint => BigInt(Math.floor(time / 400));
  const answers: Record<string, (...asked: never[]) => unknown> = {
    getFirstAvailableBlock: () => slot(from()),
    getBlockTime: (block: bigint) => (block * 4n) / 10n,
    getSignatureStatuses: (signatures: unknown[]) => ({ context: { slot: slot(upTo()) }, value: signatures.map(() => null) }),
    getSignaturesForAddress: () => [],
    getTransaction: () => null,
  };
  const rpc = new Proxy(game.chain!.rpc, {
    get: (real, name: string) => (answers[name] ? (...asked: never[]) => ({ send: async () => answers[name]!(...asked) }) : real[name as never]),
  });
  return { ...game, chain: { ...game.chain!, rpc } };
}

test('what a node has forgotten is neither paid again nor written off', async () => {
  const api = await openServer();
  const { players: [twice], entries: [entry], mesaId } = await fillDuel(api);
  await finishRace(api, mesaId);
  const before = await tokensOf(api.game, twice.wallet);
  await payPrizes(api.game);
  now += 1000;
  // The wallet was asked once more before the first payment was seen.
  await twice.pay(api, entry!);
  now += 5 * MINUTE;
  // One node of an endpoint is minutes behind the others.
  await payPrizes(young(api.game, () => 0, () => now - 5 * MINUTE));
  const node = young(api.game, () => now - MINUTE);
  for (let look = 0; look < 4; look++, now += 61 * MINUTE) {
    await payPrizes(node);
    await findEntries.run(node);
  }
  // Nor does one that doesn't even tell since when it knows keep others waiting.
  await api.game.database.atomic((query) => owe(query, 'next', twice.wallet, TOKEN));
  await payPrizes(young(api.game, () => NaN)).catch(() => undefined);
  expect(await api.game.database.read(`select wire from payouts where memo = 'next' and signature is not null`)).toHaveLength(1);
  // One node of an endpoint has lost what it should know.
  await findEntries.run(young(api.game, () => 0));
  for (let look = 0; look < 3; look++) {
    now += 61 * MINUTE;
    await findEntries.run(api.game);
    await payPrizes(api.game);
  }
  expect(await tokensOf(api.game, twice.wallet) - before).toBe(19_001n);
  expect(await api.game.database.read(`select id from stake_seats where state <> 'done'`)).toEqual([]);
});

test('two hundred prizes are sent ten at once, and followed with one question', async () => {
  const api = await openServer();
  const winners = await Promise.all(Array.from({ length: 4 }, () => Player.join(api)));
  await api.game.database.atomic(async (query) => {
    for (let n = 0; n < 200; n++) await owe(query, `prize ${n}`, winners[n % 4]!.wallet, TOKEN);
  });
  const asked: Record<string, number> = {};
  let [sending, most] = [0, 0];
  const rpc = new Proxy(api.game.chain!.rpc, {
    get: (real, name: string) => (...sent: never[]) => ({
      async send() {
        asked[name] = (asked[name] ?? 0) + 1;
        most = Math.max(most, ++sending);
        await new Promise(setImmediate);
        sending--;
        return (real[name as never] as (...all: never[]) => { send(): unknown })(...sent).send();
      },
    }),
  });
  for (let round = 0; round < 3; round++) await payPrizes({ ...api.game, chain: { ...api.game.chain!, rpc } });
  expect(await unpaid(api)).toEqual([]);
  expect(most).toBe(10);
  expect(asked).toEqual({ getMultipleAccounts: 2, getLatestBlockhash: 2, sendTransaction: 200, getEpochInfo: 2, getSignatureStatuses: 2 });
});
