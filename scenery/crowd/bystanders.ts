// Rendered cats on foot: twelve of a city from three sides, standing and cheering.

import { assetUrl } from '../../render/images.ts';
import { ISO_H } from '../../render/projection.ts';
import type { Context, Point } from '../../render/view.ts';

/** Pixels: of a cell, of the soles and the hips in it, and of a metre. */
const CELL = { w: 64, h: 96, x: 32, y: 90, hips: 64 };
const PPM = 44;
export const BYSTANDERS = 12;

/** The city whose people come, by scene. Circuits of one country share them. */
const CID: Readonly<Record<string, string>> = {
  interlagos: 'sp', cota: 'lb', spa: 'ex', silverstone: 'ex', zandvoort: 'rh', monza: 'ib', imola: 'ib', 'yas-marina': 'hk',
};

export const cityOf = (scene: string): string | undefined => (Object.hasOwn(CID, scene) ? CID[scene] : undefined);

export const bystandersFile = (cid: string): string => assetUrl(`ambiente/roadside_${cid}.webp`);

/** Where someone looks: 0 towards the camera, 1 away from it, 2 to the right and -2 to the left of the screen. */
export type Look = 0 | 1 | 2 | -2;

interface Stance {
  look: Look;
  cheers: boolean;
  /** Hips on the point instead of the soles, and nothing below them. */
  sits?: boolean;
}

/** One of them on a point; `ppm` is how large, in pixels for each metre of the ground. */
export function drawBystander(g: Context, picture: CanvasImageSource, at: Point, who: number, { look, cheers, sits = false }: Stance, ppm: number): void {
  const k = (ppm * ISO_H) / PPM;
  const { w, h, x } = CELL;
  const from = (2 * Math.abs(look) + (cheers ? 1 : 0)) * h;
  const foot = sits ? CELL.hips : CELL.y;
  const tall = sits ? foot : h;
  const draw = (left: number): void => g.drawImage(picture, who * w, from, w, tall, left, at.y - foot * k, w * k, tall * k);
  if (look !== -2) {
    draw(at.x - x * k);
    return;
  }
  g.save();
  g.translate(at.x, 0);
  g.scale(-1, 1);
  draw(-x * k);
  g.restore();
}
