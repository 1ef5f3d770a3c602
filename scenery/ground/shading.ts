// Light and shade of the terrain's slopes, worked out once for a circuit and laid over the ground of every tile.

import { baked, type Picture } from '../../render/baked.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import type { Context } from '../../render/view.ts';
import { LUZ, norm3, type ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';
import type { Relief, TerrainGrid } from './relief.ts';

/** Slopes look flatter from above than they are. */
const STEEPER = 3.2;
/** Metres of the screen plane for each pixel of the picture: smoothing hides the steps. */
const PIXEL = 5;
const SUN = { color: [255, 250, 215], gain: 2.2, most: 0.22 };
const SHADE = { color: [10, 25, 15], gain: -2.6, most: 0.3 };
/** Less than this from the light of flat ground can't be seen. */
const LEAST = 0.004;

export function sombreado({ R, relevo, grade }: Cenario, g: Context, j: ScreenBox): void {
  if (!relevo || !grade) return;
  const { u0, v0, w, h } = extent(grade);
  const picture: Picture = baked('ground slopes', w, h, (to) => paintSlopes(to, grade, relevo), grade);
  const left = (u0 - (j.u0 + 2)) * R.ppm;
  const top = (v0 - (j.v0 + 2)) * R.ppm;
  g.drawImage(picture, left, top, w * PIXEL * R.ppm, h * PIXEL * R.ppm);
}

/** The part of the screen plane under the grid, heights left aside. */
function extent({ x0, z0, nx, nz, C }: TerrainGrid): { u0: number; v0: number; w: number; h: number } {
  const wide = (nx - 1) * C;
  const deep = (nz - 1) * C;
  return {
    u0: z0 - x0 - wide,
    v0: (x0 + z0) * ISO_Y,
    w: Math.ceil((wide + deep) / PIXEL),
    h: Math.ceil(((wide + deep) * ISO_Y) / PIXEL),
  };
}

function paintSlopes(g: Context, grade: TerrainGrid, relevo: Relief): void {
  const { u0, v0, w, h } = extent(grade);
  const half = grade.C / 2;
  const pixels = g.createImageData(w, h);
  for (let row = 0; row < h; row++) {
    for (let column = 0; column < w; column++) {
      const u = u0 + (column + 0.5) * PIXEL;
      const v = v0 + (row + 0.5) * PIXEL;
      let d = v / ISO_Y;
      // The higher the ground, the further up the screen it lies.
      for (let i = 0; i < 3; i++) d = (v + ISO_H * relevo((d - u) / 2, (d + u) / 2)) / ISO_Y;
      const x = (d - u) / 2;
      const z = (d + u) / 2;
      const slopeX = (relevo(x + half, z) - relevo(x - half, z)) / grade.C;
      const slopeZ = (relevo(x, z + half) - relevo(x, z - half)) / grade.C;
      const normal = norm3(-STEEPER * slopeX, 1, -STEEPER * slopeZ);
      const light = normal.x * LUZ.x + normal.y * LUZ.y + normal.z * LUZ.z - LUZ.y;
      if (Math.abs(light) < LEAST) continue;
      const { color, gain, most } = light > 0 ? SUN : SHADE;
      pixels.data.set([...color, 255 * Math.min(most, gain * light)], 4 * (row * w + column));
    }
  }
  g.putImageData(pixels, 0, 0);
}
