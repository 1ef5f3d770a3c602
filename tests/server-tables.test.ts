// What a table's players may do, and what becomes of it when they don't.
import { once } from 'node:events';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { claimVehicle, quoteUpgrade } from '../protocol/burns.ts';
import { createProfile } from '../protocol/profile.ts';
import { TABLE_SOCKET } from '../protocol/table-race.ts';
import {
  answerStake, chargeSeat, leaveSeat, paySeat, proposeStake, raceAtBase, readMyTable, readTable, readTableChat, readTableModes,
  sayAtTable, takeSeat, type TableState,
} from '../protocol/tables.ts';
import { WebSocket } from 'ws';
import type { Api } from '../server/api.ts';
import { payPrizes } from '../server/chain/payout.ts';
import { ignoreRefusal } from '../server/chain/seek.ts';
import { PEER_KEY } from '../server/lines.ts';
import { serve } from '../server/serve.ts';
import { keepDeadlines } from '../server/tables/deadlines.ts';
import { sharesOf } from '../server/tables/ends.ts';
import { findEntries } from '../server/tables/entries.ts';
import { hallOf, watchRaces } from '../server/tables/hall.ts';
import { tableOf, type Table } from '../server/tables/records.ts';
import { playRobots } from '../server/tables/robots.ts';
import { propose } from '../server/tables/stake.ts';
import { freeSeats } from '../server/tables/unpaid.ts';
import { RULES_VERSION } from '../sim/header.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';

const BASE = 10_000_000_000n;
const MINUTE = 60_000;

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());
// Time passes when a test says so, however long the machine takes.
beforeEach(() => void vi.spyOn(Date, 'now').mockReturnValue(Date.now()));
afterEach(() => void vi.restoreAllMocks());

/** Nobody sits down by itself. */
const withoutRobots = (): void => void vi.spyOn(Math, 'random').mockReturnValue(0.999);

async function pass(api: Api, time: number): Promise<void> {
  const now = Date.now() + time;
  vi.spyOn(Date, 'now').mockReturnValue(now);
  await keepDeadlines.run(api.game);
  await findEntries.run(api.game);
}

async function sitDown(api: Api, modo: string, count: number): Promise<{ players: Player[]; mesaId: string }> {
  const players = await Promise.all(Array.from({ length: count }, () => Player.join(api)));
  let mesaId = '';
  for (const player of players) {
    await player.ask(api, claimVehicle, { piloto: 'luna' });
    ({ mesaId } = await player.ask(api, takeSeat, { modo, piloto: 'luna' }));
  }
  return { players, mesaId };
}

const transfer = async (api: Api, player: Player, mesaId: string): Promise<string> =>
  player.pay(api, player.entry(api, await player.ask(api, chargeSeat, { mesaId })));

/** A duel whose entries are paid. */
async function startDuel(api: Api): Promise<{ players: Player[]; mesaId: string }> {
  const { players, mesaId } = await sitDown(api, 'duel', 2);
  await players[0]!.ask(api, raceAtBase, { mesaId });
  for (const player of players) await player.ask(api, paySeat, { mesaId, assinatura: await transfer(api, player, mesaId) });
  return { players, mesaId };
}

const racing = async (api: Api): Promise<Table> => tableOf(api.game.database.read, (await startDuel(api)).mesaId);

const owed = (api: Api) => api.game.database.read<{ wallet: string; amount: string }>('select wallet, amount from payouts order by memo');
const statuses = ({ jogadores }: TableState): string[] => jogadores.map(({ status }) => status);

