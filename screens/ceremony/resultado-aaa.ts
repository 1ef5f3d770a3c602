// The show after the flag, over the plain results of a race against the computer.
import { fetchAhead, imageSettled } from '../../render/images.ts';
import { state } from '../../race/state.ts';
import { semErro } from '../../ui/attempt.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import type { ResultScreenData } from '../results/face.ts';
import styles from './ceremony.css' with { type: 'text' };
import layouts from './layouts.css' with { type: 'text' };
import { listen } from './controls.ts';
import { freeBonus, pulse } from './free-bonus.ts';
import { rewards, standings, stats } from './panels.ts';
import { playerCard } from './player-card.ts';
import { blockPicture, podium } from './podium.ts';
import { rank } from './rank.ts';
import { rankPanel } from './rank-panel.ts';
import { resultTable } from './result-table.ts';
import { drawShareSign } from './share-sign.ts';
import { runShow } from './timeline.ts';
import tableStyles from './table-podium.css' with { type: 'text' };

export { tablePodium } from './table-podium.ts';

// Done once as the module loads, so the styles are there before `montar` can build anything. Those
// of the table podium are included because `tablePodium` leaves from here as well.
wear(styles, layouts, tableStyles);
// Blocks that came later than their racers would spoil the show.
for (const place of [1, 2, 3]) void fetchAhead(blockPicture(place));
// Nothing waits for these pictures, and without the global table the loop has nothing to do.
for (const address of Object.values(globalThis.ZNK_ICONES_ARTE ?? {})) void imageSettled(address!);
// `repaint` is hoisted and can be handed over here, but it reads `shown`, which is declared
// further down. It can only be called once the module has finished loading.
globalThis.ZNK_I18N?.aoTrocar(repaint);

/** What was shown last, for the same in another language. */
let shown: ResultScreenData | null = null;
/**
 * Starts as a function that does nothing, so `montar` and `sair` can call it without asking
 * whether anything was mounted.
 */
let stopListening = (): void => {};

/**
 * Can be called again without `sair` in between: the old listeners and the old block go first.
 * With `refeito` set the same block is built in its final state and no show is run.
 */
function montar(data: ResultScreenData): void {
  if (!data.refeito) shown = data;
  stopListening();
  const screen = document.getElementById('s-results');
  if (!screen) return;
  screen.classList.add('aaa');
  document.getElementById('res-aaa')?.remove();
  // Two hex digits are appended as opacity: "#FFC53D" becomes "#FFC53D55", one third opaque. This
  // works only while racers' colours are written as #rrggbb.
  screen.style.setProperty('--first', `${data.order[0]?.color ?? ''}55`);

  const progress = rankPanel(data);
  const block = h(
    'div',
    { id: 'res-aaa', class: data.refeito ? 'over' : '', 'data-no-i18n': true },
    // The last picture of the race goes dark behind it all.
    h('div', { class: 'ra-scene', 'aria-hidden': true }, state.quadroFinal),
    h('section', { class: 'top' }, playerCard(data), podium(data)),
    h('section', { class: 'stats' }, stats(data)),
    h('section', { class: 'mid' }, freeBonus(data), rewards(data), progress.element, standings(data)),
    resultTable(data),
    h('p', { class: 'ra-pad' }, `A / ✕ ${T('RACE AGAIN')} · B / ○ ${T('GARAGE')}`),
  );
  // The new table carries the id `res-table` too, so the plain one has to give it up before the
  // block enters the page. After a repaint the plain one is already renamed and nothing is found
  // here.
  const plain = document.getElementById('res-table');
  if (plain) Object.assign(plain, { id: 'res-table-old', hidden: true });
  // Without an `.acts` row the query gives null, and the block is appended at the end of the
  // screen.
  screen.insertBefore(block, screen.querySelector('.acts'));
  drawShareSign();

  if (!data.refeito) runShow(progress, data.ganho);
  stopListening = listen(screen);
}

/** Gives the plain results back. */
function sair(): void {
  stopListening();
  // `at-table` is put on by `tablePodium`, whose block shares the id `res-aaa`, so this clears up
  // after both kinds of podium.
  document.getElementById('s-results')?.classList.remove('aaa', 'at-table');
  document.getElementById('res-aaa')?.remove();
  const plain = document.getElementById('res-table-old');
  if (plain) Object.assign(plain, { id: 'res-table', hidden: false });
  pulse(null);
}

/** In another language everything stands at once. */
function repaint(): void {
  const screen = document.getElementById('s-results');
  // `shown` survives `sair`, so the classes decide whether the ceremony is still on the screen.
  // The copy keeps `shown` itself unflagged, and `montar` doesn't store flagged data.
  if (shown && screen?.matches('.on.aaa')) semErro(() => montar({ ...shown!, refeito: true }));
}

export const resultado = { montar, sair, rank };
export type ResultCeremony = typeof resultado;
