// The first three of a table's race on their blocks, over the plain results.
import type { PodiumPlace } from '../../race/results/result.ts';
import { state } from '../../race/state.ts';
import { fill, h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { art } from './icons.ts';
import { panel, sparkles, type FacePainter } from './pieces.ts';
import { beams, blocks } from './podium.ts';
import { drawShareSign } from './share-sign.ts';

/** `over`: painted again in another language, so that all of it stands at once. */
export function tablePodium(places: readonly PodiumPlace[], { pintaRosto, over }: FacePainter & { over: boolean }): void {
  const screen = element('s-results');
  screen.classList.add('at-table');
  screen.classList.toggle('over', over);
  document.getElementById('res-aaa')?.remove();
  element('res-table').before(
    h(
      'div',
      { id: 'res-aaa', class: over ? 'over' : '', 'data-no-i18n': true },
      h('div', { class: 'ra-scene', 'aria-hidden': true }, state.quadroFinal),
      panel(
        'gloss ra-podium',
        350,
        'PODIUM',
        'trofeu',
        blocks({ pintaRosto }, places.map(({ time, prize, ...who }) => ({ ...who, figures: [['tempo', time], ...(prize ? [['moeda', prize] as const] : [])] }))),
        beams(),
      ),
    ),
  );
  drawShareSign();
  // The winner's face beside it wears what it would in the ceremony.
  const face = element('res-face');
  const won = places[0]?.me;
  fill(face.parentElement!, won && h('i', { class: 'ra-rays' }), art('crown', 'medal ra-float'), won && sparkles(), face);
}
