// How far a place lies from the middle of the road.

import type { GroundPoint } from '../../render/view.ts';
import type { Track } from '../../sim/track.ts';

/** Points of the centreline by cell. */
type AxisGrid = Map<string, GroundPoint[]>;

/** Metres. */
const CELL = 20;
/** What stands for "nowhere near": the root of 10⁹. */
const NOWHERE = Math.sqrt(1e9);

const grids = new WeakMap<Track, AxisGrid>();

/** Metres to the nearest point of the centreline, as long as that is no farther than a cell. */
export function folgaEixo(tr: Track, x: number, z: number): number {
  let grid = grids.get(tr);
  if (!grid) grids.set(tr, (grid = axisGrid(tr)));
  const cx = Math.floor(x / CELL);
  const cz = Math.floor(z / CELL);
  let nearest = NOWHERE;
  for (let a = cx - 1; a <= cx + 1; a++) {
    for (let b = cz - 1; b <= cz + 1; b++) {
      for (const p of grid.get(`${a}_${b}`) ?? []) nearest = Math.min(nearest, Math.hypot(p.x - x, p.z - z));
    }
  }
  return nearest;
}

function axisGrid({ pts }: Track): AxisGrid {
  const grid: AxisGrid = new Map();
  for (const p of pts) {
    const cell = `${Math.floor(p.x / CELL)}_${Math.floor(p.z / CELL)}`;
    const there = grid.get(cell);
    if (there) there.push(p);
    else grid.set(cell, [p]);
  }
  return grid;
}
