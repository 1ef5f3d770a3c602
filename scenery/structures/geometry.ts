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

/** A line widened to `w` metres, one quadrilateral for each of its pieces; neighbours overlap. */
export function faixaQuads(line: readonly GroundPoint[], w: number): GroundPoint[][] {
  return line.slice(1).map((b, i) => {
    const a = line[i];
    const dx = b.x - a.x;
    const dz = b.z - a.z;
    const length = Math.hypot(dx, dz) || 1;
    const n = { x: ((-dz / length) * w) / 2, z: ((dx / length) * w) / 2 };
    const e = { x: (dx / length) * w * 0.25, z: (dz / length) * w * 0.25 };
    return [
      { x: a.x + n.x - e.x, z: a.z + n.z - e.z },
      { x: b.x + n.x + e.x, z: b.z + n.z + e.z },
      { x: b.x - n.x + e.x, z: b.z - n.z + e.z },
      { x: a.x - n.x - e.x, z: a.z - n.z - e.z },
    ];
  });
}
