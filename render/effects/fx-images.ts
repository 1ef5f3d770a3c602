// The rocket and the explosion as files.

import { inTurn } from '../../ui/load-order.ts';
import type { Picture } from '../baked.ts';
import { assetUrl, lazyImage } from '../images.ts';
import { inNextRace } from '../next-race.ts';
import { cutSheet } from '../sheet.ts';
import type { Context, Point } from '../view.ts';

/** The rocket is painted from 16 sides; headings count in 32nds of a turn from +z towards +x. */
export const M3D_N = 32;
/** Its pictures: pixels a metre, and their size. */
const M3D_S = 100;
const M3D_W = 440;
const M3D_H = 300;
/** Metres from its tail to its nose. */
export const MISSIL_M = 2.5;
/** Frames of an explosion. */
export const BLAST_FRAMES = 16;

/** One file for all pictures of a kind, as large as a race from above shows them: their size, and how many in a row. As art/sheets.py packs them. */
const SHEETS = { rocket: [154, 105], blast: [320, 320] } as const;
const ACROSS = 4;
const COUNT = 16;
/** A picture may be enlarged by this much before it looks soft. */
const SOFTEST = 1.2;

/** By kind; null when the file can't be had. */
const sheets = new Map<keyof typeof SHEETS, readonly Picture[] | null>();
const asked = new Map<keyof typeof SHEETS, Promise<void>>();

function loadSheet(kind: keyof typeof SHEETS): Promise<void> {
  if (!asked.has(kind)) asked.set(kind, fetchSheet(kind));
  return asked.get(kind)!;
}

async function fetchSheet(kind: keyof typeof SHEETS): Promise<void> {
  const [w, h] = SHEETS[kind];
  const cells = Array.from({ length: COUNT }, (_, i) => [(i % ACROSS) * w, Math.floor(i / ACROSS) * h, w, h] as const);
  try {
    sheets.set(kind, await cutSheet(assetUrl(`fx/${kind}_race.webp`), cells));
  } catch {
    sheets.set(kind, null);
    inNextRace(() => void asked.delete(kind));
  }
}

/** A picture that is to be drawn `width` pixels wide: from the sheet, or by itself where that is too small or missing. */
function fromSheet(kind: keyof typeof SHEETS, i: number, id: string, width: number): Picture | HTMLImageElement | null {
  const small = sheets.get(kind)?.[i];
  if (small && width <= SOFTEST * small.width) return small;
  void loadSheet(kind);
  return sheets.has(kind) ? (fxImg(id) ?? small ?? null) : null;
}

/** An effect picture in full size, or null until it has loaded. */
export function fxImg(id: string): HTMLImageElement | null {
  return lazyImage(assetUrl(`fx/${id}.webp`));
}

/** The picture of the rocket at a heading. */
export function m3dNome(q: number): string {
  const even = (2 * Math.round(q / 2)) % M3D_N;
  return `missil3d/p_${String(even).padStart(2, '0')}`;
}

/** The rocket as it looks on a heading in radians at a scale of the race, or null until it has loaded. */
export function rocketImage(yaw: number, ppm: number): Picture | HTMLImageElement | null {
  const q = (Math.round((yaw / (2 * Math.PI)) * M3D_N) + M3D_N) % M3D_N;
  return fromSheet('rocket', Math.round(q / 2) % COUNT, m3dNome(q), (M3D_W * ppm) / M3D_S);
}

/** A frame of the explosion that is to be drawn this wide, or null until it has loaded. */
export const blastImage = (frame: number, width: number): Picture | HTMLImageElement | null =>
  fromSheet('blast', frame, `explosao_${frame}`, width);

/** Draws such a picture around the rocket's middle. */
export function stampRocket(g: Context, image: CanvasImageSource, { x, y }: Point, ppm: number): void {
  const scale = ppm / M3D_S;
  g.drawImage(image, x - (M3D_W * scale) / 2, y - (M3D_H * scale) / 2, M3D_W * scale, M3D_H * scale);
}

/** Asks for the effect pictures, so that the first shot already has them. */
export function fxPreload(): void {
  for (const kind of ['rocket', 'blast'] as const) void inTurn('road', () => loadSheet(kind));
}
