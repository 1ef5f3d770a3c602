// The road ring of a track cut into strips, and the tyre wall along it.

import { Rng } from '../../sim/numbers.ts';
import type { Track } from '../../sim/track.ts';
import { depth } from '../projection.ts';
import type { Quad } from '../shapes.ts';
import type { GroundPoint, Point, View } from '../view.ts';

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

export interface CityTyre extends GroundPoint {
  depth: number;
  /** Lit in the colour of the track. */
  hot: boolean;
}

const STRIP_STEP = 2;
/** Metres beyond the road's half-width. */
const KERB = 1.6;
const CYCLE_LANE = 4.4;
const PAVEMENT = 6.6;
const TYRE = { offset: 0.85, spacing: 1.15, least: 24, hotShare: 0.14 };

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

export function buildTyreWall(track: Track): CityTyre[] {
  const count = Math.max(TYRE.least, Math.round(track.length / TYRE.spacing));
  const rng = new Rng(0x7717 ^ track.n);
  const tyres: CityTyre[] = [];
  for (let k = 0; k < count; k++) {
    for (const side of [-1, 1]) {
      const { x, z } = track.pointAt((k / count) * track.length, side * (track.halfWidth + TYRE.offset));
      tyres.push({ x, z, depth: depth(x, z), hot: rng.next() < TYRE.hotShare });
    }
  }
  return tyres;
}

/** The pixel of a place on a strip's asphalt: `u` across it from the left edge, `v` along it, both 0 to 1. */
export function onStrip(view: View, { q }: RoadStrip, u: number, v: number, height: number): Point {
  const x = q[0].x + (q[3].x - q[0].x) * u + (q[1].x - q[0].x) * v;
  const z = q[0].z + (q[3].z - q[0].z) * u + (q[1].z - q[0].z) * v;
  return view.toScreen(x, height, z);
}
