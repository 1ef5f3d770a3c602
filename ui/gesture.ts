// Browsers let a page sound, fill the screen and turn it only in answer to a press.
import { watchKeys } from './keys.ts';

/** Runs at every press of the player, by whatever means. A finger gives its permission when it is lifted. */
export function onGesture(action: () => void): void {
  for (const press of ['pointerdown', 'pointerup']) addEventListener(press, action, { passive: true });
  watchKeys({ pressed: action });
}
