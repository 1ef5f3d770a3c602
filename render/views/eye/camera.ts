// The camera of the views from the road: a pinhole behind, above or in the player's car.

import { wrapAngle } from '../../../maths/numbers.ts';
import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import type { DrawnCar } from '../../cars/car-view.ts';
import type { Particle } from '../../effects/particles.ts';
import type { SkidStore } from '../../effects/skids.ts';
import type { Explosion } from '../../effects/stage.ts';
import type { Scenery } from '../../scenery.ts';
import type { Context, Point, View } from '../../view.ts';
import type { DriverState } from '../cockpit/state.ts';
import type { ViewMode } from '../modes.ts';

/** Metres that one sees, and the depth from which on anything is drawn. */
export const LONGE = 430;
export const PERTO = 0.45;
/** Metres behind the glass of a mirror. */
const MIRRORED = 150;
/** In a small one it ends earlier, where a metre takes less than a pixel: metres for each pixel of the focal length. */
const MINUTE = 1.2;

/** Right of the camera, into the picture and up, in metres. */
export type CameraPoint = [lateral: number, depth: number, up: number];

/** Ground area outside of which nothing is drawn. */
export interface WorldBox {
  x0: number;
  z0: number;
  x1: number;
  z1: number;
}

/** The frame as the views from the road know it. */
export interface EyeView extends View {
  readonly ctx: Context;
  readonly cena: Scenery | null;
  readonly particles: readonly Particle[];
  readonly explosoes: readonly Explosion[];
  readonly skids: SkidStore['skids'];
}

/** Painters read it at each use: a mirror turns the same record round and draws the scene again. */
export interface EyeCamera extends DriverState {
  x: number;
  y: number;
  z: number;
  yaw: number;
  /** Whether it looks down on the cars, the player's among them. */
  above: boolean;
  /** False puts the next frame's camera straight where it belongs. */
  pronto: boolean;
  /** Forward and to the right on the ground; sine and cosine of the downward tilt. */
  fx: number;
  fz: number;
  rx: number;
  rz: number;
  sp: number;
  cp: number;
  /** Focal length and optical centre in pixels, and half the width of the view for each metre of depth. */
  F: number;
  cx: number;
  cy: number;
  tanH: number;
  /** Metres to the side in the last frame, and how far the driver leans. */
  ladoAtual: number;
  deita: number;
  /** What the road does to the driver's head: shares of the frame's height upwards, radians to the right; and degrees that nitro opens the view by. */
  nod: number;
  roll: number;
  abre: number;
  /** What the frame hands to its painters: seconds of the picture and of this frame, the player's car, the surface. */
  tempo: number;
  dtQ: number;
  heroi: Vehicle | null;
  race: Race | null;
  R: EyeView | null;
  g: Context | null;
  W: number;
  H: number;
  /** The transform of everything in the world, which shakes, and whether it changes nothing. */
  M: DOMMatrix | null;
  Mid: boolean;
  /** Share of the distances at which fine things show: less than 1 on slow machines. */
  fino: number;
  /** Strength of shake and flash. */
  tremor: number;
  clarao: number;
  /** Pixels by which a shake moves the car around the camera, where it doesn't move the whole frame. */
  jolt: Point;
  /** True while a mirror is drawn. */
  espelho: boolean;
  /** Milliseconds of a frame, smoothed; every one of them where somebody has put a list. */
  ms: number;
  log?: number[];
}

export const cam: EyeCamera = {
  x: 0, y: 0, z: 0, yaw: 0, above: false, pronto: false, fx: 0, fz: 1, rx: 1, rz: 0, sp: 0, cp: 1, F: 600, cx: 0, cy: 0, tanH: 0,
  ladoAtual: 0, deita: 0, nod: 0, roll: 0, abre: 0, tempo: 0, dtQ: 0.016, heroi: null, race: null, R: null, g: null, W: 0, H: 0, M: null, Mid: true, fino: 1,
  tremor: 0, clarao: 0, jolt: { x: 0, y: 0 }, espelho: false, ms: 0,
};

