// Fire burns through the darkness that lies over a frame at night, as lamps do.

import type { Vehicle } from '../../../../sim/vehicle.ts';
import { reused } from '../../../baked.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context } from '../../../view.ts';
import { hidePanel } from '../beside-road/gantry.ts';
import { cam, paraCamera, prof, type EyeView } from '../camera.ts';
import { carro } from './car.ts';
import { burn, burnsBefore, fireOf, FORWARD, pictureOf, stampFire } from './fire.ts';

/** How bright it is, from above and before a driver. */
const BRIGHT = { above: 0.8, beside: 0.5 };
/** Pixels of the layer for each of the frame: without a graphics card fire needs no fine edges. */
const FINE = { fast: 1, slow: 0.5 };

/** The share from which on a car hides it all: where a little is left, one sees the seam of the car's picture. */
const WHOLE = 0.8;

let layer: Context | null = null;

export function fireAtNight(g: Context, R: EyeView, cars: readonly Vehicle[]): void {
  for (const blast of R.explosoes) {
    const fire = fireOf(blast, R.time);
    if (!fire || fire.heat <= 0 || !pictureOf(fire)) continue;
    const { px, py, side, clear, heat } = fire;
    const [left, top] = [px - side / 2, py - 0.62 * side];
    const [x, y] = [Math.max(0, Math.floor(left)), Math.max(0, Math.floor(top))];
    const [w, h] = [Math.min(cam.W, Math.ceil(left + side)) - x, Math.min(cam.H, Math.ceil(top + side)) - y];
    if (w <= 0 || h <= 0) continue;
    const fine = drawsInSoftware() ? FINE.slow : FINE.fast;
    const [wide, high] = [Math.ceil(w * fine), Math.ceil(h * fine)];
    // Smoothing looks a pixel beyond the edge.
    const paint = (layer = reused(layer, wide + 1, high + 1));
    withState(paint, () => {
      paint.imageSmoothingEnabled = !drawsInSoftware();
      paint.scale(fine, fine);
      paint.translate(-x, -y);
      stampFire(paint, fire, 1);
      const { x: fx, z: fz } = burn(blast, R.time);
      hideNearer(paint, R, cars, prof(fx, fz));
    });
    withState(g, () => {
      g.imageSmoothingEnabled = !drawsInSoftware();
      g.globalCompositeOperation = 'lighter';
      // Smoke has no light of its own.
      g.globalAlpha *= (cam.above ? BRIGHT.above : BRIGHT.beside) * clear * Math.min(1, 2 * heat);
      g.drawImage(paint.canvas, 0, 0, wide, high, x, y, wide / fine, high / fine);
    });
  }
}

/** Takes away what stands before it. */
function hideNearer(g: Context, R: EyeView, cars: readonly Vehicle[], depth: number): void {
  g.globalCompositeOperation = 'destination-out';
  for (const car of cars) {
    const p = paraCamera(car.x, car.y || 0, car.z);
    const hidden = Math.min(1, (1 - burnsBefore(prof(car.x, car.z), depth - FORWARD)) / WHOLE);
    if (p[1] <= 1.4 || hidden === 0 || car.wiped > 0) continue;
    withState(g, () => {
      g.globalAlpha *= hidden;
      carro(g, car, p, R);
    });
  }
  hidePanel(g, R.cena, depth);
}