describe.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('on %s', (_, database) => {
  test('a seat, an agreement, two entries and a race', async () => {
    withoutRobots();
    const api = await openServer({ database: await database() });
    const ana = await Player.join(api);
    await ana.ask(api, createProfile, { nick: 'Ana', pais: 'BR' });
    await expect(ana.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' })).rejects.toThrow('vehicle you own');
    await ana.ask(api, claimVehicle, { piloto: 'luna' });
    const { mesaId, mesa } = await ana.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' });
    expect(await ana.ask(api, takeSeat, { modo: 'street', piloto: 'luna' })).toMatchObject({ mesaId, slot: 0 });
    expect(mesa).toMatchObject({ status: 'aberta', capacidade: 2, faltam: 1, baseRaw: BASE, jogadores: [{ perfil: { nick: 'Ana' } }] });
    expect((await ana.ask(api, readTableModes, {})).modos[0]).toMatchObject({ modo: 'duel', esperando: 1, taxaPct: 5 });
    const turbo = { piloto: 'luna', mesaId, niveis: { engine: 1, tires: 0, armor: 0, nitro: 0 } } as const;
    await expect(ana.ask(api, quoteUpgrade, turbo)).rejects.toThrow('grid is full');

    const { players: [bob] } = await sitDown(api, 'duel', 1);
    await ana.ask(api, quoteUpgrade, turbo);
    await expect(ana.ask(api, proposeStake, { mesaId, valor: String(BASE) })).rejects.toThrow('higher than the base');
    // Exact beyond what a number can hold, or a purse: but the server's own players earn only when they pay.
    const valor = '12345678901000001';
    await expect(ana.ask(api, proposeStake, { mesaId, valor })).rejects.toThrow('your wallet is 12,340,678,901 $MUZZO short');
    // Nobody asks the node about a stranger.
    await expect((await Player.join(api)).ask(api, proposeStake, { mesaId, valor })).rejects.toThrow('no seat');
    await api.game.database.atomic((query) => propose(query, mesaId, ana.wallet, BigInt(valor)));
    const offered = await ana.ask(api, readTable, { id: mesaId });
    expect(offered).toMatchObject({ status: 'negociando', proposta: { de: ana.wallet, valorRaw: BigInt(valor) }, jogadores: [{ aceitou: true }, { aceitou: null }] });
    await expect(bob!.ask(api, proposeStake, { mesaId, valor })).rejects.toThrow('ja existe uma proposta');
    await expect(bob!.ask(api, answerStake, { mesaId, aceita: true })).rejects.toThrow('short');
    expect(await bob!.ask(api, answerStake, { mesaId, aceita: false })).toMatchObject({ status: 'cobrando', valorRaw: BASE, proposta: null });
    await expect(ana.ask(api, raceAtBase, { mesaId })).rejects.toThrow('nao esta negociando');

    const charge = await ana.ask(api, chargeSeat, { mesaId });
    expect(await ana.ask(api, chargeSeat, { mesaId })).toEqual(charge);
    const first = await transfer(api, ana, mesaId);
    // As if the page had been closed before the wallet answered, and the next one not been told to wait.
    await pass(api, 1000);
    await ana.pay(api, ana.entry(api, charge));
    expect(statuses((await ana.ask(api, paySeat, { mesaId, assinatura: first })).mesa)).toEqual(['pago', 'reservado']);
    await expect(ana.ask(api, chargeSeat, { mesaId })).rejects.toThrow('is paid');
    await ana.ask(api, leaveSeat, { mesaId });
    expect(await ana.ask(api, readMyTable, {})).toMatchObject({ pago: true, slot: 0, piloto: 'luna' });

    // Found without the page's help.
    await transfer(api, bob!, mesaId);
    await pass(api, 6000);
    expect(await ana.ask(api, readTable, { id: mesaId })).toMatchObject({ status: 'correndo', prazoEntrada: null });
    expect(await owed(api)).toEqual([{ wallet: ana.wallet, amount: String(BASE) }]);
  });

  test('a table that its players leave to itself', async () => {
    withoutRobots();
    const api = await openServer({ database: await database() });
    const { players, mesaId } = await sitDown(api, 'street', 4);
    const [ana, bob, cat, dan] = players as [Player, Player, Player, Player];
    await pass(api, 2 * MINUTE);
    expect(await ana.ask(api, readTable, { id: mesaId })).toMatchObject({ status: 'cobrando', valorRaw: BASE });
    await ana.ask(api, paySeat, { mesaId, assinatura: await transfer(api, ana, mesaId) });
    const late = await transfer(api, bob, mesaId);
    for (let times = 0; times < 60; times++) {
      await cat.ask(api, chargeSeat, { mesaId });
      await cat.ask(api, leaveSeat, { mesaId });
      await cat.ask(api, takeSeat, { modo: 'street', piloto: 'luna' });
    }
    await expect(cat.ask(api, chargeSeat, { mesaId })).rejects.toThrow('too often without paying');
    await cat.ask(api, leaveSeat, { mesaId });
    // Whoever comes now pays what the mode costs.
    expect(await sitDown(api, 'street', 1)).toMatchObject({ mesaId });
    await pass(api, 4 * MINUTE);
    expect(await ana.ask(api, readTable, { id: mesaId })).toMatchObject({ status: 'cancelada' });
    expect(await ana.ask(api, readMyTable, {})).toMatchObject({ mesa: null });
    await bob.ask(api, paySeat, { mesaId, assinatura: late });
    await expect(dan.ask(api, chargeSeat, { mesaId })).rejects.toThrow('no entries now');
    const back = [ana, bob].map(({ wallet }) => ({ wallet, amount: String(BASE) }));
    expect(new Set(await owed(api))).toEqual(new Set(back));
    await payPrizes(api.game);
    await payPrizes(api.game);
    expect(await api.game.database.read('select memo from payouts where paid = 0')).toEqual([]);
  });

  test('who leaves a raised stake ends the table, who leaves before opens it again', async () => {
    withoutRobots();
    const api = await openServer({ database: await database() });
    const { players: [ana, bob], mesaId } = await sitDown(api, 'duel', 2);
    await ana!.ask(api, leaveSeat, { mesaId });
    expect(await bob!.ask(api, readTable, { id: mesaId })).toMatchObject({ status: 'aberta', faltam: 1, jogadores: [{ slot: 1 }] });
    // Whoever comes and goes without end leaves nothing behind.
    expect(await api.game.database.read('select wallet from stake_seats')).toEqual([{ wallet: bob!.wallet }]);
    await ana!.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' });
    await ana!.ask(api, proposeStake, { mesaId, valor: String(2n * BASE) });
    await bob!.ask(api, answerStake, { mesaId, aceita: true });
    await bob!.ask(api, paySeat, { mesaId, assinatura: await transfer(api, bob!, mesaId) });
    await ana!.ask(api, leaveSeat, { mesaId });
    expect(await owed(api)).toEqual([{ wallet: bob!.wallet, amount: String(2n * BASE) }]);

    const { players: gone, mesaId: left } = await sitDown(api, 'duel', 2);
    await gone[0]!.ask(api, raceAtBase, { mesaId: left });
    await gone[0]!.ask(api, sayAtTable, { mesaId: left, texto: 'I lose all races' });
    for (const player of gone) await player.ask(api, leaveSeat, { mesaId: left });
    await pass(api, 4 * MINUTE);
    // Nobody is asked to pay at once, sent away in a minute, or has words put into their mouth, by those who have left.
    const { players: [cat], mesaId: next } = await sitDown(api, 'duel', 1);
    const fresh = { status: 'aberta', faltam: 1, prazoEntrada: Date.now() + 10 * MINUTE };
    expect([next, await cat!.ask(api, readTable, { id: next })]).toMatchObject([left, fresh]);
    expect((await cat!.ask(api, readTableChat, { mesa: next, desde: 0 })).msgs).toEqual([]);
  });

  test('those who leave or agree in the same moment do not wait for each other', async () => {
    withoutRobots();
    const api = await openServer({ database: await database() });
    for (const agrees of [false, true]) {
      const duels = [];
      for (let n = 0; n < 5; n++) duels.push(await sitDown(api, 'duel', 2));
      if (agrees) for (const { players, mesaId } of duels) await players[0]!.ask(api, proposeStake, { mesaId, valor: String(2n * BASE) });
      const begun = performance.now();
      await Promise.all(duels.flatMap(({ players: [ana, bob], mesaId }) => [
        ana!.ask(api, leaveSeat, { mesaId }),
        agrees ? bob!.ask(api, answerStake, { mesaId, aceita: true }).catch(ignoreRefusal) : bob!.ask(api, leaveSeat, { mesaId }),
      ]));
      // Postgres looks after a second whether anybody does.
      expect(performance.now() - begun).toBeLessThan(1000);
    }
  });

  test('players talk until the race; others can not', async () => {
    withoutRobots();
    const api = await openServer({ database: await database() });
    const { players: [ana, bob], mesaId } = await sitDown(api, 'street', 2);
    await ana!.ask(api, sayAtTable, { mesaId, texto: ' <img src=x> ' });
    await expect(bob!.ask(api, readTableChat, { mesa: mesaId, desde: 1e300 })).rejects.toMatchObject({ code: 'BAD_REQUEST' });
    await expect(bob!.ask(api, readTable, { id: 'no\0table' })).rejects.toMatchObject({ code: 'NOT_FOUND' });
    const first = await bob!.ask(api, readTableChat, { mesa: mesaId, desde: 0 });
    expect(first).toEqual({ msgs: [{ piloto: 'luna', slot: 0, texto: '<img src=x>' }], ultimo: 1 });
    await Promise.all(['a', 'b', 'c'].map((texto) => bob!.ask(api, sayAtTable, { mesaId, texto })));
    expect(await ana!.ask(api, readTableChat, { mesa: mesaId, desde: first.ultimo })).toMatchObject({ msgs: { length: 3 }, ultimo: 4 });
    await expect(bob!.ask(api, sayAtTable, { mesaId, texto: '  ' })).rejects.toMatchObject({ code: 'BAD_REQUEST' });
    const words = Array.from({ length: 30 }, (_, line) => bob!.ask(api, sayAtTable, { mesaId, texto: `${line}` }).catch(({ message }) => message));
    expect((await Promise.all(words)).filter((said) => said === 'Slowly: the others are still reading.')).toHaveLength(13);
    await pass(api, MINUTE);
    await bob!.ask(api, sayAtTable, { mesaId, texto: 'sorry' });
    const racing = await startDuel(api);
    await expect(racing.players[0]!.ask(api, sayAtTable, { mesaId: racing.mesaId, texto: 'hi' })).rejects.toThrow('Nobody reads this');
    const stranger = await Player.join(api);
    await expect(stranger.ask(api, sayAtTable, { mesaId, texto: 'hi' })).rejects.toThrow('no seat');
    await expect(stranger.ask(api, proposeStake, { mesaId, valor: String(2n * BASE) })).rejects.toThrow('no seat');
  });
});

test('a new seat needs the entry in the wallet, and a node that tells', async () => {
  const api = await openServer();
  const { players: [ana], mesaId } = await sitDown(api, 'duel', 1);
  const bob = await Player.join(api);
  await bob.ask(api, claimVehicle, { piloto: 'luna' });
  const chain = api.game.chain!;
  for (const player of [ana!, bob]) await player.pay(api, { token: chain.token, from: player.signer, amount: 4_999_000_000_000n, memo: '' });
  const sit = (player: Player) => player.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' });
  await expect(sit(bob)).rejects.toThrow('This costs 10,000 $MUZZO, and your wallet is 9,000 $MUZZO short.');
  expect(await sit(ana!)).toMatchObject({ mesaId });
  Object.assign(chain, { rpc: { getTokenAccountBalance: () => ({ send: () => Promise.reject(new Error('no line')) }) } });
  await expect(sit(bob)).rejects.toThrow('The chain does not answer.');
  expect(await sit(ana!)).toMatchObject({ mesaId });
});

describe('a seat whose entry others wait for', () => {
  const sit = (api: Api, player: Player) => player.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' });
  const keep = (api: Api, player: Player, amount: bigint) =>
    player.pay(api, { token: api.game.chain!.token, from: player.signer, amount: 500n * BASE - amount, memo: '' });
  type Part = { before?: string; until?: string; minContextSlot?: bigint };
  /** From now on the node answers a call in another way. */
  const answering = ({ game: { chain } }: Api, call: string, answer: (about: never, part: Part) => Promise<unknown>) => {
    const asked = (...sent: Parameters<typeof answer>) => ({ send: () => answer(...sent) });
    Object.assign(chain!, { rpc: new Proxy(chain!.rpc, { get: (real, name) => (name === call ? asked : real[name as never]) }) });
  };
  /** It knows nothing yet of what has come since. */
  const behind = async <Answer>({ minContextSlot }: Part, old: Answer): Promise<Answer> => {
    if (minContextSlot) throw new Error('Minimum context slot has not been reached');
    return old;
  };
  /** Ana has paid, Bob has not. */
  async function halfPaid(api: Api, stake = BASE) {
    withoutRobots();
    const { players: [ana, bob], mesaId } = await sitDown(api, 'duel', 2);
    if (stake === BASE) await ana!.ask(api, raceAtBase, { mesaId });
    else {
      await ana!.ask(api, proposeStake, { mesaId, valor: String(stake) });
      await bob!.ask(api, answerStake, { mesaId, aceita: true });
    }
    await ana!.ask(api, paySeat, { mesaId, assinatura: await transfer(api, ana!, mesaId) });
    return { ana: ana!, bob: bob!, mesaId };
  }

  test.each<[string, bigint, (api: Api, bob: Player, mesaId: string) => Promise<unknown>, object]>([
    ['stays with whoever can pay it', BASE, (api, bob) => keep(api, bob, BASE), { status: 'cobrando', faltam: 0 }],
    ['is free when the money is gone', BASE, (api, bob) => keep(api, bob, BASE - 1n), { status: 'cobrando', faltam: 1 }],
    ['is free then, though crumbs with its memo keep coming', BASE, async (api, bob, mesaId) => {
      await keep(api, bob, BASE - 1n);
      const entry = bob.entry(api, await bob.ask(api, chargeSeat, { mesaId }));
      for (let amount = 1n; amount < 30n; amount++) await bob.pay(api, { ...entry, amount });
    }, { status: 'cobrando', faltam: 1 }],
    ['ends a raised table then', 2n * BASE, (api, bob) => keep(api, bob, BASE), { status: 'cancelada' }],
    ['stays when the entry has taken the money', BASE, async (api, bob, mesaId) => {
      await keep(api, bob, BASE);
      await transfer(api, bob, mesaId);
    }, { status: 'cobrando', faltam: 0 }],
    ['stays then, though a first look got stuck in crumbs', BASE, async (api, bob, mesaId) => {
      await keep(api, bob, BASE);
      const { rpc } = api.game.chain!;
      const crumbs = Array.from({ length: 7000 }, (_, n) => ({ signature: `crumb ${n}`, memo: null, err: null, blockTime: Date.now() / 1000 }));
      answering(api, 'getSignaturesForAddress', async (account, { before, until }) => {
        const all = [...(await rpc.getSignaturesForAddress(account).send()).filter(({ memo }) => memo), ...crumbs];
        const [first, end] = [before, until].map((one) => all.findIndex(({ signature }) => signature === one));
        return all.slice(first! + 1, end! < 0 ? undefined : end).slice(0, 1000);
      });
      const entry = bob.entry(api, await bob.ask(api, chargeSeat, { mesaId }));
      await pass(api, 6000);
      await bob.pay(api, entry);
    }, { status: 'cobrando', faltam: 0 }],
    ['stays then, though one node is behind', BASE, async (api, bob, mesaId) => {
      await keep(api, bob, BASE);
      await transfer(api, bob, mesaId);
      answering(api, 'getSignaturesForAddress', (_, part) => behind(part, []));
    }, { status: 'cobrando', faltam: 0 }],
    ['stays while a node knows of less money than others', BASE, async (api, bob) => {
      await keep(api, bob, 0n);
      const { rpc } = api.game.chain!;
      answering(api, 'getMultipleAccounts', async (accounts, part) => behind(part, await rpc.getMultipleAccounts(accounts, part as never).send()));
    }, { status: 'cobrando', faltam: 0 }],
    ['stays while the node is silent', BASE, async (api, bob) => {
      await keep(api, bob, 0n);
      Object.assign(api.game.chain!, { rpc: { getMultipleAccounts: () => ({ send: () => Promise.reject(new Error('no line')) }) } });
    }, { status: 'cobrando', faltam: 0 }],
  ])('%s', async (_, stake, spend, left) => {
    vi.spyOn(console, 'error').mockReturnValue();
    const api = await openServer();
    const { ana, bob, mesaId } = await halfPaid(api, stake);
    await spend(api, bob, mesaId);
    await freeSeats.run(api.game);
    expect(await ana.ask(api, readTable, { id: mesaId })).toMatchObject(left);
    expect(await owed(api)).toHaveLength(stake === BASE ? 0 : 1);
  });

  test('is for whoever comes once its money is elsewhere, but not while that is the entry', async () => {
    const api = await openServer();
    const { bob, mesaId } = await halfPaid(api);
    await keep(api, bob, BASE);
    const entry = await transfer(api, bob, mesaId);
    const { players: [cat], mesaId: elsewhere } = await sitDown(api, 'duel', 1);
    expect(elsewhere).not.toBe(mesaId);
    await bob.ask(api, paySeat, { mesaId, assinatura: entry });
    await cat!.ask(api, leaveSeat, { mesaId: elsewhere });

    const { bob: thief, mesaId: next } = await halfPaid(api);
    // Another thief waits alone, and would keep the next one from a table where somebody has paid.
    const { players: [alone, friend], mesaId: trap } = await sitDown(api, 'duel', 2);
    await friend!.ask(api, raceAtBase, { mesaId: trap });
    await thief.ask(api, chargeSeat, { mesaId: next });
    await alone!.ask(api, chargeSeat, { mesaId: trap });
    await friend!.ask(api, leaveSeat, { mesaId: trap });
    for (const poor of [thief, alone!]) await keep(api, poor, BASE - 1n);
    expect((await sitDown(api, 'duel', 1)).mesaId).toBe(next);
  });

  test('keeps nobody from those who wait', async () => {
    withoutRobots();
    const api = await openServer();
    const { players: [guest], mesaId } = await sitDown(api, 'duel', 2);
    const { players: [thief] } = await sitDown(api, 'duel', 1);
    await keep(api, thief!, BASE - 1n);
    await pass(api, 1000);
    await guest!.ask(api, leaveSeat, { mesaId });
    expect((await sitDown(api, 'duel', 1)).mesaId).toBe(mesaId);
  });

  test('is somebody else\'s after a minute and a half, and what comes late goes back', async () => {
    const api = await openServer();
    const { ana, bob, mesaId } = await halfPaid(api);
    const entry = bob.entry(api, await bob.ask(api, chargeSeat, { mesaId }));
    const cat = await Player.join(api);
    await cat.ask(api, claimVehicle, { piloto: 'luna' });
    // Who waits alone meanwhile asks again and again.
    const come = async (): Promise<boolean> => (await sit(api, cat)).mesaId === mesaId;
    await pass(api, 1.4 * MINUTE);
    expect(await come()).toBe(false);
    await pass(api, 0.2 * MINUTE);
    expect(await come()).toBe(true);
    expect(await ana.ask(api, readTable, { id: mesaId })).toMatchObject({ status: 'cobrando', faltam: 0 });
    const { mesa } = await bob.ask(api, paySeat, { mesaId, assinatura: await bob.pay(api, entry) });
    expect([mesa, await owed(api)]).toMatchObject([{ status: 'cancelada', semLugar: true }, [{ wallet: bob.wallet, amount: String(BASE) }]]);
  });

  test('is nobody else\'s while the entry is under way, nor in the last half minute', async () => {
    const api = await openServer();
    const { bob, mesaId } = await halfPaid(api);
    await pass(api, 2 * MINUTE);
    const assinatura = await transfer(api, bob, mesaId);
    const { players: [cat], mesaId: elsewhere } = await sitDown(api, 'duel', 1);
    expect(elsewhere).not.toBe(mesaId);
    expect((await bob.ask(api, paySeat, { mesaId, assinatura })).mesa.status).toBe('correndo');

    await cat!.ask(api, leaveSeat, { mesaId: elsewhere });
    const { bob: dan, mesaId: last } = await halfPaid(api);
    await pass(api, 4.6 * MINUTE);
    await dan.ask(api, leaveSeat, { mesaId: last });
    expect((await sitDown(api, 'duel', 1)).mesaId).not.toBe(last);
  });
});

test('on a test chain nobody waits for players: the server has some', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const api = await openServer();
  const { players: [ana], mesaId } = await sitDown(api, 'grandprix', 1);
  const play = (): Promise<void> => playRobots.run(api.game);
  const reach = async (status: string): Promise<TableState> => {
    for (let round = 0; round < 20; round++) {
      await play();
      const table = await ana!.ask(api, readTable, { id: mesaId });
      if (table.status === status) return table;
    }
    throw new Error(`never ${status}`);
  };
  expect((await reach('negociando')).faltam).toBe(0);
  await play();
  await play();
  expect((await ana!.ask(api, answerStake, { mesaId, aceita: true })).valorRaw).toBe(2n * BASE);
  await ana!.ask(api, paySeat, { mesaId, assinatura: await transfer(api, ana!, mesaId) });
  await reach('correndo');
  expect((await ana!.ask(api, readTableChat, { mesa: mesaId, desde: 0 })).msgs.length).toBeGreaterThan(5);
});

