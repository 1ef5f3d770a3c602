// The sky round the horizon, and the flat ground below it.

import { baked, type Picture } from '../../../baked.ts';
import { rgba } from '../../../colors.ts';
import { lazyData } from '../../../data-file.ts';
import { assetUrl, lazyImage } from '../../../images.ts';
import type { Scenery } from '../../../scenery.ts';
import { drawsInSoftware } from '../../../software.ts';
import type { Context } from '../../../view.ts';
import { cam, horizonRow } from '../camera.ts';
import { heightOf, widthOf, type Photo } from '../warp.ts';
import { mundo } from '../world.ts';
import { SNOW, snows } from './weather.ts';

/** Panoramas by weather, by day and at night. */
const SKIES: Record<string, readonly [day: string, night: string] | undefined> = {
  sol: ['limpo', 'noite'],
  nublado: ['nublado', 'chuva_noite'],
  garoa: ['nublado', 'chuva_noite'],
  chuva: ['chuva', 'chuva_noite'],
  neve: ['neve', 'chuva_noite'],
  tempestade: ['tempestade', 'tempestade_noite'],
};
/** Shares of a panorama that the clouds drift in a second: always, and in a full wind. */
const DRIFT = { still: 0.00096, wind: 0.0016 };
/** Share of the frame's height in which haze hides where the ground begins. */
const HAZE = 0.12;

/** Colours of each panorama at its top and at the horizon. */
const colors = lazyData<Record<string, [string, string] | undefined>>('visao/ceu.json');

/** The name of the panorama over a scenery. */
export function ceuDe(cena: Pick<Scenery, 'clima'> | null): string {
  const clima = cena?.clima;
  const [day, night] = SKIES[clima?.nome ?? 'sol'] ?? SKIES['sol']!;
  return clima?.noite ? night : day;
}

export function desenhaCeu(g: Context, W: number, H: number, cena: Scenery | null): void {
  const row = horizonRow();
  const name = ceuDe(cena);
  const panorama = lazyImage(assetUrl(`visao/ceu_${name}.webp`));
  const own = colors()?.[name];
  if (panorama && own) mundo.ceu = own;
  const [top, low] = mundo.ceu;

  // Whole pixels, so that finished pictures are only copied.
  const line = Math.round(row);
  if (row > 0) {
    g.fillStyle = top;
    if (line > H) g.fillRect(0, 0, W, line - H);
    fadeAt(g, 'air', line - H, W, H, top, low);
    if (panorama) drawPanorama(g, panorama, W, row, cena?.vento);
  }
  if (line >= H) return;
  g.fillStyle = snows() ? SNOW : mundo.solo;
  g.fillRect(0, Math.max(0, line), W, H);
  fadeAt(g, 'haze', line, W, Math.ceil(HAZE * H), low, rgba(low, 0));
}

/** Fades from one colour to another, from a row on. The frame's own copy is kept; mirrors come in other sizes. */
function fadeAt(g: Context, name: string, y: number, W: number, H: number, from: string, to: string): void {
  const paint = (b: Context): void => fade(b, W, H, from, to);
  // Only without a graphics card is a copy by whole pixels the faster one.
  if (!cam.espelho) g.drawImage(baked(name, drawsInSoftware() ? W : 1, H, paint, mundo.ceu), 0, y, W, H);
  else {
    g.translate(0, y);
    paint(g);
    g.translate(0, -y);
  }
}

function fade(g: Context, W: number, H: number, from: string, to: string): void {
  const colors = g.createLinearGradient(0, 0, 0, H);
  colors.addColorStop(0, from);
  colors.addColorStop(1, to);
  g.fillStyle = colors;
  g.fillRect(0, 0, W, H);
}

/** Half a turn of clouds, which drift. */
function drawPanorama(g: Context, image: HTMLImageElement, W: number, row: number, wind: Scenery['vento'] | undefined): void {
  const blown = wind ? Math.abs(wind.x - wind.z) : 0.3;
  drawAround(g, 'panorama', image, W, row + 2, cam.tempo * (DRIFT.still + DRIFT.wind * blown));
}

/** Lays a picture of half a turn around the camera, moved on as fast as the ground turns. `foot` is the row of its lower edge. */
export function drawAround(g: Context, name: string, image: Photo, W: number, foot: number, moved = 0): void {
  const size = Math.PI * cam.F;
  const picture = drawsInSoftware() && !cam.espelho ? ownSize(name, image, size) : image;
  const w = picture === image ? size : picture.width;
  const h = (w * heightOf(image)) / widthOf(image);
  const turned = cam.yaw / Math.PI + moved;
  const first = -(((turned % 1) + 1) % 1) * w;
  // By whole pixels, and one more than needed, so that no seam shows.
  for (let x = first; x < W; x += w) {
    if (picture === image) g.drawImage(image, Math.floor(x), foot - h, Math.ceil(w + 1), h);
    else g.drawImage(picture, Math.floor(x), Math.round(foot - h));
  }
}

/** Where every pixel costs, what is far off doesn't grow with the speed of the car: a copy that is not stretched takes a tenth. */
function ownSize(name: string, image: Photo, size: number): Picture {
  if (Math.abs(size / drawnAt - 1) > SAME) drawnAt = size;
  const w = Math.round(drawnAt);
  const h = Math.round((w * heightOf(image)) / widthOf(image));
  return baked(name, w, h, (b) => b.drawImage(image, 0, 0, w, h), image);
}

let drawnAt = 1;
/** Share by which a view's focal length changes with speed, at most. */
const SAME = 0.17;
