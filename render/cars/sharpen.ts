// Cars' pictures for close looks: enlarged once, then sharpened.

import { surface, whenLost } from '../baked.ts';
import { pixelsOf } from '../pixels.ts';
import type { PoseSprite } from './pose.ts';

const STRENGTH = 0.42;
/** Enlargements below the first are not worth a copy; those above the second show no more. */
const SMALLEST = 1.12;
const LARGEST = 2.2;
const MOST_COPIES = 70;

const copies = new Map<string, HTMLCanvasElement>();
whenLost(() => copies.clear());

/** A pose's picture for `target` pixels to each of its own, or null when the picture itself will do. */
export function nitido({ f, im }: PoseSprite, target: number, strength = STRENGTH): HTMLCanvasElement | null {
  const { _whole } = im;
  if (target < SMALLEST || !_whole) return null;
  const step = Math.min(LARGEST, Math.round(4 * target) / 4);
  const key = `${_whole.src}|${step}|${strength}`;
  let copy = copies.get(key);
  if (!copy) {
    copy = surface(Math.round(f.w * step), Math.round(f.h * step));
    const g = copy.getContext('2d', { willReadFrequently: true })!;
    g.imageSmoothingQuality = 'high';
    g.drawImage(_whole, 0, 0, copy.width, copy.height);
    const pixels = pixelsOf(g, copy.width, copy.height);
    if (pixels) {
      sharpen(pixels, strength);
      g.putImageData(pixels, 0, 0);
    }
    if (copies.size > MOST_COPIES) copies.clear();
    copies.set(key, copy);
  }
  return copy;
}

/** Lifts every pixel off its four neighbours. The outermost ones stay. */
function sharpen({ data, width, height }: ImageData, strength: number): void {
  const before = data.slice();
  const row = 4 * width;
  for (let y = 1; y < height - 1; y++) {
    for (let i = y * row + 4; i < (y + 1) * row - 4; i += 4) {
      if (before[i + 3] === 0) continue;
      for (let c = i; c < i + 3; c++) {
        const around = before[c - 4]! + before[c + 4]! + before[c - row]! + before[c + row]!;
        data[c] = before[c]! * (1 + 4 * strength) - strength * around;
      }
    }
  }
}
