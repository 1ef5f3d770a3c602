// Takes a race off the page, whoever or whatever ends it.
import { audio } from '../audio/audio.ts';
import { semErro } from '../ui/attempt.ts';
import { element } from '../ui/page.ts';
import { applySound } from './sound.ts';
import { state } from './state.ts';

/** Stops the race, its sounds and its controls. What it was stays in the state for the results. */
export function takeRaceOff(): void {
  // Where there was none, the menus' music plays on until the next one's song sounds.
  if (state.running) semErro(audio.stopMusic);
  state.running = false;
  state.paused = false;
  state.intro = false;
  for (const id of ['s-pause', 'hud', 'touch']) element(id).classList.remove('on');
  semErro(() => globalThis.ZNK_INTRO?.fechar(true));
  semErro(audio.stopEngine);
  semErro(audio.stopTyres);
  semErro(audio.hush);
  semErro(() => audio.suspende('pausa', false));
  // A pause had switched the music off.
  semErro(applySound);
}
