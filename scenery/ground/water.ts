// Ponds, lakes and harbours.

import type { Context } from '../../render/view.ts';
import { dentro, type ScreenBox } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Cenario } from '../scenery.ts';

const LEVEL = -0.04;
const GLINTS = 120;
/** Metres from the shore, and what lies there: earth outside, shallows inside. */
const BANK = [[1.5, 'rgba(70,60,36,0.16)'], [1, 'rgba(70,60,36,0.22)'], [0.55, 'rgba(58,50,32,0.45)']] as const;
const SHALLOWS = [[3.4, 'rgba(126,166,158,0.10)'], [2.2, 'rgba(136,176,164,0.12)'], [1.1, 'rgba(150,188,172,0.16)']] as const;

export function paintWater(scene: Cenario, g: Context, window: ScreenBox): void {
  const { R } = scene;
  for (const { p, caixa } of scene.aguas) {
    if (!dentro(caixa, window)) continue;
    const rim = (lines: typeof BANK | typeof SHALLOWS): void => {
      for (const [metres, color] of lines) {
        g.strokeStyle = color;
        g.lineWidth = 2 * metres * R.ppm;
        g.stroke();
      }
    };
    g.lineJoin = 'round';
    scene.poli(g, p, LEVEL);
    rim(BANK);
    g.fillStyle = '#3D6E7E';
    g.fill();
    g.save();
    g.clip();
    rim(SHALLOWS);
    const rnd = new Rnd(31 * p.length);
    g.fillStyle = 'rgba(160,210,220,0.10)';
    for (let i = 0; i < GLINTS; i++) {
      const a = p[Math.floor(rnd.next() * p.length)];
      const b = p[Math.floor(rnd.next() * p.length)];
      const t = rnd.next();
      const at = R.toScreen(a.x + (b.x - a.x) * t, LEVEL, a.z + (b.z - a.z) * t);
      g.fillRect(at.x, at.y, R.ppm * (0.8 + rnd.next() * 2.2), 1.5);
    }
    g.restore();
    scene.poli(g, p, LEVEL);
    g.strokeStyle = 'rgba(220,235,225,0.45)';
    g.lineWidth = Math.max(1, 0.12 * R.ppm);
    g.stroke();
    g.lineJoin = 'miter';
  }
}
