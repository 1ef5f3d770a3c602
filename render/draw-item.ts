// One thing that stands on the ground in a frame.

import type { Context } from './view.ts';

export const Kind = {
  building: 0,
  billboard: 1,
  pickup: 2,
  ordnance: 3,
  car: 4,
  projectile: 5,
  particle: 6,
  landmark: 7,
  scenery: 8,
  explosion: 9,
} as const;
export type Kind = (typeof Kind)[keyof typeof Kind];

/** One thing of a frame. Built fresh for each frame, sorted by depth, painted, dropped. */
export interface DrawItem {
  /** x + z of its ground point, plus what its kind adds; larger is nearer and painted later. */
  d: number;
  k: Kind;
  o: unknown;
  /** Things of the scenery bring their own painter. */
  f?: (g: Context, thing: never) => void;
}
