// Finds the short, wide lap that is most like the real circuit: straights keep their headings and bends their angles.

import { leastSquares, sumOfSquares } from './least-squares.ts';
import { plan, turned, type Design, type Plan } from './plan.ts';
import { AHEAD, BACK, shape, straightAtStart, unknowns, type Lap } from './shape.ts';
import type { SourceLine } from './source-line.ts';

export interface FittedLap extends Lap {
  plan: Plan;
  /** What is left of the residuals, squared and summed. */
  cost: number;
}

/** What stays fixed during one round of the fit. */
interface Round {
  /** Width of the road: it starts narrow, with the bends of the real circuit, and ends at 1. */
  width: number;
  /** Share of the way to full width. */
  grown: number;
  /** Weight of the start line, 0 to 1. */
  start: number;
  /** Points that come too close, and the metres they need. */
  close: [i: number, j: number, metres: number][];
}

const DEGREE = Math.PI / 180;

/** Metres: radius from which a wall still stands inside a bend, and room between the legs of a hairpin for two rails. */
const ROOMY = 18.5;
const LEGS = 43.6;

/** Rounds of fitting, share of them in which the road grows, and its width at first. */
type Way = readonly [rounds: number, growing: number, narrow: number];
const WAYS: readonly Way[] = [
  [300, 0.6, 0.12], [600, 0.7, 0.12], [600, 0.5, 0.08], [300, 0.4, 0.1],
  [300, 0.5, 0.15], [600, 0.6, 0.1], [300, 0.7, 0.08], [600, 0.4, 0.14],
];

/** Always try so many ways; a lap that costs less than this meets its targets. */
const FEWEST_WAYS = 4;
const GOOD = 200;

export function fit(design: Design, source: SourceLine): FittedLap {
  const wanted = plan(design, source);
  // how the road grows decides which lap is found, a few of them bad: take the best of several
  let best = grow(wanted, WAYS[0]!);
  WAYS.slice(1).forEach((way, i) => {
    if (i + 1 >= FEWEST_WAYS && best.cost < GOOD) return;
    const lap = grow(wanted, way);
    if (lap.cost < best.cost) best = lap;
  });
  return best;
}

function grow(wanted: Plan, [rounds, growing, narrow]: Way): FittedLap {
  const { real, beforeLine } = wanted;
  const bends = wanted.bends.length;
  const index = unknowns(bends);
  const start = Array.from({ length: index.count }, () => 0);
  start.splice(index.radius, bends, ...real.radii);
  start.splice(index.gap, bends, ...real.gaps);
  start[index.gap] = real.gaps[0]! + Math.log(1 - beforeLine);
  start[index.gap + bends] = real.gaps[0]! + Math.log(beforeLine);

  const round = (q: number[], progress: number): Round => {
    const width = Math.min(1, narrow + (progress / growing) * (1 - narrow));
    return {
      width,
      grown: (width - narrow) / (1 - narrow),
      start: Math.max(0, Math.min(1, progress * 2 - 0.4)),
      close: closePoints(wanted, shape(wanted, q, width), width),
    };
  };
  const found = leastSquares(start, (q, now) => residuals(wanted, q, now), round, rounds);
  return { plan: wanted, cost: sumOfSquares(residuals(wanted, found, round(found, 1))), ...shape(wanted, found) };
}

function closePoints({ design }: Plan, lap: Lap, width: number): Round['close'] {
  const count = design.points;
  const close: Round['close'] = [];
  for (let i = 0; i < count; i++) {
    for (let j = i + 1; j < count; j++) {
      const apart = Math.min(j - i, count - j + i) * 5;
      if (apart < 70 * width) continue;
      const need = width * (apart > 120 * width ? design.distance + 0.8 : LEGS);
      if (Math.hypot(lap.x[i]! - lap.x[j]!, lap.z[i]! - lap.z[j]!) < need + 6) close.push([i, j, need]);
    }
  }
  return close;
}

function residuals(wanted: Plan, q: number[], now: Round): number[] {
  const lap = shape(wanted, q, now.width);
  const list = [lap.end[0] * 20, lap.end[1] * 20, (lap.total - wanted.length) * 20];
  for (const [i, j, need] of now.close) {
    list.push(Math.max(0, need - Math.hypot(lap.x[i]! - lap.x[j]!, lap.z[i]! - lap.z[j]!)) * 3);
  }
  wanted.bends.forEach((_, i) => list.push(...sizes(wanted, q, now, lap, i), ...likeness(wanted, q, lap, i)));
  const lastGap = q[unknowns(wanted.bends.length).gap + wanted.bends.length]!;
  list.push(Math.max(0, 2 * now.width - Math.exp(lastGap)) * 2);
  if (now.start) list.push(...startLine(wanted, q, lap, now.start), ...cornerPlaces(wanted, lap, now.start));
  return list;
}

