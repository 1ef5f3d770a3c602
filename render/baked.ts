// Pictures that the game paints for itself once and then only copies.

import type { Context } from './view.ts';

/** A finished picture. Immutable bitmaps copy fastest; where the platform makes none, a canvas serves. */
export type Picture = ImageBitmap | HTMLCanvasElement;

/** A picture as `paint` leaves it. */
export function imutavel(w: number, h: number, paint: (g: Context) => void): Picture {
  const offscreen = typeof OffscreenCanvas === 'undefined' ? null : new OffscreenCanvas(w, h);
  const g = offscreen?.getContext('2d');
  if (offscreen && g) {
    // The two contexts differ only in what needs a page element.
    paint(g as unknown as Context);
    return offscreen.transferToImageBitmap();
  }
  const cv = surface(w, h);
  paint(cv.getContext('2d')!);
  return cv;
}

/** Gives the memory of a picture back at once. */
export function discard(picture: Picture | undefined): void {
  if (picture && 'close' in picture) picture.close();
}

export function surface(w: number, h: number): HTMLCanvasElement {
  const cv = document.createElement('canvas');
  cv.width = w;
  cv.height = h;
  return cv;
}

/** An empty surface of at least that size: the one of before, for fresh memory costs more than the painting. */
export function reused(before: Context | null, w: number, h: number, how?: CanvasRenderingContext2DSettings): Context {
  const g = before ?? surface(w, h).getContext('2d', how)!;
  const { canvas } = g;
  if (canvas.width < w || canvas.height < h) Object.assign(canvas, { width: Math.max(w, canvas.width), height: Math.max(h, canvas.height) });
  else {
    g.resetTransform();
    g.clearRect(0, 0, w, h);
  }
  return g;
}

interface Entry {
  picture: Picture;
  of: unknown;
}

const entries = new Map<string, Entry>();

/**
 * The picture kept under `key`: painted the first time, and again when its size or `of`, the thing it
 * shows, is another. One picture a key, so what changes often must not be part of the key.
 */
export function baked(key: string, w: number, h: number, paint: (g: Context) => void, of?: unknown): Picture {
  let entry = entries.get(key);
  if (!entry || entry.picture.width !== w || entry.picture.height !== h || entry.of !== of) {
    discard(entry?.picture);
    entry = { picture: imutavel(w, h, paint), of };
    entries.set(key, entry);
  }
  return entry.picture;
}

export const isBaked = (key: string): boolean => entries.has(key);

/** Copies of half the size. */
let halves = new WeakMap<object, Picture>();

/**
 * A picture that is to be drawn at `scale`, or a smaller copy and the scale for that one: to shrink a large
 * picture much is slow in every frame, and what is fine in it flickers.
 */
export function shrunk(picture: Picture | HTMLImageElement, scale: number): { picture: Picture | HTMLImageElement; scale: number } {
  if (scale > 0.5 || Math.min(picture.width, picture.height) < 8) return { picture, scale };
  let half = halves.get(picture);
  if (!half) {
    const [w, h] = [Math.ceil(picture.width / 2), Math.ceil(picture.height / 2)];
    half = imutavel(w, h, (g) => {
      g.imageSmoothingQuality = 'high';
      g.drawImage(picture, 0, 0, picture.width / 2, picture.height / 2);
    });
    halves.set(picture, half);
  }
  return shrunk(half, 2 * scale);
}

/** Other stores of painted pictures. */
const stores: (() => void)[] = [];

/** Has `forget` called when what was painted is lost. */
export function whenLost(forget: () => void): void {
  stores.push(forget);
}

/** Forgets every painted picture: after a loss of graphics memory they are all empty. */
export function forgetBaked(): void {
  for (const { picture } of entries.values()) discard(picture);
  entries.clear();
  halves = new WeakMap();
  for (const forget of stores) forget();
}
