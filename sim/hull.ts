// The collision box of a car: how far it reaches, and the gap left after a contact.
import { cos, sin } from '../maths/dmath.ts';
import type { Vehicle } from './vehicle.ts';

/** Metres left between a box and what it touched. */
export const HULL_GAP = 1e-5;

/** Brings the sine and cosine of a car's heading up to date; they are asked for many times a step. */
export function aim(car: Vehicle): void {
  if (car.yaw === car.aimedAt) return;
  car.aimedAt = car.yaw;
  car.sinYaw = sin(car.yaw);
  car.cosYaw = cos(car.yaw);
}

/** How far the turned box reaches from the car's centre along a unit direction. */
export function hullExt(car: Vehicle, nx: number, nz: number): number {
  aim(car);
  const along = Math.abs(car.sinYaw * nx + car.cosYaw * nz);
  const across = Math.abs(car.cosYaw * nx - car.sinYaw * nz);
  return car.cfg.hullHL * along + car.cfg.hullHW * across;
}
