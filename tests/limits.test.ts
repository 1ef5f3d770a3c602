// Nobody slows the others: how much an address and a wallet may ask for, and what a line may say.
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Hono } from 'hono';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { readProfile } from '../protocol/profile.ts';
import { leaveReply, takeReply } from '../protocol/relay.ts';
import { checkSession } from '../protocol/session.ts';
import type { Api } from '../server/api.ts';
import { relay } from '../server/chain/node.ts';
import { listen } from '../server/lines.ts';
import { visitorOf } from '../server/visitor.ts';
import { openServer, pass, Player } from './server-fixture.ts';
import { standIn } from './stand-in.ts';

afterEach(() => vi.restoreAllMocks());

test.each<[string, number, string, string]>([
  ['203.0.113.7', 0, '', '203.0.113.7'],
  ['::ffff:203.0.113.7', 0, '', '203.0.113.7'],
  ['2001:db8:0:7:1:2:3:4', 0, '', '2001:db8:0:7'],
  ['2001:db8::7:1:2:3:4', 0, '', '2001:db8:0:7'],
  ['2001:db8::9', 0, '', '2001:db8:0:0'],
  ['::1', 0, '', '0:0:0:0'],
  ['10.0.0.1', 0, '203.0.113.7', '10.0.0.1'],
  ['10.0.0.1', 1, '1.1.1.1, 203.0.113.7', '203.0.113.7'],
  ['10.0.0.1', 1, '203.0.113.7:50312', '203.0.113.7'],
  ['10.0.0.1', 2, '1.1.1.1, 2001:db8:0:7::1, 10.0.0.2', '2001:db8:0:7'],
  ['10.0.0.1', 1, '', '10.0.0.1'],
])('%s behind %i believed proxies that name "%s" counts as %s', (remoteAddress, proxies, named, visitor) => {
  expect(visitorOf({ headers: { 'x-forwarded-for': named }, socket: { remoteAddress } } as never, proxies)).toBe(visitor);
});

/** Asks as somebody at that address does. */
const from = (api: Api, remoteAddress: string): Api => ({
  ...api,
  fetch: (request) => (api.fetch as Hono['fetch'])(request, { incoming: { headers: {}, socket: { remoteAddress } } }),
});

test('beyond its share an address, and a wallet, is told to try later; all others are answered', async () => {
  const api = await openServer();
  const [greedy, other] = [await Player.join(api), await Player.join(api)];
  const ask = async (player: Player, address: string, times: number): Promise<string[]> => {
    const asked = Array.from({ length: times }, () => player.ask(from(api, address), checkSession, {}).then(() => 'answered', ({ code }) => code));
    return [...new Set(await Promise.all(asked))];
  };
  pass(10_000);
  expect(await ask(greedy, '1.1.1.1', 200)).toEqual(['answered']);
  expect(await ask(greedy, '2.2.2.2', 1)).toEqual(['TOO_MANY']);
  expect(await ask(other, '1.1.1.1', 100)).toEqual(['answered']);

  const stranger = await Player.join(api);
  stranger.token = '';
  const read = (address: string) => stranger.ask(from(api, address), readProfile, { wallet: stranger.wallet });
  for (let i = 300; i < 4000; i++) await read('1.1.1.1');
  await expect(read('1.1.1.1')).rejects.toMatchObject({ code: 'TOO_MANY' });
  await read('3.3.3.3');
  pass(10_000);
  await read('1.1.1.1');
  expect(await ask(greedy, '1.1.1.1', 1)).toEqual(['answered']);
});

test('of an address 200 questions reach the node, and all pages share its blocks for a second', async () => {
  const asked: Record<string, number> = {};
  const node = await standIn(async (request, response) => {
    const { id, method } = JSON.parse((await request.toArray()).join(''));
    asked[method] = (asked[method] ?? 0) + 1;
    response.end(JSON.stringify({ jsonrpc: '2.0', id, result: asked[method] }));
  });
  const answer = relay(node);
  const ask = (method: string, visitor = 'greedy', params: unknown[] = []) => answer({ id: 7, method, params }, visitor);

  const balances = await Promise.all(Array.from({ length: 201 }, () => ask('getBalance')));
  expect(balances.filter((one) => 'result' in Object(one))).toHaveLength(200);
  expect(balances.at(-1)).toEqual({ jsonrpc: '2.0', id: 7, error: { code: -32005, message: 'The chain is busy. Try again in a moment.' } });
  expect(await ask('getBalance', 'other')).toHaveProperty('result', 201);
  for (const params of [[], [{ commitment: 'finalized' }], [{ commitment: 'finalized', minContextSlot: Math.random() }]]) {
    expect(await ask('getLatestBlockhash', 'greedy', params)).toEqual({ jsonrpc: '2.0', id: 7, result: 1 });
  }
  pass(1000);
  expect(await ask('getLatestBlockhash')).toHaveProperty('result', 2);
});

test('a flood of answers in the mail drop is refused, and washes away the oldest alone', async () => {
  const api = await openServer();
  const phone = await Player.join(api);
  phone.token = '';
  const nameOf = (number: number): string => String(number).replaceAll('0', 'o').padStart(16, 'z');
  const leave = (number: number, address: string) => phone.ask(from(api, address), leaveReply, { id: nameOf(number), q: 'x'.repeat(12_000) });
  const take = async (number: number) => (await phone.ask(api, takeReply, { id: nameOf(number) })).q;
  // 17 addresses leave 102 MB.
  for (let i = 0; i < 8500; i++) await leave(i, `10.0.0.${Math.floor(i / 500)}`);
  await expect(leave(8500, '10.0.0.0')).rejects.toMatchObject({ code: 'TOO_MANY' });
  const { read } = api.game.database;
  expect(await read('select sum(length(q)) as bytes from wallet_replies')).toEqual([{ bytes: 100_008_000 }]);
  expect([await take(0), await take(165), (await take(166))?.length]).toEqual([undefined, undefined, 12_000]);
});

test.each<[string, number, boolean, boolean, number]>([
  ['a stranger who never stops', 21, false, false, 0],
  ['a stranger who is silent', 0, false, false, 10_000],
  ['a player after a pause of the line', 5000, true, true, 10_000],
  ['a player who floods', 5001, true, false, 0],
])('%s says %i things: known %s, stays %s', async (_, messages, known, stays, time) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const server = createServer().listen(0);
  let heard = 0;
  const sockets = listen(server, {
    game: { key: 'ours' },
    mayCall: () => true,
    welcome(_path: string, guest: { admit(): void }) {
      if (known) guest.admit();
      return { hear: () => void heard++, gone: () => undefined };
    },
  } as never);
  onTestFinished(() => {
    for (const client of sockets.clients) client.terminate();
    server.close();
  });
  await once(server, 'listening');
  const line = new WebSocket(`ws://localhost:${(server.address() as AddressInfo).port}/ws/mesa`);
  let closed = false;
  line.on('close', () => (closed = true)).on('error', () => undefined);
  await once(line, 'open');
  for (let i = 0; i < messages; i++) line.send('{"t":"ping","n":1}');
  if (stays) await vi.waitFor(() => expect(heard).toBe(messages));
  vi.advanceTimersByTime(time);
  if (stays) {
    line.ping();
    await once(line, 'pong');
    expect(closed).toBe(false);
  } else await vi.waitFor(() => expect(closed).toBe(true));
});
