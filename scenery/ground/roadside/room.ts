// Places beside the road, counted along it.

import type { GroundPoint } from '../../../render/view.ts';
import type { Track } from '../../../sim/track.ts';
import type { FreeGround } from '../../free-ground.ts';
import { outerSide } from '../../geometry.ts';
import { folgaEixo } from '../../track/axis.ts';

/** A place beside the road, and the direction in which the road runs there. */
export interface Spot extends GroundPoint {
  ax: number;
  az: number;
}

type Side = -1 | 1;

/** Metres that everybody keeps from the wall of any stretch of road. */
const WALL = 0.6;
/** Metres by which the inside of a bend may be nearer to another stretch. */
const BEND = 0.4;

export class Room {
  /** The side of the road on which the lap doesn't lie. */
  readonly outside: Side;

  constructor(private readonly tr: Track, readonly ground: FreeGround) {
    this.outside = outerSide(tr.pts);
  }

  /** The place `out` metres beyond the wall, if it has `r` metres of open ground around it and no other stretch of road is nearer. */
  at(s: number, side: Side, out: number, r: number): Spot | null {
    const spot = this.place(s, side, out);
    if (folgaEixo(this.tr, spot.x, spot.z) < this.tr.halfWidth + out - BEND) return null;
    return this.ground.isFree(spot, { r }) ? spot : null;
  }

  /** Whatever stands there. */
  place(s: number, side: Side, out: number): Spot {
    const { tr } = this;
    const { x, z, tan } = tr.pointAt((s + tr.length) % tr.length, side * (tr.halfWidth + out));
    return { x, z, ax: tan.x, az: tan.z };
  }

  isBehindWall({ x, z }: GroundPoint): boolean {
    return folgaEixo(this.tr, x, z) > this.tr.halfWidth + WALL;
  }
}