test.each<[string, (players: Player[]) => string | null, string]>([
  ['nobody', () => null, 'Sign in with your wallet again.'],
  ['a stranger', ([, , stranger]) => stranger!.token, 'Your entry for this table is not paid.'],
  ['who has not paid', ([, unpaid]) => unpaid!.token, 'Your entry for this table is not paid.'],
  ['who comes before the race', ([paid]) => paid!.token, 'This table is not racing yet.'],
])('the race refuses %s', async (_, tokenOf, reason) => {
  withoutRobots();
  const api = await openServer();
  const { players, mesaId } = await sitDown(api, 'duel', 2);
  await players[0]!.ask(api, raceAtBase, { mesaId });
  await players[0]!.ask(api, paySeat, { mesaId, assinatura: await transfer(api, players[0]!, mesaId) });
  const token = tokenOf([...players, await Player.join(api)]);
  const refused = await new Promise((close) => {
    api.welcome(TABLE_SOCKET, { send: () => undefined, close })!.hear(JSON.stringify({ t: 'entrar', token, mesa: mesaId, regras: RULES_VERSION }));
  });
  expect(refused).toBe(reason);
});

test('whoever comes back to a race again and again waits, since each time all of it is told', async () => {
  const api = await openServer();
  const { token } = await Player.join(api);
  const enter = (): Promise<unknown> =>
    new Promise((close) => {
      api.welcome(TABLE_SOCKET, { send: () => undefined, close })!.hear(JSON.stringify({ t: 'entrar', token, mesa: 'x' }));
    });
  const told = await Promise.all(Array.from({ length: 21 }, enter));
  expect(told.filter((reason) => reason === 'Too many requests at once. Try again in a moment.')).toHaveLength(1);
});

