// Nobody slows the others: how much an address and a wallet may ask for, and what a line may say.
import { EventEmitter, once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Hono } from 'hono';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { confirmBurn, quoteVehicle } from '../protocol/burns.ts';
import type { Call } from '../protocol/call.ts';
import { createProfile, readProfile, savePhoto } from '../protocol/profile.ts';
import { sendLeadRace } from '../protocol/ranked.ts';
import { leaveReply, takeReply } from '../protocol/relay.ts';
import { checkSession, openSignIn } from '../protocol/session.ts';
import { saveArt } from '../protocol/sponsors.ts';
import { takeSeat } from '../protocol/tables.ts';
import type { Api } from '../server/api.ts';
import { BUSY, relay } from '../server/chain/node.ts';
import { limitLines, listen } from '../server/lines.ts';
import { PHOTOS } from '../server/profiles/face.ts';
import { amongHome, inTurn } from '../server/turns.ts';
import { atMost, visitorOf } from '../server/visitor.ts';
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

test('once the log says that all players may have the address of a proxy', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const api = await openServer();
  for (const address of ['203.0.113.7', '::1', 'fd00::7']) {
    for (let n = 0; n <= 4000; n++) await from(api, address).fetch(new Request('http://game.test/api/nothing'));
    expect(log.mock.calls).toEqual(address === '203.0.113.7' ? [] : [[expect.stringContaining('PROXIES must be larger')]]);
  }
});

test.each<[string, Call, number, number]>([
  ['sign-ins, each of which is written', openSignIn, 1500, 10_000],
  ['seats, for which the node is asked', takeSeat, 100, 10_000],
  ['prices, too', quoteVehicle, 100, 10_000],
  ['payments that are looked for', confirmBurn, 200, 10_000],
  ['photos, which stay', savePhoto, 500, 10 * 60_000],
])('one address has its share of %s', async (_, call, most, span) => {
  const api = await openServer();
  pass(span);
  const players = await Promise.all(Array.from({ length: most / 100 + 1 }, () => Player.join(api)));
  const sent = call === savePhoto ? { foto: 'none' } : {};
  const ask = (player: Player, address: string): Promise<string> => player.ask(from(api, address), call, sent).then(() => '', ({ code }) => code);
  for (let n = 0; n < most; n++) {
    // Longer than the share of all calls counts.
    if (span > 10_000 && n % 100 === 0) pass(10_000);
    expect(await ask(players[Math.floor(n / 100)]!, '1.1.1.1')).toBe('BAD_REQUEST');
  }
  expect([await ask(players.at(-1)!, '1.1.1.1'), await ask(players.at(-1)!, '2.2.2.2')]).toEqual(['TOO_MANY', 'BAD_REQUEST']);
});

test('a home may take 500 names, each counted once however often it is written', async () => {
  const api = await openServer();
  const { atomic } = api.game.database;
  // As when another server gets in between.
  const again: typeof atomic = (work) => atomic(async (query) => {
    await query('savepoint first');
    await work(query);
    await query('rollback to first');
    return work(query);
  });
  pass(10_000);
  const players = await Promise.all(Array.from({ length: 501 }, () => Player.join(api)));
  Object.assign(api.game.database, { atomic: again });
  const name = (player: Player, n: number) => player.ask(from(api, `2001:db8:0:40${n % 10}::1`), createProfile, { nick: `pupil${n}`, pais: 'BR' }).then(() => '', ({ code }) => code);
  expect((await Promise.all(players.map(name))).filter(Boolean)).toEqual(['TOO_MANY']);
});

test('a home with 256 IPv6 networks has ten shares, and a clock that is put back begins a new count', () => {
  const may = atMost(5, 10_000);
  const admitted = (home: string, each: number): number => {
    const networks = Array.from({ length: 256 }, (_, network) => `${home}${network.toString(16).padStart(2, '0')}`.replace(/:0+(?=\w)/, ':'));
    return networks.flatMap((network) => Array.from({ length: each }, () => may(network))).filter(Boolean).length;
  };
  // Who asks too much uses up no share but his own.
  expect(Array.from({ length: 100 }, () => may('2001:db8:0:ab01')).filter(Boolean)).toHaveLength(5);
  expect([admitted('2001:db8:0:ab', 6), admitted('2001:db8:0:', 6), may('203.0.113.7')]).toEqual([45, 50, true]);
  pass(-60 * 60_000);
  expect(may('2001:db8:0:ab01')).toBe(true);
});

