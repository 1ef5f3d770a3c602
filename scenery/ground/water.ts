// Ponds, lakes and harbours.

import type { Context } from '../../render/view.ts';
import { dentro, type ScreenBox } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Cenario } from '../scenery.ts';

const LEVEL = -0.04;
const GLINTS = 120;
/** How far from the shore earth and shallows reach, in metres, and how many faint layers they take. */
const BANK = { metres: 1.6, layers: 6, color: 'rgba(70,60,36,0.10)' };
const SHALLOWS = { metres: 5, layers: 12, color: 'rgba(146,190,176,0.045)' };

export function paintWater(scene: Cenario, g: Context, window: ScreenBox): void {
  const { R } = scene;
  for (const { p, caixa } of scene.aguas) {
    if (!dentro(caixa, window)) continue;
    const rim = ({ metres, layers, color }: typeof BANK): void => {
      g.strokeStyle = color;
      for (let i = 1; i <= layers; i++) {
        g.lineWidth = (2 * metres * R.ppm * i) / layers;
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
