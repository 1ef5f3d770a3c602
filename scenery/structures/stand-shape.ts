// Places in a grandstand.

import type { GroundPoint, Point } from '../../render/view.ts';
import { clamp } from '../../maths/numbers.ts';
import { cut } from '../geometry.ts';
import type { Grandstand, ScenePiece } from './piece.ts';

export type StandPiece = ScenePiece & { o: Grandstand };
export const isStandPiece = (piece: ScenePiece): piece is StandPiece => piece.o.tipo === 'arq';

/** The pixel of a point `y` metres over the stand's base. */
export type Lift = (x: number, y: number, z: number) => Point;

/** Metres of the front that share one excitement. */
export const STRETCH = 10;
/** Excitement at rest. */
export const CALM = 0.12;

/** The middle of a stretch's front. */
export function stretchMiddle({ F0, Lv }: Grandstand, k: number): GroundPoint {
  const along = (k + 0.5) * STRETCH;
  return { x: F0.x + Lv.x * along, z: F0.z + Lv.z * along };
}

/** Metres behind the front. */
export function depthIn({ F0, Dv }: Grandstand, x: number, z: number): number {
  return (x - F0.x) * Dv.x + (z - F0.z) * Dv.z;
}

/** Height of the seats over the stand's base at a ground point. */
export function alturaArq(stand: Grandstand, x: number, z: number): number {
  return stand.y0 + (stand.y1 - stand.y0) * clamp(depthIn(stand, x, z) / stand.prof, 0, 1);
}

/** The part of a polygon that lies at least `d0` metres behind the front. */
export function cortaProf(polygon: readonly GroundPoint[], stand: Grandstand, d0: number): GroundPoint[] {
  return cut(polygon, ({ x, z }) => depthIn(stand, x, z) - d0);
}
