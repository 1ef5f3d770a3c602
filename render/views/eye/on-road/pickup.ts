// An item box on the road ahead: a ring, a shaft of light, the item turning over it.

import type { Pickup } from '../../../../sim/pickups.ts';
import type { Picture } from '../../../baked.ts';
import { hex } from '../../../colors.ts';
import { iconeDesenho, PICKUP_COLOR } from '../../../items/icons.ts';
import { item3d, ITENS3D } from '../../../items/spin.ts';
import type { Context } from '../../../view.ts';
import { cam, paraCamera, PERTO, tela } from '../camera.ts';
import { anelChao, clarao } from '../road/ground-light.ts';

/** The picture of an item at a share of its turn, or null. */
export function vistaItem(kind: string, giro: number): Picture | null {
  const views = ITENS3D[kind];
  // Keeps only the fraction of the turn, so 2.75 turns of 24 views give view 18. A tiny negative
  // turn can round up to a fraction of 1; the last remainder brings that back to view 0.
  return views ? item3d(kind, Math.floor((giro - Math.floor(giro)) * views) % views) : null;
}

export function item(g: Context, { x, z, s, kind }: Readonly<Pickup>, tempo: number): void {
  // Bobs between 0.88 and 1.12 over the ground; `s` shifts the phase, so boxes at different places
  // don't move in step.
  const p = paraCamera(x, 1 + 0.12 * Math.sin(2.6 * tempo + s), z);
  if (p[1] < 1.5) return;
  // Near the camera it stops growing.
  const scale = Math.min(cam.F / p[1], 0.075 * cam.H);
  const pulse = 0.5 + 0.5 * Math.sin(3.1 * tempo + s);
  // Bare channels, so that ring, beam and glow each add their own alpha.
  const cor = hex(PICKUP_COLOR[kind] ?? '#FFF').join();
  const [px, py] = tela(p);
  anelChao(g, x, z, 0.8 + 0.1 * pulse, `rgba(${cor},${0.5 + 0.3 * pulse})`, Math.max(1.5, 0.07 * scale));

  const foot = paraCamera(x, 0, z);
  // A foot not beyond the near plane can't be projected: the beam then starts one `scale` below
  // the item.
  const [fx, fy] = foot[1] > PERTO ? tela(foot) : [px, py + scale];
  const beam = g.createLinearGradient(0, fy, 0, py);
  beam.addColorStop(0, `rgba(${cor},0.38)`);
  beam.addColorStop(1, `rgba(${cor},0)`);
  const before = g.globalCompositeOperation;
  g.globalCompositeOperation = 'lighter';
  g.fillStyle = beam;
  g.beginPath();
  g.moveTo(fx - 0.4 * scale, fy);
  g.lineTo(fx + 0.4 * scale, fy);
  g.lineTo(px + 0.2 * scale, py);
  g.lineTo(px - 0.2 * scale, py);
  g.fill();
  // Put back before the picture, which would otherwise be added to the light behind it.
  g.globalCompositeOperation = before;
  clarao(g, cor, px, py, 1.1 * scale, 0.45 + 0.2 * pulse);

  // One turn takes about 4.8 of `tempo`; without a turning view the icon stands in.
  const picture = vistaItem(kind, 0.21 * tempo + 0.37 * s) ?? iconeDesenho(kind);
  const side = 1.25 * scale;
  if (picture) g.drawImage(picture, px - side / 2, py - side / 2, side, side);
}