/** Wraps an angle into half a turn to either side. */
export const dobra = wrapAngle;

/** Speeds in m/s from which the camera looks where the car goes, and up to which it does so more and more. */
const COURSE = { from: 4, over: 8, share: 0.85 };

/** Puts the camera where a mode wants it. */
export function posiciona(m: ViewMode, car: DrawnCar, dt: number, W: number, H: number): void {
  let target = car.yaw + (car._gaze ?? 0);
  const v = Math.hypot(car.vx, car.vz);
  if (m.vel && v > COURSE.from) {
    const course = Math.atan2(car.vx, car.vz);
    target += dobra(course - car.yaw) * Math.min(1, (v - COURSE.from) / COURSE.over) * COURSE.share;
  }
  if (!cam.pronto) cam.yaw = target;
  cam.pronto = true;
  cam.above = Boolean(m.carro);
  cam.yaw += dobra(target - cam.yaw) * Math.min(1, (dt || 0.016) * m.k);
  look(cam.yaw, m.incl);
  const aside = (m.lado ?? 0) + (m.painel ? 0.35 * cam.deita : 0);
  cam.ladoAtual = aside;
  cam.x = car.x - cam.fx * m.atras + cam.rx * aside;
  cam.z = car.z - cam.fz * m.atras + cam.rz * aside;
  cam.y = m.alt + (car.y || 0);
  const field = m.fov + Math.min(8, Math.abs(car.speed) * 0.16) * (m.carro ? 1 : 0.6) + cam.abre;
  frame(W, H, Math.max(W, 1.25 * H) / 2 / Math.tan((field * Math.PI) / 360), (m.cy ?? 0.5) + cam.nod);
}

/** Turns the camera to a heading and tilts it down. */
export function look(yaw: number, tilt: number): void {
  cam.fx = Math.sin(yaw);
  cam.fz = Math.cos(yaw);
  cam.rx = cam.fz;
  cam.rz = -cam.fx;
  cam.sp = Math.sin(tilt);
  cam.cp = Math.cos(tilt);
}

/** Gives the picture its size and focal length; `middle` is the share of its height at which the optical centre lies. */
export function frame(W: number, H: number, F: number, middle: number): void {
  cam.F = F;
  cam.cx = W / 2;
  cam.cy = H * middle;
  cam.tanH = (W / 2 / F) * 1.08;
}

export function paraCamera(x: number, y: number, z: number): CameraPoint {
  const dx = x - cam.x;
  const dz = z - cam.z;
  const d = dx * cam.fx + dz * cam.fz;
  const h = y - cam.y;
  return [dx * cam.rx + dz * cam.rz, d * cam.cp - h * cam.sp, d * cam.sp + h * cam.cp];
}

export function tela([lateral, depth, up]: Readonly<CameraPoint>): [x: number, y: number] {
  return [cam.cx + (cam.F * lateral) / depth, cam.cy - (cam.F * up) / depth];
}

/** Metres ahead of the camera along its heading. */
export const prof = (x: number, z: number): number => (x - cam.x) * cam.fx + (z - cam.z) * cam.fz;

/** The pixel row of the horizon. */
export const horizonRow = (): number => cam.cy - (cam.F * cam.sp) / cam.cp;

let box: WorldBox | null = null;

export function keepInside(world: WorldBox | null): void {
  box = world;
}

/** Whether something of size `m` at a ground point can be seen within `r` metres. */
export function perto(x: number, z: number, r: number, m = 15): boolean {
  const dx = x - cam.x;
  const dz = z - cam.z;
  const reach = cam.espelho ? Math.min(r, MIRRORED, MINUTE * cam.F) : r;
  if (dx * dx + dz * dz >= reach * reach) return false;
  if (box && (x + m < box.x0 || x - m > box.x1 || z + m < box.z0 || z - m > box.z1)) return false;
  const d = dx * cam.fx + dz * cam.fz;
  return d >= -m && Math.abs(dx * cam.rx + dz * cam.rz) <= (Math.max(0, d) + m) * (cam.tanH || 2) + m;
}
