// How large a car's picture is drawn, and where it stands on the road.

import { clamp, wrapAngle } from '../../maths/numbers.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { ISO_H, ISO_X, ISO_Y } from '../projection.ts';
import { drawsInSoftware } from '../software.ts';
import type { Point, View } from '../view.ts';
import { artKey, contactRow } from './art.ts';
import type { DrawnCar, SupportPoint, TyreLineShear } from './car-view.ts';
import { drawnSize, TRACK } from './on-car.ts';
import { ART_SLOPE, meiaVolta, pesoGrade, screenAxis, type PoseSprite } from './pose.ts';
import { TUNE, VEHICLE_VISUALS } from './tune.ts';
import { contactsOf } from './wheel-data.ts';

/** Steepest slant on the grid. */
const STEEPEST = 0.34;
/** Below this share of its length a nose's way across the screen counts as straight up or down. */
const STRAIGHT = 0.45;
/** Metres: a car higher than this has left the road. */
const OFF_ROAD = 0.05;

/** Screen pixels for each pixel of a car's picture. All that belongs to the car is drawn by it. */
function spriteScale(view: View, spr: PoseSprite, car: Vehicle): number {
  const across = 2 * drawnSize(car).L * view.ppm * Math.SQRT2;
  const profile = 1 + (TUNE.profileLift - 1) * Math.sin((spr.head * Math.PI) / 180) ** 2;
  return (across / spr.maxW) * (VEHICLE_VISUALS[car.cfg.id]?.artScale || 1) * (spr.f.k || 1) * profile;
}

/** Screen pixels by which an unmeasured picture sinks into the road. */
function groundBitePx(spr: PoseSprite, car: Vehicle, sc: number): number {
  return spr.f.bw * sc * (VEHICLE_VISUALS[car.cfg.id]?.biteW ?? TUNE.groundBiteW);
}

/** Where the picture of a car stands whose centre is at `ground` on the screen. */
export function apoioArte(view: View, spr: PoseSprite, car: DrawnCar, ground: Point): SupportPoint {
  const sc = spriteScale(view, spr, car);
  const lift = car.y * ISO_H * view.ppm;
  const { f, idx } = spr;
  if (f.apx !== undefined) {
    const each = sc / (f.k || 1);
    return { x: ground.x + f.apx * each, y: ground.y + (f.apy ?? 0) * each - lift, idx, sc };
  }
  const { across, down } = nearTyres(view, spr, car, sc);
  const bite = car.y > OFF_ROAD ? 0 : groundBitePx(spr, car, sc);
  return { x: ground.x - across, y: ground.y - down + bite - lift, idx, sc };
}

/** For art that doesn't tell: how far the near tyres, or the near axle, put the anchor from the car's centre. */
function nearTyres(view: View, spr: PoseSprite, car: DrawnCar, sc: number): { across: number; down: number } {
  const { W, base } = drawnSize(car);
  const sin = Math.sin(spr.frameYaw);
  const cos = Math.cos(spr.frameYaw);
  const tyres = contactsOf(artKey(car), spr.idx);
  const half = view.ppm * (tyres ? W * TRACK : base / 2);
  let across = half * ISO_X * (tyres ? -sin - cos : cos - sin);
  let down = half * ISO_Y * (tyres ? cos - sin : sin + cos);
  if (down > 0) {
    across = -across;
    down = -down;
  }
  if (!tyres) return { across, down };
  const x = (tyres.r.x + tyres.f.x) / 2 - spr.f.ax;
  const y = (tyres.r.y + tyres.f.y) / 2 - contactRow(spr.f);
  const { m, px } = shearOf(car, spr);
  return { across: across + x * sc, down: down + (y + m * (x - px)) * sc };
}

/** The slant that a picture lacks of its car's turn; on the starting grid the one that lays the painted tyres along the track. */
export function chaoDosPneus(spr: PoseSprite, car: DrawnCar): TyreLineShear {
  const tyres = contactsOf(artKey(car), spr.idx);
  // Without a graphics card slanted pictures cost a tenth of a frame.
  const turn = car.wiped > 0 || drawsInSoftware() ? 0 : turnSlant(car.yaw, spr.frameYaw);
  const shear: TyreLineShear = { m: turn, px: 0, idx: spr.idx };
  if (tyres && !(car.wiped > 0)) shear.px = (tyres.r.x + tyres.f.x) / 2 - spr.f.ax;
  const weight = pesoGrade(car);
  if (weight > 0) {
    const nose = screenAxis(car.yaw);
    if (Math.abs(Math.cos(nose)) < STRAIGHT) {
      shear.m = Math.tan(meiaVolta(screenAxis(car.yaw + Math.PI / 2)));
      shear.px = 0;
    } else if (tyres && Math.abs(tyres.f.x - tyres.r.x) > 0.001) {
      shear.m = Math.tan(meiaVolta(nose)) - (tyres.f.y - tyres.r.y) / (tyres.f.x - tyres.r.x);
    }
    shear.m = clamp(shear.m, -STEEPEST, STEEPEST) * weight + turn * (1 - weight);
  }
  car._al = shear;
  return shear;
}

/**
 * What a turn between two pictures does to a car from the side: its nose and its tail move up and down, and all that stands on it stays upright.
 * Of a car that points up or down the screen that would only tilt the bumpers.
 */
function turnSlant(yaw: number, frameYaw: number): number {
  const aside = (1 - Math.sin(2 * frameYaw)) / 2;
  return ART_SLOPE * wrapAngle(yaw - frameYaw) * Math.min(1, 2 * aside);
}

/** The slant of a pose; one that was reckoned for another pose doesn't count. */
export function shearOf(car: DrawnCar, spr: PoseSprite): Pick<TyreLineShear, 'm' | 'px'> {
  return car._al?.idx === spr.idx ? car._al : NO_SHEAR;
}

const NO_SHEAR = { m: 0, px: 0 };
