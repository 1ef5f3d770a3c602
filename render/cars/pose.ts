// Which picture shows a car at its heading.

import type { Vehicle } from '../../sim/vehicle.ts';
import { ISO_X, ISO_Y } from '../projection.ts';
import { SPRITES, type CarArtFrame, type CarArtSet, type PoseImage } from './art.ts';

/** The heading of pose 0: straight from behind, the nose up the screen. */
export const FRAME0_YAW = 1.25 * Math.PI;
/** Sine of the height from which the cars were painted: they see the road flatter than the frame does. */
export const ART_SLOPE = Math.sin(0.36);
/** m/s at which a car has stopped being lined up with the starting grid. */
const GRADE_VEL = 6;
/** Degrees around the straight views in which a car on the grid is drawn straight. */
const GRID_SNAP = 14;
/** Degrees by which another picture must be nearer than the one that a car shows: between two it would flicker. */
const HOLD = 5;
/** Headings of a set that brings none. */
const FRAME_FALLBACK = Array.from({ length: 16 }, (_, i) => i * 22.5);

export interface PoseSprite {
  f: CarArtFrame;
  im: PoseImage;
  maxW: number;
  idx: number;
  /** Degrees from `FRAME0_YAW`, as in the set's table. */
  head: number;
  /** The heading that the picture shows. */
  frameYaw: number;
  /** Radians by which the picture is turned: pictures are shown as they were painted. */
  resid: number;
}

const headingsOf = ({ headReal, headings }: CarArtSet): readonly number[] => headReal ?? headings ?? FRAME_FALLBACK;

const frameYawOf = (head: number): number => FRAME0_YAW + (head * Math.PI) / 180;

const degreesFromBehind = (yaw: number): number => {
  const turn = ((yaw - FRAME0_YAW) * 180) / Math.PI % 360;
  return turn < 0 ? turn + 360 : turn;
};

/**
 * The pose nearest to a heading of those that can be drawn, or null when there is none yet. Who shows one already, at the
 * heading `shown`, keeps it a little longer. Only a race from above has use for those `between` the first ones.
 */
export function spriteFor(key: string, yaw: number, shown?: number, between = false): PoseSprite | null {
  const set = SPRITES.atlas?.[key];
  if (!set) return null;
  const images = SPRITES.img[key];
  const table = headingsOf(set);
  const wanted = degreesFromBehind(yaw);
  let best = -1;
  let least = Infinity;
  table.forEach((head, i) => {
    const image = images?.[i];
    if (!set.frames[i] || !image?._ok || (image.key !== key && !between)) return;
    const apart = Math.abs(head - wanted);
    const distance = Math.min(apart, 360 - apart) - (frameYawOf(head) === shown ? HOLD : 0);
    if (distance < least) {
      least = distance;
      best = i;
    }
  });
  if (best < 0) return null;
  const head = table[best]!;
  return { f: set.frames[best]!, im: images![best]!, maxW: set.maxW, idx: best, head, frameYaw: frameYawOf(head), resid: 0 };
}

/** How much a car is lined up with the starting grid: 1 at rest, 0 once it drives off. */
export function pesoGrade(car: Vehicle): number {
  if (!car.preLine || car.wiped > 0) return 0;
  return Math.max(0, 1 - Math.abs(car.speed) / GRADE_VEL);
}

/** The heading by which a car's pose is chosen: on the grid, almost straight views count as straight. */
export function yawDaArte(car: Vehicle, yaw: number): number {
  if (pesoGrade(car) === 0) return yaw;
  const turn = degreesFromBehind(yaw);
  if (turn <= GRID_SNAP || turn >= 360 - GRID_SNAP) return FRAME0_YAW;
  return Math.abs(turn - 180) <= GRID_SNAP ? FRAME0_YAW + Math.PI : yaw;
}

/** The angle on screen of a car's nose. Equal turns of the car are not equal turns of it. */
export function screenAxis(yaw: number): number {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  return Math.atan2((sin + cos) * ISO_Y, (cos - sin) * ISO_X);
}

/** The same line's direction between −π/2 and π/2. */
export function meiaVolta(angle: number): number {
  let a = angle;
  while (a > Math.PI / 2) a -= Math.PI;
  while (a <= -Math.PI / 2) a += Math.PI;
  return a;
}

/** How far a car turns its tail to the camera: 1 from straight behind, 0 from the side and the front. */
export function tailFacing(yaw: number): number {
  return Math.max(0, -(Math.sin(yaw) + Math.cos(yaw)) / Math.SQRT2);
}
