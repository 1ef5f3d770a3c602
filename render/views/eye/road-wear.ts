// Repairs and worn places in the asphalt. What passes under the car tells how fast it is.

import type { Context } from '../../view.ts';
import { abreLote, corner, fechaLote, fill } from './batch.ts';
import { cam, perto } from './camera.ts';
import { mundo } from './world.ts';

/** Metres of road with at most one such place, and how far it is seen ahead and behind. */
const CELL = 7;
const REACH = { ahead: 130, behind: 40 };
/** Share of the cells that have one, and of those that are newer than the road around them. */
const WORN = 0.62;
const FRESH = 0.7;
const LOOK = { fresh: 'rgba(14,15,20,0.28)', old: 'rgba(190,192,198,0.12)' };

/** A fixed number from 0 to 1 for a cell. */
export function dice(cell: number, salt: number): number {
  const x = Math.sin(cell * 127.1 + salt * 311.7) * 43758.5453;
  return x - Math.floor(x);
}

export function marcasAsfalto(g: Context): void {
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
    const s = cell * CELL;
    const middle = track.pointAt(s, 0);
    if (!perto(middle.x, middle.z, REACH.ahead, A)) continue;
    const long = 1.2 + 4.6 * dice(cell, 2);
    // Half of them lie across the whole road, the others are holes that somebody has filled.
    const across = dice(cell, 3) < 0.5;
    const half = across ? 0.97 * A : A * (0.12 + 0.3 * dice(cell, 4));
    const u = across ? 0 : (A - half) * (2 * dice(cell, 5) - 1);
    for (const [along, aside] of [[0, -half], [long, -half], [long, half], [0, half]] as const) {
      const { x, z } = track.pointAt(s + along, u + aside);
      corner(x, 0.006, z);
    }
    fill(g, dice(cell, 6) < FRESH ? LOOK.fresh : LOOK.old);
  }
  fechaLote();
}
