// A race against the computer for an entry: paid once, raced once, and won only where the server sees it.
import { address } from '@solana/kit';
import { expect, test, vi } from 'vitest';
import { orderEntry, settleRace, startEntry } from '../protocol/solo.ts';
import type { Reply } from '../protocol/call.ts';
import type { Api } from '../server/api.ts';
import { solo } from '../server/solo/solo.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { drive, openServer, pass, Player } from './server-fixture.ts';

/** Raised to twice the entry of its mode, and the pot with it. */
const WANTED = { game: 'znk', stage: 'sao-paulo', mode: 'grandprix', bet: 20_000_000_000 } as const;

function pay(api: Api, player: Player, order: Reply<typeof orderEntry>): Promise<string> {
  const { token, treasury } = api.game.chain!;
  const memo = JSON.stringify({ ...order, paga: undefined });
  return player.pay(api, { token, from: player.signer, to: address(treasury), amount: BigInt(order.bet), memo });
}

test('an entry is one race and one prize', async () => {
  const api = await openServer();
  const player = await Player.join(api);
  await expect(player.ask(api, orderEntry, { ...WANTED, bet: 1 })).rejects.toThrow('no such race');
  await expect(player.ask(api, orderEntry, { ...WANTED, stage: 'nowhere' })).rejects.toThrow('no such race');
  const order = await player.ask(api, orderEntry, { ...WANTED, pedido: 'press 1' });
  expect(await player.ask(api, orderEntry, { ...WANTED, pedido: 'press 1' })).toEqual(order);
  await expect(player.ask(api, startEntry, { id: order.id, piloto: 'luna' })).rejects.toThrow('not paid');
  const assinatura = await pay(api, player, order);

  // The page never heard of the payment; the next press finds it, whatever is chosen by then.
  const found = await player.ask(api, orderEntry, { ...WANTED, mode: 'duel', pedido: 'press 2' });
  expect(found).toEqual({ ...order, paga: true });
  const issued = await player.ask(api, startEntry, { id: order.id, piloto: 'luna', assinatura });
  expect(await player.ask(api, startEntry, { id: order.id, piloto: 'luna' })).toEqual(issued);
  expect((await player.ask(api, orderEntry, { ...WANTED, pedido: 'press 3' })).paga).toBe(false);

  const { log, place } = drive(issued);
  const won = [79_800_000_000, 22_800_000_000, 11_400_000_000][place - 1] ?? 0;
  const settle = (result: object) => player.ask(api, settleRace, { address: null, result: { prize: '39900000000', raceRef: assinatura, ...result } });
  // Whatever a browser says by itself stays a claim.
  expect(await settle({})).toMatchObject({ paid: 0, pending: 39_900_000_000 });
  expect(await settle({ raceId: order.id, log })).toMatchObject({ paid: 0, pending: 39_900_000_000 });
  const { raceId } = issued;
  pass(-10_000);
  await expect(settle({ raceId, log })).rejects.toMatchObject({ code: 'NOT_YET' });
  pass(10_000);
  expect(await Promise.all([settle({ raceId, log }), settle({ raceId, log })])).toEqual([{ paid: won }, { paid: won }]);
  const owed = await api.game.database.read('select wallet, amount from payouts');
  expect(owed).toEqual(won ? [{ wallet: player.wallet, amount: String(won) }] : []);

  // As long as a page insists on its answer, it gets the race that was paid for.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 12 * 60_000);
  expect(await player.ask(api, startEntry, { id: order.id, piloto: 'luna' })).toEqual(issued);
  clock.mockReturnValue(Date.now() + 4 * 60_000);
  await expect(player.ask(api, startEntry, { id: order.id, piloto: 'luna' })).rejects.toThrow('used in a race');
  vi.restoreAllMocks();
});

test('no payment wins twice, and no race that was refused', async () => {
  const api = await openServer();
  const player = await Player.join(api);
  for (const ref of ['\u0001'.repeat(44), 'no name', 'x'.repeat(45)]) {
    await expect(player.ask(api, orderEntry, { ...WANTED, ref })).rejects.toThrow('Something is wrong with "ref"');
  }
  const order = await player.ask(api, orderEntry, { ...WANTED, ref: player.wallet });
  const assinatura = await pay(api, player, order);
  const race = await player.ask(api, startEntry, { id: order.id, piloto: 'luna', assinatura });
  const settle = ({ raceId }: typeof race, log: RaceLog) => player.ask(api, settleRace, { result: { prize: 1, raceId, log } });
  const { log } = drive(race);
  for (const sent of [{ ...log, h: { ...log.h, seed: 1 } }, log]) {
    expect(await settle(race, sent)).toMatchObject({ paid: 0, reason: 'This is not the race that the server started for you.' });
  }

  // Once a memo could be so long that the entry's number fell off its end.
  const next = await player.ask(api, orderEntry, WANTED);
  const meta = 'update solo_entries set meta = (select meta from solo_entries where id = $1) where id = $2';
  await api.game.database.atomic((query) => query(meta, order.id, next.id));
  const again = await player.ask(api, startEntry, { id: next.id, piloto: 'luna', assinatura });
  expect(await settle(again, drive(again).log)).toMatchObject({ paid: 0, reason: 'This entry is not paid.' });
  expect(await api.game.database.read('select * from payouts')).toEqual([]);
});

test('where the token is real no entry is sold', async () => {
  const api = await openServer();
  const player = await Player.join(api);
  Object.assign(api.game.chain!, { test: false });
  await expect(player.ask(api, orderEntry, WANTED)).rejects.toThrow('no such race');
});

test('a wallet that was asked twice gets one entry back', async () => {
  const api = await openServer();
  const player = await Player.join(api);
  const order = await player.ask(api, orderEntry, { ...WANTED, pedido: 'press 1' });
  await expect(player.ask(api, orderEntry, { ...WANTED, pedido: 'press 2' })).rejects.toMatchObject({ code: 'PAGAMENTO_NAO_CONFIRMADO' });
  // The wallet said no, and paid all the same, twice.
  await player.ask(api, orderEntry, { ...WANTED, pedido: 'press 3', recusada: order.id });
  await pay(api, player, order);
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 6000);
  await pay(api, player, order);
  for (const time of [0, 60_000, 300_000]) {
    later.mockReturnValue(Date.now() + time);
    await solo.jobs![0]!.run(api.game);
  }
  expect(await player.ask(api, orderEntry, { ...WANTED, pedido: 'press 4' })).toMatchObject({ id: order.id, paga: true });
  expect(await api.game.database.read('select wallet, amount from payouts')).toEqual([{ wallet: player.wallet, amount: String(WANTED.bet) }]);
  vi.restoreAllMocks();
});
