// Polygons on the ground.

import { convexHull } from '../maths/convex-hull.ts';
import type { GroundPoint } from '../render/view.ts';
import type { Place } from '../content/circuits/scene.ts';

/** Four corners, in turn. */
export type Quad = [GroundPoint, GroundPoint, GroundPoint, GroundPoint];

export function groundPoints(places: readonly Place[]): GroundPoint[] {
  return places.map(([x, z]) => ({ x, z }));
}

/** Signed area; positive runs counter-clockwise in (x, z). */
export function areaAssinada(polygon: readonly GroundPoint[]): number {
  let twice = 0;
  for (let i = 0; i < polygon.length; i++) {
    const a = polygon[i]!;
    const b = polygon[(i + 1) % polygon.length]!;
    twice += a.x * b.z - b.x * a.z;
  }
  return twice / 2;
}

/** The side of the road on which a closed lap doesn't lie: 1 left of travel, -1 right. */
export function outerSide(lap: readonly GroundPoint[]): 1 | -1 {
  return areaAssinada(lap) > 0 ? -1 : 1;
}

/** A line widened to `w` metres, one quadrilateral for each of its pieces; neighbours overlap. */
export function faixaQuads(line: readonly GroundPoint[], w: number): GroundPoint[][] {
  return line.slice(1).map((b, i) => {
    const a = line[i]!;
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

/** The part of a polygon where `inside` is not negative; `inside` is a distance to the line of the cut. */
export function cut(polygon: readonly GroundPoint[], inside: (p: GroundPoint) => number): GroundPoint[] {
  const kept: GroundPoint[] = [];
  for (let i = 0; i < polygon.length; i++) {
    const a = polygon[i]!;
    const b = polygon[(i + 1) % polygon.length]!;
    const da = inside(a);
    const db = inside(b);
    if (da >= 0) kept.push(a);
    if (da >= 0 !== db >= 0) {
      const t = da / (da - db);
      kept.push({ x: a.x + (b.x - a.x) * t, z: a.z + (b.z - a.z) * t });
    }
  }
  return kept;
}

/** The part of a polygon between two verticals of the screen. */
export function cortaColuna(polygon: readonly GroundPoint[], a0: number, a1: number): GroundPoint[] {
  const right = cut(polygon, (p) => p.z - p.x - a0);
  return right.length < 3 ? right : cut(right, (p) => a1 - (p.z - p.x));
}

/** The convex hull, counter-clockwise. */
export const casca = (points: readonly GroundPoint[]): GroundPoint[] => convexHull(points, ({ x, z }) => [x, z]);

/** As a fill covers it: an outline that crosses itself has no holes. */
export function contains(polygon: readonly GroundPoint[], { x, z }: GroundPoint): boolean {
  let turns = 0;
  for (let i = 0, j = polygon.length - 1; i < polygon.length; j = i++) {
    const a = polygon[j]!;
    const b = polygon[i]!;
    if (a.z > z === b.z > z) continue;
    if (x < ((b.x - a.x) * (z - a.z)) / (b.z - a.z) + a.x) turns += b.z > a.z ? 1 : -1;
  }
  return turns !== 0;
}
