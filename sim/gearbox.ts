// Five gears: when they change, how the engine turns, and what it gives.
import type { CarConfig } from './cars.ts';
import { clamp } from '../maths/numbers.ts';
import type { Vehicle } from './vehicle.ts';

/** Where each gear runs out, as a part of the top speed. */
const GEAR_SPAN = [0.22, 0.40, 0.60, 0.80, 1.0];
/** Seconds without drive after an upshift. */
const SHIFT_TIME = 0.12;
/** Engine revs are parts of the limiter's. */
export const IDLE_RPM = 0.14;

function gearTop(c: CarConfig, gear: number): number {
  return c.topSpeed * GEAR_SPAN[Math.min(gear, 4)]!;
}

function revsFor(c: CarConfig, gear: number, vf: number): number {
  const lo = gear === 0 ? 0 : gearTop(c, gear - 1);
  const hi = gearTop(c, gear);
  if (hi <= lo) return IDLE_RPM;
  const r = (Math.abs(vf) - lo) / (hi - lo);
  return clamp(IDLE_RPM + r * (1 - IDLE_RPM), IDLE_RPM, 1.06);
}

function torqueAt(rpm: number): number {
  if (rpm < 0.18) return 0.72 + rpm * 1.1;
  if (rpm < 0.72) return 0.92 + (rpm - 0.18) * 0.52;
  return Math.max(0.62, 1.20 - (rpm - 0.72) * 1.55);
}

/** Changes gear where it is due. Returns the factor on the drive. */
export function runGearbox(car: Vehicle, vf: number, dt: number): number {
  const c = car.cfg;
  car.shiftKick = 0;
  if (car.shiftTime > 0) {
    car.shiftTime -= dt;
  } else if (vf > 0.4) {
    if (car.gear < 4 && vf > gearTop(c, car.gear) * 0.995) {
      car.gear += 1;
      car.shiftTime = SHIFT_TIME;
      car.shiftKick = 1;
    } else if (car.gear > 0 && vf < gearTop(c, car.gear - 1) * 0.80) {
      car.gear -= 1;
      car.shiftTime = SHIFT_TIME * 0.6;
      car.shiftKick = -1;
    }
  } else if (car.gear !== 0) {
    car.gear = 0;
    car.shiftTime = 0;
  }
  car.rpm = revsFor(c, car.gear, vf);
  return torqueAt(car.rpm);
}
