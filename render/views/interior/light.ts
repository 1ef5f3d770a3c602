// The light inside a car. Its pictures were painted by day: they darken as the weather does. Lamps go on shining.

import { imutavel, whenLost, type Picture } from '../../baked.ts';
import { drawsInSoftware } from '../../software.ts';
import type { Context } from '../../view.ts';

type Tint = readonly number[] | null;

interface Toned {
  w: number;
  h: number;
  tint: Tint;
  picture: Picture;
}

let tint: Tint = null;
let toned = new WeakMap<HTMLImageElement, Toned>();
whenLost(() => (toned = new WeakMap()));

/** From here on pictures lie in this light; null is daylight. */
export function lightInside(now: Tint): void {
  tint = now;
}

/** Shares of full brightness and of full colour from which on a pixel belongs to a lamp, and over which it gains its light. */
const LAMP = { bright: 0.78, colored: 0.42, over: 0.2 };

/** A picture in the light of now, at a size of its own or as large as it is. */
export function lit(im: HTMLImageElement, lamps = false, w = im.naturalWidth, h = im.naturalHeight): CanvasImageSource {
  const own = w === im.naturalWidth && h === im.naturalHeight;
  if (!tint && own) return im;
  let copy = toned.get(im);
  if (!copy || copy.tint !== tint || copy.w !== w || copy.h !== h) {
    if (copy && 'close' in copy.picture) copy.picture.close();
    const picture = imutavel(w, h, (g) => {
      g.imageSmoothingQuality = 'high';
      g.drawImage(im, 0, 0, w, h);
      if (!tint) return;
      if (lamps) darken(g, w, h, tint);
      else {
        g.globalCompositeOperation = 'source-atop';
        g.fillStyle = `rgba(${tint.join()})`;
        g.fillRect(0, 0, w, h);
      }
    });
    toned.set(im, (copy = { w, h, tint, picture }));
  }
  return copy.picture;
}

/** Draws what lies still before the driver and fills the frame. Without a graphics card only whole pixels of a copy in that size are fast. */
export function drawStill(g: Context, im: HTMLImageElement, x: number, y: number, w: number, h: number, lamps = false): void {
  if (drawsInSoftware()) g.drawImage(lit(im, lamps, Math.round(w), Math.round(h)), Math.round(x), Math.round(y));
  else g.drawImage(lit(im, lamps), x, y, w, h);
}

const share = (value: number, from: number): number => Math.min(1, Math.max(0, (value - from) / LAMP.over));

function darken(g: Context, w: number, h: number, [red, green, blue, alpha]: readonly number[]): void {
  const pixels = g.getImageData(0, 0, w, h);
  const { data } = pixels;
  for (let i = 0; i < data.length; i += 4) {
    const [r, b, c] = [data[i]!, data[i + 1]!, data[i + 2]!];
    const high = Math.max(r, b, c);
    const lamp = high < 200 ? 0 : share(high / 255, LAMP.bright) * share(1 - Math.min(r, b, c) / high, LAMP.colored);
    const k = alpha! * (1 - lamp);
    data[i] = r + (red! - r) * k;
    data[i + 1] = b + (green! - b) * k;
    data[i + 2] = c + (blue! - c) * k;
  }
  g.putImageData(pixels, 0, 0);
}
