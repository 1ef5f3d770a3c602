// Boards for rent: one holder each, one payment for all, and every transfer counts, for a board or back to its sender.
import { readFileSync } from 'node:fs';
import { address, type Address } from '@solana/kit';
import { afterAll, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { content } from '../content/content.ts';
import { boardId, type Board } from '../protocol/board-catalogue.ts';
import {
  confirmBoards, holdBoards, readManifest, readSponsorBoards, readSponsorships, readSponsorTracks, releaseBoards, saveArt, type SponsorHold,
} from '../protocol/sponsors.ts';
import { accountOf, instructionsOf, type Payment } from '../protocol/transactions.ts';
import type { Api } from '../server/api.ts';
import { payPrizes } from '../server/chain/payout.ts';
import type { Game } from '../server/game.ts';
import { findTransfers, forgetGroups, freeHolds } from '../server/sponsors/payment.ts';
import { readSetup } from '../server/setup.ts';
import { liveBoards, suspend } from '../server/sponsors/suspend.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';
import { standIn } from './stand-in.ts';

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

const board = (indice: number, categoria: Board['categoria']): Board => ({
  pista: 'seoul', indice, categoria, mundo: { cx: 0, cz: 0 }, larguraM: 8, alturaM: 3, s: 100 * indice, px: [192, 192],
});
const boards = [board(0, 'starter'), board(1, 'pro'), board(7, 'premium')];
const ART = `data:image/webp;base64,${readFileSync('tests/photos/transparent.webp', 'base64')}`;
const DAY = 86_400_000;

const hold = (api: Api, player: Player, slotIds = ['seoul-00'], dias: 1 | 30 = 30) =>
  player.ask(api, holdBoards, { slotIds, dias, moeda: 'USDT' });

async function pay(api: Api, player: Player, { grupoId, pagamento }: SponsorHold, cheat: Partial<Payment> = {}): Promise<string> {
  const { mint, programa, decimais, destino, valorRaw } = pagamento;
  const token = { mint: address(mint), program: address(programa), decimals: decimais };
  const payment = { token, from: player.signer, to: address(destino), amount: valorRaw, memo: grupoId, ...cheat };
  return player.send(api, await instructionsOf(payment), true);
}

async function rent(api: Api, player: Player, slotIds?: string[], dias?: 1 | 30): Promise<SponsorHold> {
  const held = await hold(api, player, slotIds, dias);
  for (const { pedidoId } of held.pedidos) await player.ask(api, saveArt, { pedidoId, dados: ART });
  return player.ask(api, confirmBoards, { grupoId: held.grupoId, assinatura: await pay(api, player, held) });
}

const later = (time: number) => vi.spyOn(Date, 'now').mockReturnValue(Date.now() + time);
const usdtOf = async ({ game: { chain } }: Api, player: Player): Promise<bigint> =>
  BigInt((await chain!.rpc.getTokenAccountBalance(await accountOf(player.signer.address, chain!.tokens.USDT)).send()).value.amount);

test('every track offers its boards, with art of their shape', () => {
  const offered = readSetup({}).boards!;
  expect(new Set(offered.map(boardId)).size).toBe(offered.length);
  for (const { id } of content.TRACKS) expect(offered.filter(({ pista }) => pista === id).length).toBeGreaterThanOrEqual(20);
  for (const { px, larguraM, alturaM } of offered) expect(px[0] / px[1]).toBeCloseTo(larguraM / alturaM, 1);
});

describe.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('on %s', (_, database) => {
  let api: Api;
  let player: Player;
  beforeEach(async () => {
    api = await openServer({ database: await database(), boards });
    player = await Player.join(api);
  });

  test('boards are held, paid for and shown until their days are over', async () => {
    const [track] = (await player.ask(api, readSponsorTracks, {})).pistas;
    expect(track).toMatchObject({ pista: 'seoul', livres: 3, total: 3, categorias: { premium: { total: 1, livres: 1 } } });
    const paid = await rent(api, player, ['seoul-07', 'seoul-00'], 1);
    expect(paid).toMatchObject({ status: 'pago', pagamento: { valorUsdt: 36, valorRaw: 36_000_000n }, aviso: false });
    // Another tab still takes the boards for held, and lets go of them.
    await player.ask(api, releaseBoards, { grupoId: paid.grupoId });
    const states = (await player.ask(api, readSponsorBoards, { pista: 'seoul' })).slots.map(({ id, estado }) => [id, estado]);
    expect(states).toEqual([['seoul-00', 'ocupado'], ['seoul-01', 'livre'], ['seoul-07', 'ocupado']]);
    const { seoul } = (await player.ask(api, readManifest, {})).pistas;
    expect(Object.keys(seoul!)).toEqual(['0', '7']);
    const art = await api.fetch(new Request(`http://game.test${seoul!['7']!.arte}`));
    expect([art.status, art.headers.get('access-control-allow-origin')]).toEqual([200, '*']);
    expect((await player.ask(api, readSponsorships, {})).contratos).toMatchObject([{ status: 'ativo', aviso: '24h' }, { pagouUsdt: expect.any(Number) }]);

    // Its own sponsor may go on, with the same art; the new days follow the old ones.
    await expect(hold(api, await Player.join(api))).rejects.toMatchObject({ code: 'PLACA_INDISPONIVEL' });
    const renewed = await hold(api, player);
    expect(renewed.pedidos[0]!.arte?.url).toBe(paid.pedidos.find(({ slot }) => slot.id === 'seoul-00')!.contrato!.arte);
    const { pedidos } = await player.ask(api, confirmBoards, { grupoId: renewed.grupoId, assinatura: await pay(api, player, renewed) });
    expect(pedidos[0]!.contrato!.restaMs).toBeGreaterThan(31 * DAY - 60_000);
    const clock = later(2 * DAY);
    expect(Object.keys((await player.ask(api, readManifest, {})).pistas['seoul']!)).toEqual(['0']);
    clock.mockRestore();
  });

  test('of a hundred buyers one gets the board, and nobody else can pay', async () => {
    const buyers = [player, ...(await Promise.all(Array.from({ length: 9 }, () => Player.join(api))))];
    const asked = await Promise.allSettled(Array.from({ length: 100 }, (_, n) => hold(api, buyers[n % 10]!, ['seoul-01', 'seoul-07'])));
    const winners = new Set(asked.flatMap(({ status }, n) => (status === 'fulfilled' ? n % 10 : [])));
    expect(winners.size).toBe(1);
    const codes = new Set(asked.flatMap((answer) => (answer.status === 'rejected' ? answer.reason.code : [])));
    expect([...codes]).toEqual(['PLACA_INDISPONIVEL']);
  });

  test('one purse holds what it can pay, however many wallets it goes through', async () => {
    const [honest, rival] = [await Player.join(api), await Player.join(api)];
    await hold(api, player);
    const paid = await hold(api, honest, ['seoul-07']);
    const give = (from: Player, left: bigint) =>
      from.pay(api, { token: api.game.chain!.tokens.USDT, from: from.signer, to: rival.signer.address, amount: 5_000_000_000_000n - left, memo: '' });
    await give(player, 99_000_000n);
    await give(honest, 500_000_000n);
    await pay(api, honest, paid);
    await freeHolds.run(api.game);
    // Also while the node doesn't tell that it is paid.
    const { rpc } = api.game.chain!;
    const busy = () => ({ send: () => Promise.reject(new Error('busy')) });
    Object.assign(api.game.chain!, { rpc: new Proxy(rpc, { get: (real, name) => (name === 'getSignaturesForAddress' ? busy : real[name as never]) }) });
    await expect(hold(api, rival, ['seoul-07'])).rejects.toMatchObject({ code: 'PLACA_INDISPONIVEL' });
    Object.assign(api.game.chain!, { rpc });
    expect((await rival.ask(api, readSponsorBoards, { pista: 'seoul' })).slots.map(({ estado }) => estado)).toEqual(['livre', 'livre', 'reservado']);
    expect((await hold(api, rival)).status).toBe('reservado');
  });

  test('a board whose art breaks the policy is taken back', async () => {
    const [other, { pedidos: [order] }] = [await Player.join(api), await rent(api, player)];
    await rent(api, other, ['seoul-01']);
    // Its days go on, with the same picture.
    await rent(api, player);
    const { database } = api.game;
    const rented = async () => (await liveBoards(database)).map(({ board, wallet }) => [board, wallet]);
    const others = [['seoul-01', other.wallet]];
    expect(await rented()).toEqual([['seoul-00', player.wallet], ['seoul-00', player.wallet], ...others]);
    expect([await suspend(database, 'seoul-00'), await suspend(database, 'seoul-00'), await rented()]).toEqual([true, false, others]);
    const { contratos } = await player.ask(api, readSponsorships, {});
    expect(contratos).toMatchObject([{ status: 'encerrado', arte: '' }, { status: 'encerrado', arte: '' }]);
    expect(contratos.filter(({ comecaEm }) => comecaEm > Date.now())).toEqual([]);
    expect((await api.fetch(new Request(`http://game.test${order!.contrato!.arte}`))).status).toBe(404);
    expect((await hold(api, player)).pedidos[0]).not.toHaveProperty('arte');
    await player.ask(api, releaseBoards, { grupoId: (await hold(api, player)).grupoId });
    expect((await hold(api, other)).status).toBe('reservado');
  });

  test('a transfer that came too late buys what is free, and the rest goes back', async () => {
    const rival = await Player.join(api);
    const before = await usdtOf(api, player);
    const held = await hold(api, player, ['seoul-00', 'seoul-01']);
    await player.ask(api, releaseBoards, { grupoId: held.grupoId });
    await rent(api, rival, ['seoul-01']);
    await pay(api, player, held);
    const clock = later(10_000);
    await Promise.all([findTransfers.run(api.game), findTransfers.run(api.game)]);
    clock.mockRestore();
    const settled = await player.ask(api, confirmBoards, { grupoId: held.grupoId });
    expect(settled).toMatchObject({ status: 'pago', aviso: true });
    expect(settled.pedidos.map(({ slot, status }) => [slot.id, status]).toSorted()).toEqual([['seoul-00', ''], ['seoul-01', 'credito']]);
    expect((await player.ask(api, readSponsorships, {})).creditos).toEqual([{ valorUsdt: 300 }]);
    await payPrizes(api.game);
    await payPrizes(api.game);
    expect((await player.ask(api, readSponsorships, {})).creditos).toEqual([]);
    expect(before - (await usdtOf(api, player))).toBe(100_000_000n);
  });
});

test('a transfer that never came may be sent again while the hold lasts; one that comes twice goes back', async () => {
  const api = await openServer({ boards });
  const player = await Player.join(api);
  const before = await usdtOf(api, player);
  const held = await hold(api, player);
  const ask = () => player.ask(api, confirmBoards, { grupoId: held.grupoId, ultimoBloco: 0 });
  await expect(ask()).rejects.toMatchObject({ code: 'PAGAMENTO_NAO_CONFIRMADO' });
  const clock = later(2 * 60_000);
  await expect(ask()).rejects.toMatchObject({ code: 'PAGAMENTO_RECUSADO' });
  await pay(api, player, held);
  expect((await ask()).status).toBe('pago');
  clock.mockRestore();
  await pay(api, player, held);
  const much = later(30 * 60_000);
  await findTransfers.run(api.game);
  await payPrizes(api.game);
  much.mockRestore();
  expect(before - (await usdtOf(api, player))).toBe(100_000_000n);
});

describe('a transfer counts, and counts once,', () => {
  /** Held, paid, and the money that this cost after all is settled. */
  async function open() {
    const api = await openServer({ boards });
    const player = await Player.join(api);
    const before = await usdtOf(api, player);
    const held = await hold(api, player);
    const confirm = (assinatura?: string) => player.ask(api, confirmBoards, { grupoId: held.grupoId, assinatura });
    let now = Date.now();
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now);
    onTestFinished(() => void clock.mockRestore());
    const pass = (time: number): void => void (now += time);
    const spent = async (game = api.game, hours = 3): Promise<bigint> => {
      for (let hour = 0; hour < hours; hour++, pass(60 * 60_000)) {
        await findTransfers.run(game);
        await payPrizes(api.game);
      }
      return before - (await usdtOf(api, player));
    };
    return { api, player, held, confirm, pass, spent };
  }

  /** A server whose node answers one call in its own way. */
  const withNode = ({ game }: Api, call: string, answer: (...asked: never[]) => unknown): Game => {
    const rpc = new Proxy(game.chain!.rpc, {
      get: (real, name) => (name === call ? (...asked: never[]) => ({ send: async () => answer(...asked) }) : real[name as never]),
    });
    return { ...game, chain: { ...game.chain!, rpc } };
  };

  test('when two pages have paid and ask at once', async () => {
    const { api, player, held, confirm, pass, spent } = await open();
    const first = await pay(api, player, held);
    pass(1000);
    const asked = await Promise.all([first, await pay(api, player, held)].map(confirm));
    expect(asked.map(({ status }) => status)).toEqual(['pago', 'pago']);
    expect(await spent()).toBe(100_000_000n);
  });

  test('behind a wrong one with its memo, without the help of its page', async () => {
    const { api, player, held, confirm, spent } = await open();
    await pay(api, player, held, { amount: 1n });
    await pay(api, player, held);
    expect((await confirm()).status).toBe('pago');
    expect(await spent()).toBe(100_000_001n);
  });

  test('before anybody else gets the boards, though the server has not looked for it yet', async () => {
    const { api, player, held, confirm, pass } = await open();
    await pay(api, player, held);
    pass(13 * 60_000);
    await expect(hold(api, await Player.join(api), ['seoul-01', 'seoul-00'])).rejects.toMatchObject({ code: 'PLACA_INDISPONIVEL' });
    expect(await confirm()).toMatchObject({ status: 'pago', aviso: false });
  });

  test('or goes back, when the game was built without the board meanwhile', async () => {
    const { api, player, held, spent } = await open();
    await pay(api, player, held);
    api.game.setup.boards = boards.slice(1);
    expect(await spent()).toBe(0n);
  });

  test('when the chain could not be reached for days', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { api, player, held, pass, spent } = await open();
    await pay(api, player, held);
    const offline = withNode(api, 'getSignaturesForAddress', () => Promise.reject(new Error('no line')));
    for (let hour = 0; hour < 50; hour++, pass(60 * 60_000)) await findTransfers.run(offline);
    await spent();
    expect(await api.game.database.read('select ends_at > 0 as rented from sponsor_orders')).toEqual([{ rented: 1 }]);
  });

  test('under thousands of crumbs, some with its memo, and a few answers of the node tell each time', async () => {
    const { api, player, held, pass, spent } = await open();
    await pay(api, player, held);
    pass(1000);
    await pay(api, player, held);
    const crumbs = Array.from({ length: 7000 }, (_, n) => ({
      signature: `crumb ${n}`, memo: n % 50 ? null : `[${held.grupoId.length}] ${held.grupoId}`, err: null, blockTime: n % 3 ? null : Date.now() / 1000,
    }));
    let answers = 0;
    const buried = withNode(api, 'getSignaturesForAddress', async (account: Address, { before }: { before?: string } = {}) => {
      answers++;
      const all = [...crumbs, ...(await api.game.chain!.rpc.getSignaturesForAddress(account).send())];
      const first = all.findIndex(({ signature }) => signature === before) + 1;
      return all.slice(first, first + 1000);
    });
    expect(await spent(buried, 12)).toBe(100_000_000n);
    expect(answers).toBeLessThanOrEqual(5 * 12);
  });

  test('when a node does not know yet that it came twice', async () => {
    const { api, player, held, confirm, pass, spent } = await open();
    await confirm(await pay(api, player, held));
    pass(1000);
    await pay(api, player, held);
    pass(60 * 60_000);
    await findTransfers.run(withNode(api, 'getTransaction', () => null));
    expect(await spent()).toBe(100_000_000n);
  });
});

