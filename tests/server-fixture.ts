// A game server without a port, for one test.
import { onTestFinished, vi } from 'vitest';
import { DT } from '../maths/numbers.ts';
import type { RankedRace } from '../protocol/ranked.ts';
import { openApi, type Api } from '../server/api.ts';
import type { Setup } from '../server/setup.ts';
import { drive as driveAtOnce } from './player.ts';

export { Player } from './player.ts';

const now = Date.now;
let past = 0;

/** Moves the clock of the servers in this process. */
export function pass(milliseconds: number): void {
  past += Math.ceil(milliseconds);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + past);
}

/** Races an issued race, which takes its time. */
export function drive(issued: RankedRace): ReturnType<typeof driveAtOnce> {
  const driven = driveAtOnce(issued);
  pass(1000 * DT * driven.log.n);
  return driven;
}

/** Closed when the test ends. Its payments are final at once, and its jobs run when the test runs them: never in between. */
export async function openServer(setup: Setup = {}): Promise<Api> {
  const api = await openApi({ finality: 0, idle: true, ...setup });
  onTestFinished(() => api.close());
  return api;
}
