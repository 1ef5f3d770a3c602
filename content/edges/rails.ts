// The high lines beside a track: guard-rail, fence, and where tyres stand. They keep a wanted
// distance, share the middle where two stretches come close, and turn a corner inside tight bends.
// The simulation's walls are built from them, so every sum here decides races.
import type { EdgeFrame, Side } from './frame.ts';
import { finishLine, gapBetween, shifted, type EdgeLine, type FinishOptions, type RailPoint } from './finish.ts';

/** Metres, unless said. Left out or 0 means the default, except for `alisa`. */
export interface RailOptions {
  /** Sampling step along the lap (1). */
  passo?: number;
  /** Added to the room there is; negative brings the line nearer to the track (0). */
  delta?: number;
  /** The smallest offset at which there is a line (0). */
  min?: number;
  /** How much nearer than its offset a point may lie to its own stretch (0.3). */
  tol?: number;
  /** Gap over which two pieces join without a corner (2.5). */
  ligaDireta?: number;
  /** The farthest that an end is extended to a corner or bridged (14). */
  ligaMax?: number;
  /** A tongue of the line is cut where it comes back this near to itself (2.5). */
  espinho?: number;
  /** How far back along the line such a tongue may begin (300). */
  espinhoMax?: number;
  /** Spacing before the corners are rounded (2). */
  reamostra?: number;
  /** Number of rounding passes; 0 is none (3). */
  alisa?: number;
}

interface RailLines {
  linhas: EdgeLine[];
  /** Loose ends. */
  pontas: number;
  /** Corners found where two pieces meet. */
  quinas: number;
  /** Tongues cut, when there were any. */
  espinhos?: number;
}

/** Open lines shorter than this are dropped, m. */
const SHORTEST = 10;
/** How much nearer to the track than the pieces it connects a connection may come, m. */
const CONNECTION_SLACK = 1.0;

export function linha(frame: EdgeFrame, lado: Side, U: number, op: RailOptions = {}): RailLines {
  const { L } = frame;
  const ligaDireta = op.ligaDireta || 2.5;
  const ligaMax = op.ligaMax || 14;
  const finishing: FinishOptions = {
    L,
    espinho: op.espinho || 2.5,
    espinhoMax: op.espinhoMax || 300,
    reamostra: op.reamostra || 2,
    alisa: op.alisa ?? 3,
  };
  let quinas = 0;
  let espinhos = 0;

  const finish = (points: readonly RailPoint[], fechada: boolean): EdgeLine => {
    const { line, spines } = finishLine(points, fechada, finishing);
    espinhos += spines;
    return line;
  };
  const result = (closed: EdgeLine[], open: EdgeLine[] = []): RailLines => ({
    linhas: [...closed, ...open],
    pontas: 2 * open.length,
    quinas,
    ...(espinhos && { espinhos }),
  });

  /** The points between the end of one piece and the start of another, or null when they don't meet. */
  const join = (end: readonly RailPoint[], start: readonly RailPoint[]): RailPoint[] | null => {
    const e = end[end.length - 1]!;
    const b = start[0]!;
    if (gapBetween(e, b) <= ligaDireta) return [];
    const corner = extensionsMeet(end[end.length - 2]!, e, b, start[1]!, ligaMax);
    if (!corner || frame.dists(corner.x, corner.z, corner.s).min < corner.u - CONNECTION_SLACK) return null;
    quinas++;
    return [corner];
  };

  const canBridge = (e: RailPoint, b: RailPoint): boolean => {
    if (gapBetween(e, b) > ligaMax) return false;
    const closest = Math.min(e.u, b.u) - CONNECTION_SLACK;
    for (let t = 1; t <= 7; t++) {
      const x = e.x + ((b.x - e.x) * t) / 8;
      const z = e.z + ((b.z - e.z) * t) / 8;
      if (frame.dists(x, z, e.s).min < closest) return false;
    }
    return true;
  };
  const connect = (end: readonly RailPoint[], start: readonly RailPoint[]): RailPoint[] | null =>
    join(end, start) ?? (canBridge(end[end.length - 1]!, start[0]!) ? [] : null);

  const samples = sampleLap(frame, lado, U, op);
  if (samples.every((q) => q !== null)) return result([finish(samples, true)]);

  const [first, ...others] = runsOf(samples, L);
  if (!first) return result([]);
  const pieces = [first];
  for (const run of others) {
    const last = pieces[pieces.length - 1]!;
    const between = join(last, run);
    if (between) last.push(...between, ...run);
    else pieces.push(run);
  }
  const last = pieces[pieces.length - 1]!;
  const nextLap = shifted(first, L);
  const seam = join(last, nextLap);
  if (seam && pieces.length === 1) return result([finish([...first, ...seam], true)]);
  if (seam) {
    last.push(...seam, ...nextLap);
    pieces.shift();
  }

  const open = pieces.map((piece) => finish(piece, false)).filter((line) => line.comp >= SHORTEST);
  const closed: EdgeLine[] = [];
  const connectOne = (): boolean => {
    for (const [i, { p }] of open.entries()) {
      if (p.length >= 4 && connect(p, p)) {
        closed.push(finish(p, true));
        open.splice(i, 1);
        return true;
      }
      for (const [j, other] of open.entries()) {
        const between = j === i ? null : connect(p, other.p);
        if (!between) continue;
        let laps = 0;
        while (other.p[0]!.s + laps < p[p.length - 1]!.s) laps += L;
        open[i] = finish([...p, ...between, ...shifted(other.p, laps)], false);
        open.splice(j, 1);
        return true;
      }
    }
    return false;
  };
  while (connectOne());
  return result(closed, open);
}

