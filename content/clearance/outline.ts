// The area that a building covers on the screen.

import { convexHull } from '../../maths/convex-hull.ts';
import type { Place } from './centreline.ts';

/** A metre of height is drawn where the ground that much nearer in x and z lies. */
export const LIFT = 0.827;

/** Outline of a building's foot and of its roof, as drawn. */
export function sweptOutline(foot: readonly Place[], height: number): Place[] {
  const shift = LIFT * height;
  return convexHull([...foot, ...foot.map(([x, z]): Place => [x - shift, z - shift])], (place) => place);
}
