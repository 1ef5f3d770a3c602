// How a race that this page keeps the clock of makes up for a slow frame.
import { DT } from '../../maths/numbers.ts';
import type { Race } from '../../sim/race.ts';

/** Seconds. No stutter throws a car further than this. */
const STRIDE = 8 * DT;

/** Until the green light a slow frame takes several strides: the lights keep their time on any machine. */
export function moveOn(race: Race, dt: number): void {
  let left = dt;
  do {
    race.advance(Math.min(left, STRIDE));
    left -= STRIDE;
  } while (left > 0 && race.state === 'countdown');
}
