// What the pictures from inside a car read of it.

import { SPRITE_KEY } from '../../cars/art.ts';
import type { DrawnCar } from '../../cars/car-view.ts';
import type { Point } from '../../view.ts';
import { cam } from '../eye/camera.ts';

/** A car of a race has all of it; the garage makes one up. */
export type InteriorCar = Pick<DrawnCar, 'speed' | 'gear' | 'rpm' | 'boost' | 'boosting' | 'offTrack' | 'steerSmooth' | 'lap' | 'ammo' | 'drops'> & {
  cfg: { id: string };
  input: { throttle?: number; brake?: number; steer?: number };
} & Partial<Pick<DrawnCar, 'look' | 'color' | 'lockOn' | 'lockProgress'>>;

/** The name of its pictures. */
export const chaveCarro = ({ cfg }: Pick<InteriorCar, 'cfg'>): string => SPRITE_KEY[cfg.id] ?? 'muzzo';

export const corNeon = ({ look, color }: Pick<InteriorCar, 'look' | 'color'>): string => look?.neon ?? color ?? '#FFC53D';

/** Speed of the full shake in m/s, and how much stronger it is off the road. */
const SHAKE = { full: 40, off: 3.2 };

/** Pixels by which the car shakes around its driver. */
export function tremor({ speed, offTrack }: Pick<InteriorCar, 'speed' | 'offTrack'>): Point {
  const k = Math.min(1, Math.abs(speed) / SHAKE.full) * (offTrack ? SHAKE.off : 1);
  const t = cam.tempo;
  const { x, y } = cam.jolt;
  return { x: x + 0.8 * k * Math.sin(31 * t), y: y + 0.9 * k * (Math.sin(23 * t) + 0.5 * Math.sin(41 * t)) };
}
