// Silence at once: while a race is paused or the page is hidden, and after a race.
import { forgetLines } from './driver-voices.ts';
import { cutShort, init } from './graph.ts';
import { holdRecorded, releaseRecorded } from './recorded.ts';
import { isSuspended, state, SUSP } from './state.ts';
import { forgetThunder } from './thunder.ts';

const ignore = (): void => {};

/** Ends a pause. Within a gesture it also unlocks a context that the browser made suspended. */
export function resume(): void {
  const ctx = init();
  SUSP.pausa = false;
  if (!isSuspended()) ctx?.resume().catch(ignore);
}

export function suspende(reason: keyof typeof SUSP, on: boolean): void {
  const before = isSuspended();
  SUSP[reason] = Boolean(on);
  if (isSuspended() === before) return;
  // Asked for whatever state the context reports: a change still under way would otherwise win.
  if (before) {
    state.ctx?.resume().catch(ignore);
    releaseRecorded();
  } else {
    holdRecorded();
    state.ctx?.suspend().catch(ignore);
  }
}

/** Ends what would sound on into the menus: an explosion, thunder, a driver's line. */
export function hush(): void {
  forgetLines();
  forgetThunder();
  cutShort();
}

document.addEventListener('visibilitychange', () => suspende('oculto', document.hidden));
