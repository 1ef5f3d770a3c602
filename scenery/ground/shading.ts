// Light and shade of the terrain's slopes, worked out once for a circuit and laid over the ground of every tile.

import { baked, type Picture } from '../../render/baked.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import type { Context } from '../../render/view.ts';
import { LUZ, type Relief, type ScreenBox, type Surface } from '../plane.ts';
import type { Land, TerrainGrid } from './relief.ts';

/** Slopes look flatter from above than they are. */
const STEEPER = 3.2;
/** Metres of the screen plane for each pixel of the picture: smoothing hides the steps. */
const PIXEL = 8;
const SUN = { color: [255, 250, 215], gain: 2.2, most: 0.22 };
const SHADE = { color: [10, 25, 15], gain: -2.6, most: 0.3 };
/** Less than this from the light of flat ground can't be seen. */
const LEAST = 0.004;

export function sombreado(scene: Surface & Land, g: Context, j: ScreenBox): void {
  const { R, grade } = scene;
  const picture = slopes(scene);
  if (!grade || !picture) return;
  const { u0, v0, w, h } = extent(grade);
  const left = (u0 - (j.u0 + 2)) * R.ppm;
  const top = (v0 - (j.v0 + 2)) * R.ppm;
  g.drawImage(picture, left, top, w * PIXEL * R.ppm, h * PIXEL * R.ppm);
}

export function slopes({ relevo, grade }: Land): Picture | null {
  if (!relevo || !grade) return null;
  const { w, h } = extent(grade);
  return baked('ground slopes', w, h, (g) => paintSlopes(g, grade, relevo), grade);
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
      const nx = (-STEEPER * (relevo(x + half, z) - relevo(x - half, z))) / grade.C;
      const nz = (-STEEPER * (relevo(x, z + half) - relevo(x, z - half))) / grade.C;
      const light = (nx * LUZ.x + LUZ.y + nz * LUZ.z) / Math.sqrt(nx * nx + 1 + nz * nz) - LUZ.y;
      if (Math.abs(light) < LEAST) continue;
      const { color, gain, most } = light > 0 ? SUN : SHADE;
      const at = 4 * (row * w + column);
      pixels.data.set(color, at);
      pixels.data[at + 3] = 255 * Math.min(most, gain * light);
    }
  }
  g.putImageData(pixels, 0, 0);
}
