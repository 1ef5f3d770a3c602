// Flags on the back edges of the grandstands, waving in the race's wind.

import { ISO_H } from '../../render/projection.ts';
import { strokeLine } from '../../render/shapes.ts';
import type { Context } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import type { Grandstand } from '../structures/piece.ts';
import type { Air } from '../weather/weather.ts';
import { nationalFlag, type CountryColors } from './countries.ts';

/**
 * Sets flags along the back edges of the grandstands and draws each as a pole with a cloth of
 * eight upright strips. Placement fixes the foot, the kind and a phase that keeps neighbours out
 * of step. Drawing projects pole and wind to the screen, then shifts the strips up and down along
 * a travelling wave and shades them by the same phase.
 */
export interface SceneFlag {
  x: number;
  z: number;
  /** Absolute height of the pole's foot. */
  y: number;
  mastro: number;
  fase: number;
  /** The national flag, or stripes in the country's colours. */
  tipo: 'br' | 'verde';
  d: number;
}

/** Metres: from flag to flag, of the pole, and of the cloth. */
const APART = 22;
const POLE = 4.5;
const CLOTH = { length: 2.2, height: 1.5, strips: 8 } as const;

export function placeFlags({ arqs }: { arqs: readonly Grandstand[] }): SceneFlag[] {
  const flags: SceneFlag[] = [];
  for (const { F0, Lv, Dv, comp, prof, base, h } of arqs) {
    // A stand 60 long gets flags at 4, 26 and 48; one of 6 or less gets none.
    for (let l = 4; l < comp - 2; l += APART) {
      const x = F0.x + Lv.x * l + Dv.x * prof;
      const z = F0.z + Lv.z * l + Dv.z * prof;
      // The first flag and each third one after it are striped: 4 / 22 gives 0, 26 gives 1, 48
      // gives 2 and 70 gives 3.
      const tipo = Math.floor(l / APART) % 3 === 0 ? 'verde' : 'br';
      flags.push({ x, z, y: base + h, mastro: POLE, fase: 0.37 * l, tipo, d: x + z });
    }
  }
  return flags;
}

export function desenhaBandeira({ R, relevo, vento, t: time, cores, d }: Surface & Air & Pick<Site, 'd'> & { cores: CountryColors }, g: Context, flag: SceneFlag): void {
  const { x, z, fase } = flag;
  // The stored height is absolute, so the relief under the pole is taken off before projecting.
  const foot = flag.y - (relevo ? relevo(x, z) : 0);
  const p0 = R.toScreen(x, foot, z);
  const p1 = R.toScreen(x, foot + flag.mastro, z);
  if (p1.x < -100 || p1.x > R.W + 100 || p0.y < -50 || p1.y > R.H + 50) return;
  strokeLine(g, p0, p1, '#D8D8D8', Math.max(1, 0.08 * R.ppm));

  const free = R.toScreen(x + CLOTH.length * vento.x, foot + flag.mastro, z + CLOTH.length * vento.z);
  const ux = (free.x - p1.x) / CLOTH.strips;
  const uy = (free.y - p1.y) / CLOTH.strips;
  const height = CLOTH.height * R.ppm * ISO_H;
  const f = vento.forca;
  const nation = nationalFlag(d);
  const eighth = nation.width / CLOTH.strips;
  for (let k = 0; k < CLOTH.strips; k++) {
    const t = k / CLOTH.strips;
    // Each strip lags the one before by 0.9, so the wave runs from the pole to the free end.
    const phase = time * (5 + 4 * f) - 0.9 * k + fase;
    const left = p1.x + k * ux;
    // The swing widens towards the free end and grows with the wind's force. At force 0 it
    // vanishes and the cloth sags instead, by about 0.19 of its height at the last strip.
    const top = p1.y + k * uy + Math.sin(phase) * (0.12 + 0.18 * t) * height * f + t * t * height * 0.25 * (1 - f);
    if (flag.tipo === 'br') {
      // Source strips are 7.5 pixels wide and take half a pixel more to hide seams, except the
      // last, which would read past the picture.
      g.drawImage(nation, k * eighth, 0, Math.min(eighth + 0.5, nation.width - k * eighth), nation.height, left, top, ux + 0.6, height);
    } else {
      g.fillStyle = cores[k % 2]!;
      g.fillRect(left, top, ux + 0.6, height);
    }
    const light = 0.82 + 0.18 * Math.cos(phase);
    g.fillStyle = `rgba(0,0,0,${((1 - light) * 0.9).toFixed(3)})`;
    // Black of 0 to 0.324 opacity follows the cosine of the wave, so the shade moves with the
    // folds.
    g.fillRect(left, top, ux + 0.6, height);
  }
}
