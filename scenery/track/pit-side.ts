// On which side of the road the pit lane runs.

import type { Site } from '../site.ts';

/** Metres behind the wall beyond which a pit lane has nothing to do with this stretch of road. */
const REACH = 26;

/** For each centreline point 1 (left), -1 (right) or 0. */
export function pitSide({ tr, d }: Pick<Site, 'tr' | 'd'>): Int8Array {
  const { n, length } = tr;
  const side = new Int8Array(n);
  const lane = d.pitLane ?? [];
  for (let k = 0; k + 1 < lane.length; k++) {
    const [ax, az] = lane[k]!;
    const [bx, bz] = lane[k + 1]!;
    const steps = Math.max(1, Math.ceil(Math.hypot(bx - ax, bz - az) / 3));
    for (let step = 0; step < steps; step++) {
      const t = step / steps;
      const { s, u } = tr.project(ax + (bx - ax) * t, az + (bz - az) * t);
      if (Math.abs(u) >= tr.halfWidth + REACH) continue;
      const middle = Math.floor((s / length) * n + 0.5);
      for (const i of [middle - 1, middle, middle + 1]) side[((i % n) + n) % n] = u > 0 ? 1 : -1;
    }
  }
  return side;
}
