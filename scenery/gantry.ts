// The start gantry: two posts, and between them a wall of lamps that follows the countdown.

import { baked, type Picture } from '../render/baked.ts';
import { rgba } from '../render/colors.ts';
import { lightOf, stamp } from '../render/effects/light.ts';
import { ISO_H } from '../render/projection.ts';
import { disc, lerpP } from '../render/shapes.ts';
import { withState, type Context, type GroundPoint, type Point, type View } from '../render/view.ts';
import type { Race } from '../sim/race.ts';
import { addPolygon, SOMBRA, type Surface } from './plane.ts';
import type { Site } from './site.ts';
import { groundAt } from './track/segments.ts';
import type { Air } from './weather/weather.ts';

/** The feet of its posts: right and left of the road. */
export interface StartGantry {
  a: GroundPoint;
  b: GroundPoint;
}

export interface Gantry {
  portico: StartGantry | undefined;
}

/** Metres. */
const POST = { beside: 2.2, top: 7.6, w: 0.44 };
const PANEL = { bottom: 7.4, top: 12.6 };
const LEDS = { columns: 16, rows: 5 };
/** Shares of the panel: where the first bar begins, how far apart they begin, and how wide each is. */
const BARS = { first: 0.05, next: 0.3, wide: 0.26 };
/** Width of the painted panel. */
const PIXELS = 1024;

const PALETTES = {
  red: { lit: '#FF2B2B', core: '#FF9A9A', dark: '#4A0F12' },
  amber: { lit: '#FFC21A', core: '#FFF0A8', dark: '#4A3708' },
  green: { lit: '#2BFF6A', core: '#B8FFD0', dark: '#07301A' },
} as const;

/** Seconds of countdown left below which each red bar is lit, and below which all are amber. */
const RED = [3.0, 2.7, 2.4] as const;
const AMBER = 1.4;
/** Seconds of green after the start. */
const GREEN = 2.5;

export function placeGantry({ tr, pista0 }: Pick<Site, 'tr' | 'pista0'>): StartGantry {
  const post = (side: -1 | 1): GroundPoint => groundAt(tr, tr.gridS, side * (pista0.asfalto + POST.beside));
  return { a: post(-1), b: post(1) };
}

/** The panel's shadow on the road. */
export function paintGantryShadow({ R, portico, clima }: Surface & Pick<Air, 'clima'> & Gantry, g: Context): void {
  if (!portico || clima.sombra <= 0) return;
  const { a, b } = portico;
  const under = ({ x, z }: GroundPoint, height: number): GroundPoint => ({ x: x + SOMBRA.x * height, z: z + SOMBRA.z * height });
  g.fillStyle = `rgba(10,12,18,${clima.sombra})`;
  g.beginPath();
  addPolygon(R, g, [under(a, PANEL.bottom), under(b, PANEL.bottom), under(b, PANEL.top), under(a, PANEL.top)]);
  g.fill();
}

export function desenhaPoste(view: View, g: Context, { x, z }: GroundPoint): void {
  const foot = view.toScreen(x, 0, z);
  const top = view.toScreen(x, POST.top, z);
  const w = POST.w * view.ppm;
  g.fillStyle = '#2A2D33';
  g.fillRect(foot.x - w / 2, top.y, w, foot.y - top.y);
}

function lamps(race: Race | null): { color: keyof typeof PALETTES; lit: readonly boolean[] } {
  if (race?.state === 'countdown') {
    if (race.countdown < AMBER) return { color: 'amber', lit: [true, true, true] };
    return { color: 'red', lit: RED.map((left) => race.countdown < left) };
  }
  if (race?.state === 'racing' && race.time < GREEN) return { color: 'green', lit: [true, true, true] };
  return { color: 'red', lit: [false, false, false] };
}

