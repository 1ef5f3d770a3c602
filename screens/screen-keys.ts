// The keys of every screen: arrows choose among its cards, Enter and space go on, Escape goes back.
import { isShortcut, onKeys } from '../ui/keys.ts';
import { element } from '../ui/page.ts';
import { state } from '../race/state.ts';

const DIRECTIONS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1],
};
const CONTROL = 'button, a, [role="button"]';

/** A control that was clicked keeps the focus, but the next Enter is not meant for it. */
let clicked = false;

export function setUpScreenKeys(): void {
  addEventListener('pointerdown', () => (clicked = true), true);
  onKeys('screen', onKey);
}

function onKey(event: KeyboardEvent): boolean {
  if (isShortcut(event)) return false;
  const screen = element(state.screen || 's-pause');
  const { key, repeat } = event;
  if (key === 'Tab') clicked = false;
  else if (key === 'Enter' || key === ' ') {
    const pressed = clicked ? null : controlAt(event.target);
    // The browser itself presses buttons and links.
    if (pressed?.matches('button, a')) return true;
    event.preventDefault();
    if (!repeat) (pressed ?? screen.querySelector<HTMLElement>('[data-main]'))?.click();
  } else if (key === 'Escape') {
    if (!repeat) screen.querySelector<HTMLElement>('[data-back]')?.click();
  } else if (DIRECTIONS[key]) {
    step(screen, event, DIRECTIONS[key]);
  }
  return true;
}

/** What the keyboard is on, but for a card that is chosen already: from there it goes on. */
function controlAt(target: EventTarget | null): HTMLElement | null {
  const control = target instanceof Element ? target.closest<HTMLElement>(CONTROL) : null;
  return control?.matches('.choice.sel') ? null : control;
}

function step(screen: HTMLElement, event: KeyboardEvent, direction: [number, number]): void {
  const cards = [...screen.querySelectorAll<HTMLElement>('.choice:not([aria-disabled="true"])')];
  const from = cards.find((card) => card.classList.contains('sel'));
  if (!from) return;
  event.preventDefault();
  nearest(from, cards, direction)?.click();
}

/** The closest card that lies in the direction; what lies beside the way counts double. */
function nearest(from: HTMLElement, cards: HTMLElement[], [dx, dy]: [number, number]): HTMLElement | undefined {
  const centre = (card: HTMLElement): [number, number] => {
    const { left, top, width, height } = card.getBoundingClientRect();
    return [left + width / 2, top + height / 2];
  };
  const [x, y] = centre(from);
  const ways = cards.flatMap((card) => {
    const [cardX, cardY] = centre(card);
    const ahead = (cardX - x) * dx + (cardY - y) * dy;
    const beside = Math.abs((cardX - x) * dy) + Math.abs((cardY - y) * dx);
    return ahead > Math.max(8, beside) ? [{ card, length: ahead + 2 * beside }] : [];
  });
  return ways.sort((a, b) => a.length - b.length)[0]?.card;
}
