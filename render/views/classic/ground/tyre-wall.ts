// The barrier layer: the scenery's own, or stacks of tyres along both edges of the road.

import { Rng } from '../../../../maths/numbers.ts';
import type { Track } from '../../../../sim/track.ts';
import { baked } from '../../../baked.ts';
import { ISO_H, ISO_Y } from '../../../projection.ts';
import { oval } from '../../../shapes.ts';
import type { Context } from '../../../view.ts';
import type { CityTyre, GroundView } from './ground-view.ts';

/** Metres beyond the road's edge and from stack to stack; the fewest on either side, and the share that is lit. */
const PLACES = { offset: 0.85, spacing: 1.15, least: 24, hotShare: 0.14 };
/** Metres. */
const RADIUS = 0.66;
const HEIGHT = 0.6;
const REACH = 110;

export function buildTyreWall(track: Track): CityTyre[] {
  const count = Math.max(PLACES.least, Math.round(track.length / PLACES.spacing));
  const rng = new Rng(0x7717 ^ track.n);
  const tyres: CityTyre[] = [];
  for (let k = 0; k < count; k++) {
    for (const side of [-1, 1]) {
      const { x, z } = track.pointAt((k / count) * track.length, side * (track.halfWidth + PLACES.offset));
      tyres.push({ x, z, hot: rng.next() < PLACES.hotShare });
    }
  }
  return tyres;
}

export function drawTyres(view: GroundView, g: Context): void {
  if (view.cena) {
    view.cena.barreiras(g);
    return;
  }
  const rx = RADIUS * view.ppm;
  const ry = rx * ISO_Y;
  const h = HEIGHT * ISO_H * view.ppm;
  const cold = tyre(rx, ry, h, '#2A2A33');
  const hot = tyre(rx, ry, h, view.pal?.neon ?? '#2A2A33');
  for (const stack of view.tyres) {
    const dx = stack.x - view.cam.x;
    const dz = stack.z - view.cam.z;
    if (dx * dx + dz * dz > REACH * REACH) continue;
    const { x, y } = view.toScreen(stack.x, 0, stack.z);
    if (x < -2 * rx || x > view.W + 2 * rx || y < -3 * h || y > view.H + 3 * h) continue;
    g.drawImage(stack.hot ? hot : cold, x - rx - 1, y - h - ry - 1);
  }
}

/** A short upright cylinder with a pixel of air around it. */
function tyre(rx: number, ry: number, h: number, top: string): CanvasImageSource {
  const width = Math.ceil(2 * rx + 2);
  const height = Math.ceil(2 * ry + h + 2);
  return baked(`tyre ${top}`, width, height, (g) => {
    const x = rx + 1;
    const y = ry + 1;
    const ring = (at: number, share: number, color: string): void => oval(g, x, at, share * rx, share * ry, color);
    ring(y + h, 1, '#141419');
    g.fillRect(x - rx, y, 2 * rx, h);
    ring(y, 1, '#141419');
    ring(y, 0.93, top);
    ring(y, 0.4, '#0A0A0E');
  });
}
