// What the garage view knows of the car on its turntable, and the photos that are asked for with it.
import { imageSettled, letGo } from '../../../render/images.ts';
import { inTurn, type Turn } from '../../../ui/load-order.ts';
import { newCamera, type Camera } from './camera.ts';
import type { GarageContext, Key } from './context.ts';
import { frontOf, photosOf, type PhotoSheet } from './photos.ts';

export interface GarageViewState {
  /** What the game said last. */
  ctx: GarageContext;
  /** Whose car stands there. */
  driver: string;
  sheet: PhotoSheet | null;
  camera: Camera;
  /** A car without photos from all sides is shown by the one from the front. */
  frontal: boolean;
  /** The part that is lit. */
  sel: Key;
  /** Levels that were paid at the last paint; null before the car's first. */
  pagosAntes: GarageContext['pagos'] | null;
  /** The photos from all sides wait for nothing else any more. */
  hurried: boolean;
  /** A picture is due even if the camera rests. */
  sujo: boolean;
  /** Nobody looks at it any more. */
  gone: boolean;

  /** Chosen levels are shown beside the paid ones. */
  modoPrev: boolean;
  /** The car is seen from its seat. */
  ckOn: boolean;
  /** The player knows by now how a car is turned. */
  tocou: boolean;
  /** A finished build is celebrated, and the rest is quiet. */
  cala: boolean;
}

/** A car comes in. What isn't the last one's own stays. */
export function zerar(ctx: GarageContext, last?: GarageViewState): GarageViewState {
  const driver = ctx.driver.id;
  const sheet = photosOf(driver);
  const { modoPrev, ckOn, tocou, cala } = last ?? { modoPrev: true, ckOn: false, tocou: false, cala: false };
  const state: GarageViewState = {
    ctx, driver, sheet, camera: newCamera(sheet !== null), frontal: sheet === null, sel: 'engine', pagosAntes: null, hurried: false, sujo: true, gone: false,
    modoPrev, ckOn, tocou, cala,
  };
  load(state, 's-shop', frontOf(driver));
  loadPhotos(state, 'rest');
  return state;
}

/** Whoever has left by then needs none of it. */
const load = (state: GarageViewState, turn: Turn, url: string): void =>
  void inTurn(turn, async () => {
    if (!state.gone) await imageSettled(url);
    state.sujo = true;
  });

/** The car leaves, and with it the largest of its pictures, also while that is on its way. */
export function leave(state: GarageViewState): void {
  state.gone = true;
  if (state.sheet?.between) letGo(state.sheet.between.url);
}

/** All of them are wanted as soon as the player turns the car; until then others may go first. */
export function loadPhotos(state: GarageViewState, turn: Turn): void {
  const { sheet, hurried } = state;
  if (!sheet || hurried) return;
  state.hurried = turn !== 'rest';
  for (const { url } of sheet.photos) load(state, turn, url);
  if (sheet.between) load(state, turn, sheet.between.url);
}
