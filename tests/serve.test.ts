// The local server stands whatever it is asked for.
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serve, type Site } from '../server/serve.ts';

const SIZE = 4_000_000;
const built = mkdtempSync(join(tmpdir(), 'served-'));
let site: Site;

beforeAll(async () => {
  writeFileSync(join(built, 'song.ogg'), Buffer.alloc(SIZE, 'song'));
  site = await serve(0, built);
});
afterAll(() => {
  site.close();
  rmSync(built, { recursive: true });
});

const ask = (path: string, headers = {}): Promise<IncomingMessage> =>
  new Promise((resolve, reject) => get(`${site.address}/${path}`, { headers, agent: false }, resolve).on('error', reject));

test.each([
  ['bytes=4-7', 206, 4],
  ['bytes=3999996-', 206, 4],
  ['bytes=4000000-', 416, 0],
  ['bytes=5-2', 200, SIZE],
  ['bytes=0-99999999999999999999', 200, SIZE],
  ['bytes=-4', 200, SIZE],
  ['lines=1-2', 200, SIZE],
])('a request for %s gets %i and %i bytes', async (range, status, bytes) => {
  const answer = await ask('song.ogg', { range });
  let got = 0;
  for await (const part of answer) got += (part as Buffer).length;
  expect([answer.statusCode, got]).toEqual([status, bytes]);
});

test.runIf(existsSync('/proc/self/fd'))('broken-off downloads leave no file open', async () => {
  const open = (): number => readdirSync('/proc/self/fd').length;
  const before = open();
  for (let i = 0; i < 60; i++) (await ask('song.ogg')).destroy();
  await expect.poll(open).toBeLessThan(before + 10);
});

test('browsers keep what is named by what it holds, and pictures only where the build has written that down', async () => {
  const kept = async (path: string): Promise<boolean> => (await ask(path)).headers['cache-control']!.includes('immutable');
  const release = (hash: string): void => writeFileSync(join(built, 'parts/pictures.json'), JSON.stringify([`/song.ogg?h=${hash}`]));
  mkdirSync(join(built, 'parts'));
  for (const file of ['game-3F5K7QXA.css', 'parts/3F5K7QXA.js', 'game.js']) writeFileSync(join(built, file), '');
  release('old1');
  expect(await Promise.all(['game-3F5K7QXA.css', 'parts/3F5K7QXA.js', 'game.js', 'song.ogg?h=old1', 'song.ogg?h=new1', 'parts/GONE.js'].map(kept))).toEqual([true, true, false, true, false, false]);
  release('new1');
  utimesSync(join(built, 'parts/pictures.json'), 1, 1);
  expect(await Promise.all(['song.ogg?h=old1', 'song.ogg?h=new1'].map(kept))).toEqual([false, true]);
});
