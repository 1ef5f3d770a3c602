// A short digest of a race's state, by which two machines compare their results.
import type { Race } from './race.ts';
import { roundHalfUp, toI32 } from '../maths/numbers.ts';

const FNV_OFFSET = 2166136261;
const FNV_PRIME = 16777619;
const RESOLUTION = 4096;

/** Eight hexadecimal digits over where every car is and what it carries. */
export function fingerprint(race: Readonly<Race>): string {
  let h = FNV_OFFSET;
  const mix = (value: number): void => {
    const k = toI32(roundHalfUp(value * RESOLUTION));
    for (let shift = 0; shift < 24; shift += 8) h = Math.imul(h ^ ((k >> shift) & 255), FNV_PRIME);
  };
  for (const car of race.cars) {
    for (const value of [
      car.x, car.z, car.yaw, car.speed, car.progress, car.hp, car.ammo, car.drops, car.wipeouts,
    ]) mix(value);
  }
  return (h >>> 0).toString(16).padStart(8, '0');
}
