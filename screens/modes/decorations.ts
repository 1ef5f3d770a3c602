// What moves on a chosen door, and in the air around all three. Only positions and opacities change.
import type { ModeChoice } from '../../race/neighbours.ts';
import { h, type Child } from '../../ui/h.ts';
import { svg } from '../../ui/svg.ts';
import { T } from '../../ui/translate.ts';

const PARTICLES = 18;
const SPARKS = 7;
/** Percent of the full width: first, second and third of the season. */
const BARS = [94, 78, 62];
const LIGHTS = 5;

/** Spreads `i` over 0 to 1 without a pattern that the eye finds. */
const spread = (i: number, by: number): number => (i * by) % 1;

const rising = (count: number): HTMLElement[] =>
  Array.from({ length: count }, (_, i) =>
    h('i', {
      class: 'spark',
      style: {
        left: `${(spread(i + 1, 0.618) * 100).toFixed(1)}%`,
        '--lado': `${2 + Math.round(spread(i, 0.37) * 3)}px`,
        '--lasts': `${(7 + spread(i, 0.73) * 8).toFixed(1)}s`,
        '--atraso': `${(-spread(i, 0.41) * 14).toFixed(1)}s`,
      },
    }));

export const particles = (): HTMLElement[] => rising(PARTICLES);

export function decorations(id: ModeChoice): Child {
  if (id === 'arcade') return h('i', { class: 'scan' });
  return id === 'real' && h('div', { class: 'faiscas' }, rising(SPARKS));
}

/** The small instrument below a headline. */
export function widget(id: ModeChoice): Child {
  if (id === 'treino') {
    const line = svg('svg', { viewBox: '0 0 100 26', 'aria-hidden': 'true' }, svg('path', { d: 'M0 20 12 17 20 8 30 11 41 5 52 18 60 15 71 4 82 9 90 6 100 12', pathLength: 100 }));
    return h('div', { class: 'widget' }, T('TELEMETRY'), line);
  }
  if (id === 'arcade') {
    const places = BARS.map((width, i) => h('p', null, `0${i + 1}`, h('i', { style: { width: `${width}%` } })));
    return h('div', { class: 'widget' }, T('SEASON RANKING'), h('div', null, places));
  }
  return h('div', { class: 'widget' }, h('p', { class: 'luzes' }, Array.from({ length: LIGHTS }, (_, i) => h('i', { style: { '--i': i } }))), h('i', { class: 'pot' }));
}
