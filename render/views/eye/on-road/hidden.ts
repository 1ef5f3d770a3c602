// What a nearer car hides.

import { clamp } from '../../../../maths/numbers.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import { cam, dobra, paraCamera, prof } from '../camera.ts';
import { roofOf } from './car-picture.ts';

/** Metres over a car's roof from which on one sees all that is behind it. */
const CLEAR = 0.5;

/** The share of a place on a car that is seen past the others. A camera high over the road looks over most of them. */
export function seenPast(cars: readonly Vehicle[], own: Vehicle, x: number, y: number, z: number): number {
  const depth = prof(x, z);
  const aside = paraCamera(x, y, z)[0];
  const over = cars.map((car) => {
    if (car === own || car.wiped > 0) return CLEAR;
    const { hullHL, hullHW } = car.cfg;
    const turned = dobra(car.yaw - cam.yaw);
    const [sin, cos] = [Math.abs(Math.sin(turned)), Math.abs(Math.cos(turned))];
    const [right, ahead] = paraCamera(car.x, car.y || 0, car.z);
    const middle = prof(car.x, car.z);
    // Cars side by side hide nothing of each other.
    if (ahead < 0 || middle + cos * hullHL + sin * hullHW > depth) return CLEAR;
    if (Math.abs(right - (aside * ahead) / depth) > cos * hullHW + sin * hullHL) return CLEAR;
    // The roof is over the middle; past it, one looks over the hood.
    return cam.y + ((y - cam.y) * middle) / depth - (car.y || 0) - roofOf(car);
  });
  return clamp(Math.min(CLEAR, ...over) / CLEAR, 0, 1);
}