test('money that has only just come holds nothing before it is final', async () => {
  const api = await openServer({ boards, finality: 32 });
  const [player, next] = [await Player.join(api), await Player.join(api)];
  const { USDT } = api.game.chain!.tokens;
  const give = (from: Player, to: Player, amount: bigint) => from.pay(api, { token: USDT, from: from.signer, to: to.signer.address, amount, memo: '' });
  await give(next, player, 5_000_000_000_000n);
  const clock = later(20_000);
  onTestFinished(() => void clock.mockRestore());
  await give(player, next, 100_000_000n);
  later(1_000);
  await expect(hold(api, next)).rejects.toThrow('only just arrived');
  later(13_000);
  expect((await hold(api, next)).status).toBe('reservado');
});

test.each(['nobody paid for', 'a failed transfer was to pay'])('a hold ends, and with it what %s', async (what) => {
  const api = await openServer({ boards });
  const [player, rival] = [await Player.join(api), await Player.join(api)];
  const held = await hold(api, player);
  const { pedidoId } = held.pedidos[0]!;
  const { url } = await player.ask(api, saveArt, { pedidoId, dados: ART });
  await expect(rival.ask(api, saveArt, { pedidoId, dados: ART })).rejects.toThrow('not reserved for this wallet');
  await expect(rival.ask(api, releaseBoards, { grupoId: held.grupoId })).rejects.toThrow('not reserved for this wallet');
  await expect(player.ask(api, saveArt, { pedidoId, dados: 'data:text/html;base64,AAAA' })).rejects.toThrow('image');
  await expect(hold(api, rival)).rejects.toThrow('just taken');
  const ask = () => player.ask(api, confirmBoards, { grupoId: held.grupoId });
  await expect(ask()).rejects.toMatchObject({ code: 'PAGAMENTO_NAO_CONFIRMADO' });
  if (what !== 'nobody paid for') {
    await pay(api, player, held, { amount: 10n ** 18n });
    await expect(ask()).rejects.toMatchObject({ code: 'PAGAMENTO_RECUSADO' });
  }

  const clock = later(20 * 60_000);
  await expect(player.ask(api, saveArt, { pedidoId, dados: ART })).rejects.toThrow('The hold on your boards ended');
  await expect(ask()).rejects.toMatchObject({ code: 'QUEIMA_EXPIRADA' });
  expect((await api.fetch(new Request(`http://game.test${url}`))).status).toBe(404);
  expect((await hold(api, rival)).status).toBe('reservado');
  clock.mockRestore();
});

