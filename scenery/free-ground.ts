// One answer to the question whether ground is free, for everything that wants to stand on it.

import type { Place } from '../content/circuits/scene.ts';
import type { GroundPoint } from '../render/view.ts';
import type { Track } from '../sim/track.ts';
import { contains, groundPoints } from './geometry.ts';

interface Wish {
  /** Least metres to the wall of the nearest road. */
  wall?: number;
  /** Metres of open ground around the place. */
  r?: number;
}

/** Radius from which a thing's rim is tested, too. */
const WIDE = 1;

export class FreeGround {
  private readonly outlines: (readonly GroundPoint[])[];
  private readonly taken: (GroundPoint & { r: number })[] = [];

  constructor(private readonly tr: Track, built: readonly { p: Place[] }[] = []) {
    this.outlines = built.map(({ p }) => groundPoints(p));
  }

  isFree(at: GroundPoint, { wall, r = 0 }: Wish): boolean {
    if (wall !== undefined && this.fromWall(at) < wall) return false;
    if (this.taken.some((other) => Math.hypot(other.x - at.x, other.z - at.z) < other.r + r)) return false;
    const { x, z } = at;
    const rim = r > WIDE ? [{ x: x - r, z }, { x: x + r, z }, { x, z: z - r }, { x, z: z + r }] : [at];
    return rim.every((p) => this.isOpen(p));
  }

  /** Metres to the wall of the nearest stretch of road, negative within it. */
  fromWall({ x, z }: GroundPoint): number {
    return Math.abs(this.tr.project(x, z).u) - this.tr.halfWidth;
  }

  /** Whether neither water nor anything built lies there. */
  isOpen(at: GroundPoint): boolean {
    return !this.outlines.some((outline) => contains(outline, at));
  }

  build(outline: readonly GroundPoint[]): void {
    this.outlines.push(outline);
  }

  /** Keeps others `r` metres away. */
  take({ x, z }: GroundPoint, r: number): void {
    this.taken.push({ x, z, r });
  }
}
