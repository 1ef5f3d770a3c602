// The poses between those with which a race begins: with them cars turn smoothly, seen from above.

import type { Race } from '../../sim/race.ts';
import { inTurn } from '../../ui/load-order.ts';
import { whenIdle } from '../idle.ts';
import { isWeak } from '../resolution.ts';
import { artKey, BETWEEN, forgetBetween, loadCar } from './art.ts';
import { cutAhead } from './wheel-cover.ts';
import { loadShapesBetween } from './wheel-data.ts';

/** Seconds of a race after which they come: effects are needed sooner. */
const LATER = 2;
/** Idle milliseconds that cutting out the wheels of a pose takes. */
const CUT_COST = 3;

/** The race that is seen from above. */
let seen: Race | null = null;

/** Asks for them once a race runs. Devices with little memory do without. */
export function bringBetween(race: Race): void {
  if (race === seen || race.state !== 'racing' || race.time < LATER) return;
  seen = race;
  if (isWeak()) return;
  for (const car of race.cars) void inTurn('road', () => bring(artKey(car) + BETWEEN));
}

async function bring(key: string): Promise<void> {
  if (!seen || !(await loadShapesBetween())) return;
  await loadCar(key);
  // Another view may have been chosen meanwhile.
  if (seen) whenIdle(CUT_COST, () => cutAhead(key));
  else forgetBetween();
}

/** Gives them up, where cars are seen from the road. */
export function leaveBetween(): void {
  seen = null;
  forgetBetween();
}
