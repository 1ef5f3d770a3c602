// The local server stands whatever it is asked for.
import fs, { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { syncBuiltinESMExports } from 'node:module';
import { connect, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { serve, type Site } from '../server/serve.ts';

/**
 * The last byte is number 3999999, which the ranges below count on.
 */
const SIZE = 4_000_000;
const built = mkdtempSync(join(tmpdir(), 'served-'));
let site: Site;

beforeAll(async () => {
  writeFileSync(join(built, 'song.ogg'), Buffer.alloc(SIZE, 'song'));
  writeFileSync(join(built, 'volta.html'), 'Back to the game');
  writeFileSync(join(built, 'late-3F5K7QXA.js'), '');
  // Empty, but it has to exist: a later test makes it vanish at the moment it is looked at.
  site = await serve(0, built);
});
afterAll(() => {
  site.close();
  rmSync(built, { recursive: true });
});

/**
 * Each request has a connection of its own and resolves as soon as the headers are there. The body
 * waits until the caller reads it or destroys the answer.
 */
const ask = (path: string, headers = {}): Promise<IncomingMessage> =>
  new Promise((resolve, reject) => get(`${site.address}/${path}`, { headers, agent: false }, resolve).on('error', reject));

// Both ends of a range count, so 4-7 is 4 bytes, and 3999996 to the end is 4 as well. A start just
// behind the last byte gets 416. Reversed ends, an end too large, a suffix and a unit other than
// bytes are passed over, and the whole file comes with 200.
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

/** Asks for several things in one breath. */
function askAtOnce(path: string, times: number): Socket {
  // Broken lines are expected here, and an error without a listener would end the process.
  const line = connect(Number(new URL(site.address).port), 'localhost').on('error', () => undefined);
  line.write(`GET /${path} HTTP/1.1\r\nhost: x\r\n\r\n`.repeat(times));
  return line;
}

test.runIf(existsSync('/proc/self/fd'))('broken-off downloads leave no file open', async () => {
  // The server runs in this same process, so its open files and both ends of each connection are
  // counted.
  const open = (): number => readdirSync('/proc/self/fd').length;
  const before = open();
  for (let i = 0; i < 60; i++) (await ask('song.ogg')).destroy();
  // 60 lines that ask 3060 times in all and never read an answer.
  const lines = [2, 100].flatMap((times) => Array.from({ length: 30 }, () => askAtOnce('song.ogg', times)));
  await wait(200);
  // The lines alone take up to 120 handles, two each. What remains of the 250 is far below one
  // open file for each question.
  expect(open()).toBeLessThan(before + 250);
  for (const line of lines) line.destroy();
  await expect.poll(open).toBeLessThan(before + 10);
});

test('one question may wait on a line while another is answered, as behind a proxy', async () => {
  const answers = async (times: number): Promise<number> => {
    let got = '';
    const line = askAtOnce('volta', times);
    // The line is ended late on purpose, so that both answers have time to come while it is still
    // open.
    setTimeout(() => line.end(), 500);
    for await (const part of line) got += part;
    return got.split('Back to the game').length - 1;
  };
  expect([await answers(1), await answers(2)]).toEqual([1, 2]);
});

test('a proxy may keep its lines for a minute, and the end waits for one more answer on each at most', async () => {
  const answers: ((reply: Response) => void)[] = [];
  const wait = () => new Promise<Response>((resolve) => answers.push(resolve));
  // The first two calls wait until the test answers them by hand; later ones are answered at once.
  // The polls for 1 and then 2 entries make sure that `answers[0]` belongs to the early question
  // and `answers[1]` to the late one.
  const answer = vi.fn(async () => new Response('late')).mockImplementationOnce(wait).mockImplementationOnce(wait);
  const { address, close } = await serve(0, built, { game: { setup: { proxies: 1 } }, fetch: answer } as never);
  const early = fetch(`${address}/api/early`);
  await expect.poll(() => answers.length).toBe(1);
  let told = '';
  const busy = connect(Number(new URL(address).port), 'localhost').on('error', () => undefined);
  const ask = (): unknown => busy.write('GET /api/late HTTP/1.1\r\nhost: x\r\n\r\n');
  // Asks again as soon as an answer is complete, so this line never falls idle by itself. The end
  // has to come from the server, with the answer that says close.
  busy.on('data', (words) => (told += words).endsWith('late') && ask());
  ask();
  await expect.poll(() => answers.length).toBe(2);
  answers[0]!(new Response('early'));
  expect(Number(/timeout=(\d+)/.exec((await early).headers.get('keep-alive')!)![1])).toBeGreaterThan(60);
  // Not awaited yet, since it waits for the answer that is given on the next line. The 60 seconds
  // it may take are longer than this test may run, so only a line that really ends lets it pass.
  const closed = close(60_000);
  answers[1]!(new Response('late'));
  await closed;
  await expect.poll(() => told.match(/^connection: .*/gim)).toEqual(['Connection: keep-alive', 'connection: close']);
}, 30_000);

test('whoever takes an answer drop by drop, or not at all, does not have it kept for ever', async () => {
  const api = { game: { setup: {} }, fetch: async () => new Response('x'.repeat(20_000_000)) };
  const { address, close } = await serve(0, built, api as never, { taken: 3000 });
  onTestFinished(() => close());
  // `first` is the pause before any reading, `each` the one after every part. At parts of 64 KB
  // the body comes in some 305, so 30 ms after each makes over 9 seconds, against the 3000 that
  // `taken` allows.
  const read = async (first: number, each: number): Promise<number> => {
    const answer = await new Promise<IncomingMessage>((resolve) => get(`${address}/api/long`, { agent: false }, resolve));
    let got = 0;
    await wait(first);
    for await (const part of answer) {
      got += (part as Buffer).length;
      if (each) await wait(each);
    }
    return got;
  };
  // Two of the three are meant to fail, and `Promise.all` would give up at the first of them.
  const all = await Promise.allSettled([read(0, 0), read(0, 30), read(5000, 0)]);
  expect(all.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'rejected']);
});

test.each<[string, string, 'readFileSync' | 'statSync' | 'open', string, number]>([
  ['a page, and no handle is left', 'volta', 'readFileSync', 'EMFILE', 503],
  ['a file, and no handle is left', 'song.ogg', 'open', 'EMFILE', 503],
  ['a file that goes away while it is looked at', 'late-3F5K7QXA.js', 'statSync', 'ENOENT', 404],
  ['a file that goes away before it is opened', 'song.ogg', 'open', 'ENOENT', 404],
])('stands whoever asks for %s', async (_, path, step, code, status) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const error = Object.assign(new Error(code), { code });
  // `open` reports through the callback in its last place, the other two throw.
  vi.spyOn(fs, step).mockImplementation((...values: unknown[]) => {
    if (step !== 'open') throw error;
    (values.at(-1) as (error: Error) => void)(error);
  });
  // Named imports from `node:fs` see the replaced function only after this call. It is needed
  // again after the restore, or the tests that follow would keep the failing one.
  syncBuiltinESMExports();
  onTestFinished(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
  });
  const answer = await ask(path);
  // A failure must not be kept by a browser, so the header is either absent or says no-store.
  expect([answer.statusCode, answer.headers['cache-control'] ?? 'no-store']).toEqual([status, 'no-store']);
});

