// Photographic fronts of the buildings beside the road.

import { assetUrl, lazyImage } from '../../images.ts';
import type { Context } from '../../view.ts';
import { quad, type Foot } from './batch.ts';
import { cam, prof } from './camera.ts';
import { modules, type Photo } from './warp.ts';

const N_FACHADA = 3;
const REACH = 170;

export const photo = (name: string): Photo | null => lazyImage(assetUrl(`visao/${name}.webp`));

/** Which front a building has, by its first corner: always the same. */
export const frontOf = (first: Foot): number => Math.abs(Math.round(7 * first[0] + 13 * first[1])) % N_FACHADA;

/** Lays a front onto one face of a building. False where plain windows must do. */
export function fachada(g: Context, first: Foot, a: Foot, b: Foot, h: number, luz: number): boolean {
  if (Math.min(prof(...a), prof(...b)) > REACH * cam.fino) return false;
  const front = photo(`fachada_${1 + frontOf(first)}`);
  if (!front) return false;
  modules(g, front, ...a, ...b, 0, h);
  if (luz < 0.6) quad(g, a, b, 0, h, `rgba(10,14,24,${0.32 * (1 - luz / 0.6)})`);
  return true;
}
