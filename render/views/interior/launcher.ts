// The arm that lifts a missile out of the hood.

import type { Bay } from '../../cars/car-view.ts';
import { lazyData } from '../../data-file.ts';
import type { Context } from '../../view.ts';
import { arte } from './art.ts';
import { lit, type InsidePicture } from './light.ts';
import { missilTras } from './shot.ts';

interface Part {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** In pixels of the first car's hood. */
interface LauncherArt {
  /** Middle and width of the missile in its claws. */
  missil: readonly [x: number, y: number, w: number];
  /** The claws that reach over it. */
  garras: readonly (readonly [x0: number, y0: number, x1: number, y1: number])[];
  'cima-vazio': Part;
  poco: Part;
}

export const LANC = lazyData<Record<string, LauncherArt | undefined>>('cars/lancador.json');

export const launcher = (): LauncherArt | undefined => LANC()?.['muzzo'];

/** The arm or the well in a car's own colours; the plain one serves until they have come. */
export function launcherImage(key: string, part: 'vazio' | 'poco'): InsidePicture | null {
  const own = key === 'muzzo' ? null : arte('lancador', `muzzo-${key}-${part}`);
  return (own ?? arte('lancador', `muzzo-${part}`))?.im ?? null;
}

/** A mapping of the launcher's pixels to the screen: place and scale across and down. */
export interface Mapping {
  x(u: number): number;
  y(v: number): number;
  sx: number;
  sy: number;
}

/** The arm, the missile on it, and the claws over that. `foot` stretches the arm down to a row. */
export function paintArm(g: Context, art: LauncherArt, image: InsidePicture, to: Mapping, bay: Bay, foot = -Infinity): void {
  const { x, y, w, h } = art['cima-vazio'];
  const arm = lit(image, w * to.sx, true);
  const top = to.y(y);
  g.drawImage(arm, to.x(x), top, w * to.sx, Math.max(h * to.sy, foot - top));
  if (!bay.m) return;
  const [mx, my, mw] = art.missil;
  missilTras(g, to.x(mx), to.y(my), mw * to.sx, bay.s >= 1);
  const fine = arm.width / w;
  for (const [x0, y0, x1, y1] of art.garras) {
    const [left, up] = [Math.max(x0, x), Math.max(y0, y)];
    const [wide, high] = [x1 - left, y1 - up];
    g.drawImage(arm, (left - x) * fine, (up - y) * fine, wide * fine, high * fine, to.x(left), to.y(up), wide * to.sx, high * to.sy);
  }
}