test('who never pays keeps no boards from others', async () => {
  const api = await openServer({ boards });
  const [player, rival] = [await Player.join(api), await Player.join(api)];
  let now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now);
  onTestFinished(() => void clock.mockRestore());
  const pass = (minutes: number): void => void (now += minutes * 60_000);

  // One hold, and what was brought for the last one goes with it.
  const [{ pedidoId }] = (await hold(api, player, ['seoul-00', 'seoul-01'])).pedidos as [SponsorHold['pedidos'][0]];
  await expect(player.ask(api, saveArt, { pedidoId, dados: `data:image/webp;base64,${'A'.repeat(1_400_000)}` })).rejects.toThrow('too much');
  const { url } = await player.ask(api, saveArt, { pedidoId, dados: ART });
  await hold(api, player, ['seoul-07']);
  expect((await api.fetch(new Request(`http://game.test${url}`))).status).toBe(404);
  await hold(api, rival, ['seoul-00', 'seoul-01']);

  // Three times in a row, then it is for ten minutes somebody else's turn.
  for (let times = 1; times < 3; times++) {
    pass(10);
    await hold(api, player, ['seoul-07']);
  }
  pass(10);
  await expect(hold(api, player, ['seoul-07'])).rejects.toThrow('three times in a row');
  pass(2.1);
  const turn = await hold(api, rival, ['seoul-07']);
  await rival.ask(api, releaseBoards, { grupoId: turn.grupoId });
  pass(10);
  await hold(api, player, ['seoul-07']);

  // A week later nothing is left of it all.
  for (const hours of [1, 25, 24 * 7]) {
    pass(60 * hours);
    await findTransfers.run(api.game);
    await forgetGroups.run(api.game);
  }
  expect(await api.game.database.read('select id from sponsor_groups union all select id from sponsor_orders')).toEqual([]);

  await player.signIn(api);
  await player.pay(api, { token: api.game.chain!.tokens.USDT, from: player.signer, to: rival.signer.address, amount: 4_999_950_000_000n, memo: '' });
  await expect(hold(api, player, ['seoul-00', 'seoul-01'])).rejects.toThrow('This costs 400 USDT, and your wallet is 350 USDT short.');
});

