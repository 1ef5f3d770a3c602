// What is on the line, and in which order.
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Turn } from '../ui/load-order.ts';

const TURNS: Turn[] = ['flag', 'rest', 'quiet', 'road', 'grid', 's-title', 's-garage', 's-stage', 'races', 'race'];

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.resetModules();
});

/** Asks for one thing of each turn at a place, and tells what has come after some milliseconds there. */
async function loaded(place: Turn, stay: number): Promise<string> {
  const { inTurn, lookAt } = await import('../ui/load-order.ts');
  const came: Turn[] = [];
  // On the line until something else has been asked for.
  const first = inTurn('race', () => new Promise((done) => setTimeout(done, 1)));
  lookAt(place);
  for (const turn of TURNS) void inTurn(turn, async () => void came.push(turn));
  await vi.advanceTimersByTimeAsync(stay);
  await first;
  return came.join(' ');
}

test.each([
  ['s-title', 100, 's-title s-garage race races s-stage grid quiet'],
  ['s-title', 5000, 's-title s-garage race races s-stage grid quiet rest'],
  ['s-stage', 100, 's-stage race races grid quiet'],
  ['s-stage', 5000, 's-stage race races grid quiet s-title s-garage rest'],
  ['race', 5000, 'race grid'],
  ['road', 100, 'race grid road'],
  ['road', 5000, 'race grid road flag'],
] as const)('at %s for %i ms', async (place, stay, expected) => {
  expect(await loaded(place, stay)).toBe(expected);
});
