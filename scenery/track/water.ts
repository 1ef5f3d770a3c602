// A wet road: a dark film, the sky in it, and glints along its edges.

import { lightOf } from '../../render/effects/light.ts';
import { withState, type Context } from '../../render/view.ts';
import { padrao } from '../ground/pattern.ts';
import { wetSheen } from '../ground/textures.ts';
import type { Surface } from '../plane.ts';
import { hash } from '../random.ts';
import type { Site } from '../site.ts';
import type { Air } from '../weather/weather.ts';
import { fillAll, LIFT, type Segments } from './fill.ts';

export function paintWater(scene: Surface & Pick<Site, 'tr' | 'pista0'> & Pick<Air, 'clima'>, g: Context, visible: Segments): void {
  const { R, tr, clima, pista0 } = scene;
  g.fillStyle = `rgba(18,26,38,${(0.16 + 0.12 * clima.chuva).toFixed(3)})`;
  fillAll(scene, g, visible.map((f) => f.asf), LIFT.film);
  const sheen = padrao(scene.R, g, wetSheen(), 2.3);
  if (sheen) {
    withState(g, () => {
      g.globalAlpha = 0.45 + 0.55 * clima.chuva;
      g.fillStyle = sheen;
      fillAll(scene, g, visible.map((f) => f.asf), LIFT.film);
    });
  }
  const glint = lightOf('wet road', [[0, 'rgba(170,190,210,0.30)'], [1, 'rgba(170,190,210,0)']]);
  for (const { i, d0 } of visible) {
    if (hash(7 * i + 3) > 0.18 + 0.2 * clima.chuva) continue;
    const side = hash(13 * i) < 0.5 ? -1 : 1;
    const at = tr.pointAt(d0 + 1.5, side * (pista0.asfalto - 0.8 - 2.2 * hash(5 * i)));
    const { x, y } = R.toScreen(at.x, LIFT.glint, at.z);
    const r = (0.8 + 2.2 * hash(i)) * R.ppm;
    g.drawImage(glint, x - r, y - r / 2, 2 * r, r);
  }
}
