// The lap that a set of unknowns stands for.

import type { Plan } from './plan.ts';
import { SPACING, trace, type Piece, type Trace } from './trace.ts';

/** The unknowns, one after another in a list. */
export interface Unknowns {
  /** Logarithm of each bend's radius. */
  radius: number;
  /** Logarithm of each gap's length; one more for the part of gap 0 before the line. */
  gap: number;
  /** How far each gap leaves its heading, and how far it bows, in radians. */
  lean: number;
  bow: number;
  /** Size (as logarithm) and place of the real circuit behind the lap. */
  fitted: number;
  /** Logarithm of the sway's size. */
  sway: number;
  count: number;
}

export function unknowns(bends: number): Unknowns {
  const [gap, lean, bow] = [bends, 2 * bends + 1, 3 * bends + 1];
  return { radius: 0, gap, lean, bow, fitted: 4 * bends + 1, sway: 4 * bends + 4, count: 4 * bends + 5 };
}

export interface Lap extends Trace {
  /** Metres along the lap where each bend begins and ends. */
  bendsAt: [from: number, to: number][];
  /** Radians that the straight at the moved start line may bend before and after it. */
  ease: [number, number];
}

interface Gap {
  from: number;
  to: number;
  parts: Piece[];
  ease?: [number, number];
}

/** Intervals that the start search looks at. */
export const BACK = 3;
export const AHEAD = 9;

/** Metres along the lap that have to be straight for the moved start line. */
export function straightAtStart({ design, at }: Plan): [from: number, to: number] {
  const { start, points, sway, ruler } = design;
  const first = start - (sway ? 7 : BACK) - (!at && start > points / 2 ? points : 0);
  return [first * SPACING, (first + (ruler ?? (sway ? 20 : BACK + AHEAD + 1))) * SPACING];
}

/** @param width of the road: 1 is full, and less sharpens the bends */
export function shape(plan: Plan, q: number[], width = 1): Lap {
  const { design, length } = plan;
  const { list, heading, bendsAt, ease } = pieces(plan, q);
  const sway = design.sway && swaying(plan, design.sway, Math.exp(q[unknowns(plan.bends.length).sway]!));
  return { bendsAt, ease, ...trace(list, heading, design.points, length, 4 * width, sway) };
}

function pieces(plan: Plan, q: number[]) {
  const { bends, headings, round } = plan;
  const index = unknowns(bends.length);
  const beforeLine = Math.exp(q[index.gap + bends.length]!);
  const first = gapAt(plan, q, 0, -beforeLine);
  const list: Piece[] = [];
  const tail: Piece[] = [];
  const bendsAt: [number, number][] = [];
  let heading = first.from;
  let s = 0;
  const add = (piece: Piece): void => {
    list.push(piece);
    s += piece.length;
  };

  // the part of gap 0 before the line ends the lap
  let left = beforeLine;
  for (const part of first.parts) {
    const cut = Math.min(part.length, Math.max(0, left));
    const curvature = part.turn / part.length;
    if (cut > 0) {
      tail.push({ length: cut, turn: curvature * cut });
      heading += curvature * cut;
    }
    if (cut < part.length) add({ length: part.length - cut, turn: curvature * (part.length - cut) });
    left -= part.length;
  }

  let gap = first;
  let ease = first.ease;
  for (let i = 0; i < bends.length; i++) {
    let next: Gap = { from: first.from + round, to: 0, parts: [] };
    let bend: Piece = { length: 0, turn: 0 };
    // the length of a bend depends on its turn, and the next gap on where the bend ends
    for (let pass = 0; pass < 3; pass++) {
      if (i + 1 < headings.length) next = gapAt(plan, q, i + 1, s + bend.length);
      const turn = next.from - gap.to;
      bend = { length: Math.max(0.5, Math.exp(q[index.radius + i]!) * Math.hypot(turn, 0.05)), turn };
    }
    bendsAt.push([s, s + bend.length]);
    add(bend);
    next.parts.forEach(add);
    gap = next;
    ease ??= next.ease;
  }
  return { list: [...list, ...tail], heading, bendsAt, ease: ease! };
}

/** Gap i, which begins s metres along the lap. */
function gapAt(plan: Plan, q: number[], i: number, s: number): Gap {
  const index = unknowns(plan.bends.length);
  const length = Math.exp(q[index.gap + i]!) + (i ? 0 : Math.exp(q[index.gap + plan.bends.length]!));
  const [lean, bow] = [q[index.lean + i]!, q[index.bow + i]!];
  if (i !== plan.at) {
    const heading = plan.headings[i]! + lean;
    return { from: heading - bow / 2, to: heading + bow / 2, parts: [{ length, turn: bow }] };
  }
  // straight around the start, free to bend slightly before and after
  const [from, to] = straightAtStart(plan);
  const before = positive(from - s);
  const after = positive(s + length - to);
  const ease: [number, number] = [before * (lean / 100), after * (bow / 100)];
  return {
    from: plan.startHeading - ease[0],
    to: plan.startHeading + ease[1],
    parts: [
      { length: before, turn: ease[0] },
      { length: Math.max(1, length - before - after), turn: 0 },
      { length: after, turn: ease[1] },
    ],
    ease,
  };
}

/** Close to v above 0, and above 0 throughout. */
const positive = (v: number): number => 0.5 * (v + Math.sqrt(v * v + 4));

/** Where the game lays a chord around the start, the stored line sways about that chord. */
function swaying({ design, length }: Plan, sines: number[], size: number) {
  const { start, points } = design;
  const from = (start - 6) * SPACING;
  const to = (start + 12) * SPACING - (start < 6 || start > points - 12 ? SPACING * points - length : 0);
  return (s: number): number => {
    const t = ((s > to ? s - length : s) - from) / (to - from);
    if (t <= 0 || t >= 1) return 0;
    return size * sines.reduce((sum, sine, i) => sum + sine * Math.sin((i + 1) * Math.PI * t), 0);
  };
}
