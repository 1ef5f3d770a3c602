// The theme under the menus. Browsers let it sound only after a gesture, so every gesture tries again.
import { audio } from '../audio/audio.ts';
import { content } from '../content/content.ts';
import { state } from '../race/state.ts';
import { depoisDoCarregamento } from '../render/idle.ts';
import { onGesture } from '../ui/gesture.ts';
import { inTurn } from '../ui/load-order.ts';

/** Milliseconds that the first attempt waits at most for a quiet moment, with idle callbacks and without. */
const PATIENCE = 2500;
const PAUSE = 800;

let armed = false;

/** Lets the theme play from now on: a race has started, or a gesture was made. */
export function allowMenuMusic(): void {
  armed = true;
}

let asked = false;

/** The theme is the largest file of the menus: it comes when all that is to be seen is there. */
export function syncMenuMusic(): void {
  if (asked || !armed || !state.screen || state.running) return;
  asked = true;
  void inTurn('quiet', async () => {
    asked = false;
    if (!state.screen || state.running) return;
    const { url, trim } = content.menuMusic();
    audio.playRecorded(url, trim, () => {});
  });
}

export function armMenuMusic(): void {
  allowMenuMusic();
  // Resuming would end a pause's silence.
  if (!state.paused) audio.resume();
  syncMenuMusic();
}

export function setUpMenuMusic(): void {
  onGesture(armMenuMusic);
}

/** Runs an action once, in a quiet moment after the page has loaded. */
export const quandoOciosa = (action: () => void): void => depoisDoCarregamento(action, PATIENCE, PAUSE);
