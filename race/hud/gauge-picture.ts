// The gauge as it is drawn once: dial, lights, needle, speed box. Lengths in the drawing's own units.
import { svg, type Attributes } from '../../ui/svg.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { G_A0, G_NLED, G_NNIT, G_SW, G_VMAX } from './gauge-reading.ts';

const CENTRE = 120;
/** Opacity of a light that is off. */
export const UNLIT = 0.12;
export const UNLIT_NITRO = 0.14;
/** The nitro arc runs across the bottom. */
const NITRO_FROM = 152;
const NITRO_TO = 208;
/** Degrees between two lights, on either side of each. */
const REV_GAP = 0.9;
const NITRO_GAP = 1;

const PALE = '#E2E8FF';
const YELLOW = '#FFD23D';

/** Needle from its broad tail, 12 below the centre, to its tip; and the parts of the drawing that it and the speed box take. */
const NEEDLE = 'M118.6 132L119.2 36H120.8L121.4 132Z';
const NEEDLE_BOX = '109 36 22 96';
const SPEED_BOX = '-71 177 98 60';

export interface GaugePicture {
  /** A drawing of its own, over the dial: it turns without the dial being painted again. So is the speed box. */
  needle: HTMLElement;
  revs: SVGElement[];
  nitro: SVGElement[];
  shift: SVGElement;
  badge: SVGElement;
  brake: SVGElement;
  throttle: SVGElement;
}

/** The point at a radius and an angle clockwise from twelve o'clock. */
export function gXY(radius: number, degrees: number): string {
  const a = (degrees / 180) * Math.PI;
  return `${two(CENTRE + radius * Math.sin(a))} ${two(CENTRE - radius * Math.cos(a))}`;
}

/** The outline of a ring segment. */
export function gArc(inner: number, outer: number, from: number, to: number): string {
  const large = to - from > 180 ? 1 : 0;
  return (
    `M${gXY(outer, from)}A${outer} ${outer} 0 ${large} 1 ${gXY(outer, to)}` +
    `L${gXY(inner, to)}A${inner} ${inner} 0 ${large} 0 ${gXY(inner, from)}Z`
  );
}

const two = (value: number): string => String(Number(value.toFixed(2)));

export function drawGauge(drawing: Element): GaugePicture {
  const revs = Array.from({ length: G_NLED }, (_, i) => {
    const step = G_SW / G_NLED;
    const place = i / G_NLED;
    const fill = place < 0.62 ? 'var(--go)' : place < 0.8 ? YELLOW : 'var(--harm)';
    const d = gArc(101, 110, G_A0 + step * i + REV_GAP, G_A0 + step * (i + 1) - REV_GAP);
    return svg('path', { d, fill, opacity: UNLIT, class: place < 0.8 ? null : 'red' });
  });
  const nitro = Array.from({ length: G_NNIT }, (_, i) => {
    const step = (NITRO_TO - NITRO_FROM) / G_NNIT;
    const d = gArc(96, 104, NITRO_FROM + step * i + NITRO_GAP, NITRO_FROM + step * (i + 1) - NITRO_GAP);
    return svg('path', { d, fill: 'var(--brass)', opacity: UNLIT_NITRO });
  });
  const needle = h(
    'div',
    { id: 'gneedle' },
    svg(
      'svg',
      { viewBox: NEEDLE_BOX },
      svg('path', { d: NEEDLE, fill: 'url(#gneed)' }),
      disc(CENTRE, 9.5, { fill: 'var(--night-1)', stroke: 'var(--data)', 'stroke-width': 2 }),
      disc(CENTRE, 3.4, { fill: 'var(--harm)' }),
    ),
  );
  const shift = word('SHIFT', CENTRE, 96, { 'font-size': 15, fill: 'var(--harm)', visibility: 'hidden' });
  const badge = svg(
    'g',
    null,
    svg('rect', { x: -64, y: 187, width: 30, height: 28, rx: 3, fill: 'var(--night-3)' }),
    text('N', -49, 207, { id: 'hgear', 'font-size': 18, fill: 'var(--you)' }),
  );
  const brake = svg('rect', { x: -64, y: 222, width: 40, height: 4, rx: 1, fill: 'var(--harm)' });
  const throttle = svg('rect', { x: -20, y: 222, width: 38, height: 4, rx: 1, fill: 'var(--go)' });

  const dial = [
    disc(126.7, 132, { fill: 'url(#gsh)' }),
    disc(CENTRE, 116, { fill: 'url(#gface)' }),
    disc(CENTRE, 115, { fill: 'none', stroke: PALE, 'stroke-opacity': 0.22, 'stroke-width': 1.5 }),
    disc(CENTRE, 94, { fill: 'none', stroke: PALE, 'stroke-opacity': 0.08 }),
    ...revs,
    svg('path', { d: gArc(86, 90, G_A0 + 0.88 * G_SW, G_A0 + G_SW), fill: 'var(--harm)', opacity: 0.85 }),
    ...scale(),
    ...nitro,
    word('NITRO', CENTRE, 238, { 'font-size': 9, 'letter-spacing': 1, fill: 'var(--brass)' }),
    shift,
  ];
  drawing.replaceChildren(paints(), ...dial);
  const speed = svg(
    'svg',
    { id: 'gspeed', viewBox: SPEED_BOX },
    svg('rect', { x: -70, y: 178, width: 96, height: 58, rx: 5, fill: 'var(--night-1)', stroke: PALE, 'stroke-opacity': 0.22 }),
    badge,
    text('0', 4, 206, { id: 'hspd', 'font-size': 24, fill: 'var(--text)' }),
    text('KM/H', 4, 217, { 'font-size': 8, 'letter-spacing': 1, fill: 'var(--text-3)' }),
    brake,
    throttle,
  );
  drawing.after(needle, speed);
  return { needle, revs, nitro, shift, badge, brake, throttle };
}