test('whoever asks for a thousand things at once keeps neither others waiting nor a race', async () => {
  const done: string[] = [];
  const work = (name: string) => () => {
    for (const end = performance.now() + 0.1; performance.now() < end; );
    done.push(name);
  };
  for (let i = 0; i < 1000; i++) inTurn('greedy', work('greedy'));
  inTurn('other', work('other'));
  setTimeout(() => done.push('tick'), 10);
  await vi.waitFor(() => expect(done).toHaveLength(1002));
  expect(done.indexOf('other')).toBe(1);
  expect(done.indexOf('tick')).toBeLessThan(500);
});

test('a home has twenty answers under way, and those that nobody gives keep no others from it for long', async () => {
  const silent = vi.fn(() => new Promise(() => {}));
  for (let n = 0; n < 30; n++) void amongHome('home', silent);
  const late = amongHome('home', async () => 'answered');
  expect([await amongHome('other', async () => 'answered'), silent.mock.calls.length]).toEqual(['answered', 20]);
  expect(await late).toBe('answered');
});

test.each([
  ['sessions', checkSession.path, '2001:db8:1:ab'],
  ['photos', `${PHOTOS}x`, '2001:db8:1:cd'],
])('of the %s that a home asks for, twenty reach the database at a time', async (_, path, home) => {
  const api = await openServer();
  const read = vi.fn(() => new Promise(() => {}));
  Object.assign(api.game.database, { read });
  const ask = (address: string) => from(api, address).fetch(new Request(`http://game.test${path}`, { headers: { authorization: 'Bearer x' } }));
  for (let n = 10; n < 40; n++) void ask(`${home}${n}::1`);
  await expect.poll(() => read.mock.calls.length).toBeGreaterThanOrEqual(20);
  void ask('203.0.113.7');
  await new Promise(setImmediate);
  expect(read).toBeCalledTimes(21);
});

/** A server's lines, of which it has room for so many. */
function lineUp(room?: number) {
  const server = new EventEmitter();
  limitLines(server as never, room);
  return (remoteAddress: string) => {
    const line = Object.assign(new EventEmitter(), { remoteAddress, destroy: vi.fn(() => void setImmediate(() => line.emit('close'))) });
    server.emit('connection', line);
    return line;
  };
}

test('an address has 2,000 open lines', () => {
  const open = lineUp();
  const lines = Array.from({ length: 2001 }, () => open('1.1.1.1'));
  expect(lines.map(({ destroy }) => destroy.mock.calls.length).lastIndexOf(0)).toBe(1999);
  expect(open('2.2.2.2').destroy).not.toBeCalled();
  lines[0]!.emit('close');
  expect([open('1.1.1.1'), open('1.1.1.1')].map(({ destroy }) => destroy.mock.calls.length)).toEqual([0, 1]);
});

test('whoever takes all lines, from several addresses or a home with many, keeps nobody out', async () => {
  const open = lineUp(1000);
  const players = Array.from({ length: 7 }, () => open('198.51.100.1'));
  const greedy = Array.from({ length: 1500 }, (_, n) => open(`203.0.113.${n % 5}`));
  greedy.push(...Array.from({ length: 1500 }, (_, n) => open(`2001:db8:0:${(16 + (n % 200)).toString(16)}::1`)));
  players.push(...Array.from({ length: 7 }, () => open('198.51.100.2')));
  expect([players, greedy].map((lines) => lines.filter(({ destroy }) => !destroy.mock.calls.length).length)).toEqual([14, 986]);
});

