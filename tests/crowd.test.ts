// One address floods the server beside ten honest players and a stake race. `CROWD=35 npm test -- crowd` does it for most of a race.
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import { readTableModes } from '../protocol/tables.ts';
import { lineTo } from '../server/tables/passed-on.ts';
import { paidTable } from './paid-table.ts';
import { Player } from './player.ts';
import { freePort } from './postgres.ts';
import { from, start, startServer } from './running-server.ts';
import { clock, Page } from './table-fixture.ts';

const SECONDS = Number(process.env['CROWD'] ?? 12);
/** Milliseconds for which one player's line stands still. */
const STILL = 8_000;

test('a flood from one address costs nobody else their answers or their race', async () => {
  const settings = { PORT: String(await freePort()), DATA: mkdtempSync(join(tmpdir(), 'crowd-')), PROXIES: '1' };
  const { api, address: server, process: running } = await startServer(settings);
  onTestFinished(() => void running.kill('SIGKILL'));
  const { id, players } = await paidTable(from(api, '203.0.113.1'));
  let still = Infinity;
  const delay = (now: number): number => (now >= still && now < still + STILL ? still + STILL - now : 0);
  const pages = players.map(({ token }, seat) => {
    const headers = { 'x-forwarded-for': `203.0.113.${seat}` };
    return new Page((guest) => lineTo(server, guest, headers), clock, seat ? delay : () => 0, { token, mesaId: id });
  });
  onTestFinished(() => pages.forEach((page) => page.close()));
  const ticks = (): number[] => pages.map(({ race }) => race?.race.ticks ?? 0);
  await expect.poll(() => Math.min(...ticks())).toBeGreaterThan(300);

  const homes = Array.from({ length: 10 }, (_, number) => from(api, `198.51.100.${number}`));
  const honest = await Promise.all(homes.map(async (home) => ({ home, player: await Player.join(home) })));
  const quantile = (waited: number[], share: number): number => Math.round(waited[Math.floor(waited.length * share)]! * 10) / 10;
  /** How quickly players are answered, and how fast the race runs. */
  const measure = async (seconds: number) => {
    const waited: number[] = [];
    const [begun] = ticks();
    const at = performance.now();
    const ask = async ({ home, player }: (typeof honest)[number]): Promise<void> => {
      while (performance.now() < at + seconds * 1000) {
        const asked = performance.now();
        await player.ask(home, readTableModes, {});
        waited.push(performance.now() - asked);
        await wait(100);
      }
    };
    await Promise.all(honest.map(ask));
    const pace = (ticks()[0]! - begun!) / ((performance.now() - at) / 1000);
    waited.sort((a, b) => a - b);
    const told = [0.5, 0.95, 0.99, 1 - 1e-9].map((share) => quantile(waited, share)).join(', ');
    console.log(`${waited.length} answers: half, 95 %, 99 % and all within ${told} ms; ${pace.toFixed(1)} ticks a second`);
    return { most: quantile(waited, 0.95), pace };
  };

  // Other tests make the machine slow too.
  const calm = await measure(3);
  const flood = await start('flood', { SERVER: server });
  onTestFinished(() => void flood.kill('SIGKILL'));
  const flooded = await measure(SECONDS);
  still = performance.now();
  await wait(STILL + 1000);
  await expect.poll(() => ticks()[0]! - ticks()[1]!).toBeLessThan(60);
  flood.kill('SIGTERM');
  const [answers] = await once(flood.stdout!, 'data');
  console.log(`The flood got ${answers}`);
  expect(flooded.most).toBeLessThan(50 + 3 * calm.most);
  expect(flooded.pace).toBeGreaterThan(0.9 * calm.pace);
  expect(pages.map(({ errors }) => errors)).toEqual([[], []]);
});
