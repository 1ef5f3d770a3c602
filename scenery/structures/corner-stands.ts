// Temporary grandstands at the corners where people want to stand.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';
import type { FreeGround } from '../free-ground.ts';
import { isFar } from '../plane.ts';
import type { Site } from '../site.ts';
import { groundAt } from '../track/segments.ts';

/** Metres: height, half of the length, and from the wall to the front and to the back. */
export const CORNER_STAND = { h: 8, half: 22, front: 6, back: 18 } as const;
/** Metres along the lap that a stand may stray from its corner, in the order tried. */
const SHIFTS = [0, 18, -18, 36, -36] as const;
/** Metres beyond the wall that every part of a stand keeps. */
const CLEAR = 4;
const DEFAULT_CORNERS = ['S da Largada', 'Junção'] as const;

/** Outlines of the stands that find open ground. */
export function cornerStands({ d, circ, tr, free }: Pick<Site, 'circ' | 'd' | 'tr' | 'free'>): GroundPoint[][] {
  const wanted: readonly string[] = d.arqTemp ?? DEFAULT_CORNERS;
  return (circ.curvas ?? [])
    .filter(({ nome }) => wanted.includes(nome))
    .flatMap(({ s }) => firstFree(tr, free, s * tr.length) ?? []);
}

function firstFree(tr: Track, free: FreeGround, corner: number): [GroundPoint[]] | null {
  const { half, front, back } = CORNER_STAND;
  for (const shift of SHIFTS) {
    const s = corner + shift;
    const far = isFar(tr.pointAt(s).tan, 1) ? 1 : -1;
    for (const side of [far, -far]) {
      const at = (along: number, out: number): GroundPoint => groundAt(tr, s + along, side * (tr.halfWidth + out));
      const outline = [at(-half, front), at(half, front), at(half, back), at(-half, back)];
      if (isFree(free, outline)) return [outline];
    }
  }
  return null;
}

/** Clear of the road and of whatever stands there all year. */
function isFree(free: FreeGround, [a, b, c, d]: readonly GroundPoint[]): boolean {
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
