// Draws a lap from pieces of constant curvature. The curvature is smoothed, so that every bend eases in and out.

export interface Piece {
  /** Metres. */
  length: number;
  /** Radians. */
  turn: number;
}

export interface Trace {
  /** Control points, 5 m apart, and the heading from each to the next. */
  x: Float64Array;
  z: Float64Array;
  heading: Float64Array;
  /** Where the lap ends: at 0, 0 when it closes. */
  end: [x: number, z: number];
  /** Metres of all pieces. */
  total: number;
}

/** Metres between two control points; the last interval takes what is left. */
export const SPACING = 5;

/** Integration steps between two control points. */
const STEPS = 4;

/** Beyond so many sigmas the smoothing is not felt. */
const REACH = 4.5;

/**
 * @param heading at the start line, in radians
 * @param sigma metres by which the curvature is smoothed
 * @param sway added to the heading
 */
export function trace(
  pieces: Piece[],
  heading: number,
  count: number,
  length: number,
  sigma: number,
  sway?: (metres: number) => number,
): Trace {
  const { total, headingAt } = smoothed(pieces, heading, sigma);
  const [x, z, headings] = [new Float64Array(count), new Float64Array(count), new Float64Array(count)];
  let [px, pz] = [0, 0];
  for (let i = 0; i < count; i++) {
    x[i] = px;
    z[i] = pz;
    const step = (i < count - 1 ? SPACING : length - SPACING * (count - 1)) / STEPS;
    for (let j = 0; j < STEPS; j++) {
      const s = SPACING * i + (j + 0.5) * step;
      const direction = headingAt(s) + (sway ? sway(s) : 0);
      px += Math.cos(direction) * step;
      pz += Math.sin(direction) * step;
    }
    headings[i] = Math.atan2(pz - z[i]!, px - x[i]!);
  }
  return { x, z, heading: headings, end: [px, pz], total };
}

/** The heading along the lap: each change of curvature, at its place, rounds off by itself. */
function smoothed(pieces: Piece[], heading: number, sigma: number) {
  const places: number[] = [];
  const changes: number[] = [];
  const last = pieces[pieces.length - 1]!;
  let before = last.turn / last.length;
  let total = 0;
  for (const { length, turn } of pieces) {
    places.push(total);
    changes.push(turn / length - before);
    before = turn / length;
    total += length;
  }
  // changes close to the line are also felt from the neighbouring lap
  for (let i = 0, own = places.length; i < own; i++) {
    if (places[i]! < 5 * sigma) {
      places.push(places[i]! + total);
      changes.push(changes[i]!);
    }
    if (places[i]! > total - 5 * sigma) {
      places.push(places[i]! - total);
      changes.push(changes[i]!);
      before -= changes[i]!;
    }
  }
  const headingAt = (s: number): number => {
    let sum = heading + before * s;
    for (let i = 0; i < places.length; i++) {
      const past = s - places[i]!;
      if (past > -REACH * sigma) sum += changes[i]! * (ramp(past, sigma) + Math.min(0, places[i]!));
      else if (places[i]! < 0) sum += changes[i]! * places[i]!;
    }
    return sum;
  };
  return { total, headingAt };
}

/** Integral of the normal distribution function: 0 far left, u far right. */
function ramp(u: number, sigma: number): number {
  const t = u / sigma;
  if (t < -REACH) return 0;
  if (t > REACH) return u;
  return u * normal(t) + sigma * Math.exp(-0.5 * t * t) * 0.3989422804014327;
}

/** Normal distribution function, by Abramowitz and Stegun 26.2.17. */
function normal(t: number): number {
  const a = Math.abs(t);
  const k = 1 / (1 + 0.2316419 * a);
  const tail =
    0.3989422804014327 * Math.exp(-0.5 * a * a) *
    k * (0.31938153 + k * (-0.356563782 + k * (1.781477937 + k * (-1.821255978 + k * 1.330274429))));
  return t < 0 ? tail : 1 - tail;
}
