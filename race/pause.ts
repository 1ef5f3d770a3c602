// Pause, resume, quit, and a page that is hidden for a while.
import { audio } from '../audio/audio.ts';
import { semErro } from '../ui/attempt.ts';
import { element, onClick } from '../ui/page.ts';
import { whenFullscreenIsLost } from './input/fullscreen.ts';
import { renderer } from './picture.ts';
import { soundOn } from './sound.ts';
import { state } from './state.ts';

/** Some races go on without us, and the intro ends by itself: neither can be paused. */
export function togglePause(): void {
  if (!state.running || !state.kind?.pausable || state.intro) return;
  const paused = !state.paused;
  state.paused = paused;
  element('s-pause').classList.toggle('on', paused);
  if (paused) element('b-resume').focus();
  else restartClocks();
  semErro(() => silence(paused));
}

/** The engine starts anew after a pause: one that went on would let off the steam of the lifted throttle. */
function silence(paused: boolean): void {
  if (paused) {
    audio.stopEngine();
    audio.stopTyres();
  }
  audio.suspende('pausa', paused);
  audio.setMusic(soundOn() && !paused);
  audio.pauseRecorded(paused);
  if (paused) return;
  audio.startEngine();
  audio.startTyres();
}

/** Nobody has to press anything for a race that goes on when the phone is turned. */
export function coverRace(covered: boolean): void {
  state.covered = covered;
  if (state.kind?.pausable) audio.suspende('pausa', state.running && (covered || state.paused));
}

function pause(): void {
  if (!state.paused) togglePause();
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
  whenFullscreenIsLost(pause);
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) restartClocks();
    else if (state.endBeat === null) pause();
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
