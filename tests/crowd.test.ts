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
/** Milliseconds in which the server comes to the end of what the flood has left. */
const SETTLE = 200;

interface Second {
  /** Milliseconds within which 95 % of its answers came. */
  answers: number;
  /** Ticks of the race. */
  pace: number;
}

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
  const quantile = (figures: number[], share: number): number => figures.toSorted((a, b) => a - b)[Math.floor(figures.length * share)]!;
  const measure = async (): Promise<Second> => {
    const waited: number[] = [];
    const [begun] = ticks();
    const at = performance.now();
    const ask = async ({ home, player }: (typeof honest)[number]): Promise<void> => {
      while (performance.now() < at + 1000) {
        const asked = performance.now();
        await player.ask(home, readTableModes, {});
        waited.push(performance.now() - asked);
        await wait(100);
      }
    };
    await Promise.all(honest.map(ask));
    return { answers: quantile(waited, 0.95), pace: (1000 * (ticks()[0]! - begun!)) / (performance.now() - at) };
  };

  const flood = await start('flood', { SERVER: server });
  onTestFinished(() => void flood.kill('SIGKILL'));
  const [calm, flooded]: [Second[], Second[]] = [[], []];
  // Other tests make the machine slow too, but hardly every other second.
  for (let second = 0; second < SECONDS; second += 2) {
    flood.kill('SIGSTOP');
    await wait(SETTLE);
    calm.push(await measure());
    flood.kill('SIGCONT');
    flooded.push(await measure());
  }
  still = performance.now();
  await wait(STILL + 1000);
  await expect.poll(() => ticks()[0]! - ticks()[1]!).toBeLessThan(60);
  flood.kill('SIGTERM');
  const [answers] = await once(flood.stdout!, 'data');
  const middle = (seconds: Second[], figure: keyof Second): number => quantile(seconds.map((second) => second[figure]), 0.5);
  const told = (seconds: Second[]): string => `${middle(seconds, 'answers').toFixed()} ms, ${middle(seconds, 'pace').toFixed()} ticks a second`;
  console.log(`Calm: ${told(calm)}; flooded: ${told(flooded)}. The flood got ${answers}`);
  expect(middle(flooded, 'answers')).toBeLessThan(30 + 3 * middle(calm, 'answers'));
  expect(middle(flooded, 'pace')).toBeGreaterThan(0.8 * middle(calm, 'pace'));
  expect(pages.map(({ errors }) => errors)).toEqual([[], []]);
});
