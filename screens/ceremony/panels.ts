// The player's figures, what they were worth, and the championship after the race.
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import type { ResultScreenData } from '../results/face.ts';
import { art, line } from './icons.ts';
import { clock, enters, face, finishTime, medal, panel } from './pieces.ts';

/** Milliseconds: when the first tile comes, and one after the other. */
const TILES = { at: 500, apart: 80 };

/**
 * Tile number i comes in at 500 + 80 × i ms, so the first starts at 500 ms and the sixth at 900
 * ms. The order of the array is therefore both the order on the screen and the order in time.
 */
export function stats({ eu }: ResultScreenData): HTMLElement[] {
  // Rounded before it is tested, so a drift of 0.4 becomes 0 and shows the dash instead of "0s". A
  // missing or NaN value counts as 0 too.
  const drift = Math.round(eu.drift || 0);
  const tiles: [icon: Element, label: string, value: string | number][] = [
    [line('tempo'), 'TOTAL TIME', finishTime(eu)],
    [line('flag'), 'BEST LAP', clock(eu.best)],
    [art('ammo'), 'TAKEDOWNS', eu.take || 0],
    [art('drop'), 'DESTROYED', eu.wipe || 0],
    [line('drift'), 'DRIFT', drift > 0 ? `${drift}s` : '—'],
    [art('crown'), 'LAPS LED', eu.laps || 0],
  ];
  return tiles.map(([icon, label, value], i) =>
    h('div', enters('ui-panel ra-stat', TILES.at + i * TILES.apart), h('span', null, icon, T(label)), h('b', { class: 'ui-num' }, value)),
  );
}

export function rewards({ pay }: ResultScreenData): HTMLElement {
  // Matched to the rows of `pay` by position, so the two orders have to agree. They are functions
  // so that an icon is built only for a row that exists; a sixth row would get the cheque.
  const icons = [() => line('flag'), () => art('ammo'), () => line('drift'), () => art('crown'), () => art('shield')];
  const rows = pay.rows.map(([label, points], i) =>
    h('li', null, icons[i]?.() ?? line('cheque'), h('span', null, label()), h('b', { class: points > 0 ? 'plus' : 'nil' }, points > 0 ? `+${points}` : '—')),
  );
  const bonus = h('li', { class: 'sum' }, art('nitro'), h('span', null, T('STAGE BONUS')), h('b', null, `×${pay.mult.toFixed(2)}`));
  return panel('', 1000, 'REWARDS', 'medalha', h('ul', { class: 'ra-list' }, rows, bonus));
}

export function standings(data: ResultScreenData): HTMLElement {
  // The place is the position in `camp`, which has to arrive sorted. `medal` knows places 1 to 3
  // and gives undefined from the fourth on, where the number is written instead.
  const rows = data.camp.map(({ car, me, name, color, delta, pts }, i) => {
    const picture = medal(i + 1);
    return h(
      'li',
      { class: me ? 'me' : '', style: { '--c': color } },
      picture ? art(picture) : h('span', null, i + 1),
      face(data, car),
      h('b', { class: 'ui-tint' }, name),
      movement(delta),
      h('span', { class: 'pts' }, `${pts} pts`),
    );
  });
  return panel('', 1500, 'CHAMPIONSHIP STANDINGS', 'estrela', h('ol', { class: 'ra-camp' }, rows));
}

/**
 * The arrow carries the sign, so a loss is negated for display: -2 becomes "▼ 2".
 */
function movement(places: number): Child {
  if (places === 0) return h('span', { class: 'nil' }, '—');
  return places > 0 ? h('span', { class: 'plus' }, `▲ ${places}`) : h('span', { class: 'minus' }, `▼ ${-places}`);
}
