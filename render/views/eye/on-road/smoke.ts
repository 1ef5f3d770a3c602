// Smoke near the road: soft lumps, each of them another, where one round ball beside the next would look like beads.

import { baked } from '../../../baked.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { blend, bolha, type Channels } from '../road/ground-light.ts';
import { dice } from '../road/wear.ts';

/** Pixels a side of a puff's picture, how many there are of each colour, and of what each is made. */
const PUFF = { side: 128, kinds: 4, balls: 13, dense: 0.36 };

/** A puff with a radius in pixels; `seed`, any number that stays with it, tells its shape. */
export function smokePuff(g: Context, cor: Channels, x: number, y: number, r: number, alpha: number, seed: number): void {
  const { side, kinds, balls, dense } = PUFF;
  const kind = Math.floor(Math.abs(seed) * 1e3) % kinds;
  const picture = baked(`puff ${cor} ${kind}`, side, side, (b) => {
    for (let i = 0; i < balls; i++) {
      const n = kind * balls + i;
      const size = side * (0.17 + 0.13 * dice(n, 31));
      const [turn, far] = [2 * Math.PI * dice(n, 32), (side / 2 - size) * Math.sqrt(dice(n, 33))];
      bolha(b, cor, side / 2 + Math.cos(turn) * far - size, side / 2 + Math.sin(turn) * far - size, 2 * size, 2 * size, dense);
    }
  });
  // In so soft a picture nobody sees pixels, and without a graphics card they are much faster.
  g.imageSmoothingEnabled = !drawsInSoftware();
  blend(g, picture, x - r, y - r, 2 * r, 2 * r, alpha);
  g.imageSmoothingEnabled = true;
}
