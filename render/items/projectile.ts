// A rocket: out of the shooter's hood, then along its own path.

import { smoothstep } from '../../maths/numbers.ts';
import type { Projectile } from '../../sim/weapons.ts';
import { fxImg, MISSIL_M, rocketImage } from '../effects/fx-images.ts';
import { lightOf, stamp } from '../effects/light.ts';
import { times } from '../effects/particles.ts';
import { disc, strokeLine } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import { drawMissil, drawMissil3d, type Flight } from './missile.ts';
import { FIRE, STREAK } from './rocket-fire.ts';

/** Where a rocket leaves the car: metres above the road, and ahead of the centre in half-lengths of the hull. */
const BAIA_TIRO = { h: 1.05, frente: 0.32 };
/** Metres above the road at which it flies, and seconds until it gets there. */
const HEIGHT = 1;
const LAUNCH = 0.22;

export function drawProjectile(view: View, g: Context, shot: Readonly<Projectile>): void {
  const flight = placeOf(shot);
  const at = view.toScreen(flight.x, flight.h, flight.z);
  if (!view.onScreen(at)) return;
  const heading = rocketImage(shot.yaw, view.ppm);
  if (heading) {
    drawMissil3d(view, g, flight, at, heading);
    return;
  }
  const profile = fxImg('missil');
  if (profile) drawMissil(view, g, flight, at, profile);
  else drawStreak(view, g, flight, at);
}

/** Leaves smoke and sparks on the way that the rocket has flown in `dt` seconds. */
export function leaveTrail(view: View, shot: Readonly<Projectile>, dt: number): void {
  const { x, z, h, yaw } = placeOf(shot);
  const drift = (): number => 1.2 * Math.random() - 0.6;
  for (let n = times(60, dt); n > 0; n--) {
    const back = 0.55 * MISSIL_M + Math.random() * shot.speed * dt;
    const tx = x - back * Math.sin(yaw);
    const tz = z - back * Math.cos(yaw);
    const smoke = { vx: drift(), vz: drift(), vy: 0.5, grav: -0.4, life: 0.9, color: '#B9B4BE', size: 1.1, smoke: true };
    view.spawn(tx, tz, h, smoke);
    view.spawn(tx, tz, h, { vy: 0.4, grav: 0, life: 0.16, color: FIRE.spark, size: 0.5, glow: true });
  }
}

/** The race starts a rocket ahead of the nose; the eye sees it leave the hood, which moves on meanwhile. */
export function placeOf({ x, z, yaw, life, def, owner }: Readonly<Projectile>, bay = BAIA_TIRO): Flight {
  const age = def.life - life;
  if (age >= LAUNCH) return { x, z, h: HEIGHT, yaw };
  const k = smoothstep(Math.max(0, age) / LAUNCH);
  const ahead = (owner.cfg.hullHL || owner.cfg.halfLength) * bay.frente;
  const bx = owner.x + Math.sin(owner.yaw) * ahead;
  const bz = owner.z + Math.cos(owner.yaw) * ahead;
  return { x: bx + (x - bx) * k, z: bz + (z - bz) * k, h: bay.h + (HEIGHT - bay.h) * k, yaw };
}

/** A trace of fire while the rocket has no picture. */
function drawStreak(view: View, g: Context, { x, z, h, yaw }: Flight, at: Point): void {
  const { ppm } = view;
  const tail = view.toScreen(x - 3.4 * Math.sin(yaw), h, z - 3.4 * Math.cos(yaw));
  const fire = g.createLinearGradient(at.x, at.y, tail.x, tail.y);
  for (const [place, color] of STREAK.trace) fire.addColorStop(place, color);
  g.lineCap = 'round';
  strokeLine(g, tail, at, fire, Math.max(2, 0.22 * ppm));
  g.lineCap = 'butt';
  disc(g, at.x, at.y, Math.max(1.6, 0.15 * ppm), STREAK.head);
  stamp(view.gg, lightOf('streak', STREAK.glow), at.x - 1.4 * ppm, at.y - 1.4 * ppm, 2.8 * ppm, 2.8 * ppm, 1);
}
