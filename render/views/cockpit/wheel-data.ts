// What the steering wheel shows.

import { clamp } from '../../../maths/numbers.ts';
import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { orderOnShow } from '../../order-on-show.ts';
import { cam } from '../eye/camera.ts';
import type { InteriorCar } from '../interior/car.ts';
import type { HandsFrame } from './driver/hands.ts';

export interface WheelScreenData {
  kmh: number;
  /** 0 for the first. */
  marcha: number;
  /** Shares, as is `nitro`. */
  rpm: number;
  nitro: number;
  /** Place of so many cars, and lap of so many. */
  pos: number;
  n: number;
  volta: number;
  voltas: number;
  nitroOn: boolean;
  re: boolean;
  /** Seconds. */
  t: number;
  /** Mines and missiles on board, and a target locked. */
  mina: boolean;
  missil: boolean;
  trava: boolean;
  /** The driver's hands, where they are seen. */
  maos?: HandsFrame | null;
}

export function dadosPainel(hero: InteriorCar, race: Race | null): WheelScreenData {
  const { speed, ammo, lockOn } = hero;
  const voltas = race?.laps ?? 3;
  return {
    kmh: Math.round(Math.abs(speed) * 3.6),
    marcha: hero.gear || 0,
    rpm: hero.rpm || 0,
    nitro: hero.boost || 0,
    pos: Math.max(0, race ? orderOnShow(race).indexOf(hero as Vehicle) : 0) + 1,
    n: race?.order.length ?? 1,
    volta: clamp(hero.lap + 1, 1, voltas),
    voltas,
    nitroOn: hero.boosting,
    re: speed < -0.5,
    t: cam.tempo,
    mina: hero.drops > 0,
    missil: ammo > 0,
    trava: Boolean(lockOn && !(lockOn.wiped > 0) && (hero.lockProgress ?? 0) >= 1 && ammo > 0),
  };
}
