// The area that a building covers on the screen.

import type { Place } from './centreline.ts';

/** A metre of height is drawn where the ground that much nearer in x and z lies. */
export const LIFT = 0.827;

/** Outline of a building's foot and of its roof, as drawn. */
export function sweptOutline(foot: readonly Place[], height: number): Place[] {
  const shift = LIFT * height;
  return convexHull([...foot, ...foot.map(([x, z]): Place => [x - shift, z - shift])]);
}

function convexHull(places: readonly Place[]): Place[] {
  const sorted = places.toSorted((a, b) => a[0] - b[0] || a[1] - b[1]);
  if (sorted.length < 3) return sorted;
  return [...halfHull(sorted), ...halfHull(sorted.toReversed())];
}

/** One side of the hull, without its last place, where the other side begins. */
function halfHull(sorted: readonly Place[]): Place[] {
  const chain: Place[] = [];
  for (const place of sorted) {
    while (chain.length >= 2 && !turnsLeft(chain.at(-2)!, chain.at(-1)!, place)) chain.pop();
    chain.push(place);
  }
  return chain.slice(0, -1);
}

function turnsLeft(o: Place, a: Place, b: Place): boolean {
  return (a[0] - o[0]) * (b[1] - o[1]) - (a[1] - o[1]) * (b[0] - o[0]) > 0;
}