test('a line over a real socket is refused in words, and a long message ends it', async () => {
  const api = await openServer();
  const site = await serve(0, 'public', api);
  const { players: [ana], mesaId } = await sitDown(api, 'duel', 1);
  const closeOf = (path: string, frame: string, headers = {}): Promise<[number, string]> => {
    const socket = new WebSocket(site.address.replace('http', 'ws') + path, { headers });
    socket.on('error', () => undefined);
    socket.on('open', () => socket.send(frame));
    return new Promise((resolve) => socket.on('close', (code, reason) => resolve([code, String(reason)])));
  };
  const enter = (token: string) => JSON.stringify({ t: 'entrar', token, mesa: mesaId, regras: RULES_VERSION });
  const bystander = await Player.join(api);
  for (const { token } of [ana!, bystander]) {
    expect(await closeOf(TABLE_SOCKET, enter(token))).toEqual([1008, 'Your entry for this table is not paid.']);
  }
  expect(await closeOf(TABLE_SOCKET, enter('made up'))).toEqual([1008, 'Sign in with your wallet again.']);
  expect(await closeOf('/ws/elsewhere', enter(ana!.token))).toEqual([1008, 'There is nobody here.']);
  expect((await closeOf(TABLE_SOCKET, ' '.repeat(5000)))[0]).toBe(1009);
  // Who says that he is a server must know this one's key.
  expect(await closeOf(TABLE_SOCKET, enter(ana!.token), { [PEER_KEY]: 'made up' })).toEqual([1006, '']);
  expect((await closeOf(TABLE_SOCKET, enter(ana!.token), { [PEER_KEY]: api.game.key }))[0]).toBe(1008);
  site.close();
});