test.each<[string, Call, number, number]>([
  ['a call', openSignIn, 20_000, 30_000],
  ['the longest race', sendLeadRace, 120_000, 60_000],
  ["an advertiser's picture", saveArt, 1_400_000, 180_000],
])('%s may bring so much, in so much time', async (_, { path }, most, patience) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const api = await openServer();
  const { token } = await Player.join(api);
  const send = async (bytes: number, ends: boolean): Promise<number> => {
    const body = new ReadableStream({
      start(controller) {
        controller.enqueue(Buffer.alloc(bytes, ' '));
        if (ends) controller.close();
      },
    });
    const headers = { authorization: `Bearer ${token}` };
    return (await api.fetch(new Request(`http://game.test${path}`, { method: 'POST', headers, body, duplex: 'half' } as RequestInit))).status;
  };
  expect([await send(most, true), await send(most + 1, true)]).toEqual([400, 413]);
  let answer = 0;
  void send(most, false).then((status) => (answer = status));
  for (const [time, status] of [[patience - 1, 0], [1, 503]] as const) {
    await new Promise(setImmediate);
    vi.advanceTimersByTime(time);
    await new Promise(setImmediate);
    expect(answer).toBe(status);
  }
  // All that is on its way from one address stays below 50 MB.
  for (let room = 50_000_000 - most; room >= 0; room -= most) void send(1, false);
  await new Promise(setImmediate);
  expect(await send(1, true)).toBe(429);
  vi.advanceTimersByTime(patience);
});

test('of an address 500 questions reach the node, and all pages share its blocks for a second', async () => {
  const asked: Record<string, number> = {};
  const node = await standIn(async (request, response) => {
    const { id, method } = JSON.parse((await request.toArray()).join(''));
    asked[method] = (asked[method] ?? 0) + 1;
    response.end(JSON.stringify({ jsonrpc: '2.0', id, result: asked[method] }));
  });
  const answer = relay(node);
  const ask = (method: string, visitor = 'greedy', params: unknown[] = []) => answer({ id: 7, method, params }, visitor);

  const balances = await Promise.all(Array.from({ length: 501 }, () => ask('getBalance')));
  expect(balances.filter((one) => 'result' in Object(one))).toHaveLength(500);
  expect(balances.at(-1)).toEqual({ jsonrpc: '2.0', id: 7, error: { code: -32005, message: 'The chain is busy. Try again in a moment.' } });
  expect(await ask('getBalance', 'other')).toHaveProperty('result', 501);
  for (const params of [[], [{ commitment: 'finalized' }], [{ commitment: 'finalized', minContextSlot: Math.random() }]]) {
    expect(await ask('getLatestBlockhash', 'greedy', params)).toEqual({ jsonrpc: '2.0', id: 7, result: 1 });
  }
  for (const [number, time] of [1000, -60 * 60_000].entries()) {
    pass(time);
    expect(await ask('getLatestBlockhash')).toHaveProperty('result', number + 2);
  }
});

test('a home has 5 MB of long answers in ten seconds, and short ones all the same', async () => {
  const node = await standIn(async (request, response) => {
    const { id, params } = JSON.parse((await request.toArray()).join(''));
    response.end(JSON.stringify({ jsonrpc: '2.0', id, result: 'x'.repeat(params[0]) }));
  });
  const answer = relay(node);
  const read = async (bytes: number, visitor = '2001:db8:0:ab00'): Promise<boolean> => {
    const { result, error } = Object(await answer({ id: 7, method: 'getTokenAccountsByOwner', params: [bytes] }, visitor));
    // Its page asks again by itself.
    expect(error).toBe(result ? undefined : BUSY);
    return Boolean(result);
  };
  for (let network = 1; network <= 5; network++) expect(await read(950_000, `2001:db8:0:ab0${network}`)).toBe(true);
  expect([await read(950_000), await read(10_000), await read(950_000, '203.0.113.7')]).toEqual([false, true, true]);
  pass(10_000);
  expect([await read(50_000_000), await read(950_000, '203.0.113.7')]).toEqual([false, true]);
});

test('a flood of answers in the mail drop is refused, and washes away the oldest alone', async () => {
  const api = await openServer();
  const phone = await Player.join(api);
  phone.token = '';
  const nameOf = (number: number): string => String(number).replaceAll('0', 'o').padStart(16, 'z');
  const leave = (number: number, address: string) => phone.ask(from(api, address), leaveReply, { id: nameOf(number), q: 'x'.repeat(12_000) });
  const take = async (number: number) => (await phone.ask(api, takeReply, { id: nameOf(number) })).q;
  // 17 homes leave 102 MB, each from all of its networks.
  const networkOf = (number: number): string => `2001:db8:0:${16 + Math.floor(number / 500)}${10 + (number % 50)}::1`;
  for (let i = 0; i < 8500; i++) await leave(i, networkOf(i));
  await expect(leave(8500, networkOf(0))).rejects.toMatchObject({ code: 'TOO_MANY' });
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
