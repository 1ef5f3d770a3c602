// Answers of a wallet's app, on their way from one browser to another.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { leaveReply, takeReply } from '../protocol/relay.ts';
import { serve } from '../server/serve.ts';
import { readSetup } from '../server/setup.ts';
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

test('the page that brings them is never kept, and names the server; apps may ask who speaks for the site', async () => {
  const built = mkdtempSync(join(tmpdir(), 'served-'));
  writeFileSync(join(built, 'volta.html'), '<script id="settings">{}</script>');
  const app = { ANDROID_PACKAGE: 'example.game', ANDROID_CERTIFICATES: Array(32).fill('0A').join(':') };
  const site = await serve(0, built, await openServer({ assetLinks: readSetup(app).assetLinks! }));
  onTestFinished(() => {
    site.close();
    rmSync(built, { recursive: true });
  });
  for (const path of ['/volta.html', '/volta/ok', `/volta/${ID}/c?data=1&nonce=2`]) {
    const reply = await fetch(site.address + path);
    expect(await reply.text()).toContain('"server":"/"');
    expect([reply.headers.get('cache-control'), reply.headers.get('referrer-policy')]).toEqual(['no-store', 'no-referrer']);
  }
  const links = await fetch(`${site.address}/.well-known/assetlinks.json`);
  expect([links.headers.get('content-type'), links.headers.get('access-control-allow-origin')]).toEqual(['application/json', '*']);
  expect(await links.json()).toMatchObject([{ target: { package_name: 'example.game', sha256_cert_fingerprints: [app.ANDROID_CERTIFICATES] } }]);
});
