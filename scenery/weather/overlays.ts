// What clouds and the hour lay over the picture.

import type { Picture } from '../../render/baked.ts';
import { lightOf } from '../../render/effects/light.ts';
import { ISO_Y } from '../../render/projection.ts';
import type { Context } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Air } from './weather.ts';

export interface Cloud {
  x: number;
  z: number;
  r: number;
  /** Share of the shadow's opacity. */
  a: number;
}

/** Metres: side of the square around the camera in which the clouds go round, and their speed in a second. */
const SKY = 560;
const SPEED = 3;

export function makeClouds(): Cloud[] {
  const rnd = new Rnd(909);
  return Array.from({ length: 7 }, () => ({
    x: rnd.range(-260, 260),
    z: rnd.range(-260, 260),
    r: rnd.range(35, 85),
    a: rnd.range(0.5, 1),
  }));
}

export const cloudShadow = (): Picture => manchaRadial('rgba(10,16,24,A)');

/** A soft round spot; the colour has an "A" where its alpha goes. */
function manchaRadial(color: string): Picture {
  const stops = [[0, '1'], [0.6, '0.55'], [1, '0']] as const;
  return lightOf(`spot ${color}`, stops.map(([place, alpha]) => [place, color.replace('A', alpha)]));
}

export function drawCloudShadows({ R, clima, vento, t, nuvens }: Surface & Air & { nuvens: readonly Cloud[] }, g: Context): void {
  const { W, H, ppm, cam } = R;
  const shadow = cloudShadow();
  // So soft and so large that nobody sees its pixels, and a third of the cost.
  g.imageSmoothingEnabled = false;
  for (const cloud of nuvens) {
    const x = cam.x + around(cloud.x + vento.x * SPEED * t - cam.x);
    const z = cam.z + around(cloud.z + vento.z * SPEED * t - cam.z);
    const at = R.toScreen(x, 0, z);
    const r = cloud.r * Math.SQRT2 * ppm;
    const h = r * ISO_Y;
    if (at.x + r < 0 || at.x - r > W || at.y + h < 0 || at.y - h > H) continue;
    g.globalAlpha = clima.sombra * 0.9 * cloud.a;
    g.drawImage(shadow, at.x - r, at.y - h, 2 * r, 2 * h);
  }
  g.globalAlpha = 1;
  g.imageSmoothingEnabled = true;
}

/** Brings an offset from the camera into the square around it. */
function around(offset: number): number {
  return offset - SKY * Math.floor(offset / SKY + 0.5);
}

export function drawTint({ R, clima }: Pick<Surface, 'R'> & Pick<Air, 'clima'>, g: Context): void {
  const [red, green, blue, alpha] = clima.tom ?? [255, 236, 200, 0.035];
  g.fillStyle = `rgba(${red},${green},${blue},${alpha})`;
  g.fillRect(0, 0, R.W, R.H);
}
