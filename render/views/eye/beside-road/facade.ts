// Photographic fronts of the buildings beside the road.

import { baked } from '../../../baked.ts';
import { assetUrl, lazyImage } from '../../../images.ts';
import type { Context } from '../../../view.ts';
import { quad, type Foot } from '../batch.ts';
import { cam, prof } from '../camera.ts';
import { heightOf, modules, widthOf, type Photo } from '../warp.ts';

/** In shares of a photo's height, from its top down: where the eaves end, and where the floors begin, the lowest first. */
const FRONTS = [
  { eaves: 0.079, floors: [0.724, 0.49, 0.273, 0] },
  { eaves: 0.054, floors: [0.674, 0.355, 0] },
  { eaves: 0.038, floors: [0.801, 0.606, 0.41, 0.213, 0] },
] as const;
/** Metres of a floor. */
export const FLOOR = 3.2;
const REACH = 170;

export const photo = (name: string): Photo | null => lazyImage(assetUrl(`visao/${name}.webp`));

/** Which front a building has, by its first corner: always the same. */
export const frontOf = (first: Foot): number => Math.abs(Math.round(7 * first[0] + 13 * first[1])) % FRONTS.length;

/** A front with as many floors as a wall has room for; null until its photo is there. */
export function frontFor(kind: number, metres: number): Photo | null {
  const whole = photo(`fachada_${1 + kind}`);
  const { eaves, floors } = FRONTS[kind]!;
  const fit = Math.min(floors.length, Math.max(1, Math.round(metres / FLOOR)));
  if (!whole || fit === floors.length) return whole;
  const [w, h] = [widthOf(whole), heightOf(whole)];
  const [top, from] = [eaves, floors[fit - 1]!].map((share) => Math.round(share * h)) as [number, number];
  return baked(`front ${kind}, floors ${fit}`, w, top + h - from, (g) => {
    g.drawImage(whole, 0, top - from);
    g.drawImage(whole, 0, 0, w, top, 0, 0, w, top);
  }, whole);
}

/** Lays a front onto one face of a building. False where plain windows must do. */
export function fachada(g: Context, first: Foot, a: Foot, b: Foot, h: number, luz: number): boolean {
  if (Math.min(prof(...a), prof(...b)) > REACH * cam.fino) return false;
  const front = frontFor(frontOf(first), h);
  if (!front) return false;
  modules(g, front, ...a, ...b, 0, h);
  if (luz < 0.6) quad(g, a, b, 0, h, `rgba(10,14,24,${0.32 * (1 - luz / 0.6)})`);
  return true;
}
