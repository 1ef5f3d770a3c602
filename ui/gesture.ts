// Browsers let a page sound, fill the screen and turn it only in answer to a press.
import { watchKeys } from './keys.ts';

/** Runs at every press of the player, by whatever means. */
export function onGesture(action: () => void): void {
  for (const press of ['pointerdown', 'touchstart']) addEventListener(press, action, { passive: true });
  watchKeys({ pressed: action });
}
