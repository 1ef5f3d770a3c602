// The walls of the race: how far each point of the centreline is from the drawn guard-rails.
import { bordas, type EdgeLine, type Side } from '../content/bordas.ts';
import type { Point } from '../content/circuitos.ts';
import { hypot } from '../maths/dmath.ts';
import type { Track } from './track.ts';

/** Metres from each centreline point to the wall, to the left of travel and to the right. */
interface TrackWalls {
  wallPos: Float64Array;
  wallNeg: Float64Array;
}

/** How far beyond the half-width the wall stands where there is no rail, out of sight, m. */
const NO_RAIL = 8;

/** The tracks built last: a server builds the same few thousands of times. */
const known: { measures: string; pts: readonly Point[]; walls: TrackWalls }[] = [];
const KNOWN_MAX = 32;

/** The walls of a track whose centreline is complete; none on street tracks and without surfaces. */
export function trackWalls(track: Track): TrackWalls | undefined {
  const { def, pts } = track;
  if (!track.superficies || def.rua) return undefined;
  const measures = [
    track.n, track.halfWidth, track.asfalto, track.zebra, def.trilhoFolga, def.muroNoTrilho, def.trilhoEspinho,
  ].join();
  const same = known.find(
    (one) => one.measures === measures && one.pts.every((p, i) => p.x === pts[i]!.x && p.z === pts[i]!.z),
  );
  const walls = same?.walls ?? buildWalls(track);
  if (!same && known.push({ measures, pts, walls }) > KNOWN_MAX) known.shift();
  return { wallPos: walls.wallPos.slice(), wallNeg: walls.wallNeg.slice() };
}

function buildWalls(track: Track): TrackWalls {
  const { def, halfWidth } = track;
  const edges = bordas.criar(track, { HW: halfWidth });
  const options = {
    min: track.asfalto + track.zebra + (def.trilhoFolga ?? 2.5),
    espinho: def.muroNoTrilho ? def.trilhoEspinho : undefined,
  };
  const right = edges.linha(-1, halfWidth, options).linhas;
  const left = edges.linha(1, halfWidth, options).linhas;
  if (!def.muroNoTrilho) return { wallPos: besideRail(track, 1, left), wallNeg: besideRail(track, -1, right) };
  // One pool: a rail between two stretches is the wall of both.
  const rails = [...right, ...left].map(railOf);
  return { wallPos: firstRailCrossed(track, 1, rails), wallNeg: firstRailCrossed(track, -1, rails) };
}

interface Rail {
  /** A loop's first point stands at the end again. */
  xs: Float64Array;
  zs: Float64Array;
  /** m */
  longestSegment: number;
}

function railOf({ p, fechada }: EdgeLine): Rail {
  const path = fechada && p.length > 2 ? [...p, p[0]!] : p;
  return {
    xs: Float64Array.from(path, (q) => q.x),
    zs: Float64Array.from(path, (q) => q.z),
    longestSegment: path.reduce((longest, b, k) => {
      const a = path[Math.max(0, k - 1)]!;
      return Math.max(longest, hypot(b.x - a.x, b.z - a.z));
    }, 0),
  };
}

/** The wall stands on the first rail that a point's normal crosses beyond the kerb. */
function firstRailCrossed(track: Track, side: Side, rails: readonly Rail[]): Float64Array {
  const kerbEnd = track.asfalto + track.zebra;
  const limit = track.halfWidth + NO_RAIL;
  return Float64Array.from(track.pts, (o, q) => {
    const rx = side * -track.tan[q]!.z;
    const rz = side * track.tan[q]!.x;
    let best = limit;
    for (const { xs, zs, longestSegment } of rails) {
      for (let k = 0; k < xs.length - 1; k++) {
        const ax = xs[k]! - o.x;
        const az = zs[k]! - o.z;
        // A rail out of reach needs some segments to come back; a metre to spare covers the rounding.
        const skipped = Math.floor((Math.sqrt(ax * ax + az * az) - limit - 1) / longestSegment) - 1;
        if (skipped >= 0) {
          k += skipped;
          continue;
        }
        const ex = xs[k + 1]! - xs[k]!;
        const ez = zs[k + 1]! - zs[k]!;
        const den = rx * ez - rz * ex;
        if (den > -1e-12 && den < 1e-12) continue;
        const distance = (ax * ez - az * ex) / den;
        if (distance < kerbEnd || distance >= best) continue;
        const along = (ax * rz - az * rx) / den;
        if (along >= 0 && along <= 1) best = distance;
      }
    }
    return best;
  });
}

/** The wall stands at the half-width wherever there is a rail within 3 m of it. */
function besideRail(track: Track, side: Side, lines: readonly EdgeLine[]): Float64Array {
  const { halfWidth } = track;
  const rail = lines.flatMap((line) => line.p);
  let k = 0;
  return Float64Array.from(track.pts, (o, q) => {
    const x = o.x + side * -track.tan[q]!.z * halfWidth;
    const z = o.z + side * track.tan[q]!.x * halfWidth;
    // From the last point found on: the next one is nearly always beside it.
    for (let tried = 0; tried < rail.length; tried++, k = (k + 1) % rail.length) {
      const dx = rail[k]!.x - x;
      const dz = rail[k]!.z - z;
      if (dx * dx + dz * dz <= 9) return halfWidth;
    }
    return halfWidth + NO_RAIL;
  });
}
