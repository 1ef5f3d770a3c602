// The player's own card: what it was, which place, who.
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import type { ResultScreenData } from '../results/face.ts';
import { art, line, type Line } from './icons.ts';
import { enters, face, medal, sparkles, you } from './pieces.ts';

/**
 * Accent of the card when the player's colour is empty or missing.
 */
const GOLD = '#FFC53D';

export function playerCard(data: ResultScreenData): HTMLElement {
  const { eu, place, premio, treino, pista, sub, ord } = data;
  // First place also satisfies `place <= 3`, so the win has to be tested before the podium. Places
  // 2 and 3 give the podium title, 4 and beyond the plain one.
  const [title, icon]: [string, Line] = place === 1 ? ['VICTORY', 'trofeu'] : place <= 3 ? ['PODIUM FINISH', 'medalha'] : ['RACE COMPLETE', 'flag'];
  const won = place === 1;
  const prize = medal(place);
  // The optional parts are written as `condition && element`, which leaves false or undefined
  // among the children when they don't apply. Only an empty `premio` drops the prize chip; a zero
  // would appear as "+0".
  return h(
    'article',
    enters(`ui-panel gloss ra-card ${won ? 'won' : ''}`, 150, { '--accent': eu.color || GOLD }),
    h(
      'div',
      { class: 'tags' },
      h('span', { class: 'title ui-tint' }, line(icon), T(title)),
      premio !== '' && h('span', { class: 'ui-chip go' }, line('moeda'), `+${premio} $MUZZO`),
      treino && h('span', { class: 'ui-chip data' }, line('flag'), T('PRACTICE MODE')),
    ),
    h('p', { class: 'big' }, place, h('sup', null, ord(place))),
    face(data, eu.car, won && h('i', { class: 'ra-rays' }), prize && art(prize, `medal ${won ? 'ra-float' : ''}`), won && sparkles()),
    h(
      'div',
      { class: 'who' },
      h('b', null, h('span', null, eu.name), you()),
      h('p', null, line('flag'), h('span', null, sub ? `${pista} · ${sub}` : pista)),
    ),
  );
}
