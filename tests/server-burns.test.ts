// What a player burns for arrives, once, whatever breaks on the way; and nothing arrives that wasn't burned for.
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { claimVehicle, confirmBurn, quoteUpgrade, quoteVehicle, readGarage, readVehicles, type BurnQuote } from '../protocol/burns.ts';
import { CHAIN } from '../protocol/chain.ts';
import { instructionsOf, type Payment } from '../protocol/transactions.ts';
import type { Api } from '../server/api.ts';
import { findBurns, forgetBurns } from '../server/burns/orders.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { openServer, Player } from './server-fixture.ts';

const ENGINE_3 = { piloto: 'luna', niveis: { engine: 3, tires: 0, armor: 0, nitro: 0 } } as const;
const USDT = { mint: CHAIN.USDT_MINT, program: CHAIN.TOKEN_LEGACY, decimals: CHAIN.USDT_DECIMALS } as Payment['token'];

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

const levelsOf = async (player: Player, api: Api): Promise<number[]> => {
  const { luna } = (await player.ask(api, readGarage, {})).garagem;
  return luna ? [luna.engine, luna.tires, luna.armor, luna.nitro] : [];
};

test('a hundred thousand orders that nobody paid hold up nobody', async () => {
  const api = await openServer();
  const many = `insert into burns with recursive orders(n) as (select 1 union all select n + 1 from orders where n < 100000)
    select 'order ' || n, 'wallet ' || (n / 60), 'vehicle', '{}', '1', null, 'over', 1, n, $1 + n from orders`;
  await api.game.database.atomic((query) => query(many, Date.now() + 60_000));
  const times: number[] = [];
  for (let round = 0; round < 5; round++) {
    const begun = performance.now();
    await findBurns.run(api.game);
    times.push(performance.now() - begun);
  }
  // Other tests make the machine slow too.
  expect(Math.min(...times)).toBeLessThan(30);
});

