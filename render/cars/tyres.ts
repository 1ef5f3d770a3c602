// Where a car's four tyres touch the road.

import type { Vehicle } from '../../sim/vehicle.ts';
import type { GroundPoint } from '../view.ts';

export interface TyrePatch extends GroundPoint {
  rear: boolean;
}

/** Left rear, right rear, left front, right front, for a car that points along `yaw`. */
export function tyrePatches(car: Vehicle, yaw: number): TyrePatch[] {
  const { cfg } = car;
  const half = (cfg.visHalfWidth || cfg.halfWidth) * 0.86;
  const base = (cfg.visWheelbase || cfg.wheelbase) * 0.5;
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  const patch = (x: number, z: number): TyrePatch => ({
    x: car.x + x * cos + z * sin,
    z: car.z - x * sin + z * cos,
    rear: z < 0,
  });
  return [patch(-half, -base), patch(half, -base), patch(-half, base), patch(half, base)];
}
