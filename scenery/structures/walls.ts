// What the columns of buildings and of stands have in common: where they lie on the screen and which walls show.

import type { GroundPoint, Point } from '../../render/view.ts';
import type { SceneView } from '../view.ts';
import type { ScenePiece } from './piece.ts';

/** A wall of a column: the points of its two ends on the screen, and its unit normal. */
export interface Wall {
  feetA: Point;
  feetB: Point;
  topA: Point;
  topB: Point;
  nx: number;
  nz: number;
  length: number;
}

interface ScreenRect {
  x0: number;
  x1: number;
  top: number;
  base: number;
}

export function screenRect(feet: readonly Point[], tops: readonly Point[]): ScreenRect {
  const rect = { x0: Infinity, x1: -Infinity, top: Infinity, base: -Infinity };
  for (const { x, y } of feet) {
    if (x < rect.x0) rect.x0 = x;
    if (x > rect.x1) rect.x1 = x;
    if (y > rect.base) rect.base = y;
  }
  for (const { y } of tops) if (y < rect.top) rect.top = y;
  return rect;
}

export function offScreen({ W, H }: SceneView, { x0, x1, top, base }: ScreenRect, margin: number): boolean {
  return x1 < -margin || x0 > W + margin || base < -margin || top > H + margin;
}

/** True for the sides on which a column was cut from its neighbours. */
export function isCut({ a0, a1 }: ScenePiece, a: GroundPoint, b: GroundPoint): boolean {
  const ua = a.z - a.x;
  const ub = b.z - b.x;
  return Math.abs(ua - ub) < 0.01 && (Math.abs(ua - a0) < 0.02 || Math.abs(ua - a1) < 0.02);
}

/** The walls that the viewer sees. */
export function visibleWalls(piece: ScenePiece, feet: readonly Point[], tops: readonly Point[]): Wall[] {
  const walls: Wall[] = [];
  piece.p.forEach((a, i) => {
    const k = (i + 1) % piece.p.length;
    const b = piece.p[k]!;
    const nx = b.z - a.z;
    const nz = a.x - b.x;
    if (nx + nz <= 0.0001 || isCut(piece, a, b)) return;
    const length = Math.hypot(nx, nz);
    walls.push({ feetA: feet[i]!, feetB: feet[k]!, topA: tops[i]!, topB: tops[k]!, nx: nx / length, nz: nz / length, length });
  });
  return walls;
}
