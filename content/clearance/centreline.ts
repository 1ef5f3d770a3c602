// Where a place lies relative to the middle of the road.

import { clamp } from '../../maths/numbers.ts';
import type { Point } from '../circuitos.ts';

/** Ground position in metres: x, z. */
export type Place = [x: number, z: number];

/** A piece of the centreline: ax, az, bx, bz. */
export type Segment = [ax: number, az: number, bx: number, bz: number];

export interface Nearest {
  /** Metres to the centreline. */
  d: number;
  /** The nearest place on it. */
  qx: number;
  qz: number;
}

export function segs(track: { pts: readonly Point[] }): Segment[] {
  return track.pts.map((a, i, pts) => {
    const b = pts[(i + 1) % pts.length]!;
    return [a.x, a.z, b.x, b.z];
  });
}

export function perto(segments: readonly Segment[], x: number, z: number): Nearest {
  let least = 1e18;
  let qx = 0;
  let qz = 0;
  for (let i = 0; i < segments.length; i++) {
    const segment = segments[i]!;
    const ax = segment[0];
    const az = segment[1];
    const dx = segment[2] - ax;
    const dz = segment[3] - az;
    const t = clamp(((x - ax) * dx + (z - az) * dz) / (dx * dx + dz * dz || 1), 0, 1);
    const px = ax + dx * t;
    const pz = az + dz * t;
    const d2 = (x - px) * (x - px) + (z - pz) * (z - pz);
    if (d2 < least) {
      least = d2;
      qx = px;
      qz = pz;
    }
  }
  return { d: Math.sqrt(least), qx, qz };
}
