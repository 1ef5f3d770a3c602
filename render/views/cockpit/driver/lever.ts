// The gear lever, cut out of the cockpit's picture so that it can move.

import { clamp } from '../../../../maths/numbers.ts';
import { assetUrl } from '../../../images.ts';
import { withState, type Context } from '../../../view.ts';
import { cam } from '../../eye/camera.ts';
import { insidePicture, lit } from '../../interior/light.ts';
import { CABINS, type Placing } from '../cabins.ts';
import { stepOf, type LeverPlace } from '../state.ts';
import { alvoAlav } from './lever-place.ts';

/** Places a second; and how far the hand must have come before the lever moves. */
const PACE = 26;
const HELD = 0.85;
/** Radians that a column of the gate leans it, and pixels that its ball moves forward and back. */
const LEAN = 0.2;
const TRAVEL = { ahead: 20, back: 14 };

/** Moves the lever through the gate: to its middle, along it, and into the gear. */
export function passoCambio(to: LeverPlace): void {
  const lever = (cam.alavanca ??= { u: to[0], v: to[1], t: cam.tempo });
  let left = stepOf(lever, cam.tempo) * PACE;
  const across = Math.abs(lever.u - to[0]) > 1e-3;
  const goals = across ? ([['v', 0], ['u', to[0]], ['v', to[1]]] as const) : ([['v', to[1]]] as const);
  for (const [axis, goal] of goals) {
    const way = clamp(goal - lever[axis], -left, left);
    lever[axis] += way;
    left -= Math.abs(way);
  }
}

export function cambio(g: Context, key: string, at: Placing): void {
  const row = CABINS[key]?.manopla;
  const im = row && cam.painel && insidePicture(assetUrl(`cars/manopla-${key}.webp`));
  if (!row || !im) return;
  // It waits for the hand.
  if (cam.mao && cam.mao.f < HELD && cam.alavanca) cam.alavanca.t = cam.tempo;
  else passoCambio(alvoAlav(key, cam.painel));

  const { u, v } = cam.alavanca!;
  const { r: [x0, y0, x1, y1], p: [px, py], s, e } = row;
  const travel = v * (v < 0 ? TRAVEL.ahead : TRAVEL.back);
  const near = 1 + 0.06 * v;
  const lean = (u - 1) * LEAN;
  const [w, ball, stem] = [x1 - x0, s - y0, y1 - s];
  const [x, foot] = [x0 - px, y1 - py];
  const top = foot - Math.max(6, stem - travel);
  const [footX, footY, scale] = [at.x + px * at.k, at.y + py * at.k, at.k * e];
  const picture = lit(im, w * scale);
  const fine = picture.height / (y1 - y0);
  withState(g, () => {
    g.translate(footX, footY);
    g.rotate(lean);
    g.scale(scale, scale);
    g.drawImage(picture, 0, ball * fine, picture.width, stem * fine, x, top, w, foot - top);
    // A row of overlap leaves no seam.
    const high = (ball + 1) * near;
    g.drawImage(picture, 0, 0, picture.width, (ball + 1) * fine, x + (w * (1 - near)) / 2, top + 1 - high, w * near, high);
  });
  const [kx, ky] = [(x + w / 2) * scale, (top - 0.62 * ball * near) * scale];
  const [sin, cos] = [Math.sin(lean), Math.cos(lean)];
  cam.bola = { x: footX + kx * cos - ky * sin, y: footY + kx * sin + ky * cos, r: 0.5 * w * scale * near };
}
