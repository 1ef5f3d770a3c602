// Fire burns through the darkness that lies over a frame at night, as lamps do.

import type { Vehicle } from '../../../sim/vehicle.ts';
import { surface } from '../../baked.ts';
import { BLAST_FRAMES, blastImage } from '../../effects/fx-images.ts';
import { EXPLO_T } from '../../effects/stage.ts';
import type { Renderer } from '../../renderer.ts';
import { withState, type Context } from '../../view.ts';
import { cam, paraCamera, prof } from './camera.ts';
import { carro } from './car.ts';
import { fireOf } from './explosion.ts';
import { hidePanel } from './gantry.ts';
import { blend } from './ground-light.ts';

/** How bright it is, from above and before a driver. */
const BRIGHT = { above: 0.7, beside: 0.35 };

let layer: Context | null = null;

export function fireAtNight(g: Context, R: Renderer, cars: readonly Vehicle[]): void {
  for (const blast of R.explosoes) {
    const age = R.time - blast.t0;
    const fire = age >= 0 && age < EXPLO_T && fireOf(blast, age);
    const frame = fire && blastImage(Math.floor((BLAST_FRAMES * age) / EXPLO_T), fire.side);
    if (!frame) continue;
    const { px, py, side } = fire;
    const [left, top] = [px - side / 2, py - 0.62 * side];
    const [x, y] = [Math.max(0, Math.floor(left)), Math.max(0, Math.floor(top))];
    const [w, h] = [Math.min(cam.W, Math.ceil(left + side)) - x, Math.min(cam.H, Math.ceil(top + side)) - y];
    if (w <= 0 || h <= 0) continue;
    layer ??= surface(w, h).getContext('2d')!;
    Object.assign(layer.canvas, { width: w, height: h });
    layer.translate(-x, -y);
    layer.drawImage(frame, left, top, side, side);
    withState(layer, () => hideNearer(layer!, R, cars, prof(blast.x, blast.z)));
    blend(g, layer.canvas, x, y, w, h, (cam.above ? BRIGHT.above : BRIGHT.beside) * (1 - age / EXPLO_T), 'lighter');
  }
}

/** Takes away what stands before it. */
function hideNearer(g: Context, R: Renderer, cars: readonly Vehicle[], depth: number): void {
  g.globalCompositeOperation = 'destination-out';
  for (const car of cars) {
    const p = paraCamera(car.x, car.y || 0, car.z);
    if (p[1] > 1.4 && p[1] < depth && !(car.wiped > 0)) carro(g, car, p, R);
  }
  hidePanel(g, R.cena, depth);
}
