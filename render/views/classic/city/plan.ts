// The city that surrounds a track without a scenery of its own. It is a pure function of the track.

import { Rng } from '../../../../maths/numbers.ts';
import type { Track } from '../../../../sim/track.ts';
import { TUNE } from '../../../cars/tune.ts';
import { ISO_Y, depth } from '../../../projection.ts';
import type { GroundPoint } from '../../../view.ts';

/** A plot with its building. */
export interface CityBuilding {
  /** Middle of the plot; metres, as are footprint and height. */
  x: number;
  z: number;
  w: number;
  d: number;
  h: number;
  lit: boolean;
  /** 0 to 1: its choice of colours. */
  hue: number;
  /** It stands between road and camera. */
  near: boolean;
  depth: number;
  seed: number;
  sign: boolean;
}

export interface CityLandmark extends GroundPoint {
  kind: string;
  side: number;
  depth: number;
  seed: number;
  scale: number;
}

export interface CityBillboard extends GroundPoint {
  text: string;
  color: string;
  depth: number;
  side: number;
}

/** Streets: a block every `pitch` metres from (x0, z0). */
export interface CityGrid {
  x0: number;
  z0: number;
  pitch: number;
  block: number;
}

export interface CityPlan {
  buildings: CityBuilding[];
  landmarks: CityLandmark[];
  billboards: CityBillboard[];
  cityGrid: CityGrid;
}

const SPAN = TUNE.propSpan;
/** How much nearer the camera, in x + z, a plot must be before it stops hiding the road. */
const NEAR_LIFT = (2.2 * SPAN * Math.SQRT2) / ISO_Y;
const RINGS = { first: 8 + SPAN / 2, spacing: 0.95 * SPAN, count: 9, step: 0.78 * SPAN, least: 8 };
const PLOT = 0.92 * SPAN;
const BLOCK = 2 * PLOT;
const PITCH = BLOCK + 4.5;
/** Metres that the streets run on beyond the circuit, and keep away from the road. */
const MARGIN = 170;
const CLEAR = 64;

export function planCity(track: Track): CityPlan {
  const rng = new Rng(0xc0ffee ^ track.n);
  const buildings: CityBuilding[] = [];
  const build = (at: GroundPoint, h: number, litShare: number, near: boolean): void => {
    const lit = rng.next() < litShare;
    const hue = rng.next();
    const seed = Math.trunc(rng.next() * 1e6);
    const sign = !near && rng.next() < 0.18;
    // A row that follows one stretch of road may cross another.
    if (nearestRoad(track.pts, at).distance < track.halfWidth + SPAN) return;
    buildings.push({ x: at.x, z: at.z, w: SPAN, d: SPAN, h, lit, hue, near, depth: depth(at.x, at.z), seed, sign });
  };
  buildRings(track, rng, build);
  const cityGrid = buildBlocks(track, rng, build);
  return { buildings, landmarks: placeLandmarks(track, rng), billboards: placeBillboards(track), cityGrid };
}

type Build = (at: GroundPoint, height: number, litShare: number, near: boolean) => void;

/** Rows of houses that follow the road. */
function buildRings(track: Track, rng: Rng, build: Build): void {
  const count = Math.max(RINGS.least, Math.round(track.length / RINGS.step));
  for (let ring = 0; ring < RINGS.count; ring++) {
    for (let k = 0; k < count; k++) {
      const s = (k / count) * track.length;
      for (const side of [-1, 1]) {
        const distance = RINGS.first + ring * RINGS.spacing + rng.range(-0.7, 0.7);
        const at = track.pointAt(s, side * (track.halfWidth + distance));
        const road = track.pointAt(s, 0);
        const lift = depth(at.x, at.z) - depth(road.x, road.z);
        const near = lift > 0;
        if (near && ring > 0 && lift < NEAR_LIFT) continue;
        build(at, near ? rng.range(3.2, 6) : rng.range(8, 18), 0.7, near);
      }
    }
  }
}

/** Blocks of two by two plots, where the rings have ended. */
function buildBlocks(track: Track, rng: Rng, build: Build): CityGrid {
  const { pts } = track;
  const xs = pts.map((p) => p.x);
  const zs = pts.map((p) => p.z);
  const x0 = Math.floor((Math.min(...xs) - MARGIN) / PITCH) * PITCH;
  const z0 = Math.floor((Math.min(...zs) - MARGIN) / PITCH) * PITCH;
  const x1 = Math.max(...xs) + MARGIN;
  const z1 = Math.max(...zs) + MARGIN;
  const clear = track.halfWidth + CLEAR;
  for (let gx = x0; gx <= x1; gx += PITCH) {
    for (let gz = z0; gz <= z1; gz += PITCH) {
      for (const a of [0.5, 1.5]) {
        for (const c of [0.5, 1.5]) {
          const at = { x: gx + a * PLOT, z: gz + c * PLOT };
          const { road, distance } = nearestRoad(pts, at);
          const lift = depth(at.x, at.z) - depth(road.x, road.z);
          const near = lift > 0;
          if (distance < clear || (near && lift < NEAR_LIFT)) continue;
          const far = Math.min(1, (distance - clear) / 150);
          build(at, near ? rng.range(4, 9) : 9 + far * far * rng.range(40, 120), 0.55, near);
        }
      }
    }
  }
  return { x0, z0, pitch: PITCH, block: BLOCK };
}

/** Every second point will do: they stand 3 m apart. */
function nearestRoad(pts: readonly GroundPoint[], at: GroundPoint): { road: GroundPoint; distance: number } {
  let road = pts[0]!;
  let least = Infinity;
  for (let i = 0; i < pts.length; i += 2) {
    const p = pts[i]!;
    const squared = (p.x - at.x) ** 2 + (p.z - at.z) ** 2;
    if (squared < least) {
      least = squared;
      road = p;
    }
  }
  return { road, distance: Math.sqrt(least) };
}

function placeLandmarks(track: Track, rng: Rng): CityLandmark[] {
  return (track.def.landmarks ?? []).flatMap(({ kind, count }) =>
    Array.from({ length: count }, (_, m) => {
      const side = m % 2 === 1 ? 1 : -1;
      const s = (m / count) * track.length + rng.range(-14, 14);
      const { x, z } = track.pointAt(s, side * (track.halfWidth + rng.range(2.6, 7.5)));
      return { kind, x, z, side, depth: depth(x, z), seed: rng.next(), scale: rng.range(0.82, 1.22) };
    }),
  );
}

function placeBillboards(track: Track): CityBillboard[] {
  return (track.def.billboards ?? []).map(({ s, side, text, color }) => {
    const { x, z } = track.pointAt(s * track.length, side * (track.halfWidth + 5));
    return { x, z, text, color, depth: depth(x, z), side };
  });
}
