// Snow that lies beside the road.

import { baked, type Picture } from '../../render/baked.ts';
import type { Context } from '../../render/view.ts';
import { smoothstep } from '../../maths/numbers.ts';
import { padrao } from '../ground/pattern.ts';
import { paintRoadside, type RoadsideScene } from '../ground/roadside/roadside.ts';
import { janela } from '../plane.ts';
import { hash } from '../random.ts';

const SIDE = 256;

/** A closed blanket with the grass looking through in places; it tiles without a seam. */
function cover(): Picture {
  return baked('snow cover', SIDE, SIDE, (g) => {
    const pixels = g.createImageData(SIDE, SIDE);
    for (let i = 0; i < SIDE * SIDE; i++) {
      const [x, y] = [(i % SIDE) / SIDE, Math.floor(i / SIDE) / SIDE];
      // Turned against each other, so that no lump shows its square.
      const depth = 0.5 * lumps(x, y, 6) + 0.3 * lumps(x + y, y - x, 13) + 0.2 * lumps(2 * x + y, 2 * y - x, 9);
      const lit = 226 + 48 * (depth - lumps(x - 0.02, y - 0.02, 19) * 0.5);
      pixels.data.set([lit - 10, lit - 3, lit + 6, 255 * Math.min(0.92, Math.max(0.12, (depth - 0.3) * 5))], 4 * i);
    }
    g.putImageData(pixels, 0, 0);
  });
}

/** Smooth random heights, 0 to 1, over a square of `count` by `count` lumps that meets itself at its edges. */
function lumps(x: number, y: number, count: number): number {
  const [u, v] = [(x + 1) * count, (y + 1) * count];
  const [column, row] = [Math.floor(u), Math.floor(v)];
  const at = (i: number, j: number): number => hash(1 + ((column + i) % count) + count * ((row + j) % count) + 7919 * count);
  const [p, q] = [smoothstep(u - column), smoothstep(v - row)];
  const top = at(0, 0) + (at(1, 0) - at(0, 0)) * p;
  return top + (at(0, 1) + (at(1, 1) - at(0, 1)) * p - top) * q;
}

export function paintSnowCover(scene: RoadsideScene, g: Context): void {
  const fill = padrao(scene.R, g, cover(), 2.4);
  if (!fill) return;
  g.fillStyle = fill;
  g.fillRect(0, 0, scene.R.W, scene.R.H);
  // People and tents stand in it.
  paintRoadside(scene, g, janela(scene));
}
