// The grass on which a circuit lies: the common texture in the colour of its country, with bare patches.

import { baked, type Picture } from '../../render/baked.ts';
import { hex, rgba } from '../../render/colors.ts';
import type { Context } from '../../render/view.ts';
import { natureOf } from '../nature.ts';
import { Rnd } from '../random.ts';
import type { Cenario } from '../scenery.ts';

/** Mean colour of the common texture. */
const COMMON = hex('#557A34');
const SIZE = 512;
/** How much more than the grass itself one patch of soil covers. */
export const PATCHES = 3.3;

/** The common grass, each pixel in the hue of the circuit. */
export function turf({ tex, def }: Cenario): Picture {
  return baked('ground turf', SIZE, SIZE, (g) => {
    g.drawImage(tex.grama, 0, 0);
    const pixels = g.getImageData(0, 0, SIZE, SIZE);
    const { data } = pixels;
    const k = hex(def.palette.ground).map((channel, c) => channel / COMMON[c]);
    for (let i = 0; i < data.length; i += 4) {
      data[i] *= k[0];
      data[i + 1] *= k[1];
      data[i + 2] *= k[2];
    }
    g.putImageData(pixels, 0, 0);
  }, def);
}

/** Clouds of dry or sandy ground on nothing; they tile without a seam. */
export function soil({ def }: Cenario): Picture {
  const nature = natureOf(def.cena);
  return baked('ground soil', SIZE, SIZE, (g) => {
    const rnd = new Rnd(41);
    for (let i = 0; i < 34; i++) patch(g, rnd, nature.soil, nature.bare * rnd.range(0.2, 0.5), rnd.range(24, 80));
    for (let i = 0; i < 10; i++) patch(g, rnd, '#1E3212', 0.16, rnd.range(40, 90));
  }, def);
}

/** A handful of overlapping soft spots: no circle to be seen. */
function patch(g: Context, rnd: Rnd, color: string, alpha: number, size: number): void {
  const x = rnd.next() * SIZE;
  const y = rnd.next() * SIZE;
  for (let i = 0; i < 6; i++) {
    const r = size * rnd.range(0.3, 0.7);
    const dx = rnd.range(-0.8, 0.8) * size;
    const dy = rnd.range(-0.4, 0.4) * size;
    for (const sx of [-SIZE, 0, SIZE]) {
      for (const sy of [-SIZE, 0, SIZE]) {
        const cx = x + dx + sx;
        const cy = y + dy + sy;
        if (cx + r < 0 || cx - r > SIZE || cy + r < 0 || cy - r > SIZE) continue;
        const fill = g.createRadialGradient(cx, cy, 0, cx, cy, r);
        fill.addColorStop(0, rgba(color, alpha * 0.5));
        fill.addColorStop(1, rgba(color, 0));
        g.fillStyle = fill;
        g.fillRect(cx - r, cy - r, 2 * r, 2 * r);
      }
    }
  }
}
