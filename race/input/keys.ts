// The keyboard. Keys are known by their place, whatever letters the player's layout puts there.
import { togglePause } from '../pause.ts';
import { state } from '../state.ts';
import { alternarTelaCheia } from './fullscreen.ts';
import { Latch } from './latch.ts';

const keys = new Latch();
/** Keys by which the browser would scroll the page or press a button. */
const BROWSER_KEYS = /^(Arrow(Up|Down|Left|Right)|Space)$/;

/** The pedal belongs to the keyboard from its first key on. */
let usouTeclado = false;
export const keyboardDrives = (): boolean => usouTeclado;

/** Whether one of the keys is held, or was pressed since the last tick. */
export const tecla = (...codes: string[]): boolean => codes.some((code) => keys.reads(code));

export const clearKeys = (): void => keys.clear();

export function setUpKeys(): void {
  addEventListener('keydown', (event) => {
    if (typesInto(event.target)) return;
    const { code, repeat } = event;
    if (drives() && BROWSER_KEYS.test(code)) event.preventDefault();
    // A held key asserts itself again, should its first press have been lost to another layer.
    if (repeat) {
      keys.held[code] = 1;
      return;
    }
    usouTeclado = true;
    keys.press(code);
    if (code === 'Escape') togglePause();
  });
  addEventListener('keyup', ({ code }) => keys.release(code));
  document.addEventListener('keydown', (event) => {
    const { code, repeat, ctrlKey, metaKey, altKey } = event;
    if (code !== 'KeyF' || repeat || ctrlKey || metaKey || altKey || typesInto(event.target)) return;
    event.preventDefault();
    alternarTelaCheia();
  });
}

/** Menus, and the pause, need the arrows and the space bar themselves. */
const drives = (): boolean => state.running && !state.paused;

/** A key typed into a field is not for the game: a phone's first one would take the pedal away for good. */
function typesInto(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea, select'));
}