test('tokens are taken at the price that the advertiser saw', async () => {
  const inTokens = (api: Api, player: Player, esperadoRaw?: string) =>
    player.ask(api, holdBoards, { slotIds: ['seoul-00', 'seoul-01'], dias: 30, moeda: 'MUZZO', esperadoRaw });
  const unpriced = await openServer({ boards });
  await expect(inTokens(unpriced, await Player.join(unpriced))).rejects.toMatchObject({ code: 'COTACAO_INDISPONIVEL' });

  const priceFeed = await standIn((_, response) => response.end('{"usdt":0.3}'));
  const api = await openServer({ boards, priceFeed });
  const player = await Player.join(api);
  // 334 for the small board, 1000 for the other: each is rounded up by itself.
  const held = await inTokens(api, player, '1334000000');
  expect(held.pagamento).toMatchObject({ valorToken: 1334, valorUsdt: 400, valorRaw: 1_334_000_000n, cotacao: 0.3 });
  expect(await inTokens(api, player, '1300000000')).toMatchObject({ status: 'reservado' });
  await expect(inTokens(api, player, '1200000000')).rejects.toMatchObject({ code: 'COTACAO_MUDOU' });
  expect((await player.ask(api, confirmBoards, { grupoId: held.grupoId, assinatura: await pay(api, player, held) })).status).toBe('pago');
  // Nobody waits with a transfer until the token has become cheap.
  const kept = await inTokens(api, player);
  const clock = later(2 * 3_600_000);
  onTestFinished(() => void clock.mockRestore());
  const late = await player.ask(api, confirmBoards, { grupoId: kept.grupoId, assinatura: await pay(api, player, kept) });
  expect(late.pedidos.map(({ status }) => status)).toEqual(['credito', 'credito']);
});

test.each<[string, (api: Api, player: Player, held: SponsorHold) => Promise<string>]>([
  ['of less', (api, player, held) => pay(api, player, held, { amount: 1n })],
  ['to somebody else', async (api, player, held) => pay(api, player, held, { to: (await Player.join(api)).signer.address })],
  ['in another token', (api, player, held) => pay(api, player, held, { token: api.game.chain!.token })],
])('a transfer %s pays nothing', async (_, cheat) => {
  const api = await openServer({ boards });
  const player = await Player.join(api);
  const held = await hold(api, player);
  const assinatura = await cheat(api, player, held);
  await expect(player.ask(api, confirmBoards, { grupoId: held.grupoId, assinatura })).rejects.toMatchObject({ code: 'PAGAMENTO_RECUSADO' });
  expect((await player.ask(api, confirmBoards, { grupoId: held.grupoId, assinatura: await pay(api, player, held) })).status).toBe('pago');
});
