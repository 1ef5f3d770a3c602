// Pause, resume, quit, and a page that is hidden for a while.
import { audio } from '../audio/audio.ts';
import { element, onClick } from '../ui/page.ts';
import { renderer } from './picture.ts';
import { soundOn } from './sound.ts';
import { state } from './state.ts';

/** Some races go on without us, and the intro ends by itself: neither can be paused. */
export function togglePause(): void {
  if (!state.running || !state.kind?.pausable || state.intro) return;
  const paused = !state.paused;
  state.paused = paused;
  audio.suspende('pausa', paused);
  audio.setMusic(soundOn() && !paused);
  audio.pauseRecorded(paused);
  if (paused) {
    audio.engineState(0, 0, false);
    audio.tyreState(0, 0, false);
  }
  element('s-pause').classList.toggle('on', paused);
  if (paused) element('b-resume').focus();
  else state.last = performance.now();
}

/** The player wants to stop: a pause, or out where there is none. */
export function escapeRace(): void {
  if (state.kind?.pausable) togglePause();
  else state.kind?.leave();
}

export function setUpPause(): void {
  onClick('b-resume', togglePause);
  onClick('pausabtn', togglePause);
  onClick('b-quit', () => state.kind?.leave());
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) {
      if (!state.paused && state.endBeat === null) togglePause();
    } else {
      restartClocks();
    }
  });
}

/** Neither the race nor the renderer's governor may take the time away for a slow frame. */
function restartClocks(): void {
  const now = performance.now();
  state.last = now;
  state.dtDraw = 0;
  state.ultDesenho = 0;
  if (renderer.gov) Object.assign(renderer.gov, { ult: 0, n: 0, soma: 0, custoS: 0, custoN: 0, ini: now });
}
