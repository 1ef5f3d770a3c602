// One thing that stands in the world of a frame.

import type { Context } from '../../view.ts';

export const Kind = {
  wall: 1,
  building: 2,
  standBlock: 3,
  piece: 4,
  pickup: 5,
  ordnance: 6,
  missile: 7,
  car: 8,
  board: 9,
  stand: 10,
  particle: 11,
  explosion: 12,
  prop: 13,
  gantry: 14,
} as const;
export type Kind = (typeof Kind)[keyof typeof Kind];

/** Built fresh for each frame, sorted by depth, painted, dropped. */
export interface ViewItem {
  /** Metres along the view; larger is farther and painted earlier. */
  d: number;
  k: Kind;
  /** Its ground point, where it has one. */
  x?: number;
  z?: number;
  /** The outline of a building, the two ends of a wall. */
  pts?: readonly (readonly [x: number, z: number])[];
  paint(g: Context): void;
  /** Paints a share of it once more, over what stands within it. */
  part?(g: Context, share: number): void;
}
