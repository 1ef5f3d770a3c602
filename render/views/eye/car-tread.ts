// The tread of tyres that are seen from behind or from the front, where no wheel shows its turning.

import { artKey } from '../../cars/art.ts';
import type { DrawnCar } from '../../cars/car-view.ts';
import type { PoseSprite } from '../../cars/pose.ts';
import { lazyData } from '../../data-file.ts';
import { withState, type Context } from '../../view.ts';
import type { Fit, Seen } from './car.ts';

type Box = readonly [x0: number, y0: number, x1: number, y1: number];

/** By art and pose, in the picture's pixels. */
const boxes = lazyData<Record<string, Record<string, Box[] | undefined> | undefined>>('cars/pneus-sem-dados.json');
/** Metres: a wheel's radius, and of road that one stripe takes. */
const RADIUS = 0.36;
const STRIPE = 0.12;

export function paintTread(g: Context, car: DrawnCar, { idx }: PoseSprite, { f, contato, esc, kv }: Fit, at: Seen): void {
  const left = at.x - f.ax * esc;
  const top = at.y - contato * esc * kv;
  for (const [x0, y0, x1, y1] of boxes()?.[artKey(car)]?.[idx] ?? []) {
    const [x, y, w, h] = [left + x0 * esc, top + y0 * esc * kv, (x1 - x0) * esc, (y1 - y0) * esc * kv];
    if (w < 3 || h < 3) continue;
    const pitch = Math.max(3, h / 7);
    const way = ((car._giro ?? 0) * RADIUS) / STRIPE;
    const sharp = Math.max(0, 1 - (car._passo ?? 0) / 0.5);
    withState(g, () => {
      g.beginPath();
      g.rect(x, y, w, h);
      g.clip();
      for (let row = y + (way - Math.floor(way) - 1) * pitch; row < y + h; row += pitch) {
        g.fillStyle = `rgba(0,0,0,${0.32 * sharp + 0.08})`;
        g.fillRect(x, row, w, 0.38 * pitch);
        g.fillStyle = `rgba(255,255,255,${0.06 * sharp})`;
        g.fillRect(x, row + 0.4 * pitch, w, Math.max(1, 0.12 * pitch));
      }
    });
  }
}
