// The browser's back button, and the swipe from the edge that phones take for it, go back within the game, as Escape does.
// From the title they leave it.
import { state } from '../race/state.ts';
import { semErro } from '../ui/attempt.ts';
import { keysAreTaken } from '../ui/keys.ts';
import { element } from '../ui/page.ts';

/** Marks an entry of the browser's history that is there to be gone back from. */
const INSIDE = 'in the game';

export function setUpBackButton(): void {
  // Browsers skip entries that no press of the player has made.
  const guard = (): void => {
    if (history.state !== INSIDE) semErro(() => history.pushState(INSIDE, ''));
  };
  for (const press of ['pointerup', 'keydown']) addEventListener(press, ({ isTrusted }) => isTrusted && guard(), true);
  addEventListener('popstate', () => {
    if (history.state === INSIDE) return;
    if (state.screen === 's-title' && !keysAreTaken()) return history.back();
    // Escape does nothing there.
    if (state.screen === 's-results' && !keysAreTaken()) return element('b-menu').click();
    const escape = { key: 'Escape', code: 'Escape', cancelable: true };
    dispatchEvent(new KeyboardEvent('keydown', escape));
    dispatchEvent(new KeyboardEvent('keyup', escape));
  });
}
