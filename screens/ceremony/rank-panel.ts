// What the race did to the player's rank: points pop up, the total counts, the bar fills, and sometimes a division is done.
import { fill, h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import type { ResultScreenData } from '../results/face.ts';
import { art, line } from './icons.ts';
import { panel } from './pieces.ts';
import { rank, tierArt, type Rank } from './rank.ts';

/** Milliseconds for which the total counts up. */
const COUNT = 1300;

export interface RankPanel {
  element: HTMLElement;
  /** The label of the rank that was reached by this race, or null. */
  reached: string | null;
  start(): void;
  /** The new rank takes the old one's place, some time after the start. */
  rise(): void;
}

export function rankPanel({ ganho, rpAntes, rpDepois, refeito }: ResultScreenData): RankPanel {
  const before = rank(rpAntes);
  const after = rank(rpDepois);
  const rises = after.i > before.i;
  const shown = refeito ? after : before;

  const total = h('b', { class: 'ui-num' }, refeito ? rpDepois : rpAntes);
  const names = h('div', { class: 'line' }, namesOf(shown));
  const bar = h('i', { style: { width: share(shown) } });
  const element = panel(
    `ra-rank ${refeito ? 'told' : ''} ${refeito && rises ? 'risen' : ''}`,
    1200,
    'RANK PROGRESS',
    'grafico',
    h('div', { class: 'gain' }, art('nitro'), h('b', { class: 'ui-num' }, `+${ganho} RP`)),
    h('div', { class: 'total' }, h('span', null, T('RANK TOTAL')), h('span', null, total, ' RP')),
    names,
    h('div', { class: 'meter' }, bar),
    h('span', { class: 'ui-chip go full upto' }, line('sobe'), T('RANK UP')),
  );

  return {
    element,
    reached: rises ? after.nome : null,
    start() {
      element.classList.add('told');
      if (ganho > 0) contar(total, rpAntes, rpDepois, COUNT);
      bar.style.width = rises ? '100%' : share(after);
    },
    rise() {
      element.classList.add('risen');
      fill(names, namesOf(after));
      bar.classList.add('anew');
      bar.style.width = '0%';
      // The browser has to have drawn the empty bar before it can fill it.
      requestAnimationFrame(() =>
        requestAnimationFrame(() => {
          bar.classList.replace('anew', 'again');
          bar.style.width = share(after);
        }),
      );
    },
  };
}

const share = ({ f }: Rank): string => `${(f * 100).toFixed(1)}%`;

const namesOf = ({ pat, nome, prox }: Rank): Child => [art(tierArt(pat)), h('b', null, nome), h('span', null, prox)];

/** Counts up fast and arrives slowly. */
function contar(element: HTMLElement, from: number, to: number, duration: number): void {
  const begun = performance.now();
  const step = (now: number): void => {
    const u = Math.min(1, Math.max(0, now - begun) / duration);
    element.textContent = String(Math.round(from + (to - from) * (1 - (1 - u) ** 3)));
    if (u < 1) requestAnimationFrame(step);
  };
  step(begun);
}
