// What mev's visor sees: brackets around the car, the way it will take, and three notes. Places fit her garage's picture.
import { h } from '../../../ui/h.ts';
import { svg } from '../../../ui/svg.ts';
import { T } from '../../../ui/translate.ts';

/** In hundredths of the picture's width. */
const BOX = { w: 100, h: 53.33 };
const CAR = { left: 16, top: 19, right: 65.5, bottom: 39.5 };
const ARM = 3;
const WAY = 'M17 40.5C28 44.5 48 44.5 62.5 38.5';
const ARROW = 'M62.5 38.5L60 38.6M62.5 38.5L61.6 40.6';

/** Places in percent, seconds of delay. */
const NOTES = [
  { x: 20, y: 27, after: 0.5, main: 'SCANNING…', small: 'TRACK ANALYSIS' },
  { x: 47, y: 70, after: 1.1, main: 'ROUTE · OPTIMAL', small: 'PRIMARY' },
  { x: 55, y: 29, after: 1.7, main: 'SYSTEM · READY', small: 'TARGET LOCK' },
] as const;

const corner = (x: number, y: number, right: 1 | -1, down: 1 | -1): string => `M${x + right * ARM} ${y}H${x}V${y + down * ARM}`;

export function targeting(weapon: string): HTMLElement {
  const { left, top, right, bottom } = CAR;
  const lines = [corner(left, top, 1, 1), corner(right, top, -1, 1), corner(right, bottom, -1, -1), corner(left, bottom, 1, -1), WAY, ARROW];
  return h(
    'div',
    { class: 'zv-tec' },
    svg(
      'svg',
      { viewBox: `0 0 ${BOX.w} ${BOX.h}`, preserveAspectRatio: 'none' },
      ...lines.map((d) => svg('path', { d, pathLength: 1 })),
    ),
    h('i', { class: 'visor' }),
    NOTES.map(({ x, y, after, main, small }) =>
      h(
        'p',
        { style: { left: `${x}%`, top: `${y}%`, 'animation-delay': `${after}s` } },
        T(main),
        h('small', null, T(small), small === 'PRIMARY' && ` · ${weapon}`),
      ),
    ),
  );
}
