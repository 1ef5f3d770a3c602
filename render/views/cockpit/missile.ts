// The missile before the windscreen. Its bay lies on the hood, behind the dashboard.

import { clamp, smoothstep } from '../../../maths/numbers.ts';
import { strokeLine } from '../../shapes.ts';
import type { Context } from '../../view.ts';
import { cam, paraCamera, tela, type CameraPoint } from '../eye/camera.ts';
import { vistasMissil } from '../eye/on-road/missile.ts';
import { chaveCarro, type InteriorCar } from '../interior/car.ts';
import { launcher, launcherImage, paintArm } from '../interior/launcher.ts';
import { bayOf, missilTras, tiroPerto } from '../interior/shot.ts';
import { MODOS } from '../modes.ts';

/** Against half the car's length: how long the missile looks, and how far ahead it lies. */
const SIZE = { long: 0.24, ahead: 0.4 };
/** Metres above the ground: of the arm's foot, of the missile in its well, and how far it rises. */
const HEIGHT = { foot: 1.05, low: 1.15, rise: 0.75 };
/** Its column against the middle of the picture: the middle of the windscreen. */
const COLUMN = 1.04;
const FLASH = 0.5;
/** Metres from the middle of the car back to the driver's eye. */
const SEAT = MODOS.find(({ painel }) => painel)!.atras;

export function baiasCabine(g: Context, hero: InteriorCar & { y?: number; cfg: { hullHL?: number } }): void {
  const bay = bayOf(hero);
  if (!bay || (bay.s <= 0 && bay.flash > 0.9 && bay.fumo.length === 0)) return;
  const length = hero.cfg.hullHL ?? 3.6;
  const ahead = SEAT + SIZE.ahead * length;
  // Fixed before the driver, not in the world: in bends the camera lags behind the car.
  const at = (height: number): CameraPoint =>
    paraCamera(cam.x + cam.fx * ahead - cam.rx * cam.ladoAtual, (hero.y ?? 0) + height, cam.z + cam.fz * ahead - cam.rz * cam.ladoAtual);
  const p = at(HEIGHT.low + HEIGHT.rise * smoothstep(clamp(bay.s, 0, 1)));
  if (p[1] < 0.4) return;
  const x = COLUMN * cam.cx;
  const y = tela(p)[1];
  const scale = cam.F / p[1];
  const views = vistasMissil();
  if (bay.s > 0 && views) {
    const w = (views[4]!.naturalWidth * scale * SIZE.long * length) / views[2]!.naturalWidth;
    const foot = tela(at(HEIGHT.foot))[1];
    const art = launcher();
    const arm = launcherImage(chaveCarro(hero), 'vazio');
    if (art && arm) {
      const [mx, my, mw] = art.missil;
      const s = w / mw;
      paintArm(g, art, arm, { x: (u) => x + (u - mx) * s, y: (v) => y + (v - my) * s, sx: s, sy: s }, bay, foot + w);
    } else {
      for (const side of [-0.25 * w, 0.25 * w]) strokeLine(g, { x: x + side, y }, { x: x + side, y: foot }, '#23262c', Math.max(3, 0.07 * w));
      if (bay.m) missilTras(g, x, y, w, bay.s >= 1);
    }
  }
  if (bay.flash < FLASH || bay.fumo.length > 0) {
    tiroPerto(g, { x, y: tela(at(HEIGHT.low + HEIGHT.rise * (bay.sTiro ?? 1)))[1] }, Math.max(10, 0.3 * scale), bay);
  }
}
