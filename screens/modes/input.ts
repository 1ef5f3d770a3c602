// Mouse, thumbs and keys on the doors. No key goes on to the title beneath, where any of them would start a game.
import type { ModeChoice } from '../../race/neighbours.ts';
import { keepInside } from '../../ui/dialog.ts';
import { isShortcut, onKeys } from '../../ui/keys.ts';
import { girado } from '../../ui/page.ts';
import type { Doors } from './doors.ts';
import { isCarousel } from './layout.ts';
import { ORDEM } from './mode-table.ts';

/** What has led to a choice. */
export type Origin = 'abrir' | 'clique' | 'ponto' | 'teclado' | 'foco' | 'rolagem';

interface Answers {
  select(id: ModeChoice, origin: Origin): void;
  act(id: ModeChoice): void;
  back(): void;
  hovers(id: ModeChoice): void;
}

/** Pixels of a swipe, and how much longer than wide it has to be. */
const SWIPE = 34;
const STRAIGHT = 1.2;

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/** The focus that comes next was brought by a press, which decides by itself. */
let ponteiro = false;

/** Until the answer is called. */
export function listen(doors: Doors, { select, act, back, hovers }: Answers): () => void {
  const listening = new AbortController();
  const on = <Name extends keyof HTMLElementEventMap>(name: Name, handler: (event: HTMLElementEventMap[Name]) => void, passive = true): void =>
    doors.overlay.addEventListener(name, handler, { signal: listening.signal, passive });
  const go = (id: ModeChoice | undefined, origin: Origin = 'teclado', focus = true): void => {
    if (!id) return;
    select(id, origin);
    if (focus) doors.of(id).panel.focus({ preventScroll: true });
  };
  const step = (by: number, focus = true): void => go(ORDEM[ORDEM.indexOf(doors.chosen()) + by], 'teclado', focus);

  on('pointerdown', () => (ponteiro = true));
  on('focusin', ({ target }) => {
    const id = modeAt(target);
    if (id && id !== doors.chosen() && !ponteiro) select(id, 'foco');
  });
  on('click', ({ target }) => {
    const { passo, ponto, voltar } = (target as Element).closest<HTMLElement>('button')?.dataset ?? {};
    const id = modeAt(target);
    if (voltar !== undefined) back();
    else if (passo) step(Number(passo));
    else if (ponto) go(ponto as ModeChoice, 'ponto', false);
    else if (id && (id === doors.chosen() || (target as Element).closest('button'))) {
      select(id, 'clique');
      act(id);
    } else if (id) select(id, 'clique');
  });
  hover(doors, on, hovers);
  swipe(doors, on, (by) => step(by, false));

  const stopKeys = onKeys('dialog', (event) => {
    ponteiro = false;
    if (event.key === 'Tab') keepInside(doors.overlay, event);
    else if (!isShortcut(event)) press(event);
    return true;
  });
  const press = (event: KeyboardEvent): void => {
    const { key, repeat, target } = event;
    const direct = { Home: ORDEM[0], End: ORDEM.at(-1) }[key] ?? (/^[1-3]$/.test(key) ? ORDEM[Number(key) - 1] : undefined);
    const presses = key === 'Enter' || key === ' ';
    // The browser itself presses buttons.
    if (presses && target instanceof Element && target.closest('button')) return;
    if (!presses && !direct && !STEPS[key] && key !== 'Escape') return;
    event.preventDefault();
    if (direct) go(direct);
    else if (STEPS[key]) step(STEPS[key]);
    // A key still held from the title has not answered yet.
    else if (repeat) return;
    else if (presses) act(doors.chosen());
    else back();
  };
  return () => {
    stopKeys();
    listening.abort();
  };
}

type Listen = <Name extends keyof HTMLElementEventMap>(name: Name, handler: (event: HTMLElementEventMap[Name]) => void, passive?: boolean) => void;

const modeAt = (target: EventTarget | null): ModeChoice | undefined =>
  (target as Element | null)?.closest<HTMLElement>('.door')?.dataset['mode'] as ModeChoice | undefined;

function hover({ row }: Doors, on: Listen, hovers: Answers['hovers']): void {
  let over: ModeChoice | undefined;
  on('pointerover', ({ target, pointerType }) => {
    if (pointerType && pointerType !== 'mouse') return;
    const id = modeAt(target);
    if (id && id !== over) hovers(id);
    if (id || !row.contains(target as Node)) over = id;
  });
}

/** On a page turned by software the browser scrolls along the device's axes: there a swipe is read by hand. */
function swipe(doors: Doors, on: Listen, step: (by: number) => void): void {
  let from: { x: number; y: number; done: boolean } | null = null;
  on('touchstart', ({ touches }) => {
    const [touch] = touches;
    from = touch && touches.length === 1 && girado() && isCarousel(doors) ? { x: touch.clientX, y: touch.clientY, done: false } : null;
  });
  on('touchmove', (event) => {
    const [touch] = event.touches;
    if (!from || !touch) return;
    if (event.cancelable) event.preventDefault();
    const dx = touch.clientY - from.y;
    const dy = from.x - touch.clientX;
    if (from.done || Math.abs(dx) < SWIPE || Math.abs(dx) < STRAIGHT * Math.abs(dy)) return;
    from.done = true;
    step(dx < 0 ? 1 : -1);
  }, false);
  for (const end of ['touchend', 'touchcancel'] as const) on(end, () => (from = null));
}
