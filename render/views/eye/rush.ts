// Dust in the air that flies past a fast car.

import type { Vehicle } from '../../../sim/vehicle.ts';
import { withState, type Context } from '../../view.ts';
import { cam, tela } from './camera.ts';
import { dice } from './road-wear.ts';

/** Speeds in m/s from which on it shows, and at which it is thickest; seconds of its way that one sees as a line. */
const SPEED = { from: 16, full: 40 };
const EXPOSURE = 0.035;
const GRAINS = 64;
/** Metres: how far ahead it comes into sight, and to either side, below and above the eye. */
const ROOM = { deep: 42, wide: 9, low: -1.6, high: 2.2 };
const NEAREST = 1.6;

/** Metres that the car has driven since this began: each grain comes round again and again, somewhere else each time. */
let driven = 0;

export function poeira(g: Context, { speed, boosting }: Vehicle, dt: number): void {
  driven += speed * dt;
  const thick = Math.min(1, Math.max(0, (speed - SPEED.from) / (SPEED.full - SPEED.from)) + (boosting ? 0.35 : 0));
  if (thick <= 0) return;
  const lines = new Path2D();
  for (let i = 0; i < GRAINS * thick; i++) {
    const way = driven / ROOM.deep + dice(i, 7);
    const round = Math.floor(way);
    const depth = ROOM.deep * (1 - way + round);
    if (depth < NEAREST) continue;
    const side = (2 * dice(i + round * GRAINS, 8) - 1) * ROOM.wide;
    const up = ROOM.low + (ROOM.high - ROOM.low) * dice(i + round * GRAINS, 9);
    lines.moveTo(...tela([side, depth, up]));
    lines.lineTo(...tela([side, depth + speed * EXPOSURE * (1 + thick), up]));
  }
  withState(g, () => {
    g.strokeStyle = `rgba(245,240,228,${(0.4 * thick).toFixed(2)})`;
    g.lineWidth = Math.max(1, cam.H / 620);
    g.stroke(lines);
  });
}
