// Takes a race off the page, whoever or whatever ends it.
import { audio } from '../audio/audio.ts';
import { element } from '../ui/page.ts';
import { applySound } from './sound.ts';
import { state } from './state.ts';

/** Stops the race, its sounds and its controls. What it was stays in the state for the results. */
export function takeRaceOff(): void {
  state.running = false;
  state.paused = false;
  audio.stopMusic();
  audio.stopEngine();
  audio.stopTyres();
  audio.suspende('pausa', false);
  // A pause had switched the music off.
  applySound();
  for (const id of ['s-pause', 'hud', 'touch']) element(id).classList.remove('on');
}
