// Outlines on the ground, as corners in a row.

import { contains, groundPoints } from '../../scenery/geometry.ts';
import type { Place } from '../../content/circuits/scene.ts';

/** Whether a corner of either outline lies in the other or within `room` metres of its corners. */
export function near(a: readonly Place[], b: readonly Place[], room: number): boolean {
  return (
    a.some((p) => holds(b, p)) ||
    b.some((p) => holds(a, p)) ||
    a.some(([x, z]) => b.some(([u, w]) => Math.hypot(x - u, z - w) < room))
  );
}

export function holds(outline: readonly Place[], [x, z]: Place): boolean {
  return contains(groundPoints(outline), { x, z });
}

/** The way around everything that an outline encloses, where that crosses itself. */
export function outerEdge(outline: readonly Place[]): Place[] {
  const ways = new Map<Place, Place[]>();
  const path = withCrossings(outline);
  path.forEach((p, i) => {
    const next = path[(i + 1) % path.length]!;
    ways.set(p, [...(ways.get(p) ?? []), next]);
    ways.set(next, [...(ways.get(next) ?? []), p]);
  });

  const first = path.reduce((least, p) => (p[0] < least[0] ? p : least));
  const edge: Place[] = [];
  let at = first;
  // Nothing lies to the left of the first place. From there on the outermost way is the first one beside the way back.
  let back = Math.PI;
  do {
    edge.push(at);
    const turnTo = ([x, z]: Place): number => (Math.atan2(z - at[1], x - at[0]) - back + 4 * Math.PI) % (2 * Math.PI) || 2 * Math.PI;
    const next = ways.get(at)!.reduce((best, way) => (turnTo(way) < turnTo(best) ? way : best));
    back = Math.atan2(at[1] - next[1], at[0] - next[0]);
    at = next;
  } while (at !== first);
  return edge;
}

/** The outline with a corner, one and the same for both of its edges, wherever two of them cross. */
function withCrossings(outline: readonly Place[]): Place[] {
  const edges = outline.map((a, i) => ({ a, b: outline[(i + 1) % outline.length]!, stops: [{ t: 0, at: a }] }));
  edges.forEach((one, i) => {
    for (const other of edges.slice(i + 1)) {
      const [dx, dz] = [one.b[0] - one.a[0], one.b[1] - one.a[1]];
      const [ex, ez] = [other.b[0] - other.a[0], other.b[1] - other.a[1]];
      const [gx, gz] = [other.a[0] - one.a[0], other.a[1] - one.a[1]];
      const area = dx * ez - dz * ex;
      const t = (gx * ez - gz * ex) / area;
      const u = (gx * dz - gz * dx) / area;
      if (!(t > 0 && t < 1 && u > 0 && u < 1)) continue;
      const at: Place = [one.a[0] + dx * t, one.a[1] + dz * t];
      one.stops.push({ t, at });
      other.stops.push({ t: u, at });
    }
  });
  return edges.flatMap(({ stops }) => stops.sort((a, b) => a.t - b.t).map(({ at }) => at));
}
