// What the cars of a race need before the lights turn green.

import type { Race } from '../../sim/race.ts';
import { artKey } from './art.ts';
import { r2dFolha } from './wheel-sheets.ts';

/** Gets the cars of a race ready in the background and tells whether all are. Call it again until they are. */
export function aquecerCarros(race: Race): boolean {
  return race.cars.filter((car) => r2dFolha(artKey(car)) === null).length === 0;
}