describe.each([
  ['SQLite', async () => undefined],
  ['Postgres', () => postgres.database()],
])('on %s', (_, database) => {
  test('an upgrade counts for a day, and only what is new costs anything', async () => {
    const api = await openServer({ database: await database() });
    const player = await Player.join(api);
    const quote = await player.ask(api, quoteUpgrade, ENGINE_3);
    expect(quote.rawAmount).toBe(750_000_000n);
    const paid = { queimaId: quote.queimaId, assinatura: await player.burn(api, quote) };
    const asked = await Promise.all([1, 2, 3].map(() => player.ask(api, confirmBurn, paid)));
    for (const { piloto, garagem } of asked) {
      expect([piloto, garagem?.engine]).toEqual(['luna', 3]);
      expect(garagem?.restaMs).toBeGreaterThan(86_390_000);
    }

    await expect(player.ask(api, quoteUpgrade, ENGINE_3)).rejects.toThrow('already have these levels');
    const more = await player.ask(api, quoteUpgrade, { piloto: 'luna', niveis: { engine: 1, tires: 2, armor: 0, nitro: 0 } });
    expect(more.rawAmount).toBe(500_000_000n);
    await player.ask(api, confirmBurn, { queimaId: more.queimaId, assinatura: await player.burn(api, more) });
    expect(await levelsOf(player, api)).toEqual([3, 2, 0, 0]);

    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_001);
    await player.signIn(api);
    expect(await levelsOf(player, api)).toEqual([]);
    expect((await player.ask(api, quoteUpgrade, ENGINE_3)).rawAmount).toBe(750_000_000n);
    clock.mockRestore();
  });

  test('a burn whose page never came back arrives by itself', async () => {
    const api = await openServer({ database: await database() });
    const [broken, told, untold] = [await Player.join(api), await Player.join(api), await Player.join(api)];
    const troll = await Player.join(api);
    for (const player of [broken, told, untold]) {
      const quote = await player.ask(api, quoteUpgrade, ENGINE_3);
      await player.burn(api, quote);
      // Whoever reads the chain can repeat a memo.
      await troll.burn(api, quote, { to: player.signer.address, amount: 1n });
    }
    // A fault of ours with one order is no other player's matter.
    await api.game.database.atomic((query) => query(`update burns set details = '?' where wallet = $1`, broken.wallet));
    const reported = vi.spyOn(console, 'error').mockReturnValue();
    // The next quote finds it first, and whoever never asks again is served by the server's own rounds.
    await expect(told.ask(api, quoteUpgrade, ENGINE_3)).rejects.toThrow('already have these levels');
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10_000);
    await Promise.all([findBurns.run(api.game), findBurns.run(api.game)]);
    expect(await levelsOf(untold, api)).toEqual([3, 0, 0, 0]);
    expect(reported).toHaveBeenCalledOnce();
    reported.mockRestore();
    clock.mockRestore();
  });

  test('whoever asks for quotes without end keeps no other burn waiting', async () => {
    const api = await openServer({ database: await database() });
    const [crowd, player] = [await Player.join(api), await Player.join(api)];
    let recusada: string | undefined;
    for (let times = 0; times < 60; times++) recusada = (await crowd.ask(api, quoteUpgrade, { ...ENGINE_3, recusada })).queimaId;
    await expect(crowd.ask(api, quoteUpgrade, { ...ENGINE_3, recusada })).rejects.toThrow('too often without paying');
    const overdue = `insert into burns with recursive orders(n) as (select 1 union all select n + 1 from orders where n < 2000)
      select 'order ' || n, $1, 'upgrade', '{}', '1', null, 'open', 1, n, n from orders`;
    await api.game.database.atomic((query) => query(overdue, crowd.wallet));
    await player.burn(api, await player.ask(api, quoteUpgrade, ENGINE_3));
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 10_000);
    await findBurns.run(api.game);
    expect(await levelsOf(player, api)).toEqual([3, 0, 0, 0]);
    clock.mockRestore();
  });

  test('an order needs its price, and what nobody pays is looked for ever less, and forgotten', async () => {
    const api = await openServer({ database: await database() });
    const player = await Player.join(api);
    const orders: BurnQuote[] = [];
    for (let times = 0; times < 30; times++) {
      orders.push(await player.ask(api, quoteUpgrade, { ...ENGINE_3, recusada: orders.at(-1)?.queimaId }));
    }
    await player.burn(api, orders[0]!);
    const open = async () => (await api.game.database.read(`select id from burns where state <> 'done'`)).length;
    const clock = vi.spyOn(Date, 'now');
    onTestFinished(() => void clock.mockRestore());
    const pass = async (hours: number): Promise<void> => {
      clock.mockReturnValue(Date.now() + hours * 3_600_000);
      await player.signIn(api);
      await findBurns.run(api.game);
      await forgetBurns.run(api.game);
    };
    await pass(0.1);
    expect(await api.game.database.read('select id from burns where look_at > $1', Date.now())).toHaveLength(20);
    // The oldest was burned for after all.
    await pass(25);
    await pass(1);
    expect([await levelsOf(player, api), await open()]).toEqual([[3, 0, 0, 0], 29]);
    await pass(170);
    expect(await open()).toBe(0);

    await player.pay(api, { token: api.game.chain!.token, from: player.signer, amount: 4_999_000_000_000n, memo: '' });
    await expect(player.ask(api, quoteUpgrade, ENGINE_3)).rejects.toThrow('This costs 750 $MUZZO, and your wallet is 500 $MUZZO short.');
  });

  test('nobody burns twice for one thing', async () => {
    const api = await openServer({ database: await database() });
    const player = await Player.join(api);
    const first = await player.ask(api, quoteUpgrade, { ...ENGINE_3, pedido: 'press 1' });
    expect(await player.ask(api, quoteUpgrade, { ...ENGINE_3, pedido: 'press 1' })).toEqual(first);
    const again = (changes = {}) => player.ask(api, quoteUpgrade, { ...ENGINE_3, pedido: 'press 2', ...changes });
    await expect(again()).rejects.toMatchObject({ code: 'PAGAMENTO_NAO_CONFIRMADO' });
    const second = await again({ recusada: first.queimaId });
    await expect(again({ pedido: 'press 1' })).rejects.toMatchObject({ code: 'PAGAMENTO_NAO_CONFIRMADO' });

    // The wallet said no and burned all the same: it is delivered, and the second one, long out of date, not waited for.
    await player.burn(api, first);
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 120_000);
    const lost = { queimaId: second.queimaId };
    await expect(player.ask(api, confirmBurn, lost)).rejects.toMatchObject({ code: 'QUEIMA_EXPIRADA' });
    await findBurns.run(api.game);
    expect(await levelsOf(player, api)).toEqual([3, 0, 0, 0]);
    clock.mockRestore();
  });

  test('the first car is free, the next one costs a burn', async () => {
    const api = await openServer({ database: await database() });
    const player = await Player.join(api);
    const claim = (piloto: 'luna' | 'mev') => player.ask(api, claimVehicle, { piloto });
    const [one, other] = await Promise.allSettled([claim('luna'), claim('mev')]);
    expect([one.status, other.status].toSorted()).toEqual(['fulfilled', 'rejected']);
    await player.ask(api, claimVehicle, { piloto: one.status === 'fulfilled' ? 'luna' : 'mev' });
    const quote = await player.ask(api, quoteVehicle, { piloto: 'ronin' });
    expect(quote.rawAmount).toBe(5_000_000_000n);
    await player.ask(api, confirmBurn, { queimaId: quote.queimaId, assinatura: await player.burn(api, quote) });
    const { itens, gratisDisponivel } = await player.ask(api, readVehicles, { wallet: player.wallet });
    expect([Object.keys(itens).length, itens['ronin'], gratisDisponivel]).toEqual([2, true, false]);
    await expect(player.ask(api, quoteVehicle, { piloto: 'ronin' })).rejects.toThrow('yours already');
  });
});

