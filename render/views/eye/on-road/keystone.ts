// A thing from its picture, so near that perspective bends it: the side towards the camera is taller, and stands lower.

import { reused } from '../../../baked.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { cam } from '../camera.ts';

interface Bend {
  /** The column that stays as it is, the row of the ground, and how many pixels the thing is tall. */
  x: number;
  ground: number;
  tall: number;
  /** Pixels down for each to the right, at the ground and at the top. */
  low: number;
  high: number;
}

/** Pixels by which an upright slice may stand off the next: more would be seen as steps, but fewer slices cost less without a graphics card. And what lies around the thing: its shadow, its flames. */
const STEP = { fast: 0.8, slow: 3 };
const AROUND = 0.35;
/** Share of the frame's width beyond its edges that is bent, too: a car that touches the camera is several frames wide. */
const BESIDE = 0.1;

let scratch: Context | null = null;

/** `left` and `wide` say where `paint` paints. */
export function keystone(g: Context, left: number, wide: number, { x, ground, tall, low, high }: Bend, paint: (g: Context) => void): void {
  const x0 = Math.floor(Math.max(left - AROUND * wide, -BESIDE * cam.W));
  const w = Math.ceil(Math.min(left + (1 + AROUND) * wide, (1 + BESIDE) * cam.W)) - x0;
  /** By so much a row may move into the frame. */
  const moved = Math.max(x - x0, x0 + w - x) * Math.max(Math.abs(low), Math.abs(high)) + BESIDE * cam.H;
  const y0 = Math.floor(Math.max(ground - (1 + AROUND) * tall, -moved));
  const h = Math.ceil(Math.min(ground + AROUND * tall, cam.H + moved)) - y0;
  if (w <= 0 || h <= 0) return;
  scratch = reused(scratch, w, h);
  const { canvas } = scratch;
  scratch.translate(-x0, -y0);
  paint(scratch);
  const slice = Math.max(2, Math.floor((2 * (drawsInSoftware() ? STEP.slow : STEP.fast)) / Math.abs(high - low)));
  for (let from = 0; from < w; from += slice) {
    const shown = Math.min(slice + 1, w - from);
    const middle = x0 + from + slice / 2;
    const aside = middle - x;
    // A row goes down by `low` at the ground, by `high` at the top, and between them in proportion.
    const scale = 1 - (aside * (high - low)) / tall;
    const top = ground + aside * low + (y0 - ground) * scale;
    const slant = (low + high) / 2;
    g.save();
    g.transform(1, slant, 0, 1, 0, -slant * middle);
    g.drawImage(canvas, from, 0, shown, h, x0 + from, top, shown, h * scale);
    g.restore();
  }
}
