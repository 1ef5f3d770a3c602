// The keyboard in a race. Keys are known by their place, whatever letters the player's layout puts there.
import { isShortcut, onKeys, watchKeys } from '../../ui/keys.ts';
import { element } from '../../ui/page.ts';
import { escapeRace } from '../pause.ts';
import { state } from '../state.ts';
import { alternarTelaCheia } from './fullscreen.ts';
import { Latch } from './latch.ts';

const keys = new Latch();
/** Keys by which the browser would scroll the page or press a button. */
const BROWSER_KEYS = /^(Arrow(Up|Down|Left|Right)|Space|(Numpad)?Enter)$/;

/** The pedal belongs to the keyboard from its first key on, until a finger is on the pad. */
let usouTeclado = false;
export const keyboardDrives = (): boolean => usouTeclado;
export const freePedal = (): void => void (usouTeclado = false);

/** Whether one of the keys is held, or was pressed since the last tick. */
export const tecla = (...codes: string[]): boolean => codes.some((code) => keys.reads(code));

export const clearKeys = (): void => keys.clear();

export function setUpKeys(): void {
  watchKeys({
    pressed({ code, repeat, isTrusted }) {
      // A held key asserts itself again, should its first press have been lost.
      if (repeat) {
        keys.held[code] = 1;
        return;
      }
      // The back gesture of a phone comes as a key that no hand has pressed.
      usouTeclado ||= isTrusted;
      keys.press(code);
    },
    released: ({ code }) => keys.release(code),
  });
  onKeys('race', onKey);
}

function onKey(event: KeyboardEvent): boolean {
  const { code, repeat } = event;
  // On every screen.
  if (code === 'KeyF' && !isShortcut(event)) {
    event.preventDefault();
    if (!repeat) alternarTelaCheia();
    return true;
  }
  if (state.screen) return false;
  if (code === 'Escape') {
    if (!repeat) escapeRace();
    return true;
  }
  // The pause has buttons of its own.
  if (state.paused) return false;
  if (BROWSER_KEYS.test(code)) event.preventDefault();
  hidePointer();
  return true;
}

/** The mouse would lie on the picture all race: it is back as soon as it moves. */
function hidePointer(): void {
  const { classList } = element('app');
  if (classList.contains('by-keys')) return;
  classList.add('by-keys');
  const moved = ({ movementX, movementY }: MouseEvent): void => {
    // Some browsers tell of a mouse at rest, too, when something moves under it.
    if (!movementX && !movementY) return;
    removeEventListener('mousemove', moved);
    classList.remove('by-keys');
  };
  addEventListener('mousemove', moved);
}
