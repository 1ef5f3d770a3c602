// Temporary grandstands at the corners where people want to stand.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';
import type { StandingBoard } from '../boards/move-out.ts';
import { boardRect, flatRect } from '../boards/plan.ts';
import type { FreeGround } from '../free-ground.ts';
import type { Quad } from '../geometry.ts';
import { cross, isFar } from '../plane.ts';
import type { Site } from '../site.ts';
import { groundAt } from '../track/segments.ts';

/** Metres: height, half of the length if there is room for it, and from the wall to the front and to the back. */
export const CORNER_STAND = { h: 8, halves: [22, 16, 11], front: 6, back: 18 } as const;
/** Metres along the lap that a stand may stray from its corner, in the order tried. */
const SHIFTS = [0, 18, -18, 36, -36, 54, -54, 72, -72, 90, -90] as const;
/** Metres beyond the wall that every part of a stand keeps. */
const CLEAR = 4;
const DEFAULT_CORNERS = ['S da Largada', 'Junção'] as const;

interface CornerSite extends Pick<Site, 'circ' | 'd' | 'tr' | 'free'> {
  anuncios: readonly StandingBoard[];
}

/** Outlines of the stands that find open ground. */
export function cornerStands({ d, circ, tr, free, anuncios }: CornerSite): GroundPoint[][] {
  const boards = anuncios.filter(({ _ok }) => _ok).map(boardRect);
  const wanted: readonly string[] = d.arqTemp ?? DEFAULT_CORNERS;
  return (circ.curvas ?? [])
    .filter(({ nome }) => wanted.includes(nome))
    .flatMap(({ s }) => {
      const outline = outlinesAt(tr, s * tr.length).find((one) => {
        const rect = flatRect(one, CORNER_STAND.h, 0);
        return isFree(free, one) && !boards.some((board) => cross(rect, board));
      });
      return outline ? [outline] : [];
    });
}

/** Where a stand would do for a corner, the best place first. */
function outlinesAt(tr: Track, corner: number): Quad[] {
  const { halves, front, back } = CORNER_STAND;
  return SHIFTS.flatMap((shift) => {
    const s = corner + shift;
    const far = isFar(tr.pointAt(s).tan, 1) ? 1 : -1;
    return halves.flatMap((half) => [far, -far].map((side): Quad => {
      const at = (along: number, out: number): GroundPoint => groundAt(tr, s + along, side * (tr.halfWidth + out));
      return [at(-half, front), at(half, front), at(half, back), at(-half, back)];
    }));
  });
}

/** Clear of the road and of whatever stands there all year. */
function isFree(free: FreeGround, [a, b, c, d]: Quad): boolean {
  for (let i = 0; i <= 8; i++) {
    for (let k = 0; k <= 4; k++) {
      const u = i / 8;
      const v = k / 4;
      const mix = (axis: 'x' | 'z'): number => (a[axis] * (1 - u) + b[axis] * u) * (1 - v) + (d[axis] * (1 - u) + c[axis] * u) * v;
      if (!free.isFree({ x: mix('x'), z: mix('z') }, { wall: CLEAR })) return false;
    }
  }
  return true;
}
