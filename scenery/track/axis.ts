// How far a place lies from the middle of the road.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';

/** Indices of the centreline's points by cell. */
type AxisGrid = Map<string, number[]>;

/** Metres. */
const CELL = 20;
/** What stands for "nowhere near": the root of 10⁹. */
const NOWHERE = Math.sqrt(1e9);

const grids = new WeakMap<Track, AxisGrid>();

/** Metres to the nearest point of the centreline, as long as that is no farther than a cell. */
export function folgaEixo(tr: Track, x: number, z: number): number {
  return nearest(tr, { x, z }).far;
}

/** Metres to the side of the nearest road. */
export function beside(tr: Track, at: GroundPoint): number {
  const { i, far } = nearest(tr, at);
  // Only so far are the cells sure to hold the nearest point.
  return Math.abs(tr.project(at.x, at.z, far < CELL ? i : null).u);
}

function nearest(tr: Track, { x, z }: GroundPoint): { i: number; far: number } {
  const { pts } = tr;
  let grid = grids.get(tr);
  if (!grid) grids.set(tr, (grid = axisGrid(tr)));
  const cx = Math.floor(x / CELL);
  const cz = Math.floor(z / CELL);
  const found = { i: 0, far: NOWHERE };
  for (let a = cx - 1; a <= cx + 1; a++) {
    for (let b = cz - 1; b <= cz + 1; b++) {
      for (const i of grid.get(`${a}_${b}`) ?? []) {
        const far = Math.hypot(pts[i]!.x - x, pts[i]!.z - z);
        if (far < found.far) Object.assign(found, { i, far });
      }
    }
  }
  return found;
}

function axisGrid({ pts }: Track): AxisGrid {
  const grid: AxisGrid = new Map();
  pts.forEach(({ x, z }, i) => {
    const cell = `${Math.floor(x / CELL)}_${Math.floor(z / CELL)}`;
    const there = grid.get(cell);
    if (there) there.push(i);
    else grid.set(cell, [i]);
  });
  return grid;
}
