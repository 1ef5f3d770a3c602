// The views from the road: everything that is only fetched when one of them is first chosen.

import type { Race } from '../../../sim/race.ts';
import { artKey, loadEyeLevel, loadWhole } from '../../cars/art.ts';
import { assetUrl, imageSettled, lazyImage } from '../../images.ts';
import { item3d, ITENS3D } from '../../items/spin.ts';
import { ceuDe } from './sky.ts';

export { paintEye } from './frame.ts';

/** Without these a view would change its looks while one drives. */
const PICTURES = [
  'visao/asfalto', 'visao/grama', 'visao/brita', 'visao/fachada_1', 'visao/fachada_2', 'visao/fachada_3', 'visao/arq_estrutura',
  'fx/missil_v0', 'fx/missil_v1', 'fx/missil_v2', 'fx/missil_v3', 'fx/missil_v4',
];

let here = false;

/** True once every picture has arrived or failed. */
export const arrived = (): boolean => here;

export async function load(): Promise<void> {
  const sky = `visao/ceu_${ceuDe(globalThis.ZNK_GAME?.renderer.cena ?? null)}`;
  const pictures = [...PICTURES, sky].map((path) => imageSettled(assetUrl(`${path}.webp`)));
  await Promise.all([loadEyeLevel(), ...pictures]);
  here = true;
}

/** Asks for what the coming race will show first. */
export function aquecer({ cars }: Race): void {
  // Near the camera a car is larger than a race from above needs it.
  for (const car of cars) void loadWhole(artKey(car));
  lazyImage(assetUrl(`visao/ceu_${ceuDe(globalThis.ZNK_GAME?.renderer.cena ?? null)}.webp`));
  for (const kind of Object.keys(ITENS3D)) item3d(kind, 0);
}
