// Answers of a wallet's app, on their way from one browser to another.
import { expect, test, vi } from 'vitest';
import { leaveReply, takeReply } from '../protocol/relay.ts';
import { openServer, Player } from './server-fixture.ts';

const ID = '7xKXtg2CW87d97TXJSDpbD';
const MINUTE = 60_000;

async function open() {
  const api = await openServer();
  const player = await Player.join(api);
  player.token = '';
  const leave = (id: string, q: string) => player.ask(api, leaveReply, { id, q });
  const take = async (id: string) => (await player.ask(api, takeReply, { id })).q;
  return { leave, take };
}

test('an answer is handed out once, whoever asks at the same time', async () => {
  const { leave, take } = await open();
  expect(await take(ID)).toBeUndefined();
  await leave(ID, 'data=first');
  await leave(ID, 'data=second&nonce=7');
  await leave('1'.repeat(16), 'data=other');
  const taken = await Promise.all(Array.from({ length: 5 }, () => take(ID)));
  expect(taken.filter(Boolean)).toEqual(['data=second&nonce=7']);
  expect(await take('1'.repeat(16))).toBe('data=other');
});

test.each([[9.9, 'data=late'], [10.1, undefined]])('after %s minutes it is %s', async (minutes, found) => {
  const { leave, take } = await open();
  await leave(ID, 'data=late');
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * MINUTE);
  expect(await take(ID)).toBe(found);
  vi.restoreAllMocks();
});

test.each([
  ['an id that is too short', '1'.repeat(15), 'data=1'],
  ['one that is too long', '1'.repeat(41), 'data=1'],
  ['one with other letters', `${'1'.repeat(15)}0`, 'data=1'],
  ['an answer without end', ID, 'x'.repeat(12_001)],
  ['no answer', ID, ''],
])('refuses %s', async (_, id, q) => {
  const { leave } = await open();
  await expect(leave(id, q)).rejects.toMatchObject({ code: 'BAD_REQUEST' });
});
