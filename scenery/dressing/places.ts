// Looks for places beside the road.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';
import type { FreeGround } from '../free-ground.ts';
import { isFar } from '../plane.ts';
import { groundAt } from '../track/segments.ts';

/** Metres along the lap that a thing may stray, in the order tried, and from one distance to the next. */
const SHIFTS = [0, 6, -6, 12, -12, 20, -20, 30, -30, 42, -42] as const;
const STEP = 1.5;
/** Metres that things keep from the wall. */
export const WALL = 1.2;

export class Places {
  constructor(readonly tr: Track, readonly ground: FreeGround) {}

  /** The side of the road on which tall things rise away from it on the screen. */
  farSide(s: number): 1 | -1 {
    return isFar(this.tr.pointAt(s).tan, 1) ? 1 : -1;
  }

  /** Whether a place lies on the far side of its road. */
  isBeyond({ x, z }: GroundPoint): boolean {
    const { s, u } = this.tr.project(x, z);
    return Math.sign(u) === this.farSide(s);
  }

  /** Whether the road lies to the right of a place on the screen. */
  hasRoadToItsRight({ x, z }: GroundPoint): boolean {
    const road = this.tr.pointAt(this.tr.project(x, z).s);
    return road.z - road.x > z - x;
  }

  /** The place `out` metres beyond the wall. */
  at(s: number, side: number, out: number): GroundPoint {
    return groundAt(this.tr, s, side * (this.tr.halfWidth + out));
  }

  isFree(at: GroundPoint, r: number, h: number, wall: number): boolean {
    return this.ground.isFree(at, { r, h, wall });
  }

  /** The first free place for a thing `r` metres wide to each side and `h` high, from one distance beyond the wall up to another. */
  find(s: number, r: number, h: number, [from, to]: readonly [number, number], sides: readonly number[]): GroundPoint | null {
    for (const shift of SHIFTS) {
      for (const side of sides) {
        for (let u = from; u <= to; u += STEP) {
          const place = this.at(s + shift, side, u + r);
          if (this.isFree(place, r, h, WALL)) return place;
        }
      }
    }
    return null;
  }
}
