// What the tyres throw up from a wet road.

import { oval } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { Surface } from '../plane.ts';

export interface SprayDrop {
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
  /** Seconds: its age, and how old it gets. */
  t: number;
  vida: number;
  r: number;
}

const MOST = 220;
/** Metres a second below which a car throws none. */
const SLOWEST = 9;

const between = (a: number, b: number): number => a + (b - a) * Math.random();

/** Drops for each metre a second of a car's speed and second of time depend on `wet`, 0 on a dry road. */
export function passoSpray(drops: SprayDrop[], race: Race, wet: number, dt: number): void {
  if (wet > 0) {
    for (const car of race.cars) {
      if (car.speed < SLOWEST) continue;
      for (let n = car.speed * 0.45 * wet * dt; n > 0 && drops.length < MOST; n--) {
        if (n < 1 && Math.random() >= n) break;
        drops.push(thrown(car));
      }
    }
  }
  let alive = 0;
  for (const drop of drops) {
    drop.t += dt;
    if (drop.t >= drop.vida) continue;
    drops[alive++] = drop;
    drop.x += drop.vx * dt;
    drop.y += drop.vy * dt;
    drop.z += drop.vz * dt;
    drop.vy -= 4 * dt;
    if (drop.y < 0.05) Object.assign(drop, { y: 0.05, vy: 0 });
    drop.vx *= 1 - 2.5 * dt;
    drop.vz *= 1 - 2.5 * dt;
  }
  drops.length = alive;
}

/** Behind one of the rear wheels. */
function thrown({ x, z, yaw, vx, vz }: Race['cars'][number]): SprayDrop {
  const [ahead, aside] = [Math.sin(yaw), Math.cos(yaw)];
  const wheel = Math.random() < 0.5 ? -0.85 : 0.85;
  return {
    x: x - 2 * ahead + wheel * aside,
    y: 0.25,
    z: z - 2 * aside - wheel * ahead,
    vx: 0.25 * vx - 3 * ahead + between(-1, 1),
    vy: between(1.2, 2.8),
    vz: 0.25 * vz - 3 * aside + between(-1, 1),
    t: 0,
    vida: between(0.4, 0.75),
    r: between(0.25, 0.45),
  };
}

export function desenhaSpray({ R }: Surface, g: Context, { x, y, z, t, vida, r }: SprayDrop): void {
  const f = t / vida;
  const at = R.toScreen(x, y, z);
  const wide = (r + 1.1 * f) * R.ppm;
  oval(g, at.x, at.y, wide, 0.7 * wide, `rgba(205,215,228,${(0.16 * (1 - f)).toFixed(3)})`);
}
