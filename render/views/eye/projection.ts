// The camera as the painters of the view from above know one.

import { withView, type Point, type View } from '../../view.ts';
import { cam, paraCamera, PERTO, tela } from './camera.ts';

/** The pixel of a place in the world; what lies behind is held at the near plane. */
export function telaPersp(x: number, y: number, z: number): Point {
  const p = paraCamera(x, y, z);
  p[1] = Math.max(PERTO, p[1]);
  const [px, py] = tela(p);
  return { x: px, y: py };
}

/** The pixel of the ground `r` metres from a place towards the camera: the near edge of what stands there. */
export function perspPe(x: number, z: number, r: number): Point {
  const [dx, dz] = [cam.x - x, cam.z - z];
  const k = r / (Math.hypot(dx, dz) || 1);
  return telaPersp(x + dx * k, 0, z + dz * k);
}

/** Lets a painter of the view from above draw with another camera and other sizes. A fault in it costs no more than what it paints. */
export function borrow(R: View, lent: Partial<View>, paint: () => void): void {
  try {
    withView(R, lent, paint);
  } catch {
    // The frame goes on without it.
  }
}