test('who quits a race may sit down elsewhere at once; a closed window keeps the seat', async () => {
  withoutRobots();
  const api = await openServer();
  const site = await serve(0, 'public', api);
  onTestFinished(() => site.close());
  const { players, mesaId } = await startDuel(api);
  // A window that closes, as all browsers say it, and QUIT.
  for (const [index, code] of [1001, undefined].entries()) {
    const socket = new WebSocket(site.address.replace('http', 'ws') + TABLE_SOCKET);
    socket.on('open', () => socket.send(JSON.stringify({ t: 'entrar', token: players[index]!.token, mesa: mesaId, regras: RULES_VERSION })));
    await once(socket, 'message');
    socket.close(code);
    await once(socket, 'close');
  }
  await vi.waitFor(async () => expect(await players[1]!.ask(api, readMyTable, {})).toMatchObject({ mesa: null }));
  expect(await players[0]!.ask(api, readMyTable, {})).toMatchObject({ mesa: { id: mesaId } });
});

describe('while a release with new rules goes out', () => {
  const change = (api: Api, id: string, rules: number) =>
    api.game.database.atomic((query) => query('update stake_tables set rules = $1 where id = $2', rules, id));
  const [OLD, NEW] = [RULES_VERSION - 1, RULES_VERSION + 1];
  const RELOAD = 'This race needs another version of the game. Reload the page.';
  const LATER = 'The server is being updated. Try again in a few minutes.';

  test.each([[OLD, RELOAD], [NEW, LATER]])('nobody pays for a race that another release would show: rules %i', async (rules, words) => {
    withoutRobots();
    const api = await openServer();
    const { players: [ana, bob], mesaId } = await sitDown(api, 'duel', 2);
    await expect((await Player.join(api)).ask(api, takeSeat, { modo: 'duel', piloto: 'luna', regras: rules })).rejects.toThrow(words);
    await ana!.ask(api, raceAtBase, { mesaId });
    await ana!.ask(api, paySeat, { mesaId, assinatura: await transfer(api, ana!, mesaId) });
    await change(api, mesaId, rules);
    await expect(bob!.ask(api, chargeSeat, { mesaId })).rejects.toThrow(words);
    // On a page of this release Bob sits down elsewhere. Whoever has paid keeps the seat.
    expect((await bob!.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' })).mesaId).not.toBe(mesaId);
    expect(await ana!.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' })).toMatchObject({ mesaId, mesa: { regras: rules, faltam: 1 } });
    expect((await sitDown(api, 'duel', 1)).mesaId).not.toBe(mesaId);
  });

  test('only a server of its rules runs a race; without one its players get their entries back', async () => {
    withoutRobots();
    const api = await openServer();
    const { players: [ana, bob], mesaId } = await startDuel(api);
    const told = (player: Player, regras: number): Promise<unknown> =>
      new Promise((close) => {
        const guest = { send: () => undefined, close: (reason?: string, code?: number) => close(reason || code) };
        api.welcome(TABLE_SOCKET, guest)!.hear(JSON.stringify({ t: 'entrar', token: player.token, mesa: mesaId, regras }));
      });
    expect([await told(ana!, OLD), await told(ana!, NEW)]).toEqual([RELOAD, 1012]);
    await change(api, mesaId, OLD);
    const waits = told(bob!, OLD);
    for (let look = 0; look < 9; look++) {
      expect(await tableOf(api.game.database.read, mesaId)).toMatchObject({ status: 'correndo', host: null });
      await pass(api, 5000);
      await watchRaces.run(api.game);
    }
    expect(await waits).toMatch('This race was cut off.');
    expect([await tableOf(api.game.database.read, mesaId), await owed(api)]).toMatchObject([{ status: 'cancelada' }, { length: 2 }]);
  });
});

test('a server whose clock is an hour ahead calls off no race but those without a sign', async () => {
  withoutRobots();
  const database = await postgres.database();
  const [api, other] = [await openServer({ database }), await openServer({ database })];
  let now = Date.now();
  const look = async ({ game }: Api, times: number): Promise<void> => {
    for (; times > 0; times--, now += 5000) {
      vi.spyOn(Date, 'now').mockReturnValue(game === other.game ? now + 60 * MINUTE : now);
      await watchRaces.run(game);
    }
  };
  const race = await racing(api);
  await hallOf(api.game).open(race);
  const forgotten = await racing(api);
  const states = async () => Promise.all([race, forgotten].map(async ({ id }) => tableOf(api.game.database.read, id)));
  for (let time = 0; time < 3; time++) {
    await look(api, 1);
    // In half a minute a server finds out that its line to the database is dead.
    await look(other, time ? 7 : 5);
    expect(await states()).toMatchObject([{ status: 'correndo' }, { status: 'correndo', host: time ? other.game.key : null }]);
  }
  await look(other, 9);
  expect(await states()).toMatchObject([{ status: 'cancelada' }, { status: 'correndo' }]);
  expect(await owed(api)).toHaveLength(2);
});

describe('when the database breaks off,', () => {
  test('a race that never opened gives the entries back, while its server runs others', async () => {
    withoutRobots();
    const api = await openServer();
    const { game: { database } } = api;
    const [good, lost] = [await racing(api), await racing(api)];
    await hallOf(api.game).open(good);
    const { read } = database;
    const broken = vi.spyOn(database, 'read').mockImplementation((sql, ...values) =>
      sql.includes('stake_seats') ? Promise.reject(new Error('no line')) : read(sql, ...values),
    );
    await expect(hallOf(api.game).open(lost)).rejects.toThrow('no line');
    broken.mockRestore();
    for (let time = 0; time < MINUTE; time += 5000) {
      await pass(api, 5000);
      await watchRaces.run(api.game);
    }
    expect([await tableOf(read, good.id), await tableOf(read, lost.id)]).toMatchObject([{ status: 'correndo' }, { status: 'cancelada' }]);
    expect(await owed(api)).toHaveLength(2);
  });

  test('players hear who has won, though nobody heard that it was written down', async () => {
    withoutRobots();
    vi.spyOn(console, 'error').mockReturnValue();
    const api = await openServer();
    const { game: { database } } = api;
    const room = await hallOf(api.game).open(await racing(api));
    const { atomic } = database;
    vi.spyOn(database, 'atomic').mockImplementationOnce(async (work) => {
      await atomic(work);
      throw new Error('no line');
    });
    const frames: string[] = [];
    const left = new Promise((close) => room.join(0, { send: (frame) => frames.push(frame), close }, performance.now()));
    vi.spyOn(room, 'standings').mockReturnValue([{ slot: 1, place: 1, timeMs: 60_000, left: false }, { slot: 0, place: 2, timeMs: null, left: false }]);
    room.over = true;
    await left;
    expect(JSON.parse(frames.at(-1)!)).toMatchObject({ t: 'fim', resultado: { classificacao: [{ slot: 1, premioRaw: '19000000000' }, { slot: 0 }] } });
  });
});

test('a pot is shared to the unit, among those who came home', () => {
  const place = (timeMs: number | null, index: number) => ({ slot: index, place: index + 1, timeMs, left: false });
  const share = (mode: string, stake: string, ...home: boolean[]) => {
    const { pot, fee, prizes } = sharesOf({ mode, stake }, home.map((is, index) => place(is ? 1 : null, index)));
    expect(prizes.reduce((sum, prize) => sum + prize, prizes.length ? fee : pot)).toBe(pot);
    return prizes.map(Number);
  };
  expect(share('duel', '10000000000', true, true)).toEqual([19_000_000_000]);
  expect(share('grandprix', '10000000000', true, true, true, true, true, true)).toEqual([39_900_000_000, 11_400_000_000, 5_700_000_000]);
  expect(share('grandprix', '10000000001', true, true, false)).toEqual([44_333_333_338, 12_666_666_668]);
  expect(share('grandprix', '3000000000000000001', true, true, true, false)).toHaveLength(3);
  expect(share('street', '7', false, false)).toEqual([]);
});
