// A server as a process of its own: it serves until it is told to stop, and then lets what has begun end.
import { openApi } from './api.ts';
import { serve, type Place } from './serve.ts';
import type { Setup } from './setup.ts';

/** Milliseconds for answers that are under way at the end. */
const LAST_ANSWERS = 10_000;
/** Milliseconds: a key press reaches the server by itself, and once more through npm. */
const ECHO = 1_000;

/** Resolves with its address. */
export async function run(setup: Setup, built: string, place: Place): Promise<string> {
  const api = await openApi(setup);
  const site = await serve(setup.port!, built, api, place);

  let stoppedAt = 0;
  const stop = async (): Promise<void> => {
    if (stoppedAt && Date.now() - stoppedAt > ECHO) process.exit(1);
    if (stoppedAt) return;
    stoppedAt = Date.now();
    console.log('No new races from now on. The running ones end first; a second signal breaks them off.');
    await api.leave();
    await site.close(LAST_ANSWERS);
    await api.close();
    process.exit(0);
  };
  for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, () => void stop());
  return site.address;
}
