// What a nearer car hides.

import type { Vehicle } from '../../../../sim/vehicle.ts';
import { cam, dobra, paraCamera, prof } from '../camera.ts';
import { roofOf } from './car-picture.ts';

/** Whether a place on a car can't be seen for another car. A camera high over the road looks over most of them. */
export function isHidden(cars: readonly Vehicle[], own: Vehicle, x: number, y: number, z: number): boolean {
  const depth = prof(x, z);
  const aside = paraCamera(x, y, z)[0];
  return cars.some((car) => {
    if (car === own || car.wiped > 0) return false;
    const { hullHL, hullHW } = car.cfg;
    const turned = dobra(car.yaw - cam.yaw);
    const [sin, cos] = [Math.abs(Math.sin(turned)), Math.abs(Math.cos(turned))];
    const [right, ahead] = paraCamera(car.x, car.y || 0, car.z);
    const middle = prof(car.x, car.z);
    // Cars side by side hide nothing of each other.
    if (ahead < 0 || middle + cos * hullHL + sin * hullHW > depth) return false;
    if (Math.abs(right - (aside * ahead) / depth) > cos * hullHW + sin * hullHL) return false;
    // The roof is over the middle; past it, one looks over the hood.
    return cam.y + ((y - cam.y) * middle) / depth < (car.y || 0) + roofOf(car);
  });
}
