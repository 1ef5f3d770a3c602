// A car's size in the picture, and points on it.

import type { Vehicle } from '../../sim/vehicle.ts';
import type { Point, View } from '../view.ts';

/** The screen point of a place on the car: metres to its right, up and forward. */
export type PointOnCar = (lx: number, ly: number, lz: number) => Point;

export function onCar(view: View, car: Vehicle, yaw: number): PointOnCar {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  return (lx, ly, lz) => view.toScreen(car.x + lx * cos + lz * sin, car.y + ly, car.z - lx * sin + lz * cos);
}

/** Half its length, half its width and its wheelbase, in metres. */
export function drawnSize({ cfg }: Pick<Vehicle, 'cfg'>): { L: number; W: number; base: number } {
  return {
    L: cfg.visHalfLength || cfg.halfLength,
    W: cfg.visHalfWidth || cfg.halfWidth,
    base: cfg.visWheelbase || cfg.wheelbase,
  };
}
