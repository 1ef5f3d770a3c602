// The server on its port: pages know it, other sites may ask it, and no request ends it.
import { once } from 'node:events';
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { readSettings } from '../protocol/settings.ts';
import { TABLE_SOCKET } from '../protocol/table-race.ts';
import { openApi, type Api } from '../server/api.ts';
import { pageHeaders } from '../server/page-headers.ts';
import { serve, type Site } from '../server/serve.ts';
import { standIn } from './stand-in.ts';

const built = mkdtempSync(join(tmpdir(), 'served-'));
let api: Api;
let site: Site;

beforeAll(async () => {
  for (const name of ['index', 'race']) writeFileSync(join(built, `${name}.html`), '<script id="settings">{}</script>');
  api = await openApi({});
  site = await serve(0, built, api);
});
afterAll(async () => {
  site.close();
  await api.close();
});

test.each(['/', '/?mode=duel', '/index.html', '/race', '/race.html?x=1'])('the page %s knows server and token', async (path) => {
  const page = await (await fetch(site.address + path)).text();
  const settings = readSettings(/>([^<]+)</.exec(page)![1], site.address);
  expect(settings).toMatchObject({ server: site.address, rpc: site.address, testChain: true });
  expect(settings.mint).toBe(api.game.chain!.token.mint);
});

test.each(['/', '/race.html?x=1', '/volta/ok', '/api/leads/volta?state=x'])('%s protects itself', async (path) => {
  const { headers } = await fetch(site.address + path);
  expect(headers.get('x-content-type-options')).toBe('nosniff');
  if (path.startsWith('/api')) return;
  const { origin, host } = new URL(site.address);
  const wanted = Object.entries(pageHeaders(origin));
  expect(wanted.map(([name]) => headers.get(name))).toEqual(wanted.map(([, value]) => value));
  expect(headers.get('content-security-policy')).toMatch(new RegExp(`connect-src 'self' ${origin} .*ws://${host} .*frame-ancestors 'none'`));
});

test('the manual gives hosts of your own the same lines', () => {
  const lines = Object.entries(pageHeaders('https://api.game.example')).map((line) => `    ${line.join(': ')}\n`);
  expect(readFileSync('server/README.md', 'utf8')).toContain(lines.join(''));
});

test('a page of another site may ask, with its session', async () => {
  const headers = {
    origin: 'https://games.example', 'access-control-request-method': 'POST',
    'access-control-request-headers': 'authorization,content-type',
  };
  for (const path of ['/api/queima/pedir', '/']) {
    const { status, headers: allowed } = await fetch(site.address + path, { method: 'OPTIONS', headers });
    expect([status, allowed.get('access-control-allow-origin')]).toEqual([204, '*']);
    expect(allowed.get('access-control-allow-headers')).toMatch(/authorization.*content-type/i);
  }
});

vi.spyOn(console, 'error').mockReturnValue();
test.each<[string, string, RequestInit, number]>([
  ['no JSON', '/api/wallet/auth/requests', { method: 'POST', body: '{' }, 400],
  ['another kind of JSON', '/api/wallet/auth/requests', { method: 'POST', body: '[7]' }, 400],
  ['markup for a wallet', '/api/queima/veiculos?wallet=%3Cb%3E', {}, 400],
  ['broken escapes', '/api/queima/veiculos?wallet=%E0%A4%A', {}, 400],
  ['a call that is not there', '/api/nothing', {}, 404],
  ['too much', '/api/wallet/auth/requests', { method: 'POST', body: 'x'.repeat(2_000_000) }, 413],
  ['too much to read', '/api/ranking/enviar', { method: 'POST', body: '['.repeat(50_000) + ']'.repeat(50_000) }, 413],
  ['a foreign session', '/api/wallet/session', { headers: { authorization: "Bearer ' or 1=1" } }, 401],
  ['JSON-RPC without JSON', '/', { method: 'POST', body: '' }, 200],
  ['JSON-RPC of nothing', '/', { method: 'POST', body: 'null' }, 200],
  ['a file outside', '/..%2f..%2fetc%2fpasswd.html', {}, 404],
])('stands %s', async (_, path, request, status) => {
  const reply = await fetch(site.address + path, request);
  expect(reply.status).toBe(status);
  expect((await fetch(`${site.address}/api/mesa/modos`)).status).toBe(200);
});

const H2C = 'connection: upgrade, http2-settings\r\nupgrade: h2c\r\nhttp2-settings: AAMAAABk\r\n';
test.each([
  ["haproxy's health check", 'GET /api/health HTTP/1.0\r\n\r\n', '{"serves":true}'],
  ['a page without a host', 'GET / HTTP/1.1\r\nconnection: close\r\n\r\n', '<script id="settings">'],
  ['a client that offers HTTP/2', `GET /api/health HTTP/1.1\r\nhost: x\r\n${H2C}\r\n`, '{"serves":true}'],
  ['its request with a body', `POST / HTTP/1.1\r\nhost: x\r\n${H2C}content-length: 27\r\n\r\n{"method":"getGenesisHash"}`, '"result"'],
])('answers %s', async (_, request, answer) => {
  const line = connect(Number(new URL(site.address).port), 'localhost');
  line.write(request);
  let got = '';
  for await (const part of line) if ((got += part).includes(answer)) break;
  expect(got).toMatch(/^HTTP\/1.1 200 /);
  expect(got).toContain(answer);
});

test('a proxy that makes plain requests of WebSockets is told of, once', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  for (const name of ['x-curious', 'sec-websocket-key', 'sec-websocket-key']) await fetch(site.address + TABLE_SOCKET, { headers: { [name]: 'x' } });
  expect(log.mock.calls).toEqual([[expect.stringContaining('passes no WebSockets on')]]);
});

test.each([
  ['a line to nobody that then speaks nonsense', '/ws/nowhere', ''],
  ['a refused line that is torn off', '/ws/mesa', 'x-peer-key: none\r\n'],
])('stands %s', async (_, path, header) => {
  const { port } = new URL(site.address);
  for (let i = 0; i < 20; i++) {
    const line = connect(Number(port), 'localhost').on('error', () => undefined);
    line.write(`GET ${path} HTTP/1.1\r\nhost: x\r\nconnection: upgrade\r\nupgrade: websocket\r\nsec-websocket-version: 13\r\nsec-websocket-key: dGhlIHNhbXBsZSBub25jZQ==\r\n${header}\r\n`);
    await once(line, 'data');
    line.write(Buffer.alloc(64, 0xff));
    if (i % 2) line.resetAndDestroy();
    else await once(line, 'close');
  }
  expect((await fetch(`${site.address}/api/health`)).status).toBe(200);
});

test('a price is told while it is fresh, and never invented', async () => {
  let answer = '{"usdt":"0.0012"}';
  const priceFeed = await standIn((_, response) => response.end(answer));
  const market = await openApi({ priceFeed });
  const ask = async (): Promise<unknown> => (await market.fetch(new Request('http://game.test/api/token/preco'))).json();
  let now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now);
  // Two pages at once after a quiet night.
  expect(await Promise.all([ask(), ask()])).toEqual([{ usdt: 0.0012 }, { usdt: 0.0012 }]);
  answer = '{"usdt":-1}';
  now += 2 * 60_000;
  expect(await ask()).toEqual({ usdt: 0.0012 });
  now += 10 * 60_000;
  expect(await ask()).toEqual({ usdt: null });
  clock.mockRestore();
  await market.close();
});