/** The line's place at each step of the lap; null where there is no room or the bend is too tight. */
function sampleLap(frame: EdgeFrame, lado: Side, U: number, op: RailOptions): (RailPoint | null)[] {
  const { L } = frame;
  const delta = op.delta || 0;
  const min = op.min || 0;
  const tol = op.tol || 0.3;
  const N = Math.ceil(L / (op.passo || 1));
  return Array.from({ length: N }, (_, k) => {
    const s = (k * L) / N;
    const u = Math.min(U, frame.tLongeEm(lado, s) + delta);
    if (u < min) return null;
    const { x, z } = frame.P(s, lado * u);
    return frame.dists(x, z, s).perto < u - tol ? null : { x, z, s, u };
  });
}

/** The pieces of two points or more, from the first empty sample round to it. */
function runsOf(samples: readonly (RailPoint | null)[], L: number): RailPoint[][] {
  const N = samples.length;
  const start = samples.indexOf(null);
  const runs: RailPoint[][] = [];
  let run: RailPoint[] = [];
  for (let c = 1; c <= N; c++) {
    const q = samples[(start + c) % N];
    if (q) {
      run.push({ ...q, s: ((start + c) * L) / N });
      continue;
    }
    if (run.length > 1) runs.push(run);
    run = [];
  }
  return runs;
}

/** Where the line e0→e goes on to cross the line b1→b, when that is within reach of both. */
function extensionsMeet(e0: RailPoint, e: RailPoint, b: RailPoint, b1: RailPoint, reach: number): RailPoint | null {
  let dx = e.x - e0.x;
  let dz = e.z - e0.z;
  const l1 = gapBetween(e0, e);
  let ex = b.x - b1.x;
  let ez = b.z - b1.z;
  const l2 = gapBetween(b1, b);
  if (l1 < 1e-6 || l2 < 1e-6) return null;
  dx /= l1;
  dz /= l1;
  ex /= l2;
  ez /= l2;
  const det = ex * dz - dx * ez;
  if (Math.abs(det) < 1e-6) return null;
  const rx = b.x - e.x;
  const rz = b.z - e.z;
  const tA = (ex * rz - ez * rx) / det;
  const tB = (dx * rz - dz * rx) / det;
  if (!(tA > 0 && tA <= reach && tB > 0 && tB <= reach)) return null;
  return { x: e.x + dx * tA, z: e.z + dz * tA, s: (e.s + b.s) / 2, u: Math.min(e.u, b.u) };
}
