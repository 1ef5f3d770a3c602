// Turns the points of a rail into the line that is drawn and driven against: without tongues that
// run out and back along themselves, evenly spaced, and rounded at its corners.
import { hypot } from '../../maths/dmath.ts';
import type { Point } from '../circuitos.ts';

/** A place on a rail: the lap distance it belongs to, unwrapped, and its metres from the centreline. */
export interface RailPoint extends Point {
  s: number;
  u: number;
}

/** One continuous rail, fence or row of tyres. */
export interface EdgeLine {
  /** `d` is the distance along the line from its first point, m. */
  p: (RailPoint & { d: number })[];
  /** The line goes on from its last point to its first. */
  fechada: boolean;
  /** Length in metres, with the closing segment. */
  comp: number;
}

export interface FinishOptions {
  /** Lap length, m. */
  L: number;
  espinho: number;
  espinhoMax: number;
  reamostra: number;
  alisa: number;
}

export const gapBetween = (a: Point, b: Point): number => hypot(b.x - a.x, b.z - a.z);

export const shifted = (points: readonly RailPoint[], laps: number): RailPoint[] =>
  points.map(({ x, z, s, u }) => ({ x, z, s: s + laps, u }));

export function finishLine(
  points: readonly RailPoint[],
  fechada: boolean,
  options: FinishOptions,
): { line: EdgeLine; spines: number } {
  const { L, reamostra, alisa } = options;
  const { kept, spines } = cutSpines(fechada ? startAtWidest(points, L) : points, options);
  let path = resample(pathOf(kept), fechada, reamostra, L);
  for (let pass = 0; pass < alisa; pass++) path = cutCorners(path, fechada, L);

  const p: EdgeLine['p'] = [];
  let d = 0;
  for (let k = 0; k < path.length; k += FIELDS) {
    if (k > 0) d += step(path, k - FIELDS, k);
    p.push({ x: path[k]!, z: path[k + 1]!, s: path[k + 2]!, u: path[k + 3]!, d });
  }
  return { line: { p, fechada, comp: fechada ? d + gapBetween(p[p.length - 1]!, p[0]!) : d }, spines };
}

/** Moves the seam of a loop to where it is farthest from the track, which is never on a spine. */
function startAtWidest(points: readonly RailPoint[], L: number): readonly RailPoint[] {
  let widest = 0;
  for (let k = 1; k < points.length; k++) if (points[k]!.u > points[widest]!.u + 1e-6) widest = k;
  return widest ? [...points.slice(widest), ...shifted(points.slice(0, widest), L)] : points;
}

/** Cuts the line where it comes back to itself around hardly any ground. */
function cutSpines(
  points: readonly RailPoint[],
  { espinho, espinhoMax }: FinishOptions,
): { kept: RailPoint[]; spines: number } {
  const kept = [points[0]!];
  const arc = [0];
  let longestStep = 0;
  let spines = 0;
  for (const q of points.slice(1)) {
    const here = arc[arc.length - 1]! + gapBetween(kept[kept.length - 1]!, q);
    let mouth = -1;
    let m = kept.length - 1;
    while (m >= 0 && here - arc[m]! <= espinhoMax) {
      const dx = kept[m]!.x - q.x;
      const dz = kept[m]!.z - q.z;
      const d2 = dx * dx + dz * dz;
      const isBack = d2 < espinho * espinho;
      if (isBack && here - arc[m]! >= 3 * espinho && isThin(kept, m, q, espinho)) mouth = m;
      // The points on the way from here to within reach of q can't be back at it.
      m -= isBack ? 1 : Math.max(1, Math.floor((Math.sqrt(d2) - espinho) / longestStep));
    }
    if (mouth >= 0) {
      kept.length = arc.length = mouth + 1;
      spines++;
    }
    const step = gapBetween(kept[kept.length - 1]!, q);
    longestStep = Math.max(longestStep, step);
    arc.push(arc[arc.length - 1]! + step);
    kept.push(q);
  }
  return { kept, spines };
}

/** Whether the loop from `line[from]` on, through q and back, has next to no area for its length. */
function isThin(line: RailPoint[], from: number, q: RailPoint, espinho: number): boolean {
  let area2 = 0;
  let length = 0;
  for (let k = from; k <= line.length; k++) {
    const a = k < line.length ? line[k]! : q;
    const b = k === line.length ? line[from]! : (line[k + 1] ?? q);
    area2 += a.x * b.z - b.x * a.z;
    length += gapBetween(a, b);
  }
  return length > 0 && Math.abs(area2) / length < espinho * 0.5;
}

/** Points as x, z, s and u one after the other, all treated alike: a line has thousands. */
type Path = Float64Array;
const FIELDS = 4;

function pathOf(points: readonly RailPoint[]): Path {
  const path = new Float64Array(points.length * FIELDS);
  points.forEach(({ x, z, s, u }, k) => path.set([x, z, s, u], k * FIELDS));
  return path;
}

const step = (path: Path, from: number, to: number): number =>
  hypot(path[to]! - path[from]!, path[to + 1]! - path[from + 1]!);

/** A loop ends in its first point, a lap later, so that every segment is a pair of neighbours. */
function closePath(path: Path, L: number): Path {
  const closed = new Float64Array(path.length + FIELDS);
  closed.set(path);
  closed.set([path[0]!, path[1]!, path[2]! + L, path[3]!], path.length);
  return closed;
}

/** Not the centreline's resampling: that one counts the rest down, and their last bits differ. */
function resample(path: Path, fechada: boolean, spacing: number, L: number): Path {
  const ends = fechada ? closePath(path, L) : path;
  const out = [...path.subarray(0, FIELDS)];
  let rest = 0;
  for (let k = FIELDS; k < ends.length; k += FIELDS) {
    const length = step(ends, k - FIELDS, k);
    let at = spacing - rest;
    for (; at <= length; at += spacing) {
      const f = at / length;
      for (let c = k; c < k + FIELDS; c++) out.push(ends[c - FIELDS]! + (ends[c]! - ends[c - FIELDS]!) * f);
    }
    rest = length - (at - spacing);
  }
  if (!fechada && path.length > FIELDS) out.push(...path.subarray(-FIELDS));
  const even = new Float64Array(out);
  const seamIsShort = fechada && out.length > 2 * FIELDS && step(even, out.length - FIELDS, 0) < spacing * 0.5;
  return seamIsShort ? even.subarray(0, -FIELDS) : even;
}

function cutCorners(path: Path, fechada: boolean, L: number): Path {
  const ends = fechada ? closePath(path, L) : path;
  const out = new Float64Array(path.length * 2);
  // An open line keeps its two ends.
  let o = fechada ? 0 : FIELDS;
  if (!fechada) {
    out.set(path.subarray(0, FIELDS));
    out.set(path.subarray(-FIELDS), out.length - FIELDS);
  }
  for (let k = FIELDS; k < ends.length; k += FIELDS, o += 2 * FIELDS) {
    for (let c = 0; c < FIELDS; c++) {
      const a = ends[k - FIELDS + c]!;
      const b = ends[k + c]!;
      out[o + c] = 0.75 * a + 0.25 * b;
      out[o + FIELDS + c] = 0.25 * a + 0.75 * b;
    }
  }
  return out;
}
