// Repairs and worn places in the asphalt. What passes under the car tells how fast it is.

import type { Context } from '../../../view.ts';
import { abreLote, corner, fechaLote, fill } from '../batch.ts';
import { cam, perto } from '../camera.ts';
import { mundo } from '../world.ts';

/** Metres of road with at most one such place, and how far it is seen ahead and behind. */
const CELL = 9;
const REACH = { ahead: 110, behind: 40 };
/** Share of the cells that have one, and of those that are newer than the road around them. */
const WORN = 0.4;
const FRESH = 0.6;
/** Each in two steps, so that it has no hard edge: share of its size, and its colour. */
const LOOK = {
  fresh: [[1, 'rgba(14,15,20,0.055)'], [0.86, 'rgba(14,15,20,0.06)']],
  old: [[1, 'rgba(190,192,198,0.035)'], [0.86, 'rgba(190,192,198,0.04)']],
} as const;

/** A fixed number from 0 to 1 for a cell. */
export function dice(cell: number, salt: number): number {
  const x = Math.sin(cell * 127.1 + salt * 311.7) * 43758.5453;
  return x - Math.floor(x);
}

export function paintWear(g: Context): void {
  const { track } = mundo;
  if (!cam.heroi) return;
  const A = track.asfalto;
  const from = Math.floor((cam.heroi.s - REACH.behind) / CELL);
  const to = Math.ceil((cam.heroi.s + REACH.ahead) / CELL);
  const cells = Math.floor(track.length / CELL);
  abreLote(g);
  for (let i = from; i < to; i++) {
    const cell = ((i % cells) + cells) % cells;
    if (dice(cell, 1) > WORN) continue;
    const long = 0.5 + 1.3 * dice(cell, 2);
    const s = (cell + 0.5) * CELL;
    const middle = track.pointAt(s, 0);
    if (!perto(middle.x, middle.z, REACH.ahead, A)) continue;
    const half = A * (0.07 + 0.16 * dice(cell, 4));
    const u = (A - half) * (2 * dice(cell, 5) - 1);
    for (const [share, color] of dice(cell, 6) < FRESH ? LOOK.fresh : LOOK.old) {
      for (const [along, aside] of [[-1, -1], [1, -1], [1, 1], [-1, 1]] as const) {
        const { x, z } = track.pointAt(s + along * share * long, u + aside * share * half);
        corner(x, 0.006, z);
      }
      fill(g, color);
    }
  }
  fechaLote();
}