/** Radius, length and heading of a bend and the gap before it. */
function sizes({ design, real, wide, turns, at }: Plan, q: number[], { width, grown }: Round, lap: Lap, i: number): number[] {
  const index = unknowns(turns.length);
  const [radius, gap] = [q[index.radius + i]!, q[index.gap + i]!];
  const [lean, bow] = [q[index.lean + i]!, q[index.bow + i]!];
  return [
    (radius - real.radii[i]! * (1 - grown) - wide.radii[i]! * grown) / 0.35,
    Math.max(0, Math.log(design.radius * 1.04 * width) - radius) * 60,
    Math.max(0, Math.log(ROOMY * width) - radius) * 30 * Math.min(1, turns[i]!),
    turns[i]! > 2.2 ? Math.max(0, Math.log(22.5 * width) - radius) * 20 : 0,
    i ? (gap - real.gaps[i]! * (1 - grown) - wide.gaps[i]! * grown) / 0.8 : 0,
    Math.max(0, 2 * width - Math.exp(gap)) * 2,
    ...(i === at
      ? [lap.ease[0] / (2 * DEGREE), lap.ease[1] / (2 * DEGREE), lean / 10, bow / 10]
      : [lean / (5 * DEGREE), bow / (5 * DEGREE)]),
  ];
}

/** The middle of a bend lies near its place on the real circuit. */
function likeness({ design, source, bends, scale }: Plan, q: number[], lap: Lap, i: number): number[] {
  const index = unknowns(bends.length);
  const place = Math.max(0, Math.min(design.points - 1.001, (lap.bendsAt[i]![0] + lap.bendsAt[i]![1]) / 10));
  const k = Math.floor(place);
  const next = (k + 1) % design.points;
  const [x, z] = source.at(bends[i]!.from + bends[i]!.arc / 2);
  const size = Math.exp(q[index.fitted]!) * scale;
  return [
    (lap.x[k]! + (lap.x[next]! - lap.x[k]!) * (place - k) - x * size - q[index.fitted + 1]! * 100) / 12,
    (lap.z[k]! + (lap.z[next]! - lap.z[k]!) * (place - k) - z * size - q[index.fitted + 2]! * 100) / 12,
  ];
}

/** The game's search finds the start line where it should, bent as it should, and every other place clearly worse. */
function startLine(wanted: Plan, q: number[], lap: Lap, weight: number): number[] {
  const { design, bends, at, length, startHeading } = wanted;
  const { start, points, sway, ruler } = design;
  const angle = Math.acos(1 - design.bend);
  const angles = widestAngles(lap.heading);
  const list = [q[unknowns(bends.length).sway]!, (angles[start]! - angle) * (sway ? 2000 : 400) * weight];
  if (sway) {
    const [from, to] = straightAtStart(wanted);
    const before = lap.bendsAt[at ? at - 1 : bends.length - 1]![1] - (at ? 0 : length);
    const after = lap.bendsAt[at]![0];
    list.push(
      Math.max(0, before - from) * 3 * weight,
      Math.max(0, to - after) * 3 * weight,
      Math.max(0, from - before - 3) * 0.4 * weight,
      Math.max(0, after - to - 3) * 0.4 * weight,
    );
  } else {
    list.push(turned(lap.heading[start]!, startHeading) * 1500 * weight);
    for (let i = -BACK; i <= AHEAD; i++) {
      const off = Math.abs(turned(lap.heading[(start + i + points) % points]!, startHeading));
      list.push(Math.max(0, off - angle * 0.95) * 300 * weight);
    }
  }
  for (let i = 0; i < points; i++) {
    if (i === start) continue;
    const tie = ruler && i > start && i < start + ruler - BACK - AHEAD;
    const apart = Math.min((i - start + points) % points, (start - i + points) % points);
    const worse = apart > 9 ? angle * 1.1 + (sway ? 0.001 : 0.005) : Math.max(angle * 1.12, 0.003);
    list.push(tie ? 0 : Math.max(0, worse - angles[i]!) * (sway ? 300 : 200) * weight);
  }
  return list;
}

/** Corners whose lap fraction is settled lie between the beginning of their bend and its middle. */
function cornerPlaces({ design, length }: Plan, lap: Lap, weight: number): number[] {
  return design.curvas.flatMap(([, place, s]) => {
    if (!s || place === null) return [];
    const [from, to] = lap.bendsAt[Math.floor(place)]!;
    const atEnd = place % 1 > 0.9;
    const latest = atEnd ? to + 4 : Math.min(from + 40, (from + to) / 2) + 2;
    const earliest = atEnd ? to - 4 : from - 6;
    return ((Math.max(0, s * length - latest) + Math.min(0, s * length - earliest)) / 2) * weight;
  });
}

/** For every interval, how far the road turns away from it around a start line there. */
function widestAngles(heading: Float64Array): Float64Array {
  return heading.map((from, k) => {
    let widest = 0;
    for (let i = -BACK; i <= AHEAD; i++) {
      widest = Math.max(widest, Math.abs(turned(heading[(k + i + heading.length) % heading.length]!, from)));
    }
    return widest;
  });
}
