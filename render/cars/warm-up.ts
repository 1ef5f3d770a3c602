// What the cars of a race need before the lights turn green.

import type { Race } from '../../sim/race.ts';
import { inTurn } from '../../ui/load-order.ts';
import { nextTurn } from '../idle.ts';
import { artKey, artSettled, loadCar } from './art.ts';
import { cutAhead } from './wheel-cover.ts';
import { loadWheels, wheelImages } from './wheel-data.ts';

/** Gets the cars of a race ready in the background and tells whether all are. Call it again until they are. */
export function aquecerCarros({ cars }: Race): boolean {
  const late = cars.map(artKey).filter((key) => !wheelImages(key) || !artSettled(key) || cutAhead(key));
  return late.length === 0;
}

/** Loads what the cars of a race show, the wheels first. Each thing is done when it has come or won't. */
export function loadCars({ cars }: Pick<Race, 'cars'>): Promise<void>[] {
  const wheels = inTurn('race', loadWheels);
  return [wheels, ...cars.map((car) => readyCar(artKey(car), wheels))];
}

async function readyCar(key: string, wheels: Promise<void>): Promise<void> {
  await inTurn('race', () => loadCar(key));
  await wheels;
  while (artSettled(key) && cutAhead(key)) await nextTurn();
}
