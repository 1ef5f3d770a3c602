// A car's size in the picture, and points on it.

import { byCar } from '../../content/cars/cars.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { GroundPoint, Point, View } from '../view.ts';

/** Half its length, half its width and its wheelbase, in metres. */
export function drawnSize({ cfg }: Pick<Vehicle, 'cfg'>): { L: number; W: number; base: number } {
  return {
    L: cfg.visHalfLength || cfg.halfLength,
    W: cfg.visHalfWidth || cfg.halfWidth,
    base: cfg.visWheelbase || cfg.wheelbase,
  };
}

/** The screen point of a place on the car: metres to its right, up and forward. */
export type PointOnCar = (lx: number, ly: number, lz: number) => Point;

export function onCar(view: View, car: Vehicle, yaw: number): PointOnCar {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  return (lx, ly, lz) => view.toScreen(car.x + lx * cos + lz * sin, car.y + ly, car.z - lx * sin + lz * cos);
}

const REAR_TYRES = byCar((car) => car.rearTyres);

/** Where the left and the right rear tyre stand on the road: under the car's picture, not under its smaller box. */
export function rearTyres({ x, z, yaw, cfg }: Vehicle): [left: GroundPoint, right: GroundPoint] {
  const [axle, tread] = REAR_TYRES[cfg.id] ?? REAR_TYRES['revolto']!;
  const back = (cfg.hullHL || cfg.halfLength) * axle;
  const aside = (cfg.hullHW || cfg.halfWidth) * tread;
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  const tyre = (side: number): GroundPoint => ({ x: x - sin * back + cos * side, z: z - cos * back - sin * side });
  return [tyre(-aside), tyre(aside)];
}

/** Share of the half-width at which the tyres stand. */
export const TRACK = 0.86;

interface TyrePatch extends GroundPoint {
  rear: boolean;
}

/** Where the tyres touch the road: left rear, right rear, left front, right front, for a car that points along `yaw`. */
export function tyrePatches(car: Vehicle, yaw: number): TyrePatch[] {
  const { W, base } = drawnSize(car);
  const half = W * TRACK;
  const axle = base / 2;
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  const patch = (x: number, z: number): TyrePatch => ({
    x: car.x + x * cos + z * sin,
    z: car.z - x * sin + z * cos,
    rear: z < 0,
  });
  return [patch(-half, -axle), patch(half, -axle), patch(-half, axle), patch(half, axle)];
}
