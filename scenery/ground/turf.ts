// The grass on which a circuit lies: the common texture in the colour of its country, with bare patches.

import { dressOf } from '../../content/circuits/drawn.ts';
import { baked, type Picture } from '../../render/baked.ts';
import { hex, rgba } from '../../render/colors.ts';
import { pixelsOf } from '../../render/pixels.ts';
import { withState, type Context } from '../../render/view.ts';
import { Rnd } from '../random.ts';
import type { Site } from '../site.ts';
import { acrossSeams, groundTextures } from './textures.ts';

const SIZE = 512;
/** How much larger than the grass the patches of soil lie. */
export const PATCHES = 3.3;

/** The common grass in the hue of the circuit. */
export function turf({ def }: Pick<Site, 'def'>): Picture {
  const { grass = def.palette.ground, mown } = dressOf(def.cena);
  return mown ? tinted('turf', groundTextures.gramaViva, '#4F8433', grass, 2) : tinted('turf', groundTextures.grama, '#557A34', grass, 1.7);
}

/** The mown grass, likewise. */
export function lawn({ def }: Pick<Site, 'def'>): Picture {
  return tinted('lawn', groundTextures.gramaViva, '#4F8433', dressOf(def.cena).lawn, 1.4);
}

function tinted(name: string, texture: Picture, mean: string, wanted: string, contrast: number): Picture {
  return baked(`ground ${name}`, SIZE, SIZE, (g) => {
    g.drawImage(texture, 0, 0);
    tint(g, SIZE, mean, wanted, contrast);
  }, wanted);
}

/** Gives a painted square another mean colour, and more or less contrast. */
export function tint(g: Context, size: number, mean: string, wanted: string, contrast: number): void {
  const pixels = pixelsOf(g, size, size);
  if (!pixels) {
    withState(g, () => {
      g.globalCompositeOperation = 'color';
      g.fillStyle = wanted;
      g.fillRect(0, 0, size, size);
    });
    return;
  }
  const { data } = pixels;
  const from = hex(mean);
  const to = hex(wanted);
  for (let i = 0; i < data.length; i += 4) {
    for (let c = 0; c < 3; c++) data[i + c] = to[c]! * (1 + contrast * (data[i + c]! / from[c]! - 1));
  }
  g.putImageData(pixels, 0, 0);
}

/** Clouds of dry or sandy ground on nothing; they tile without a seam. */
export function soil({ def }: Pick<Site, 'def'>): Picture {
  const nature = dressOf(def.cena);
  return baked('ground soil', SIZE, SIZE, (g) => {
    const rnd = new Rnd(41);
    for (let i = 0; i < 34; i++) patch(g, rnd, nature.soil, nature.bare * rnd.range(0.35, 0.85), rnd.range(24, 80));
    for (let i = 0; i < 10; i++) patch(g, rnd, '#1E3212', 0.13, rnd.range(40, 90));
    for (let i = 0; i < 12; i++) patch(g, rnd, '#C8DC7C', 0.13, rnd.range(30, 80));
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
    acrossSeams(SIZE, (sx, sy) => {
      const cx = x + dx + sx;
      const cy = y + dy + sy;
      if (cx + r < 0 || cx - r > SIZE || cy + r < 0 || cy - r > SIZE) return;
      const fill = g.createRadialGradient(cx, cy, 0, cx, cy, r);
      fill.addColorStop(0, rgba(color, alpha * 0.5));
      fill.addColorStop(1, rgba(color, 0));
      g.fillStyle = fill;
      g.fillRect(cx - r, cy - r, 2 * r, 2 * r);
    });
  }
}
