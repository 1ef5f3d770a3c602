// Who is near a place on the track.
import { atan2, cos, hypot, sin } from '../maths/dmath.ts';
import { wrapAngle } from '../maths/numbers.ts';
import type { Vehicle } from './vehicle.ts';

/** Sideways over forward distance outside of every cone asked for; the exact angle costs far more. */
const OUTSIDE = 0.7;

export function isNear(car: Vehicle, x: number, z: number, radius: number): boolean {
  const dx = car.x - x;
  return dx < radius && dx > -radius && hypot(dx, car.z - z) < radius;
}

/**
 * The nearest car in play within `range` metres of a place and `halfAngle` (at most 0.6 rad) of a heading.
 * At equal distance the later car counts.
 */
export function nearestInCone(
  cars: readonly Vehicle[], self: Vehicle, x: number, z: number, yaw: number,
  range: number, halfAngle: number, finishedToo: boolean,
): Vehicle | null {
  const fx = sin(yaw);
  const fz = cos(yaw);
  let best: Vehicle | null = null;
  let bestD = range;
  for (const car of cars) {
    if (car === self || car.wiped > 0 || (car.finished && !finishedToo)) continue;
    const dx = car.x - x;
    const dz = car.z - z;
    if (Math.abs(dx * fz - dz * fx) > (dx * fx + dz * fz) * OUTSIDE) continue;
    const d = hypot(dx, dz);
    if (d > bestD || Math.abs(wrapAngle(atan2(dx, dz) - yaw)) > halfAngle) continue;
    best = car;
    bestD = d;
  }
  return best;
}

/** The car in play that is closest behind `self` along the lap, nearer than `range` metres. */
export function nearestBehind(cars: readonly Vehicle[], self: Vehicle, range: number): Vehicle | null {
  let best: Vehicle | null = null;
  let bestD = range;
  for (const car of cars) {
    if (car === self || car.wiped > 0) continue;
    const d = self.track.deltaS(car.s, self.s);
    if (d > 0 && d < bestD) {
      best = car;
      bestD = d;
    }
  }
  return best;
}
