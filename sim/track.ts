// The road of a race: a closed centreline, measured, with its widths, walls and zones.
import type { Point } from '../content/circuitos.ts';
import type { TrackDef, ZoneDef } from '../content/tracks.ts';
import { hypot } from '../maths/dmath.ts';
import { clamp, roundHalfUp, wrapLap } from '../maths/numbers.ts';
import { trackWalls } from './walls.ts';

interface TrackPoint extends Point {
  /** Unit direction of the road, shared with the track. */
  tan: Point;
  /** Index of the centreline point at or before this place. */
  i: number;
  /** 1/m, positive for a left-hand bend. */
  curv: number;
}

export interface TrackProjection {
  i: number;
  /** Metres along the lap. */
  s: number;
  /** Metres from the centreline, positive to the left of travel. */
  u: number;
  tan: Point;
  curv: number;
}

/** A zone in metres: it runs `len` forward from `s`, `w` to either side of `u`. */
export interface TrackZone extends ZoneDef {
  len: number;
  u: number;
  w: number;
}

/** How far ahead and behind the last known place a car is looked for, in centreline points. */
const SEARCH_BACK = 6;
const SEARCH_POINTS = 26;

const SMOOTHING = 4;

export class Track {
  readonly id: string;
  readonly name: string;
  readonly subtitle: string;
  readonly halfWidth: number;
  readonly laps: number;
  readonly asfalto: number;
  readonly zebra: number;
  readonly superficies: boolean;
  readonly lineHalf: number;
  /** Half-width by which computer drivers open and close their corners. */
  readonly linhaIA: number;
  readonly def: TrackDef;
  readonly pts: Point[];
  readonly n: number;
  /** Metres from the line to each point; one more entry holds the lap length. */
  readonly dist: Float64Array;
  readonly tan: Point[];
  readonly curv: Float64Array;
  readonly length: number;
  readonly checkpoints: number;
  /** Metres from each point to the wall on its left and right; absent where the wall stands at `halfWidth`. */
  readonly wallPos: Float64Array | undefined;
  readonly wallNeg: Float64Array | undefined;
  readonly pads: TrackZone[];
  readonly pits: TrackZone[];
  readonly jumps: TrackZone[];
  /** Lap distance of the start line; the race builder sets it. */
  gridS = 0;

  /** The points again, packed for the search that every car runs at every step. */
  private readonly xs: Float64Array;
  private readonly zs: Float64Array;

  constructor(def: TrackDef) {
    if (def.control.length === 0) throw new Error(`track without a centreline: ${def.id}`);
    // A row without surfaces is asphalt from wall to wall.
    const surfaces: TrackDef['pista'] | undefined = def.pista;
    this.id = def.id;
    this.name = def.name;
    this.subtitle = def.subtitle || '';
    this.halfWidth = def.halfWidth;
    this.laps = def.laps || 3;
    this.asfalto = surfaces ? surfaces.asfalto : def.halfWidth;
    this.zebra = surfaces?.zebra ?? 0;
    this.superficies = Boolean(surfaces);
    this.lineHalf = this.asfalto;
    this.linhaIA = def.linhaIA ?? this.lineHalf;
    this.def = def;

    this.pts = Track.resample(Track.catmullClosed(def.control, def.samplesPerSeg || 14), def.spacing || 3);
    const n = this.pts.length;
    this.n = n;
    this.xs = Float64Array.from(this.pts, (p) => p.x);
    this.zs = Float64Array.from(this.pts, (p) => p.z);

    this.dist = new Float64Array(n + 1);
    this.tan = this.pts.map((a, i) => {
      const b = this.pts[(i + 1) % n]!;
      const dx = b.x - a.x;
      const dz = b.z - a.z;
      const len = hypot(dx, dz) || 1e-6;
      this.dist[i + 1] = this.dist[i]! + len;
      return { x: dx / len, z: dz / len };
    });
    this.length = this.dist[n]!;
    this.curv = this.smoothCurvature();
    this.checkpoints = Math.max(8, roundHalfUp(this.length / 180));

    const walls = trackWalls(this);
    this.wallPos = walls?.wallPos;
    this.wallNeg = walls?.wallNeg;

    this.pads = this.hydrateZones(def.boostPads);
    this.pits = this.hydrateZones(def.pits);
    this.jumps = this.hydrateZones(def.jumps);
  }

  /** A closed curve through the control points, `per` points for each of them. */
  static catmullClosed(cps: readonly Point[], per: number): Point[] {
    const m = cps.length;
    const out: Point[] = [];
    for (let i = 0; i < m; i++) {
      const p0 = cps[(i - 1 + m) % m]!;
      const p1 = cps[i]!;
      const p2 = cps[(i + 1) % m]!;
      const p3 = cps[(i + 2) % m]!;
      for (let j = 0; j < per; j++) {
        const t = j / per;
        out.push({ x: catmull(p0.x, p1.x, p2.x, p3.x, t), z: catmull(p0.z, p1.z, p2.z, p3.z, t) });
      }
    }
    return out;
  }

