// Soft lights: painted once, then laid down at any size and strength.

import { baked, type Picture } from '../baked.ts';
import { rgba } from '../colors.ts';
import type { Context } from '../view.ts';

const R = 64;

/** Colour stops of a light, from its middle to its rim. */
export type Stops = readonly (readonly [place: number, color: string])[];

/** A disc of light under a name of its own. */
export function lightOf(name: string, stops: Stops): Picture {
  return baked(name, 2 * R, 2 * R, (g) => {
    const light = g.createRadialGradient(R, R, 0, R, R, R);
    for (const [place, color] of stops) light.addColorStop(place, color);
    g.fillStyle = light;
    g.fillRect(0, 0, 2 * R, 2 * R);
  });
}

/** A disc that is `color` in its middle and nothing at its rim. */
export function softDisc(g: Context, x: number, y: number, r: number, color: string, alpha: number): void {
  const light = lightOf(`light ${color}`, [
    [0, rgba(color, 1)],
    [1, rgba(color, 0)],
  ]);
  stamp(g, light, x - r, y - r, 2 * r, 2 * r, alpha);
}

/** Adds a picture's light to what is there already. */
export function shine(g: Context, picture: CanvasImageSource, x: number, y: number, w: number, h: number, alpha: number): void {
  const before = g.globalCompositeOperation;
  g.globalCompositeOperation = 'lighter';
  stamp(g, picture, x, y, w, h, alpha);
  g.globalCompositeOperation = before;
}

/** Copies a picture at a share of the context's own opacity. */
export function stamp(g: Context, picture: CanvasImageSource, x: number, y: number, w: number, h: number, alpha: number): void {
  const before = g.globalAlpha;
  g.globalAlpha = before * alpha;
  g.drawImage(picture, x, y, w, h);
  g.globalAlpha = before;
}
