// The pictures of the cars around the player: each view has those that it shows, and no others.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { artKey, EYE_LEVEL, keepWhole, loadCar, loadEyeLevel } from '../../cars/art.ts';
import { leaveBetween } from '../../cars/between-poses.ts';
import { forgetWheels } from '../../cars/wheel-data.ts';
import { assetUrl, letGo } from '../../images.ts';
import type { Scenery } from '../../scenery.ts';
import { insideOf } from '../cockpit/pictures.ts';
import { chaveCarro } from '../interior/car.ts';
import { forgetOtherCars } from '../interior/light.ts';
import type { ViewMode } from '../modes.ts';
import { ceuDe } from './sky/sky.ts';
import { skylineOf } from './sky/skyline.ts';

let wanted: Race | null = null;
let there: Race | null = null;
let coming: Promise<void> = Promise.resolve();

/** Asks for a race's cars as their drivers see each other; for all that there are while nobody knows who will race. */
export function bringCars(race: Race | null): Promise<void> {
  if (!race) return loadEyeLevel();
  if (wanted !== race) {
    wanted = race;
    coming = Promise.all(race.cars.map((car) => loadCar(artKey(car) + EYE_LEVEL))).then(() => {
      if (wanted === race) there = race;
    });
  }
  return coming;
}

/** True once the cars of the race on the page have come, or won't. */
export function carsAreThere(): boolean {
  const race = globalThis.ZNK_GAME?.state.race ?? null;
  if (race && race !== there) void bringCars(race);
  return !race || race === there;
}

let kept: { race: Race; mode: ViewMode } | null = null;

/** Gives up what this view doesn't show of this race. From a driver's height nobody sees a car from above, nor their own. */
export function leaveOthers(race: Race, hero: Vehicle, mode: ViewMode, cena: Scenery | null): void {
  if (kept?.race === race && kept.mode === mode) return;
  kept = { race, mode };
  const shown = new Set(race.cars.flatMap((car) => [mode.carro ? artKey(car) : '', car === hero ? '' : artKey(car) + EYE_LEVEL]));
  keepWhole((key) => shown.has(key));
  leaveBetween();
  forgetOtherCars(insideOf(chaveCarro(hero)).map(assetUrl));
  // Of the races before.
  letGo(new RegExp(`visao/(?!ceu_${ceuDe(cena)}\\.|${skylineOf(race.track.def.id).replace('visao/', '')}\\.)(ceu|horizonte)_`));
  if (!mode.carro) forgetWheels();
}
