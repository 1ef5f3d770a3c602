// How the driver's head moves with the car: it dives under the brakes, leans in bends, and trembles with the road.

import { clamp } from '../../../maths/numbers.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { isCalm } from '../../../ui/page.ts';
import { drawsInSoftware } from '../../software.ts';
import type { Point } from '../../view.ts';
import { cam } from './camera.ts';

/** Of the frame's height: what a hard stop moves the horizon by. m/s² of such a stop, and shares of the gap that close in a second. */
const DIVE = { most: 0.014, hard: 16, rate: 7 };
/** Radians by which the horizon tilts in the fastest bend, and the m/s² there. */
const LEAN = { most: 0.026, hard: 26, rate: 5 };
/** Share of the frame's height by which the road shakes it at so many m/s; kerbs and grass shake more. */
const ROUGH = { most: 0.0011, full: 45, off: 3 };
/** Degrees that nitro opens the view by. */
const KICK = { degrees: 6, rate: 5 };
/** Speed at which the car shakes fully around its driver in m/s, and how much stronger it does off the road. */
const SHAKE = { full: 40, off: 3.2 };

let car: Vehicle | null = null;
let speed = 0;
let dive = 0;
let lean = 0;

/** Moves on by a frame. Without a graphics card nothing leans: every picture would be drawn anew for it. */
export function sway(hero: Vehicle, dt: number, inside: boolean): void {
  if (car !== hero) Object.assign(cam, { abre: 0 });
  if (car !== hero || !inside) {
    car = hero;
    speed = hero.speed;
    dive = lean = cam.nod = cam.roll = 0;
  }
  if (dt <= 0 || isCalm()) return;
  const ease = (value: number, target: number, rate: number): number => value + (target - value) * Math.min(1, dt * rate);
  cam.abre = ease(cam.abre, hero.boosting ? KICK.degrees : 0, KICK.rate);
  if (!inside) return;
  dive = ease(dive, clamp((speed - hero.speed) / dt / DIVE.hard, -0.6, 1), DIVE.rate);
  lean = ease(lean, clamp((hero.yawRate * hero.speed) / LEAN.hard, -1, 1), LEAN.rate);
  speed = hero.speed;
  const rough = Math.min(1, Math.abs(speed) / ROUGH.full) ** 2 * (hero.offTrack ? ROUGH.off : 1);
  const t = cam.tempo;
  cam.nod = -DIVE.most * dive + ROUGH.most * rough * (Math.sin(53 * t) + 0.6 * Math.sin(83 * t + 1));
  cam.roll = drawsInSoftware() ? 0 : LEAN.most * lean;
}

/** Pixels by which the car shakes around its driver. */
export function tremor({ speed, offTrack }: Pick<Vehicle, 'speed' | 'offTrack'>): Point {
  const k = isCalm() ? 0 : Math.min(1, Math.abs(speed) / SHAKE.full) * (offTrack ? SHAKE.off : 1);
  const t = cam.tempo;
  const { x, y } = cam.jolt;
  return { x: x + 0.8 * k * Math.sin(31 * t), y: y + 0.9 * k * (Math.sin(23 * t) + 0.5 * Math.sin(41 * t)) };
}
