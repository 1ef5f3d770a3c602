// Mines and oil on the road ahead.

import type { Ordnance } from '../../../../sim/weapons.ts';
import { iconeDesenho } from '../../../items/icons.ts';
import { item3d, ITENS3D } from '../../../items/spin.ts';
import { withState, type Context } from '../../../view.ts';
import { pinta } from '../batch.ts';
import { cam, paraCamera, tela } from '../camera.ts';
import { anelChao, blend, circulo, clarao } from '../road/ground-light.ts';

/** Pixels a metre from which on one sees how far a mine reaches. */
const RINGS = 7;

/**
 * Oil is three flat patches and done. A mine is built up from the ground: its reach, its picture,
 * a column of light, and a glow over all.
 */
export function mina(g: Context, thing: Readonly<Ordnance>, tempo: number): void {
  const { x, z } = thing;
  const p = paraCamera(x, 0, z);
  if (p[1] < 1) return;
  if (thing.kind === 'slick') {
    pinta(g, circulo(x, z, 1.6), 'rgba(9,7,16,0.88)');
    pinta(g, circulo(x, z, 1.1, 0.025), 'rgba(155,91,255,0.3)');
    pinta(g, circulo(x + 0.3, z - 0.2, 0.45, 0.03), 'rgba(230,210,255,0.16)');
    return;
  }
  // Pixels a metre, but capped: with a frame 720 high at most 64.8, so that a mine right ahead
  // doesn't fill the view.
  const scale = Math.min(cam.F / p[1], 0.09 * cam.H);
  const arming = thing.arm > 0;
  // While arming it jumps between bright and dark; once armed it swells smoothly between 0.1 and
  // 1, at less than a fifth of that pace.
  const blink = arming ? (Math.sin(38 * tempo) > 0 ? 0.95 : 0.12) : 0.55 + 0.45 * Math.sin(7 * tempo);
  if (!arming && scale > RINGS) paintReach(g, x, z, thing.def.radius || 4, scale, blink, tempo);

  const [px, py] = tela(p);
  const side = 1.05 * scale;
  // Steps through the turning pictures, and takes the drawn icon while there is none. With
  // neither, the lights still mark the place.
  const picture = item3d('drop', Math.floor(7 * tempo) % ITENS3D['drop']!) ?? iconeDesenho('drop');
  if (picture) blend(g, picture, px - side / 2, py - 0.84 * side, side, side, arming ? 0.55 + 0.45 * blink : 1);

  const top = paraCamera(x, 3.2, z);
  const [base, tip] = [py - 0.45 * side, tela(top)[1]];
  // Rows count downwards, so the tip must have the smaller number. The base hangs on the capped
  // size, the tip on the true distance, and the height of the rectangle must not turn negative.
  if (tip < base) {
    const column = g.createLinearGradient(0, base, 0, tip);
    column.addColorStop(0, `rgba(255,40,20,${0.4 * blink})`);
    column.addColorStop(1, 'rgba(255,40,20,0)');
    withState(g, () => {
      g.globalCompositeOperation = 'lighter';
      g.fillStyle = column;
      g.fillRect(px - 0.06 * side, tip, 0.12 * side, base - tip);
    });
  }
  clarao(g, '255,58,26', px, py - 0.35 * side, 0.7 * side, Math.min(1, 0.25 + 0.75 * blink));
}

/** How far an armed mine reaches. */
function paintReach(g: Context, x: number, z: number, r: number, scale: number, blink: number, tempo: number): void {
  // The fill and the solid ring show the full radius; the dashed ring inside is mere movement, at
  // 2.48 m for a radius of 4.
  pinta(g, circulo(x, z, r), `rgba(255,42,26,${0.05 + 0.07 * blink})`);
  anelChao(g, x, z, r, `rgba(255,42,26,${0.3 + 0.25 * blink})`, Math.max(1.5, 0.1 * scale));
  withState(g, () => {
    g.setLineDash([Math.max(4, 0.5 * scale), Math.max(3, 0.35 * scale)]);
    // Grows with time, so the dashes crawl around the ring, by 1.2 m for each unit of `tempo` at
    // any distance.
    g.lineDashOffset = -1.2 * scale * tempo;
    anelChao(g, x, z, 0.62 * r, `rgba(255,90,40,${0.45 + 0.3 * blink})`, Math.max(1.2, 0.06 * scale), 0.035);
  });
}
