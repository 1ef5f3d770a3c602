// The views from the road: everything that is only fetched when one of them is first chosen.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import type { Picture } from '../../baked.ts';
import { assetUrl, fetchAhead, imageFailed, imageSettled, lazyImage } from '../../images.ts';
import { item3d, ITENS3D } from '../../items/spin.ts';
import { insideOf, tablesSettled } from '../cockpit/pictures.ts';
import { volante } from '../cockpit/wheel.ts';
import { arte } from '../interior/art.ts';
import { chaveCarro } from '../interior/car.ts';
import { insidePicture, lightInside, lit } from '../interior/light.ts';
import type { ViewMode } from '../modes.ts';
import { bringCars, carsAreThere, leaveRoad } from './around.ts';
import { ceuDe } from './sky/sky.ts';
import { skylineOf } from './sky/skyline.ts';

export { cabineGaragem } from '../cockpit/cockpit.ts';
export { paintEye } from './frame.ts';

/** Without these a view would change its looks while one drives. */
const PICTURES = [
  'visao/asfalto', 'visao/grama', 'visao/brita', 'visao/agua', 'visao/fachada_1', 'visao/fachada_2', 'visao/fachada_3', 'visao/arq_estrutura',
  'fx/missil_v0', 'fx/missil_v1', 'fx/missil_v2', 'fx/missil_v3', 'fx/missil_v4',
];

let here = false;

/** True once every picture has arrived or failed. */
export const arrived = (mode: ViewMode): boolean => here && carsAreThere(mode);

export async function load(mode: ViewMode): Promise<void> {
  const { renderer, state } = globalThis.ZNK_GAME ?? {};
  const sky = `visao/ceu_${ceuDe(renderer?.cena ?? null)}`;
  const around = renderer?.track ? [skylineOf(renderer.track.def.id)] : [];
  const pictures = [...PICTURES, sky, ...around].map((path) => imageSettled(assetUrl(`${path}.webp`)));
  await Promise.all([bringCars(state?.race ?? null, mode), state?.hero && loadInside(state.hero, mode), ...pictures]);
  here = true;
}

/** Gives up what `load` has brought. */
export function leave(): void {
  here = false;
  leaveRoad();
}

/** Asks for the player's car from inside, and for those around it; done when all of it has come or won't. A view over the road keeps nothing of the inside. */
export async function loadInside(car: Vehicle, mode: ViewMode, race?: Race): Promise<void> {
  const bring = mode.carro ? fetchAhead : imageSettled;
  await Promise.all([race && bringCars(race, mode), tablesSettled(), ...insideOf(chaveCarro(car)).map((path) => bring(assetUrl(path)))]);
}

/** Milliseconds of a frame before the start that may go to pictures. */
const SHARE = 4;
/** These are drawn before the start anyway. */
const STILL = /cabine|capo/;

/** Asks for what the coming race will show first. */
export function aquecer({ track }: Race, mode: ViewMode): void {
  const { renderer, state } = globalThis.ZNK_GAME ?? {};
  const cena = renderer?.cena ?? null;
  for (const path of [`visao/ceu_${ceuDe(cena)}`, skylineOf(track.def.id)]) lazyImage(assetUrl(`${path}.webp`));
  for (const kind of Object.keys(ITENS3D)) item3d(kind, 0);
  if (!state?.hero || mode.carro) return;
  lightInside(cena?.clima.tom ?? null);
  warmInside(state.hero);
}

/** Lays the player's car from inside into the light of now, as much of it as a frame has time for. True when nothing is left to wait for. */
export function warmInside(car: Vehicle): boolean {
  const end = performance.now() + SHARE;
  const files = insideOf(chaveCarro(car)).map((path) => ({ path, url: assetUrl(path) }));
  let there = true;
  for (const { path, url } of files) {
    const picture = insidePicture(url);
    if (picture && !STILL.test(path)) lit(picture);
    there &&= picture !== null || imageFailed(url);
    if (performance.now() > end) return false;
  }
  return there;
}

/** A picture of a car from inside on a screen of its own, by day, and the share of its height at which it opens. */
export function arteCarro(kind: string, key: string): { im: Picture; linha: number } | null {
  lightInside(null);
  const art = arte(kind, key);
  return art && { im: lit(art.im), linha: art.linha };
}

/** The steering wheel on a screen of its own, by day. */
export const wheelAlone: typeof volante = (...given) => {
  lightInside(null);
  return volante(...given);
};
