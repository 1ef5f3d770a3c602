// The built server where there are neither sources nor developers' packages, and what it says to wrong settings.
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { content } from '../content/content.ts';
import { issueRace, sendRace } from '../protocol/ranked.ts';
import type * as Core from '../server/core.ts';
import { openDatabase } from '../server/database.ts';
import { readSetup } from '../server/setup.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import { buildCore, buildServer } from '../tools/release.ts';
import { drive, Player } from './player.ts';
import { freePort, startPostgres, type Postgres } from './postgres.ts';
import { reach } from './running-server.ts';

const folder = mkdtempSync(join(tmpdir(), 'deployed-'));
let postgres: Postgres;

beforeAll(async () => {
  const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8')) as { dependencies: Record<string, string> };
  for (const name of Object.keys(dependencies)) {
    const link = join(folder, 'node_modules', name);
    mkdirSync(dirname(link), { recursive: true });
    symlinkSync(resolve('node_modules', name), link);
  }
  mkdirSync(join(folder, 'dist'));
  cpSync('public/index.html', join(folder, 'dist/index.html'));
  [postgres] = await Promise.all([startPostgres(), buildServer(join(folder, 'server.mjs'))]);
});
afterAll(async () => {
  await postgres.stop();
  rmSync(folder, { recursive: true });
});

/** The first Node.js that will do calls the wallets' cryptography an experiment, and says so in every program. */
const QUIET = { NODE_NO_WARNINGS: '1' };
const deployed = (settings: NodeJS.ProcessEnv) => ({ env: { PATH: process.env['PATH'], NODE_ENV: 'production', ...QUIET, ...settings }, cwd: tmpdir() });

