// Photographic fronts of the buildings beside the road.

import { assetUrl, lazyImage } from '../../images.ts';
import type { Context } from '../../view.ts';
import { quad, type Foot } from './batch.ts';
import { cam, prof } from './camera.ts';
import { modules, type Photo } from './warp.ts';

const N_FACHADA = 3;
const REACH = 170;

export const photo = (name: string): Photo | null => lazyImage(assetUrl(`visao/${name}.webp`));

/** Lays a front onto one face of a building, always the same for each. False where plain windows must do. */
export function fachada(g: Context, first: Foot, a: Foot, b: Foot, h: number, luz: number): boolean {
  if (Math.min(prof(...a), prof(...b)) > REACH * cam.fino) return false;
  const id = Math.abs(Math.round(7 * first[0] + 13 * first[1]));
  const front = photo(`fachada_${1 + (id % N_FACHADA)}`);
  if (!front) return false;
  modules(g, front, ...a, ...b, 0, h);
  if (luz < 0.6) quad(g, a, b, 0, h, `rgba(10,14,24,${0.32 * (1 - luz / 0.6)})`);
  return true;
}
