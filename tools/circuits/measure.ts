// Lengths, radii and distances of a closed line.

import { bendAround, headings } from '../../content/start-line.ts';
import type { Point } from '../../content/circuitos.ts';

export const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.z - b.z);

/** Metres from each point to the next. */
export const intervals = (line: Point[]): number[] => line.map((p, i) => distance(p, line[(i + 1) % line.length]!));

export const lineLength = (line: Point[]): number => intervals(line).reduce((sum, metres) => sum + metres, 0);

/** How far the road bends around each point, were the start line there. */
export function startBends(control: Point[], lapLength: number): number[] {
  const road = headings(control, lapLength / control.length);
  return control.map((_, i) => bendAround(road, i));
}

/** Twice the area to the left of the line, negative for a clockwise lap with x south and z east. */
export const winding = (line: Point[]): number =>
  line.reduce((sum, p, i) => sum + p.x * line[(i + 1) % line.length]!.z - line[(i + 1) % line.length]!.x * p.z, 0);

/** Radius of the tightest corner. */
export function leastRadius(line: Point[]): number {
  // points half a metre apart say nothing about a radius
  const spread = line.filter((p, i) => distance(p, line[(i + 1) % line.length]!) > 1);
  return Math.min(...spread.map((p, i) => radius(spread.at(i - 1)!, p, spread[(i + 1) % spread.length]!)));
}

function radius(a: Point, b: Point, c: Point): number {
  const doubleArea = Math.abs((b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x));
  return (distance(a, b) * distance(b, c) * distance(c, a)) / (2 * doubleArea + 1e-12);
}

/** Least distance between two places that lie at least that many metres of road apart, and less than `below`. */
export function leastDistance(line: Point[], apart: number, below = Infinity): number {
  const step = lineLength(line) / line.length;
  let least = Infinity;
  line.forEach((a, i) => {
    for (let j = i + 1; j < line.length; j++) {
      const road = Math.min(j - i, line.length - j + i) * step;
      if (road > apart && road <= below) least = Math.min(least, distance(a, line[j]!));
    }
  });
  return least;
}
