// Wheels that turn and steer, painted over the ones in a car's picture and under its arches.

import { clamp, smoothstep } from '../../maths/numbers.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Context, View } from '../view.ts';
import { artKey, pictureAt } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import type { PoseSprite } from './pose.ts';
import { CAR_VIS, TUNE } from './tune.ts';
import { coverWheels } from './wheel-cover.ts';
import { wheelImages, type Pair, type Wheel2d } from './wheel-data.ts';
import { desenhaRoda2d, drawRearWheel } from './wheel-paint.ts';

/** Metres, for a car without a row of its own. */
const WHEEL_RADIUS = 0.34;
/** Longest time between two pictures that a wheel turns for, in seconds. */
const LONGEST = 0.1;
/** Radians a frame: below the first a rim is sharp, from the second on a blur. */
const BLUR = [0.16, 0.46] as const;

/** Gives the row at which an image row is drawn, and its height there. */
export type RowMap = (row: number) => readonly [row: number, height: number];

/** Called inside the body's transform, right after its picture. */
export function rodas2d(view: View, g: Context, car: DrawnCar, spr: PoseSprite, sc: number, contact: number, mapa?: RowMap): void {
  const blur = rimBlur(car, view.time);
  const images = wheelImages(spr.im.key);
  if (!images) return;
  const { table, tex, furo } = images;
  const steer = -clamp(car.steerSmooth * steerLimit(car), -table.steerMax, table.steerMax);
  car._esterco = steer;
  const key = artKey(car);
  const pose = table.carros[key]?.[spr.idx];
  const cells = table.tex[key];
  if (!pose || !cells) return;

  const { f, im } = spr;
  const scale = (f.w * sc) / (im.naturalWidth || f.w);
  const look = { key, tex, cells, table, psi: car._giro ?? 0, blur, scale };
  const frontSteer = pose.f.L ? limitaEsterco(steer, pose.f.L) : steer;
  g.save();
  g.translate(-f.ax * sc, -contact * sc);
  g.scale(scale, scale);
  g.imageSmoothingQuality = view.quality > 0 ? 'medium' : 'low';
  if (mapa) {
    desenhaRoda2d(g, remapped(pose.r, mapa), look, 0);
    desenhaRoda2d(g, remapped(pose.f, mapa), look, frontSteer);
  } else {
    for (const { m, o } of [pose.r, pose.f]) if (m && o) g.drawImage(furo, ...m, ...o, m[2], m[3]);
    drawRearWheel(g, pose.r, look, spr.idx, pictureAt(im, sc).width / im.naturalWidth);
    desenhaRoda2d(g, pose.f, look, frontSteer);
    g.imageSmoothingQuality = 'low';
    coverWheels(g, spr, pose, sc);
  }
  g.restore();
}

/** Turns the rims on: 0 for one that is seen sharp, 1 for one on which nothing seems to move. */
export function rimBlur(car: DrawnCar, now: number): number {
  spin(car, now);
  return suave(BLUR[0], BLUR[1], car._passo ?? 0);
}

/** Turns the rims by the way driven since the last picture, however often the car is painted in one. */
function spin(car: DrawnCar, now: number): void {
  const dt = now - (car._rodaT ??= now);
  if (dt <= 0) return;
  const forward = car.vx * Math.sin(car.yaw) + car.vz * Math.cos(car.yaw);
  const turn = (forward / (CAR_VIS[car.cfg.id]?.wheelRadius ?? WHEEL_RADIUS)) * TUNE.wheelSpin * Math.min(dt, LONGEST);
  car._giro = ((car._giro ?? 0) + turn) % (2 * Math.PI);
  car._passo = Math.abs(turn);
  car._rodaT = now;
}

/** The largest steering angle at a car's speed, in radians. */
export const steerLimit = ({ cfg, speed }: Vehicle): number => cfg.steerLow / (1 + Math.abs(speed) * cfg.steerFalloff);

/** A wheel where another view draws its rows; there only the rim is painted, into the picture's own tyre. */
function remapped(wheel: Wheel2d, mapa: RowMap): Wheel2d {
  const [row, height] = mapa(wheel.c[1]);
  const squeeze = ([x, y]: Pair): Pair => [x, y * height];
  return { ...wheel, so: 1, c: [wheel.c[0], row], F: squeeze(wheel.F), Z: squeeze(wheel.Z), N: squeeze(wheel.N) };
}

/** Lets a steering angle pass up to 70 % of the pose's limit, then only ever nearer to it. */
export function limitaEsterco(angle: number, [positive, negative]: Pair): number {
  const limit = angle > 0 ? positive : negative;
  const knee = 0.7 * limit;
  const size = Math.abs(angle);
  if (limit >= 0.999 || size <= knee) return angle;
  const rest = 0.3 * limit;
  return Math.sign(angle) * (knee + rest * Math.tanh((size - knee) / rest));
}

function suave(from: number, to: number, x: number): number {
  return smoothstep(clamp((x - from) / (to - from), 0, 1));
}