export function desenhaPortico({ R, portico }: Surface & Gantry, g: Context, race: Race | null): void {
  if (!portico) return;
  const { a, b } = portico;
  const at = (p: GroundPoint, y: number): Point => R.toScreen(p.x, y, p.z);
  const bottom = [at(a, PANEL.bottom), at(b, PANEL.bottom)] as const;
  const beyond = (test: (p: Point) => boolean): boolean => bottom.every(test);
  if (beyond((p) => p.x < -80) || beyond((p) => p.x > R.W + 80)) return;
  if (beyond((p) => p.y < -140) || beyond((p) => p.y > R.H + 60)) return;
  const top = [at(a, PANEL.top), at(b, PANEL.top)] as const;

  const { color, lit } = lamps(race);
  // Across the screen a metre of ground is longest, and a metre of height shorter: painted so, the lamps come out round.
  const ppm = PIXELS / (Math.SQRT2 * Math.hypot(b.x - a.x, b.z - a.z));
  const picture = baked(`gantry ${color} ${lit}`, PIXELS, Math.round((PANEL.top - PANEL.bottom) * ISO_H * ppm), (panel) =>
    paintPanel(panel, ppm, PALETTES[color], lit),
  );
  drawBetween(g, picture, top, bottom);

  if (R.quality === 0) return;
  const r = 0.19 * Math.hypot(bottom[1].x - bottom[0].x, bottom[1].y - bottom[0].y);
  lit.forEach((on, bar) => {
    const middle = BARS.first + BARS.next * bar + BARS.wide / 2;
    if (on) drawBloom(g, lerpP(lerpP(...bottom, middle), lerpP(...top, middle), 0.5), r, PALETTES[color].lit);
  });
}

/** The panel seen straight on, from the right post to the left one. */
function paintPanel(g: Context, ppm: number, palette: (typeof PALETTES)[keyof typeof PALETTES], lit: readonly boolean[]): void {
  const { width, height } = g.canvas;
  g.fillStyle = '#06070B';
  g.fillRect(0, 0, width, height);
  g.strokeStyle = '#1B1E26';
  g.lineWidth = 0.44 * ppm;
  g.strokeRect(0, 0, width, height);
  lit.forEach((on, bar) => {
    for (let i = 0; i < LEDS.columns; i++) {
      for (let j = 0; j < LEDS.rows; j++) {
        const x = (BARS.first + BARS.next * bar + (BARS.wide * (i + 0.5)) / LEDS.columns) * width;
        const y = (0.2 + (0.6 * (j + 0.5)) / LEDS.rows) * height;
        disc(g, x, y, (on ? 0.2 : 0.16) * ppm, on ? palette.lit : palette.dark);
        if (on) disc(g, x, y, 0.1 * ppm, palette.core);
      }
    }
  });
}

const MOST_SLICES = 96;

/** Stretches a picture between two slanted edges: whole where they are parallel, in slices where they converge. */
function drawBetween(g: Context, picture: Picture, top: readonly [Point, Point], bottom: readonly [Point, Point]): void {
  const { width, height } = picture;
  const converge = Math.hypot(top[1].x - top[0].x - bottom[1].x + bottom[0].x, top[1].y - top[0].y - bottom[1].y + bottom[0].y);
  const slices = Math.min(MOST_SLICES, Math.max(1, Math.ceil(converge / 2)));
  const wide = width / slices;
  for (let k = 0; k < slices; k++) {
    const from = lerpP(...top, k / slices);
    const to = lerpP(...top, (k + 1) / slices);
    const foot = lerpP(...bottom, k / slices);
    const next = lerpP(...bottom, (k + 1) / slices);
    // All edges of a slice share the error: then no step is seen.
    const along = { x: (to.x - from.x + next.x - foot.x) / 2, y: (to.y - from.y + next.y - foot.y) / 2 };
    const down = { x: (foot.x - from.x + next.x - to.x) / 2, y: (foot.y - from.y + next.y - to.y) / 2 };
    const x = (from.x + to.x + foot.x + next.x) / 4 - (along.x + down.x) / 2;
    const y = (from.y + to.y + foot.y + next.y) / 4 - (along.y + down.y) / 2;
    withState(g, () => {
      g.transform(along.x / wide, along.y / wide, down.x / height, down.y / height, x, y);
      // One pixel more covers the joint with the next slice.
      const more = k + 1 < slices ? 1 : 0;
      g.drawImage(picture, k * wide, 0, wide + more, height, 0, 0, wide + more, height);
    });
  }
}

/** The light of a lit bar in the air around it. */
function drawBloom(g: Context, { x, y }: Point, r: number, color: string): void {
  const light = lightOf(`gantry ${color}`, [[0.1, color], [0.3, rgba(color, 0.32)], [0.6, rgba(color, 0.07)], [1, rgba(color, 0)]]);
  withState(g, () => {
    g.globalCompositeOperation = 'lighter';
    stamp(g, light, x - r, y - r, 2 * r, 2 * r, 0.9);
  });
}
