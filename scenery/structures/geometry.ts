// Polygons on the ground.

import type { GroundPoint } from '../../render/view.ts';

/** Signed area; positive runs counter-clockwise in (x, z). */
export function areaAssinada(polygon: readonly GroundPoint[]): number {
  let twice = 0;
  for (let i = 0; i < polygon.length; i++) {
    const a = polygon[i];
    const b = polygon[(i + 1) % polygon.length];
    twice += a.x * b.z - b.x * a.z;
  }
  return twice / 2;
}
