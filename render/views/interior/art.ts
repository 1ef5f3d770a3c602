// The pictures of a car from inside: hood, cabin, steering wheel, missile bay.

import { surface } from '../../baked.ts';
import { assetUrl, lazyImage } from '../../images.ts';

/** Width of hoods and cabins. All tables of places on them count their pixels. */
export const GRID = 1536;

export interface InteriorArt {
  im: HTMLImageElement;
  /** Share of its height at which a hood begins, or a cabin's windscreen ends. */
  linha: number;
}

const measured = new WeakMap<HTMLImageElement, InteriorArt>();

/** The picture of a kind ("capo", "cabine", "volante" …) for a car's art, or null until it is there. */
export function arte(kind: string, name: string): InteriorArt | null {
  const im = lazyImage(assetUrl(`cars/${kind}-${name}.webp`));
  if (!im) return null;
  let art = measured.get(im);
  if (!art) measured.set(im, (art = { im, linha: opening(im, kind) }));
  return art;
}

/** Rows of the copy in which the middle column is looked at, and the mean opacity of a row that one can't see through. */
const ROWS = 256;
const CLOSED = 100;

function opening(im: HTMLImageElement, kind: string): number {
  try {
    const g = surface(64, ROWS).getContext('2d', { willReadFrequently: true })!;
    g.drawImage(im, 0, 0, 64, ROWS);
    const { data } = g.getImageData(30, 0, 4, ROWS);
    const closed = Array.from({ length: ROWS }, (_, y) => {
      const at = 16 * y + 3;
      return data[at]! + data[at + 4]! + data[at + 8]! + data[at + 12]! >= 4 * CLOSED;
    });
    const first = closed.indexOf(true);
    return (kind === 'capo' ? (first < 0 ? ROWS : first) : closed.lastIndexOf(false) + 1 || 1) / ROWS;
  } catch {
    return 0.5;
  }
}
