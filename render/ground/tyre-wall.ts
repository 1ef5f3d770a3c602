// The barrier layer: the scenery's own, or stacks of tyres along both edges of the road.

import { baked } from '../baked.ts';
import { ISO_H, ISO_Y } from '../projection.ts';
import type { Context } from '../view.ts';
import type { GroundView } from './ground-view.ts';

/** Metres. */
const RADIUS = 0.66;
const HEIGHT = 0.6;
/**
 * Compared in squares, 12100 here, so the loop needs no root to drop a stack that is farther from
 * the camera.
 */
const REACH = 110;

export function drawTyres(view: GroundView, g: Context): void {
  if (view.cena) {
    view.cena.barreiras(g);
    return;
  }
  const rx = RADIUS * view.ppm;
  const ry = rx * ISO_Y;
  const h = HEIGHT * ISO_H * view.ppm;
  const cold = tyre(rx, ry, h, '#2A2A33');
  // Without a palette both calls pass the same colour and so the same name to `baked`; hot and
  // cold stacks then look alike.
  const hot = tyre(rx, ry, h, view.pal?.neon ?? '#2A2A33');
  for (const stack of view.tyres) {
    const dx = stack.x - view.cam.x;
    const dz = stack.z - view.cam.z;
    if (dx * dx + dz * dz > REACH * REACH) continue;
    const { x, y } = view.toScreen(stack.x, 0, stack.z);
    // The point is the stack's foot, so the margins keep a stack whose foot has just left the
    // screen while its body still shows.
    if (x < -2 * rx || x > view.W + 2 * rx || y < -3 * h || y > view.H + 3 * h) continue;
    // Inside the picture the foot lies at rx + 1, ry + 1 + h; taking that off puts it on the
    // projected point.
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
    const ring = (at: number, share: number, color: string): void => {
      g.fillStyle = color;
      g.beginPath();
      g.ellipse(x, at, share * rx, share * ry, 0, 0, 2 * Math.PI);
      g.fill();
    };
    ring(y + h, 1, '#141419');
    // Uses the colour that `ring` has just left set. The lid comes after it, since the body would
    // cover the lid's near half.
    g.fillRect(x - rx, y, 2 * rx, h);
    ring(y, 1, '#141419');
    ring(y, 0.93, top);
    ring(y, 0.4, '#0A0A0E');
  });
}
