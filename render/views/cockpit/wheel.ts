// The steering wheel with its display and its buttons.

import { byArt } from '../../../content/cars/cars.ts';
import { rgba } from '../../colors.ts';
import { lazyData } from '../../data-file.ts';
import { lightOf, shine } from '../../effects/light.ts';
import { disc, strokeLine } from '../../shapes.ts';
import { drawsInSoftware } from '../../software.ts';
import { withState, type Context, type Point } from '../../view.ts';
import { cam } from '../eye/camera.ts';
import { arte, type InteriorArt } from '../interior/art.ts';
import { corNeon, type InteriorCar } from '../interior/car.ts';
import { lit } from '../interior/light.ts';
import type { Box } from './cabins.ts';
import { telaOT450 } from './dials/wheel-unit.ts';
import { volanteComMaos } from './driver/hands.ts';
import type { WheelScreenData } from './wheel-data.ts';

/** A button: its middle, and its radius against the wheel's width. */
type Button = readonly [x: number, y: number, r: number];

/** In shares of the wheel's picture, whose size is given. */
interface WheelLayout {
  tela: Box;
  mina: Button;
  missil: Button;
  nitro: Button;
  w: number;
  h: number;
}

export const VOL3 = lazyData<Record<string, WheelLayout | undefined>>('cars/volante3.json');

/** Screens of wheels whose layout doesn't fit their picture. */
const TELA = byArt((car) => car.display);
const DEFAULT_SCREEN: Box = [0.36, 0.12, 0.64, 0.42];
/** How much larger than its place the display is. */
const OVER = { wide: 1.17, high: 1.15 };
/** Difference of shape from which on a layout was made for another picture. */
const SAME = 0.02;
const CORES = { mina: '#BE46FF', missil: '#FF2828', nitro: '#28FF5A' };

export function volante(
  g: Context,
  key: string,
  W: number,
  H: number,
  giro: number,
  d: WheelScreenData,
  tr?: Point | null,
  cx = W / 2,
  cy?: number,
  larg = Math.min(0.36 * W, 0.62 * H),
): boolean {
  const art = arte('volante', key);
  if (!art) return false;
  const { im } = art;
  const vh = (larg * im.naturalHeight) / im.naturalWidth;
  withState(g, () => {
    g.translate(cx + (tr?.x ?? 0), (cy ?? 0.62 * H + vh / 2) + (tr?.y ?? 0));
    g.rotate(giro);
    if (d.maos) volanteComMaos(g, key, larg, vh, d.maos);
    else g.drawImage(lit(im, larg), -larg / 2, -vh / 2, larg, vh);
    const layout = layoutOf(key, art);
    const [x0, y0, x1, y1] = layout?.tela ?? TELA[key] ?? DEFAULT_SCREEN;
    const [w, h] = [(x1 - x0) * larg * OVER.wide, (y1 - y0) * vh * OVER.high];
    telaOT450(g, ((x0 + x1 - 1) * larg - w) / 2, ((y0 + y1 - 1) * vh - h) / 2, w, h, d);
    // Their light is so soft that nobody sees pixels in it.
    g.imageSmoothingEnabled = !drawsInSoftware();
    if (layout) paintButtons(g, larg, vh, layout, d);
  });
  return true;
}

function layoutOf(key: string, { im }: InteriorArt): WheelLayout | null {
  const layout = VOL3()?.[key];
  return layout && Math.abs(layout.w / layout.h - im.naturalWidth / im.naturalHeight) <= SAME ? layout : null;
}

function paintButtons(g: Context, vw: number, vh: number, layout: WheelLayout, d: WheelScreenData): void {
  const { e, d: right } = cam.dedos ?? {};
  const presses = right === 'missil';
  botaoVol(g, vw, vh, layout.mina, CORES.mina, e === 'mina' ? 1 : d.mina ? 0.7 : 0, 0);
  botaoVol(g, vw, vh, layout.missil, CORES.missil, presses || d.trava ? 1 : 0, presses ? 0 : 14 * d.t);
  botaoVol(g, vw, vh, layout.nitro, CORES.nitro, d.nitroOn || right === 'nitro' ? 1 : d.nitro > 0.25 ? 0.45 : 0, 0);
}

/** A button that shines, the more the higher `aceso` is; `pulso` is the phase of its pulse, 0 for none. */
function botaoVol(g: Context, vw: number, vh: number, [bx, by, br]: Button, cor: string, aceso: number, pulso: number): void {
  const [x, y, r] = [(bx - 0.5) * vw, (by - 0.5) * vh, br * vw];
  if (aceso <= 0.02) {
    disc(g, x, y, 0.98 * r, 'rgba(0,0,0,.5)');
    return;
  }
  const k = aceso * (pulso ? 0.75 + 0.25 * Math.sin(pulso) : 1);
  const halo = lightOf(`halo ${cor}`, [[0.1, rgba(cor, 0.55)], [1, rgba(cor, 0)]]);
  const cap = lightOf(`cap ${cor}`, [[0, 'rgba(255,255,255,.85)'], [0.45, rgba(cor, 0.9)], [0.92, rgba(cor, 0.25)], [1, rgba(cor, 0)]]);
  shine(g, halo, x - 3.2 * r, y - 3.2 * r, 6.4 * r, 6.4 * r, k);
  shine(g, cap, x - 0.95 * r, y - 0.95 * r, 1.9 * r, 1.9 * r, k);
}

/** The upper half of a plain wheel, while the picture is missing. */
export function volanteSimples(g: Context, W: number, H: number, hero: InteriorCar, giro: number): void {
  const r = Math.min(0.17 * W, 0.27 * H);
  const ring = (radius: number, width: number, color: string): void => {
    g.strokeStyle = color;
    g.lineWidth = width;
    g.beginPath();
    g.arc(0, 0, radius, 0, 2 * Math.PI);
    g.stroke();
  };
  withState(g, () => {
    g.translate(0.5 * W, 0.98 * H);
    g.rotate(giro);
    ring(r, 0.17 * r, '#17171c');
    ring(1.075 * r, 0.025 * r, corNeon(hero));
    strokeLine(g, { x: -r, y: 0 }, { x: r, y: 0 }, '#1d1d24', 0.14 * r);
    strokeLine(g, { x: 0, y: 0 }, { x: 0, y: r }, '#1d1d24', 0.14 * r);
  });
}
