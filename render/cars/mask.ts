// Where a car's picture is solid: one bit for every second pixel of every second row, read outside the frame.

import { surface } from '../baked.ts';
import { whenIdle } from '../idle.ts';
import { pixelsOf } from '../pixels.ts';
import { pictureAt, type PoseImage } from './art.ts';

interface SilhouetteMask {
  /** Size of the picture. */
  w: number;
  h: number;
  /** Length of a row of bits. */
  w2: number;
  b: Uint8Array;
}

/** Idle milliseconds that reading a picture takes. */
const READ_COST = 12;
const SOLID = 128;

/** Null marks a picture whose pixels the browser keeps to itself. */
const masks = new WeakMap<PoseImage, SilhouetteMask | null>();
const waiting = new WeakSet<PoseImage>();

/** The mask of a picture, read now if need be. */
function maskOf(image: PoseImage): SilhouetteMask | null {
  if (!masks.has(image) && image.naturalWidth > 0) masks.set(image, readMask(image));
  return masks.get(image) ?? null;
}

/** The mask if it has been read; else null, and it is read when the page has time. */
export function maskPronta(image: PoseImage): SilhouetteMask | null {
  const known = masks.get(image);
  if (known === undefined && !waiting.has(image)) {
    waiting.add(image);
    whenIdle(READ_COST, () => {
      waiting.delete(image);
      maskOf(image);
      return false;
    });
  }
  return known ?? null;
}

function readMask(image: PoseImage): SilhouetteMask | null {
  const { naturalWidth: w, naturalHeight: h } = image;
  const w2 = (w + 1) >> 1;
  const h2 = (h + 1) >> 1;
  const g = surface(w2, h2).getContext('2d', { willReadFrequently: true })!;
  g.drawImage(pictureAt(image, 0), 0, 0, w2, h2);
  const pixels = pixelsOf(g, w2, h2);
  if (!pixels) return null;
  const b = new Uint8Array((w2 * h2 + 7) >> 3);
  for (let i = 0; i < w2 * h2; i++) if (pixels.data[4 * i + 3]! > SOLID) b[i >> 3]! |= 1 << (i & 7);
  return { w, h, w2, b };
}

/** Whether the picture is solid at one of its pixels. */
export function maskEm({ w, h, w2, b }: SilhouetteMask, x: number, y: number): boolean {
  if (x < 0 || y < 0 || x >= w || y >= h) return false;
  const i = (y >> 1) * w2 + (x >> 1);
  return ((b[i >> 3]! >> (i & 7)) & 1) === 1;
}
