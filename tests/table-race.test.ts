// Races at a table, from the start message to the last tick, over good lines and bad ones.
import { expect, test } from 'vitest';
import { Room } from '../server/tables/room.ts';
import { normaliseHeader } from '../sim/header.ts';
import { fingerprint } from '../sim/fingerprint.ts';
import { attend, Clock, LINES, Page, type Delay } from './table-fixture.ts';

const header = normaliseHeader({
  track: 'sao-paulo', seed: 5, humans: ['luna', 'luna', 'whale', 'ronin'], field: 4, laps: 1,
  upgradesPorVaga: [{ engine: 5 }, {}, {}, { nitro: 3 }],
});

function race(delays: Delay[], players = 2) {
  const clock = new Clock();
  const room = new Room({ table: 'T', header, robots: header.humans!.map((_, slot) => slot >= players), now: 0, latest: 30_000 });
  attend(() => room, clock);
  const pages = delays.map((delay, slot) => new Page(() => room, slot, clock, delay));
  return { clock, room, pages };
}

test.each(Object.entries(LINES))('%s: two pages and the server end with one race', (_, delay) => {
  const { clock, room, pages } = race([delay, LINES['no delay']!]);
  clock.until(() => room.over);
  clock.wait(3000);
  expect(pages.map((page) => fingerprint(page.race!.race))).toEqual([fingerprint(room.race), fingerprint(room.race)]);
});
