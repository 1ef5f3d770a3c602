// Five axes in a ring: how far a car is, and how far it can get.
import { svg } from '../../../ui/svg.ts';
import { T } from '../../../ui/translate.ts';
import type { StatAxis } from '../figures.ts';

const BOX = { w: 120, h: 124 };
const CENTRE = { x: 60, y: 62 };
const RADIUS = 38;
const RINGS = [0.34, 0.67, 1];
/** Where labels stand, and how far type hangs below its own middle. */
const LABEL = { f: 1.27, drop: 2.4 };

/** The first axis points straight up, the others follow clockwise. `f` is a share of the axis. */
export function radarPoint(axis: number, f: number, axes = 5): [x: string, y: string] {
  const angle = ((-90 + (axis * 360) / axes) * Math.PI) / 180;
  return [(CENTRE.x + RADIUS * f * Math.cos(angle)).toFixed(1), (CENTRE.y + RADIUS * f * Math.sin(angle)).toFixed(1)];
}

export const radarPolygon = (shares: readonly number[]): string =>
  shares.map((f, axis) => radarPoint(axis, f, shares.length).join(',')).join(' ');

export function radarSVG(axes: readonly StatAxis[]): SVGElement {
  const ring = (f: number): number[] => axes.map(() => f);
  const polygon = (kind: string, shares: number[]): SVGElement => svg('polygon', { class: kind, points: radarPolygon(shares) });
  return svg(
    'svg',
    { class: 'zv-radar', viewBox: `0 0 ${BOX.w} ${BOX.h}`, role: 'img', 'aria-label': T('UPGRADE HEADROOM') },
    ...RINGS.map((f) => polygon('ring', ring(f))),
    ...axes.map((_, axis) => svg('path', { class: 'ring', d: `M${CENTRE.x} ${CENTRE.y}L${radarPoint(axis, 1, axes.length).join(' ')}` })),
    polygon('max', ring(1)),
    polygon('stock', axes.map(({ base, max }) => base / max)),
    polygon('now', axes.map(({ cur, max }) => cur / max)),
    ...axes.map(({ curto }, axis) => {
      const [x, y] = radarPoint(axis, LABEL.f, axes.length);
      return svg('text', { x, y: (Number(y) + LABEL.drop).toFixed(1) }, T(curto));
    }),
  );
}
