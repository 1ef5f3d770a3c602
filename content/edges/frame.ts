// The frame in which everything beside a track is laid out: lap distance and lateral offset along
// a smooth normal, and the room there is before the next stretch of the same circuit.
import { atan2, hypot } from '../../maths/dmath.ts';
import { lastAtOrBelow, wrapLap } from '../../maths/numbers.ts';
import type { Point } from '../circuitos.ts';

/** −1: right of travel (u < 0), 1: left (u > 0). */
export type Side = -1 | 1;

export interface EdgeConfig {
  /** Half-width between the walls, m. */
  HW: number;
  /** How far along the lap another piece of track still counts as the same stretch, m. */
  lam?: number;
}

/** What the edges read of a track, all of it known before its walls are. */
export interface Centreline {
  n: number;
  pts: readonly Point[];
  tan: readonly Point[];
  dist: Float64Array;
  length: number;
}

/** Metres from a point to the nearest piece of its own stretch, of any other stretch, of both. */
interface Distances {
  perto: number;
  longe: number;
  min: number;
}

export type EdgeFrame = ReturnType<typeof edgeFrame>;

/** Side of the square cells in which segments are looked up, m. */
const G = 25;
const OUT_OF_REACH = 1e9;
const BISECTIONS = 16;

const cellKey = (cx: number, cz: number): number => cx * 65536 + cz;

export function edgeFrame(track: Centreline, { HW, lam }: EdgeConfig) {
  const { n, pts, tan, dist, length: L } = track;
  const LAM = lam || 120;
  const CAP = HW + 4;

  const nvx = new Float64Array(n);
  const nvz = new Float64Array(n);
  for (let i = 0; i < n; i++) {
    const ta = tan[(i - 1 + n) % n]!;
    const tb = tan[i]!;
    let x = -(ta.z + tb.z);
    let z = ta.x + tb.x;
    let l = hypot(x, z);
    if (l < 1e-9) {
      x = -tb.z;
      z = tb.x;
      l = 1;
    }
    nvx[i] = x / l;
    nvz[i] = z / l;
  }

  /** Radians per metre by which the normal turns over a segment; positive when it bends left. */
  const om = new Float64Array(n);
  const sMeio = new Float64Array(n);
  /** Segments by cell. Each also stands in the cells around its own, so a query reads one list. */
  const grade = new Map<number, number[]>();
  for (let i = 0; i < n; i++) {
    const j = (i + 1) % n;
    const sine = nvx[i]! * nvz[j]! - nvz[i]! * nvx[j]!;
    const cosine = nvx[i]! * nvx[j]! + nvz[i]! * nvz[j]!;
    om[i] = atan2(sine, cosine) / Math.max(dist[i + 1]! - dist[i]!, 1e-6);
    sMeio[i] = (dist[i]! + dist[i + 1]!) / 2;
    const a = pts[i]!;
    const b = pts[j]!;
    const x1 = Math.floor(Math.max(a.x, b.x) / G) + 1;
    const z1 = Math.floor(Math.max(a.z, b.z) / G) + 1;
    for (let cx = Math.floor(Math.min(a.x, b.x) / G) - 1; cx <= x1; cx++) {
      for (let cz = Math.floor(Math.min(a.z, b.z) / G) - 1; cz <= z1; cz++) {
        const cell = grade.get(cellKey(cx, cz));
        if (cell) cell.push(i);
        else grade.set(cellKey(cx, cz), [i]);
      }
    }
  }

  const wrap = (s: number): number => wrapLap(s, L);

  /** The last vertex at or before s, which isn't wrapped. */
  const trecho = (s: number): number => lastAtOrBelow(dist, s, n);

  /** A lap distance as a place between two vertices. */
  const locate = (s: number) => {
    // Wrapping can change the last bits of an s that is in range already, and the walls hang on them.
    s = wrap(s);
    const lo = trecho(s);
    return { lo, hi: (lo + 1) % n, f: (s - dist[lo]!) / Math.max(dist[lo + 1]! - dist[lo]!, 1e-9) };
  };
  type Place = ReturnType<typeof locate>;

  const normalAt = ({ lo, hi, f }: Place) => {
    const x = nvx[lo]! + (nvx[hi]! - nvx[lo]!) * f;
    const z = nvz[lo]! + (nvz[hi]! - nvz[lo]!) * f;
    return { x, z, l: hypot(x, z) || 1 };
  };

  const offset = (place: Place, u: number): Point => {
    const normal = normalAt(place);
    const a = pts[place.lo]!;
    const b = pts[place.hi]!;
    return {
      x: a.x + (b.x - a.x) * place.f + (u * normal.x) / normal.l,
      z: a.z + (b.z - a.z) * place.f + (u * normal.z) / normal.l,
    };
  };

  const P = (s: number, u: number): Point => offset(locate(s), u);

  /** As `P`, but held just short of the centre of the bend: ground strips must not fold over. */
  const Pc = (s: number, u: number): Point => {
    const turn = om[trecho(wrap(s))]!;
    const reach = 0.97 / Math.abs(turn);
    return P(s, u * turn > 0 && Math.abs(u) > reach ? Math.sign(u) * reach : u);
  };

  const T = (s: number): Point => {
    const { x, z, l } = normalAt(locate(s));
    return { x: z / l, z: -x / l };
  };

  const dists = (px: number, pz: number, sRef: number): Distances => {
    sRef = wrap(sRef);
    // Squares until the end: the root of the smallest is the smallest root, to the last bit.
    let near = Infinity;
    let far = Infinity;
    for (const k of grade.get(cellKey(Math.floor(px / G), Math.floor(pz / G))) ?? []) {
      const a = pts[k]!;
      const b = pts[k + 1 === n ? 0 : k + 1]!;
      const ex = b.x - a.x;
      const ez = b.z - a.z;
      const l2 = ex * ex + ez * ez;
      const t = l2 > 0 ? Math.max(0, Math.min(1, ((px - a.x) * ex + (pz - a.z) * ez) / l2)) : 0;
      const dx = px - (a.x + ex * t);
      const dz = pz - (a.z + ez * t);
      const d2 = dx * dx + dz * dz;
      let ds = Math.abs(sMeio[k]! - sRef);
      if (ds > L / 2) ds = L - ds;
      if (ds < LAM) near = Math.min(near, d2);
      else far = Math.min(far, d2);
    }
    const perto = Math.min(OUT_OF_REACH, Math.sqrt(near));
    const longe = Math.min(OUT_OF_REACH, Math.sqrt(far));
    return { perto, longe, min: Math.min(perto, longe) };
  };

  /** Per vertex, the offset half-way to the nearest other stretch, at most CAP. */
  const clearances = (lado: Side): Float64Array =>
    Float64Array.from({ length: n }, (_, k) => {
      const place = locate(dist[k]!);
      const isFree = (t: number): boolean => {
        const q = offset(place, lado * t);
        return dists(q.x, q.z, dist[k]!).longe - t >= 0;
      };
      if (isFree(CAP)) return CAP;
      let a = 0;
      let b = CAP;
      for (let round = 0; round < BISECTIONS; round++) {
        const middle = (a + b) / 2;
        if (isFree(middle)) a = middle;
        else b = middle;
      }
      return a;
    });

  const tLonge: Partial<Record<Side, Float64Array>> = {};
  const tLongeEm = (lado: Side, s: number): number => {
    const table = (tLonge[lado] ??= clearances(lado));
    const { lo, hi, f } = locate(s);
    return table[lo]! + (table[hi]! - table[lo]!) * f;
  };

  return { n, dist, L, P, Pc, T, wrap, trecho, dists, tLongeEm };
}
