// What lies far off around a circuit: hills and woods, a town, the one sight that everybody knows the place by.

import { Rng } from '../../../../maths/numbers.ts';
import { baked, type Picture } from '../../../baked.ts';
import { rgba } from '../../../colors.ts';
import { assetUrl, lazyImage } from '../../../images.ts';
import type { Context } from '../../../view.ts';
import { cam, horizonRow } from '../camera.ts';
import { mundo } from '../world.ts';
import { drawAround } from './sky.ts';

/** Share of the air's own colour in what is so far away: on a clear day, and through clouds and rain. */
const AIR = { clear: 0.12, thick: 0.5 };
/** Villages that one sees at night, windows in each, and how wide a village is. */
const VILLAGES = { n: 17, windows: 70, wide: 0.03 };
/** Darker than the night itself, so that they stand out. */
const DARK = 'rgba(14,16,44,0.55)';

export const skylineOf = (track: string): string => `visao/horizonte_${track}`;

export function skyline(g: Context): void {
  const image = lazyImage(assetUrl(`${skylineOf(mundo.track.def.id)}.webp`));
  if (image) drawAround(g, 'skyline', inWeather(image), cam.W, horizonRow());
}

function inWeather(image: HTMLImageElement): Picture {
  const clima = cam.R?.cena?.clima;
  const air = mundo.ceu[1];
  const { naturalWidth: w, naturalHeight: h } = image;
  return baked('skyline in its weather', w, h, (b) => {
    b.drawImage(image, 0, 0);
    // Only where something stands.
    b.globalCompositeOperation = 'source-atop';
    b.fillStyle = rgba(air, clima && clima.nome !== 'sol' ? AIR.thick : AIR.clear);
    b.fillRect(0, 0, w, h);
    if (!clima?.noite) return;
    b.fillStyle = DARK;
    b.fillRect(0, 0, w, h);
    lightWindows(b, w, h);
  }, `${image.src} ${air} ${clima?.nome} ${clima?.noite}`);
}

/** Thick in the middle of a village and near the ground. */
function lightWindows(b: Context, w: number, h: number): void {
  const dice = new Rng(VILLAGES.n);
  const any = (): number => dice.next();
  const degree = w / 180;
  for (let village = 0; village < VILLAGES.n; village++) {
    // The first is the town around the sight, which stands in the middle of the picture.
    const [middle, size] = village === 0 ? [0.53, 2.2] : [any(), 0.4 + any()];
    for (let i = 0; i < VILLAGES.windows * size; i++) {
      const x = middle + VILLAGES.wide * size * (any() + any() + any() - 1.5);
      b.fillStyle = any() < 0.2 ? '#FFF6DC' : '#FFC66E';
      b.fillRect(Math.round(x * w), Math.round(h - 3 - degree * 3.4 * Math.max(1, size) * any() ** 3), 3, 3);
    }
  }
}
