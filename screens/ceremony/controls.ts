// Keys and gamepad on the results. Enter and space are every screen's own; here they only must not press twice.
import { isShortcut, keysAreTaken, onKeys } from '../../ui/keys.ts';

/** Milliseconds between two looks at the gamepad, and for which a second press counts as the first one's. */
const POLL = 120;
const ONE_PRESS = 1000;
const PRESSES = /^(Enter|NumpadEnter|Space)$/;
/** By the gamepad's number for each. */
const BUTTONS = ['b-again', 'b-shop'];

const press = (id: string): void => document.getElementById(id)?.click();

/** Listens until the screen is left, or until the answer is called. */
export function listen(screen: HTMLElement): () => void {
  let pressed = -Infinity;
  let down = BUTTONS.map(() => false);

  const stopKeys = onKeys('screen', (event) => {
    if (!isOn(screen) || isShortcut(event)) return false;
    const { code, repeat } = event;
    if (code === 'KeyG') {
      event.preventDefault();
      if (!repeat) press('b-shop');
      return true;
    }
    if (!PRESSES.test(code)) return false;
    const again = repeat || event.timeStamp - pressed < ONE_PRESS;
    if (again) event.preventDefault();
    else pressed = event.timeStamp;
    return again;
  });
  const poll = setInterval(() => {
    if (!isOn(screen)) return stop();
    const pad = navigator.getGamepads?.().find((one) => one?.connected);
    document.body.classList.toggle('ra-gp', Boolean(pad));
    const before = down;
    down = BUTTONS.map((_, i) => pad?.buttons[i]?.pressed ?? false);
    const now = BUTTONS.find((_, i) => down[i] && !before[i]);
    if (now && !keysAreTaken()) press(now);
  }, POLL);

  const stop = (): void => {
    clearInterval(poll);
    stopKeys();
  };
  return stop;
}

const isOn = (screen: HTMLElement): boolean => screen.classList.contains('on');
