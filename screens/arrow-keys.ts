// Arrow keys choose among a screen's cards, wherever the focus is: the next Enter then goes on.
import { element } from '../ui/page.ts';
import { state } from '../race/state.ts';

const DIRECTIONS: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-1, 0], ArrowRight: [1, 0], ArrowUp: [0, -1], ArrowDown: [0, 1],
};

export function setUpArrowKeys(): void {
  addEventListener('keydown', (event) => {
    const direction = DIRECTIONS[event.key];
    if (!direction || !state.screen || event.defaultPrevented) return;
    const screen = element(state.screen);
    if (event.target !== document.body && !screen.contains(event.target as Node)) return;
    const cards = [...screen.querySelectorAll<HTMLElement>('.choice:not([aria-disabled="true"])')];
    const from = cards.find((card) => card.classList.contains('sel'));
    if (!from) return;
    event.preventDefault();
    nearest(from, cards, direction)?.click();
  });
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
