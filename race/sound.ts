// Whether the player wants to hear the game.
import { audio } from '../audio/audio.ts';
import { onGesture } from '../ui/gesture.ts';
import { local } from '../ui/store.ts';
import { tentarDeitar } from './input/fullscreen.ts';
import { state } from './state.ts';

let on = local.get('znk2_sound') !== 'off';

export const soundOn = (): boolean => on;

/** Puts the player's choice on both buses. */
export function applySound(): void {
  audio.setMusic(on);
  audio.setSfx(on);
}

export function setSound(wanted: boolean): void {
  on = wanted;
  local.set('znk2_sound', on ? 'on' : 'off');
  audio.resume();
  applySound();
}

/** The first gesture opens the browser's audio and asks for landscape. */
export function setUpSound(): void {
  applySound();
  let begun = false;
  const begin = (): void => {
    if (begun) return;
    begun = true;
    tentarDeitar();
    if (!state.paused) audio.resume();
    applySound();
  };
  onGesture(begin);
}
