// The light inside a car. Its pictures were painted by day: they darken as the weather does. Lamps go on shining.

import { discard, imutavel, shrunk, whenLost, type Picture } from '../../baked.ts';
import { lazyImage, letGo } from '../../images.ts';
import { pixelsOf } from '../../pixels.ts';
import { drawsInSoftware } from '../../software.ts';
import { densityOf, type Context } from '../../view.ts';

type Tint = readonly number[] | null;

interface Toned {
  w: number;
  h: number;
  tint: Tint;
  picture: Picture;
}

/** A picture of the car from inside: draw `lit` or `still` of it. */
export interface InsidePicture {
  readonly naturalWidth: number;
  readonly naturalHeight: number;
  readonly url: string;
  /** Null once it lies in the light of now, which is all that a race needs. */
  file: HTMLImageElement | null;
  /** Others show the file, too. */
  readonly shared: boolean;
  toned?: Toned;
}

let tint: Tint = null;
const known = new Map<string, InsidePicture>();
whenLost(() => known.clear());

/** Such a picture by its address, null until it has come. */
export function insidePicture(url: string, shared = false): InsidePicture | null {
  const before = known.get(url);
  if (before) return before;
  const file = lazyImage(url);
  if (!file) return null;
  const { naturalWidth, naturalHeight } = file;
  const picture: InsidePicture = { naturalWidth, naturalHeight, url, file, shared };
  known.set(url, picture);
  return picture;
}

/** Gives up what is known of cars other than this one. */
export function forgetOtherCars(urls: readonly string[]): void {
  for (const [url, { shared, toned }] of known) {
    if (shared || urls.includes(url)) continue;
    discard(toned?.picture);
    known.delete(url);
    letGo(url);
  }
}

/** Gives up the files from which nothing more is painted in this race. Without a graphics card each size of the frame takes a new copy. */
export function forgetFiles(): void {
  if (drawsInSoftware()) return;
  for (const one of known.values()) {
    if (one.shared || one.toned?.tint !== tint) continue;
    one.file = null;
    letGo(one.url);
  }
}

/** From here on pictures lie in this light; null is daylight. */
export function lightInside(now: Tint): void {
  tint = now;
}

/** A picture in the light of now, as fine as it takes to draw it `wide` pixels wide. Bitmaps, unlike elements, are fast at every size. */
export function lit(im: InsidePicture, wide = im.naturalWidth, lamps = false): Picture {
  return shrunk(tonedCopy(im, im.naturalWidth, im.naturalHeight, lamps), wide / im.naturalWidth).picture as Picture;
}

/** A picture that lies still before the driver and fills the frame. Without a graphics card only whole pixels of a copy in that size are fast. */
export function still(im: InsidePicture, w: number, h: number, lamps = false): Picture {
  return drawsInSoftware() ? tonedCopy(im, Math.round(w), Math.round(h), lamps) : tonedCopy(im, im.naturalWidth, im.naturalHeight, lamps);
}

/** Draws it, by whole pixels where that is faster. */
export function drawStill(g: Context, picture: Picture, x: number, y: number, w: number, h: number): void {
  if (drawsInSoftware() && densityOf(g) === 1) g.drawImage(picture, Math.round(x), Math.round(y));
  else g.drawImage(picture, x, y, w, h);
}

function tonedCopy(im: InsidePicture, w: number, h: number, lamps: boolean): Picture {
  const { toned } = im;
  if (toned && toned.tint === tint && toned.w === w && toned.h === h) return toned.picture;
  const file = (im.file ??= lazyImage(im.url));
  // The light before serves until the file is back.
  if (toned && !file) return toned.picture;
  discard(toned?.picture);
  const picture = imutavel(w, h, (g) => {
    g.imageSmoothingQuality = 'high';
    g.drawImage(file!, 0, 0, w, h);
    if (tint) darken(g, w, h, tint, lamps);
  });
  im.toned = { w, h, tint, picture };
  return picture;
}

/** Under a roof it is darker than outside. */
const ROOF = 1.15;
/** Shares of full brightness and of full colour from which on a pixel belongs to a lamp, and over which it gains its light. */
const LAMP = { bright: 0.78, colored: 0.42, over: 0.2 };

const share = (value: number, from: number): number => Math.min(1, Math.max(0, (value - from) / LAMP.over));

function darken(g: Context, w: number, h: number, [red, green, blue, alpha]: readonly number[], lamps: boolean): void {
  const strength = Math.min(1, alpha! * ROOF);
  const dark = [red!, green!, blue!].map((channel) => strength * (1 - channel / 255)) as [number, number, number];
  const pixels = pixelsOf(g, w, h);
  if (!pixels) {
    g.globalCompositeOperation = 'source-atop';
    g.fillStyle = `rgba(${red},${green},${blue},${strength})`;
    g.fillRect(0, 0, w, h);
    return;
  }
  const { data } = pixels;
  for (let i = 0; i < data.length; i += 4) {
    const [r, g1, b] = [data[i]!, data[i + 1]!, data[i + 2]!];
    const high = Math.max(r, g1, b);
    const shade = lamps && high > 200 ? 1 - share(high / 255, LAMP.bright) * share(1 - Math.min(r, g1, b) / high, LAMP.colored) : 1;
    data[i] = r * (1 - dark[0] * shade);
    data[i + 1] = g1 * (1 - dark[1] * shade);
    data[i + 2] = b * (1 - dark[2] * shade);
  }
  g.putImageData(pixels, 0, 0);
}