describe('a payment is refused', () => {
  const NOT_IT = 'This is not the payment that was asked for.';
  test.each<[string, (game: { api: Api; player: Player; other: Player; wanted: Payment }) => Promise<string>, string]>([
    ['in another token', ({ api, player, wanted }) => player.pay(api, { ...wanted, token: USDT }), NOT_IT],
    ['of less', ({ api, player, wanted }) => player.pay(api, { ...wanted, amount: wanted.amount - 1n }), NOT_IT],
    ['of more', ({ api, player, wanted }) => player.pay(api, { ...wanted, amount: wanted.amount + 1n }), NOT_IT],
    ['to somebody', ({ api, player, other, wanted }) => player.pay(api, { ...wanted, to: other.signer.address }), NOT_IT],
    ['for another order', ({ api, player, wanted }) => player.pay(api, { ...wanted, memo: 'another' }), NOT_IT],
    ['by another wallet', ({ api, other, wanted }) => other.pay(api, { ...wanted, from: other.signer }), NOT_IT],
    ['without a memo', ({ api, player, wanted }) => player.pay(api, { ...wanted, memo: '' }), NOT_IT],
    [
      'for two orders at once',
      async ({ api, player, wanted }) =>
        player.send(api, [...(await instructionsOf(wanted)), ...(await instructionsOf({ ...wanted, memo: 'another' }))]),
      NOT_IT,
    ],
    [
      'in two halves',
      async ({ api, player, wanted }) => {
        const half = await instructionsOf({ ...wanted, amount: wanted.amount / 2n });
        return player.send(api, [half[0]!, ...half]);
      },
      NOT_IT,
    ],
    [
      'that failed',
      async ({ api, player, wanted }) => player.send(api, await instructionsOf({ ...wanted, amount: 10n ** 18n }), true),
      'The payment failed, nothing was taken.',
    ],
    [
      'spent on an earlier order',
      async ({ api, player, wanted }) => {
        const signature = await player.pay(api, wanted);
        await player.ask(api, confirmBurn, { queimaId: wanted.memo, assinatura: signature });
        wanted.memo = (await player.ask(api, quoteUpgrade, { ...ENGINE_3, piloto: 'mev' })).queimaId;
        return signature;
      },
      NOT_IT,
    ],
  ])('%s', async (_, cheat, message) => {
    const api = await openServer();
    const [player, other] = [await Player.join(api), await Player.join(api)];
    const { rawAmount: amount, memo } = await player.ask(api, quoteUpgrade, ENGINE_3);
    const wanted: Payment = { token: api.game.chain!.token, from: player.signer, amount, memo };
    const assinatura = await cheat({ api, player, other, wanted });
    const before = await levelsOf(player, api);
    await expect(player.ask(api, confirmBurn, { queimaId: wanted.memo, assinatura })).rejects.toThrow(message);
    expect(await levelsOf(player, api)).toEqual(before);
    await expect(other.ask(api, confirmBurn, { queimaId: wanted.memo, assinatura })).rejects.toThrow('There is no such burn.');
  });

  test('that was never sent, but only once it can not come any more', async () => {
    const api = await openServer();
    const player = await Player.join(api);
    const { queimaId } = await player.ask(api, quoteUpgrade, ENGINE_3);
    const ask = () => player.ask(api, confirmBurn, { queimaId, assinatura: '5'.repeat(87) });
    await expect(ask()).rejects.toMatchObject({ code: 'PAGAMENTO_NAO_CONFIRMADO' });
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 120_000);
    await expect(ask()).rejects.toMatchObject({ code: 'QUEIMA_EXPIRADA' });
    clock.mockRestore();
  });

  test.each([
    ['had left before brings what it was for', 0, 5],
    ['was kept until then brings as many as were paid for', 1, 1],
  ])('at the old price, once the levels that it built on have run out: asked again, it costs more, and one that %s', async (_, hours, level) => {
    const api = await openServer();
    const player = await Player.join(api);
    const buy = (engine: number) => player.ask(api, quoteUpgrade, { piloto: 'luna', niveis: { engine, tires: 0, armor: 0, nitro: 0 }, pedido: `press ${engine}` });
    const four = await buy(4);
    await player.ask(api, confirmBurn, { queimaId: four.queimaId, assinatura: await player.burn(api, four) });
    const cheap = await buy(5);
    expect([cheap.rawAmount, await buy(5)]).toEqual([250_000_000n, cheap]);
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + (24 + hours) * 60 * 60_000 + 1);
    onTestFinished(() => void clock.mockRestore());
    await player.signIn(api);
    const dear = await buy(5);
    expect([dear.rawAmount, dear.queimaId === cheap.queimaId]).toEqual([1_250_000_000n, false]);
    const late = { queimaId: cheap.queimaId, assinatura: await player.burn(api, cheap) };
    expect((await player.ask(api, confirmBurn, late)).garagem?.engine).toBe(level);
  });

  test('that was made days after its quote: the price may be another by now', async () => {
    const api = await openServer();
    const player = await Player.join(api);
    const buy = async (engine: number) => {
      const quote = await player.ask(api, quoteUpgrade, { piloto: 'luna', niveis: { engine, tires: 0, armor: 0, nitro: 0 } });
      return { quote, pay: async () => player.ask(api, confirmBurn, { queimaId: quote.queimaId, assinatura: await player.burn(api, quote) }) };
    };
    await (await buy(4)).pay();
    const fifth = await buy(5);
    expect(fifth.quote.rawAmount).toBe(250_000_000n);
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 25 * 60 * 60_000);
    await findBurns.run(api.game);
    await player.signIn(api);
    await expect(fifth.pay()).rejects.toMatchObject({ code: 'QUEIMA_EXPIRADA' });
    expect(await levelsOf(player, api)).toEqual([]);
    clock.mockRestore();
  });
});
