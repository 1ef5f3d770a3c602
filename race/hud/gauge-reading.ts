// What the gauge says of a car, in numbers.
import { clamp } from '../../maths/numbers.ts';
import { IDLE_RPM } from '../../sim/gearbox.ts';
import type { Vehicle } from '../../sim/vehicle.ts';

/** km/h at full scale. */
export const G_VMAX = 240;
/** Degrees, clockwise from twelve o'clock: where the scale begins, and how far it turns. */
export const G_A0 = -135;
export const G_SW = 270;
/** Rev lights, and segments of the nitro arc. */
export const G_NLED = 24;
export const G_NNIT = 10;

/** Revs, as a part of the limiter's, from which the gauge calls for the next gear. */
const REDLINE = 0.94;
/** How fast the needle closes its gap, per second, and the gap that it jumps, in degrees. */
const FOLLOW = 16;
const SNAP = 0.04;

/** Speed in m/s. */
export const kmh = (speed: number): number => Math.round(speed * 3.6);

export const needleTarget = (speed: number): number => G_A0 + G_SW * clamp((speed * 3.6) / G_VMAX, 0, 1);

/** The needle's next angle: the same feel at any frame rate. */
export function needleAfter(angle: number, target: number, dt: number): number {
  const next = angle + (target - angle) * (1 - Math.exp(-FOLLOW * dt));
  return Math.abs(target - next) < SNAP ? target : next;
}

export const revLights = (rpm: number): number => Math.round(clamp((rpm - IDLE_RPM) / (1 - IDLE_RPM), 0, 1) * G_NLED);

export const nitroLights = (boost: number): number => Math.round(clamp(boost, 0, 1) * G_NNIT);

export const redlined = (rpm: number, shiftTime: number): boolean => rpm > REDLINE && shiftTime <= 0;

/** Opacity of a pedal's bar, in five steps. */
export const pedalLight = (pressed: number): number => 0.14 + 0.86 * (Math.round(Math.min(1, pressed) * 4) / 4);

/**
 * 1 after an upshift since `gear` was seen, −1 after a downshift. The car's own kick lasts one tick: a slow frame
 * would miss it, and a fast or frozen one see it again.
 */
export const gearChange = (gear: number, car: Pick<Vehicle, 'gear' | 'shiftTime'>): number =>
  car.shiftTime > 0 ? Math.sign(car.gear - gear) : 0;
