// What the pictures from inside a car read of it.

import { SPRITE_KEY } from '../../cars/art.ts';
import type { DrawnCar } from '../../cars/car-view.ts';

/** A car of a race has all of it; the garage makes one up. */
export type InteriorCar = Pick<DrawnCar, 'speed' | 'gear' | 'rpm' | 'boost' | 'boosting' | 'offTrack' | 'steerSmooth' | 'lap' | 'ammo' | 'drops'> & {
  cfg: { id: string };
  input: { throttle?: number; brake?: number; steer?: number };
} & Partial<Pick<DrawnCar, 'look' | 'color' | 'lockOn' | 'lockProgress'>>;

/** The name of its pictures. */
export const chaveCarro = ({ cfg }: Pick<InteriorCar, 'cfg'>): string => SPRITE_KEY[cfg.id] ?? 'muzzo';

export const corNeon = ({ look, color }: Pick<InteriorCar, 'look' | 'color'>): string => look?.neon ?? color ?? '#FFC53D';
