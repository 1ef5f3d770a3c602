// Screens whose own view is a part of the page that comes later.
import { state, type ScreenId } from '../race/state.ts';
import { focusOnward } from '../ui/focus.ts';
import { inTurn, type Turn } from '../ui/load-order.ts';
import { element } from '../ui/page.ts';

/**
 * Has a view loaded ahead of the player. Answers whether it is still on its way: its screen then waits, and is built
 * again when that has ended. Whoever loads it publishes it; without it the built-in screen serves.
 */
export function lateView(screen: ScreenId & Turn, load: () => Promise<unknown>, build: () => void): () => boolean {
  let coming = true;
  const ended = (): void => {
    coming = false;
    element(screen).removeAttribute('aria-busy');
    if (state.screen !== screen) return;
    const held = document.activeElement as HTMLElement;
    const within = element(screen).contains(held);
    build();
    // A button that is still there keeps the keyboard.
    if (within && (held === element(screen) || !held.offsetParent)) focusOnward();
  };
  void inTurn(screen, load).catch((error: unknown) => console.error(screen, error)).then(ended);
  return () => {
    if (coming) element(screen).setAttribute('aria-busy', 'true');
    return coming;
  };
}