/** A tick every 10 km/h, a figure every 40. */
function scale(): SVGElement[] {
  const marks: SVGElement[] = [];
  for (let speed = 0; speed <= G_VMAX; speed += 10) {
    const at = G_A0 + (G_SW * speed) / G_VMAX;
    const long = speed % 20 === 0;
    marks.push(
      svg('path', {
        d: `M${gXY(long ? 80 : 84, at)}L${gXY(90, at)}`,
        stroke: speed < 220 ? PALE : 'var(--harm-text)',
        'stroke-width': long ? 1.8 : 1,
        opacity: long ? 0.95 : 0.45,
      }),
    );
    if (speed % 40 !== 0) continue;
    const [x, y] = gXY(68, at).split(' ').map(Number);
    marks.push(text(String(speed), x!, y! + 3.2, { 'font-size': 10, fill: 'var(--text-3)' }));
  }
  return marks;
}

/** The soft shadow, the lacquered face with its one hard reflection, and the needle's two halves. */
function paints(): SVGElement {
  const stop = (offset: number, attributes: Attributes): SVGElement => svg('stop', { offset, ...attributes });
  return svg(
    'defs',
    null,
    svg('radialGradient', { id: 'gsh' }, stop(0.8, { 'stop-opacity': 0.5 }), stop(1, { 'stop-opacity': 0 })),
    svg(
      'linearGradient',
      { id: 'gface', x1: 0, y1: 0, x2: 1, y2: 0.9 },
      stop(0, { 'stop-color': '#20232F' }),
      stop(0.36, { 'stop-color': '#171A24' }),
      stop(0.365, { 'stop-color': '#0D0E16' }),
      stop(1, { 'stop-color': '#08090F' }),
    ),
    svg(
      'linearGradient',
      { id: 'gneed', x1: 0, y1: 36, x2: 0, y2: 132, gradientUnits: 'userSpaceOnUse' },
      stop(0.5, { 'stop-color': 'var(--harm)' }),
      stop(0.56, { 'stop-color': '#D5D9E6' }),
    ),
  );
}

function disc(cy: number, r: number, attributes: Attributes): SVGElement {
  return svg('circle', { cx: CENTRE, cy, r, ...attributes });
}

function text(words: string, x: number, y: number, attributes: Attributes): SVGElement {
  return svg('text', { x, y, 'text-anchor': 'middle', ...attributes }, words);
}

/** A text that follows the player's language. */
function word(words: string, x: number, y: number, attributes: Attributes): SVGElement {
  const label = text(T(words), x, y, attributes);
  globalThis.ZNK_I18N?.aoTrocar(() => void (label.textContent = T(words)));
  return label;
}