  /** Walks the closed line and drops a point every `spacing` metres. */
  static resample(pts: readonly Point[], spacing: number): Point[] {
    const out = [pts[0]!];
    let acc = 0;
    for (let i = 1; i <= pts.length; i++) {
      const a = pts[i - 1]!;
      const b = pts[i % pts.length]!;
      let remain = hypot(b.x - a.x, b.z - a.z);
      if (remain < 1e-6) continue;
      let from = a;
      while (acc + remain >= spacing) {
        const need = spacing - acc;
        const t = need / remain;
        from = { x: from.x + (b.x - from.x) * t, z: from.z + (b.z - from.z) * t };
        out.push(from);
        remain -= need;
        acc = 0;
      }
      acc += remain;
    }
    const first = out[0]!;
    const last = out[out.length - 1]!;
    if (out.length > 2 && hypot(last.x - first.x, last.z - first.z) < 0.6 * spacing) out.pop();
    return out;
  }

  /** Zones as authored, with their lap fraction turned into metres. */
  hydrateZones(list: readonly ZoneDef[] | undefined): TrackZone[] {
    return (list ?? []).map((zone) => ({
      ...zone,
      s: wrapLap(zone.s, 1) * this.length,
      len: zone.len || 12,
      u: zone.u ?? 0,
      w: zone.w || 4,
    }));
  }

  /** Where a place lies on the lap. `hint` is the index of a point near it; without one the whole lap is searched. */
  project(x: number, z: number, hint?: number | null, out: TrackProjection = emptyProjection()): TrackProjection {
    const { xs, zs, n } = this;
    const near = hint !== undefined && hint !== null;
    let k = near ? (((hint - SEARCH_BACK) % n) + n) % n : 0;
    let i = k;
    let best = Infinity;
    for (let left = near ? SEARCH_POINTS : n; left > 0; left--) {
      const dx = xs[k]! - x;
      const dz = zs[k]! - z;
      const d = dx * dx + dz * dz;
      if (d < best) {
        best = d;
        i = k;
      }
      if (++k === n) k = 0;
    }
    const t = this.tan[i]!;
    const vx = x - xs[i]!;
    const vz = z - zs[i]!;
    const along = vx * t.x + vz * t.z;
    out.i = i;
    out.s = this.dist[i]! + clamp(along, 0, this.dist[i + 1]! - this.dist[i]!);
    out.u = vx * -t.z + vz * t.x;
    out.tan = t;
    out.curv = this.curv[i]!;
    return out;
  }

  /** The place at lap distance `s`, `offset` metres to the left of the centreline. */
  pointAt(s: number, offset = 0, out: TrackPoint = emptyPoint()): TrackPoint {
    const at = wrapLap(s, this.length);
    const i = this.segmentAt(at);
    const t = this.tan[i]!;
    const d = at - this.dist[i]!;
    out.x = (this.xs[i]! + t.x * d) + -t.z * offset;
    out.z = (this.zs[i]! + t.z * d) + t.x * offset;
    out.tan = t;
    out.i = i;
    out.curv = this.curv[i]!;
    return out;
  }

  curvatureAt(s: number): number {
    return this.curv[this.segmentAt(wrapLap(s, this.length))]!;
  }

  /** The shortest way from lap distance a to b, negative when it leads back. */
  deltaS(a: number, b: number): number {
    const { length } = this;
    let d = b - a;
    if (d >= length || d <= -length) d %= length;
    if (d > length / 2) d -= length;
    if (d < -length / 2) d += length;
    return d;
  }

  /** The last point at or before `s`. The points lie so evenly that a guess is a step or two off. */
  private segmentAt(s: number): number {
    const { dist, n } = this;
    let i = Math.min(((s / this.length) * n) | 0, n - 1);
    while (dist[i]! > s) i -= 1;
    while (i < n - 1 && dist[i + 1]! <= s) i += 1;
    return i;
  }

  private smoothCurvature(): Float64Array {
    const { n, tan, dist } = this;
    const raw = tan.map((t1, i) => {
      const t0 = tan[(i - 1 + n) % n]!;
      return (t0.x * t1.z - t0.z * t1.x) / Math.max(dist[i + 1]! - dist[i]!, 0.5);
    });
    return Float64Array.from(raw, (_, i) => {
      let sum = 0;
      for (let k = -SMOOTHING; k <= SMOOTHING; k++) sum += raw[(i + k + n) % n]!;
      return sum / (2 * SMOOTHING + 1);
    });
  }
}

const ORIGIN: Point = { x: 0, z: 0 };

/** A record for `pointAt` to fill; one that is kept spares an allocation at every call. */
export function emptyPoint(): TrackPoint {
  return { x: 0, z: 0, tan: ORIGIN, i: 0, curv: 0 };
}

export function emptyProjection(): TrackProjection {
  return { i: 0, s: 0, u: 0, tan: ORIGIN, curv: 0 };
}

function catmull(p0: number, p1: number, p2: number, p3: number, t: number): number {
  const t2 = t * t;
  const t3 = t2 * t;
  return 0.5 * ((((2 * p1) + (p2 - p0) * t) + (((2 * p0 - 5 * p1) + 4 * p2) - p3) * t2) + (((3 * p1 - p0) - 3 * p2) + p3) * t3);
}
