// The shapes of the mirrors' glass, found in the cabin's picture: holes that one can see through.

import { surface, whenLost } from '../../baked.ts';
import { pixelsOf } from '../../pixels.ts';
import { arte, GRID } from '../interior/art.ts';
import { lit, type InsidePicture } from '../interior/light.ts';
import type { Box } from './cabins.ts';

/** Opacity below which a pixel is glass, and pixels by which the glass reaches under its frame. */
const CLEAR = 128;
const UNDER = 2;

const masks = new Map<string, HTMLCanvasElement | null>();
whenLost(() => masks.clear());

/** Null where there is no such hole, and while the picture is on its way. */
export function mascaraVidro(key: string, box: Box, nome: string): HTMLCanvasElement | null {
  const id = `${key} ${nome}`;
  const art = arte('cabine', key);
  if (art && !masks.has(id)) masks.set(id, cut(art.im, box));
  return masks.get(id) ?? null;
}

function cut(im: InsidePicture, [x0, y0, x1, y1]: Box): HTMLCanvasElement | null {
  const [w, h] = [x1 - x0, y1 - y0];
  const mask = surface(w, h);
  const g = mask.getContext('2d', { willReadFrequently: true })!;
  const wide = im.naturalWidth / GRID;
  g.drawImage(im.file ?? lit(im), x0 * wide, y0 * wide, w * wide, h * wide, 0, 0, w, h);
  const pixels = pixelsOf(g, w, h);
  const glass = pixels && holeAt(pixels.data, w, h);
  if (!glass) return null;
  pixels.data.fill(0);
  glass.forEach((inside, i) => (pixels.data[4 * i + 3] = 255 * inside));
  g.putImageData(pixels, 0, 0);
  return mask;
}

/** The hole nearest to the middle, 1 for each of its pixels. What else one sees through is the windscreen. */
export function holeAt(rgba: ArrayLike<number>, w: number, h: number): Uint8Array | null {
  const isClear = (i: number): boolean => rgba[4 * i + 3]! < CLEAR;
  const middle = Math.floor(h / 2) * w + Math.floor(w / 2);
  const aside = Array.from({ length: Math.floor(w / 2) }, (_, d) => [middle + d, middle - d]).flat();
  const seed = aside.find(isClear);
  if (seed === undefined) return null;
  const hole = new Uint8Array(w * h);
  hole[seed] = 1;
  grow(hole, w, h, [seed], isClear);
  for (let pass = 0; pass < UNDER; pass++) {
    const edge = [...hole.keys()].filter((i) => hole[i]);
    for (const i of edge) for (const next of neighbours(i, w, h)) hole[next] = 1;
  }
  return hole;
}

function grow(hole: Uint8Array, w: number, h: number, open: number[], belongs: (i: number) => boolean): void {
  for (let i = open.pop(); i !== undefined; i = open.pop()) {
    for (const next of neighbours(i, w, h)) {
      if (hole[next] || !belongs(next)) continue;
      hole[next] = 1;
      open.push(next);
    }
  }
}

function neighbours(i: number, w: number, h: number): number[] {
  const x = i % w;
  const found: number[] = [];
  if (x > 0) found.push(i - 1);
  if (x < w - 1) found.push(i + 1);
  if (i >= w) found.push(i - w);
  if (i < w * (h - 1)) found.push(i + w);
  return found;
}