test('it serves, judges a race, and leaves when it is told to', async () => {
  const settings = { PORT: String(await freePort()), DATABASE_URL: (await postgres.database()).replace('@', ':secret@') };
  const started = spawn(process.execPath, [join(folder, 'server.mjs')], deployed(settings));
  let told = '';
  started.stdout.on('data', (words) => (told += words));
  const { api, address, process: server } = await reach(started);
  await expect.poll(() => told).toMatch(/database: Postgres 127.0.0.1:\d+\/game\d+; chain: a test chain .*; treasury: \w+; stake tables: open; proxies: none \(behind one PROXIES must be set/);
  expect(told).not.toContain('secret');
  const isFit = async (): Promise<number> => (await fetch(`${address}/api/health`)).status;
  expect(await isFit()).toBe(200);
  const player = await Player.race(api, 'Luna');
  const race = await player.ask(api, issueRace, { track: 'seoul', driver: 'luna' });
  // Nobody waits here for a race's own time.
  const { read, close } = await openDatabase(settings.DATABASE_URL, [], []);
  await read('update ranked_races set issued_at = issued_at - $1', 10 * 60_000);
  await close();
  expect(await player.ask(api, sendRace, { raceId: race.raceId, log: drive(race).log })).toMatchObject({ contabilizada: true });

  server.kill('SIGTERM');
  expect(await once(server, 'exit')).toEqual([0, null]);
});

test('servers of others run races again with the core that is built, and know where its pages pay', async () => {
  vi.stubEnv('GAME_SERVER', 'https://api.game.example');
  vi.stubEnv('TREASURY', MINT);
  await buildCore(folder);
  vi.unstubAllEnvs();
  const { ZNK2, ZNK_CONTENT, ZNK_REPLAY, ZNK_SOLANA } = (await import(pathToFileURL(join(folder, 'core.mjs')).href)) as typeof Core;
  const log = JSON.parse(readFileSync('tests/logs/seoul.json', 'utf8')) as RaceLog;
  expect(ZNK_REPLAY.replay(ZNK2, ZNK_CONTENT, log)).toMatchObject({ finished: true, fingerprint: replay.replay(sim, content, log).fingerprint });
  expect(ZNK_SOLANA).toMatchObject({ SERVER: 'https://api.game.example', TREASURY: MINT, MUZZO_DECIMALS: 6 });
});

test.each([
  ['is not there', async () => 'postgres://cat:secret@127.0.0.1:1/x', 'leads to no database that lets the server in (connect ECONNREFUSED 127.0.0.1:1)'],
  ['lets it make no tables', async () => {
    const address = await postgres.database();
    const { read, close } = await openDatabase(address, [], []);
    await read('create role cat login');
    await close();
    return address.replace('game@', 'cat:secret@');
  }, 'must name a user who may create and change tables there (permission denied for schema public)'],
])('a database that %s ends it with one sentence', async (_, place, sentence) => {
  const { status, stdout, stderr } = spawnSync(process.execPath, [join(folder, 'server.mjs')], deployed({ DATABASE_URL: await place() }));
  expect([status, String(stdout), String(stderr)]).toEqual([1, '', `DATABASE_URL ${sentence}.\n`]);
});

const MINT = 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB';
const KEY = '3dSqEZgK8HXsAP2Y8ZvW5nj4X5AkxgdwQYfgpygnk1QaQQiWzTm2edzG8enxqag6Noi8h1tandhS1GKb6FipKgdJ';
const REAL = { SOLANA_RPC: 'https://node.example/?api-key=secret', TOKEN_MINT: MINT };

test.each<[NodeJS.ProcessEnv, string]>([
  [{ DATABASE_URL: 'postgres://cat:secret@127.0.0.1:1/x' }, 'DATABASE_URL leads to no database that lets the server in (connect ECONNREFUSED 127.0.0.1:1).'],
  [REAL, 'GAME_ADDRESS must name the site of the game, or GAME_ORIGINS its sites: wallets with real tokens sign in to them.'],
])('%o ends it with one sentence', (settings, sentence) => {
  const { status, stdout, stderr } = spawnSync(process.execPath, [join(folder, 'server.mjs')], deployed(settings));
  expect([status, String(stdout), String(stderr)]).toEqual([1, '', `${sentence}\n`]);
});

test('a restored backup is not held against a test chain that has only begun', () => {
  const { status, stderr } = spawnSync(process.execPath, [join(folder, 'server.mjs'), 'reconcile'], deployed({ DATA: 'restored' }));
  expect([status, String(stderr)]).toEqual([1, 'SOLANA_RPC must be set as the server has it: there is no test chain in restored.\n']);
});

test.each<[NodeJS.ProcessEnv, string]>([
  [{ PORT: '80a' }, 'PORT must be a number up to 65535.'],
  [{ PROXIES: '10.0.0.1' }, 'PROXIES must be the number of proxies'],
  [{ DATABASE_URL: 'mysql://cat:secret@host/game' }, 'DATABASE_URL must be the address of a Postgres'],
  [{ SOLANA_RPC: REAL.SOLANA_RPC }, 'SOLANA_RPC needs TOKEN_MINT'],
  [{ TOKEN_MINT: MINT }, 'TOKEN_MINT needs SOLANA_RPC'],
  [{ ...REAL, TREASURY_KEY: `${KEY}secret` }, 'TREASURY_KEY must be a key of 64 bytes'],
  [{ ...REAL, TREASURY_KEY: KEY, TREASURY: MINT }, 'TREASURY must be the address of TREASURY_KEY'],
  [{ ...REAL, WAGERS: '1' }, 'WAGERS needs TREASURY_KEY'],
  [{ GAME_ORIGINS: 'https://game.example, https://www.game.example/' }, 'GAME_ORIGINS must be origins'],
  [{ SIGN_UP: 'package.json', PRIVACY_POLICY: 'https://game.example/privacy' }, 'SIGN_UP must name a JSON file of accounts: package.json has a wrong "consentText".'],
  [{ SIGN_UP: 'accounts.json' }, 'SIGN_UP needs PRIVACY_POLICY'],
  [{ ANDROID_PACKAGE: 'example.game' }, 'ANDROID_PACKAGE needs ANDROID_CERTIFICATES'],
])('%o: %s', (settings, sentence) => {
  expect(() => readSetup(settings)).toThrow(sentence);
  expect(() => readSetup(settings)).not.toThrow('secret');
});

test('right settings are taken', () => {
  expect(readSetup({ ...REAL, TREASURY_KEY: KEY, WAGERS: '1', DATABASE_URL: '' })).toMatchObject({ node: REAL.SOLANA_RPC, treasuryKey: KEY, database: undefined });
});
