// The pictures of a car from inside: hood, cabin, steering wheel, missile bay.

import { surface } from '../../baked.ts';
import { assetUrl } from '../../images.ts';
import { pixelsOf } from '../../pixels.ts';
import { insidePicture, lit, type InsidePicture } from './light.ts';

/** Width of hoods and cabins. All tables of places on them count their pixels. */
export const GRID = 1536;

export interface InteriorArt {
  im: InsidePicture;
  /** Share of its height at which a hood begins, or a cabin's windscreen ends. */
  linha: number;
  /** The share below which nothing of the world shows through it. */
  fim: number;
}

const measured = new WeakMap<InsidePicture, InteriorArt>();

/** The picture of a kind ("capo", "cabine", "volante" …) for a car's art, or null until it is there. */
export function arte(kind: string, name: string): InteriorArt | null {
  const im = insidePicture(assetUrl(`cars/${kind}-${name}.webp`));
  if (!im) return null;
  let art = measured.get(im);
  if (!art) measured.set(im, (art = { im, ...opening(im, kind) }));
  return art;
}

/** Size of the copy that is looked at, its middle column, and the mean opacity of a row that one can't see through. */
const ROWS = 256;
const WIDE = 64;
const MIDDLE = 30;
const CLOSED = 100;
/** About where it is in all cars, for browsers that let nobody look. */
const UNREAD: Record<string, number | undefined> = { capo: 0.68, cabine: 0.37 };

function opening(im: InsidePicture, kind: string): Pick<InteriorArt, 'linha' | 'fim'> {
  const g = surface(WIDE, ROWS).getContext('2d', { willReadFrequently: true })!;
  g.drawImage(im.file ?? lit(im), 0, 0, WIDE, ROWS);
  const pixels = pixelsOf(g, WIDE, ROWS);
  if (!pixels) return { linha: UNREAD[kind] ?? 0.5, fim: 1 };
  const opacity = (x: number, y: number): number => pixels.data[4 * (y * WIDE + x) + 3]!;
  const rows = Array.from({ length: ROWS }, (_, y) => y);
  const closed = rows.map((y) => opacity(MIDDLE, y) + opacity(MIDDLE + 1, y) + opacity(MIDDLE + 2, y) + opacity(MIDDLE + 3, y) >= 4 * CLOSED);
  const first = closed.indexOf(true);
  const linha = kind === 'capo' ? (first < 0 ? ROWS : first) : closed.lastIndexOf(false) + 1 || 1;
  const lowest = rows.findLastIndex((y) => rows.some((x) => x < WIDE && opacity(x, y) < 255));
  return { linha: linha / ROWS, fim: (lowest + 2) / ROWS };
}
