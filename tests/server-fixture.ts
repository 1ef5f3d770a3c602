// A game server without a port, for one test.
import { onTestFinished } from 'vitest';
import { openApi, type Api } from '../server/api.ts';
import type { Setup } from '../server/setup.ts';

export { drive, Player } from './player.ts';

/** Closed when the test ends. Its payments are final at once, and its jobs run when the test runs them: never in between. */
export async function openServer(setup: Setup = {}): Promise<Api> {
  const api = await openApi({ finality: 0, idle: true, ...setup });
  onTestFinished(() => api.close());
  return api;
}
