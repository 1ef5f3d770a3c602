// What a short, wide lap should look like, read from the real circuit.

import type { Layout } from './layouts.ts';
import type { SourceLine } from './source-line.ts';
import type { Target } from './targets.ts';
import { SPACING } from './trace.ts';

export type Design = Layout & Target;

interface Bend {
  /** Metres along the source line. */
  from: number;
  arc: number;
}

/** A lap runs gap, bend, gap, bend …; the start line lies in gap 0. */
export interface Plan {
  design: Design;
  source: SourceLine;
  /** Metres of the lap, and of the lap for one metre of the real circuit. */
  length: number;
  scale: number;
  bends: Bend[];
  /** Radians that each bend turns. */
  turns: number[];
  /** Heading of each gap, counted on through the bends; a lap adds `round`. */
  headings: number[];
  round: number;
  /** Number of the gap that holds the start line once it has moved, and its heading. */
  at: number;
  startHeading: number;
  /** Logarithms of radii and gap lengths, as on the real circuit and as a road of full width wants them. */
  real: { radii: number[]; gaps: number[] };
  wide: { radii: number[]; gaps: number[] };
  /** Share of gap 0 that lies before the start line. */
  beforeLine: number;
}

const RADIAN = Math.PI / 180;

/** The smallest angle from b to a. */
export const turned = (a: number, b: number): number => a - b - 2 * Math.PI * Math.round((a - b) / (2 * Math.PI));

export function plan(design: Design, source: SourceLine): Plan {
  const length = SPACING * (design.points - 1) + design.closing;
  const scale = length / source.length;
  const drawn = design.bends ?? source.corners.map((s): [number, number] => [s - 12, s + 12]);
  const bends = drawn.map(([from, to]) => ({ from, arc: (to - from + source.length) % source.length }));
  const gaps = drawn.map(([to], i) => {
    const from = drawn.at(i - 1)![1];
    return { from, length: (to - from + source.length) % source.length };
  });

  const headings = realHeadings(source, gaps);
  drawn.forEach(([, , lean], i) => {
    if (lean) headings[i + 1]! += lean * RADIAN;
  });
  const round = design.sentido === 'anti-horario' ? 2 * Math.PI : -2 * Math.PI;
  const turns = headings.map((heading, i) => Math.abs((headings[i + 1] ?? headings[0]! + round) - heading));
  const at = design.at ?? 0;
  const drawnHeading = headings[at]!;
  const startHeading = design.heading === undefined ? drawnHeading : drawnHeading + turned(design.heading * RADIAN, drawnHeading);

  const wideRadius = (arc: number, turn: number): number =>
    Math.max(design.radius * 1.06, Math.min(120, 18 * (arc / Math.max(turn, 0.05) / 30) ** 0.5));
  return {
    design, source, length, scale, bends, turns, headings, round, at, startHeading,
    real: {
      radii: bends.map(({ arc }, i) => Math.log((arc * scale) / Math.hypot(turns[i]!, 0.05))),
      gaps: gaps.map((gap) => Math.log(Math.max(1, gap.length * scale))),
    },
    wide: {
      radii: bends.map(({ arc }, i) => Math.log(wideRadius(arc, turns[i]!))),
      gaps: gaps.map((gap) => Math.log(Math.max(3, gap.length * scale * 0.7))),
    },
    beforeLine: (((design.line ?? 0) - gaps[0]!.from + 2 * source.length) % source.length) / gaps[0]!.length,
  };
}

/** Headings of the real circuit's straights. */
function realHeadings(source: SourceLine, gaps: { from: number; length: number }[]): number[] {
  const direction = (from: number, to: number): number => {
    const [a, b] = [source.at(from), source.at(to)];
    return Math.atan2(b[1] - a[1], b[0] - a[0]);
  };
  const headings: number[] = [];
  gaps.forEach((gap, i) => {
    const middle = gap.from + gap.length / 2;
    const half = Math.max(4, gap.length / 2);
    const heading = direction(middle - half, middle + half);
    if (i === 0) {
      headings.push(heading);
      return;
    }
    const from = gaps[i - 1]!.from + gaps[i - 1]!.length / 2;
    let followed = headings[i - 1]!;
    for (let s = from; s < (middle < from ? middle + source.length : middle); s += 4) {
      followed += turned(direction(s, s + 4), followed);
    }
    headings.push(followed + turned(heading, followed));
  });
  return headings;
}
