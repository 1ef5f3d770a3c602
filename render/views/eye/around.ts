// The pictures of the cars around the player: each view has those that it shows, and no others.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { artKey, EYE_LEVEL, keepWhole, loadCar, loadEyeLevel, loadWhole } from '../../cars/art.ts';
import { bringBetween, leaveBetween } from '../../cars/between-poses.ts';
import { forgetWheels } from '../../cars/wheel-data.ts';
import { assetUrl, letGo } from '../../images.ts';
import type { Scenery } from '../../scenery.ts';
import { insideOf } from '../cockpit/pictures.ts';
import { chaveCarro } from '../interior/car.ts';
import { forgetOtherCars } from '../interior/light.ts';
import type { ViewMode } from '../modes.ts';
import { keepTurning, loadTurning } from './on-road/turning-wheels.ts';
import { ceuDe } from './sky/sky.ts';
import { skylineOf } from './sky/skyline.ts';

/** A camera over the road sees cars from eye level only far off, where small pictures serve. */
const bringer = (mode: ViewMode): ((key: string) => Promise<void>) => (mode.carro ? loadCar : loadWhole);

let wanted: Race | null = null;
let there: Race | null = null;
let coming: Promise<void> = Promise.resolve();

/** Asks for a race's cars as their drivers see each other; for all that there are while nobody knows who will race. */
export function bringCars(race: Race | null, mode: ViewMode): Promise<void> {
  const bring = bringer(mode);
  if (!race) return loadEyeLevel(bring);
  if (wanted !== race) {
    wanted = race;
    coming = Promise.all(race.cars.flatMap((car) => [bring(artKey(car) + EYE_LEVEL), loadTurning(artKey(car))])).then(() => {
      if (wanted === race) there = race;
    });
  }
  return coming;
}

/** True once the cars of the race on the page have come, or won't. */
export function carsAreThere(mode: ViewMode): boolean {
  const race = globalThis.ZNK_GAME?.state.race ?? null;
  if (race && race !== there) void bringCars(race, mode);
  return !race || race === there;
}

let kept: { race: Race; mode: ViewMode } | null = null;
/** Done when the cars that the last view asked for have come, or won't. */
let brought: Promise<unknown> = Promise.resolve();

/** Gives up what this view doesn't show of this race. From a driver's height nobody sees a car from above, nor their own. */
export function leaveOthers(race: Race, hero: Vehicle, mode: ViewMode, cena: Scenery | null): void {
  if (mode.carro) bringBetween(race);
  if (kept?.race === race && kept.mode === mode) return;
  const now = (kept = { race, mode });
  const others = race.cars.flatMap((car) => (car === hero ? [] : artKey(car)));
  const shown = new Set(mode.carro ? race.cars.map(artKey) : others.map((key) => key + EYE_LEVEL));
  // Another view's pictures serve until its own are there.
  brought = Promise.all(others.map((key) => bringer(mode)(key + EYE_LEVEL))).then(() => {
    if (kept === now) keepWhole((key) => shown.has(key));
  });
  keepTurning(others);
  if (!mode.carro) leaveBetween();
  const inside = insideOf(chaveCarro(hero)).map(assetUrl);
  forgetOtherCars(mode.carro ? [] : inside);
  if (mode.carro) inside.forEach(letGo);
  // Of the races before.
  letGo(new RegExp(`visao/(?!ceu_${ceuDe(cena)}\\.|${skylineOf(race.track.def.id).replace('visao/', '')}\\.)(ceu|horizonte)_`));
  if (!mode.carro) forgetWheels();
}

/** Gives up what is only seen from the road: the classic view is back. */
export function leaveRoad(): void {
  wanted = there = kept = null;
  void Promise.all([coming, brought]).then(() => {
    if (!wanted && !kept) keepWhole((key) => !key.endsWith(EYE_LEVEL));
  });
  const hero = globalThis.ZNK_GAME?.state.hero;
  if (hero) insideOf(chaveCarro(hero)).map(assetUrl).forEach(letGo);
  forgetOtherCars([]);
  letGo(/visao\/|_turning/);
}
