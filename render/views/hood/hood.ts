// The hood before the camera on the roof, with its missile bay.

import { withState, type Context } from '../../view.ts';
import { tremor } from '../eye/sway.ts';
import { arte, type InteriorArt } from '../interior/art.ts';
import { chaveCarro, corNeon, type InteriorCar } from '../interior/car.ts';
import { drawStill, still } from '../interior/light.ts';
import { bayOf } from '../interior/shot.ts';
import { drawnBay } from './drawn-bay.ts';
import { capoPintado, type HoodPlacement } from './painted-bay.ts';

/** Its width against the screen's, its height against its own, and the share of the screen's height at which its nose ends. */
const LIES = { wide: 1.06, flat: 0.78, nose: 0.66 };

function place({ im, linha }: InteriorArt, W: number, H: number, hero: InteriorCar): HoodPlacement {
  const larg = LIES.wide * W;
  const esc = larg / im.naturalWidth;
  const alt = im.naturalHeight * esc * LIES.flat;
  const shake = tremor(hero);
  // A blow never lifts its lower edge into sight.
  const [x, y] = [(W - larg) / 2 + shake.x, Math.max(LIES.nose * H - linha * alt + shake.y, H - alt)];
  return { x, y, esc, kv: LIES.flat, w: larg, h: alt, picture: still(im, larg, alt) };
}

/** The row under which the hood covers everything. */
export function hoodCovers(W: number, H: number, hero: InteriorCar): number {
  const art = arte('capo', chaveCarro(hero));
  if (!art) return H;
  const { y, h } = place(art, W, H, hero);
  return y + art.fim * h;
}

export function capo(g: Context, W: number, H: number, hero: InteriorCar): void {
  const art = arte('capo', chaveCarro(hero));
  if (!art) {
    capoSimples(g, W, H, hero);
    return;
  }
  const T = place(art, W, H, hero);
  drawStill(g, T.picture, T.x, T.y, T.w, T.h);
  try {
    withState(g, () => baiasCapo(g, hero, T));
  } catch (error) {
    console.warn('baias', error);
  }
}

function baiasCapo(g: Context, hero: InteriorCar, T: HoodPlacement): void {
  const bay = bayOf(hero);
  if (!bay || (bay.p <= 0 && bay.flash > 0.9 && bay.fumo.length === 0)) return;
  const key = chaveCarro(hero);
  if (!capoPintado(g, T, bay, key)) drawnBay(g, hero, T, bay, key);
}

/** A dark shape while the picture is missing. */
function capoSimples(g: Context, W: number, H: number, hero: InteriorCar): void {
  g.beginPath();
  g.moveTo(0.14 * W, H);
  g.quadraticCurveTo(0.3 * W, 0.8 * H, 0.5 * W, 0.785 * H);
  g.quadraticCurveTo(0.7 * W, 0.8 * H, 0.86 * W, H);
  g.fillStyle = '#0c0c12';
  g.fill();
  g.strokeStyle = corNeon(hero);
  g.lineWidth = Math.max(2, 0.006 * H);
  g.stroke();
}
