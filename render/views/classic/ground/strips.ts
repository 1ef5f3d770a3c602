// The road ring of a track, cut into strips.

import type { Track } from '../../../../sim/track.ts';
import type { Quad } from '../../../shapes.ts';
import type { GroundPoint, Point, View } from '../../../view.ts';

/** A piece of road between two points of the centreline. All quads run first left, second left, second right, first right. */
export interface RoadStrip {
  /** Index of its first centreline point. */
  i: number;
  /** The asphalt, then out to the kerb band, the cycle lane and the pavement. */
  q: Quad;
  kerb: Quad;
  cycle: Quad;
  outer: Quad;
  /** Middle and radius of the whole strip. */
  cx: number;
  cz: number;
  r: number;
}

const STRIP_STEP = 2;
/** Metres beyond the road's half-width. */
const KERB = 1.6;
const CYCLE_LANE = 4.4;
const PAVEMENT = 6.6;

export function buildRoadStrips(track: Track): RoadStrip[] {
  const { pts, tan, n, halfWidth } = track;
  const strips: RoadStrip[] = [];
  for (let i = 0; i < n; i += STRIP_STEP) {
    const j = (i + STRIP_STEP) % n;
    const side = (k: number, o: number): GroundPoint => ({ x: pts[k]!.x - tan[k]!.z * o, z: pts[k]!.z + tan[k]!.x * o });
    const quad = (o: number): Quad => [side(i, o), side(j, o), side(j, -o), side(i, -o)];
    const outer = quad(halfWidth + PAVEMENT);
    const cx = outer.reduce((sum, p) => sum + p.x, 0) / 4;
    const cz = outer.reduce((sum, p) => sum + p.z, 0) / 4;
    strips.push({
      i,
      q: quad(halfWidth),
      kerb: quad(halfWidth + KERB),
      cycle: quad(halfWidth + CYCLE_LANE),
      outer,
      cx,
      cz,
      r: Math.max(...outer.map((p) => Math.hypot(p.x - cx, p.z - cz))),
    });
  }
  return strips;
}

/** The pixel of a place on a strip's asphalt: `u` across it from the left edge, `v` along it, both 0 to 1. */
export function onStrip(view: View, { q }: RoadStrip, u: number, v: number, height: number): Point {
  const x = q[0].x + (q[3].x - q[0].x) * u + (q[1].x - q[0].x) * v;
  const z = q[0].z + (q[3].z - q[0].z) * u + (q[1].z - q[0].z) * v;
  return view.toScreen(x, height, z);
}