test('browsers keep what is named by what it holds, and pictures only where the build has written that down', async () => {
  const kept = async (path: string): Promise<boolean> => (await ask(path)).headers['cache-control']!.includes('immutable');
  const release = (hash: string): void => writeFileSync(join(built, 'parts/pictures.json'), JSON.stringify([`/song.ogg?h=${hash}`]));
  mkdirSync(join(built, 'parts'));
  for (const file of ['game-3F5K7QXA.css', 'parts/3F5K7QXA.js', 'game.js']) writeFileSync(join(built, file), '');
  release('old1');
  // A hash in the file name is enough, but one in the query counts only if `pictures.json` lists
  // that very address. A part that doesn't exist isn't kept, even under `parts/`.
  expect(await Promise.all(['game-3F5K7QXA.css', 'parts/3F5K7QXA.js', 'game.js', 'song.ogg?h=old1', 'song.ogg?h=new1', 'parts/GONE.js'].map(kept))).toEqual([true, true, false, true, false, false]);
  release('new1');
  // Gives the list a clearly different time, as two writes in quick succession could otherwise
  // carry the same one.
  utimesSync(join(built, 'parts/pictures.json'), 1, 1);
  expect(await Promise.all(['song.ogg?h=old1', 'song.ogg?h=new1'].map(kept))).toEqual([false, true]);
});
