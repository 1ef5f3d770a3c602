// One car on a turntable, for the screens on which a player looks at it outside the race.

import type { CarLook } from '../../content/drivers.ts';
import type { CarConfig } from '../../sim/cars.ts';
import { ISO_Y } from '../projection.ts';
import { withState, type Context } from '../view.ts';
import { contactRow, pictureAt, SPRITE_KEY, SPRITES } from './art.ts';
import { meshFor } from './mesh.ts';
import { drawnSize } from './on-car.ts';
import { ART_SLOPE, spriteFor, type PoseSprite } from './pose.ts';
import { drawShade } from './shadow.ts';
import { nitido } from './sharpen.ts';
import { paintShowroomMesh } from './showroom-mesh.ts';
import { paintStage, SLAB, type Camera } from './showroom-stage.ts';
import { TUNE } from './tune.ts';

export interface ShowroomOptions {
  /** Gives the surface the element's own size at the screen's resolution. */
  fit?: boolean;
  /** Page pixels, for an element without a size or a surface that doesn't take it. */
  w?: number;
  h?: number;
  /** Scale of the interface. */
  k?: number;
  /** Height of the ground line, and length of the car, as shares of the surface. */
  base?: number;
  carro?: number;
  /** Leaves out all but the car and its shade, and the sharpening of its picture. */
  semPalco?: boolean;
  semNitidez?: boolean;
  /** Strength of the sharpening. */
  nitidez?: number;
}

/** Replaces all that is on the canvas by the car as it stands at a heading. */
export function drawShowroom(canvas: HTMLCanvasElement, cfg: CarConfig, look: CarLook, yaw: number, opts: ShowroomOptions = {}): void {
  const { width, height, ratio } = sizeOf(canvas, opts);
  const g = canvas.getContext('2d')!;
  g.setTransform(ratio, 0, 0, ratio, 0, 0);
  g.clearRect(0, 0, width, height);
  const spr = spriteFor(SPRITE_KEY[cfg.id] ?? '', yaw);
  const camera = spr ? artCamera(width, height, cfg, spr, opts) : meshCamera(width, height, opts);
  if (!opts.semPalco) paintStage(g, camera, look.neon, yaw, opts.fit === true);
  if (spr) paintArt(g, camera, cfg, spr, ratio, opts);
  else paintShowroomMesh(g, camera, meshFor({ cfg, look, color: look.body }), yaw);
}

/** Page pixels of the surface and how many pixels each has. Sizes the canvas where it isn't yet. */
function sizeOf(canvas: HTMLCanvasElement, { fit, w = 250, h = 132, k = 1 }: ShowroomOptions): { width: number; height: number; ratio: number } {
  const device = devicePixelRatio || 1;
  const ratio = fit ? Math.min(3, device * k) : Math.min(2, device);
  const width = (fit && canvas.clientWidth) || w;
  const height = (fit && canvas.clientHeight) || h;
  const [across, down] = [Math.round(width * ratio), Math.round(height * ratio)];
  if (canvas.width !== across || canvas.height !== down) {
    canvas.width = across;
    canvas.height = down;
  }
  if (!fit) Object.assign(canvas.style, { width: '100%', height: 'auto' });
  return { width, height, ratio };
}

function meshCamera(width: number, height: number, { fit, base = 0.72 }: ShowroomOptions): Camera {
  return { width, height, x: width / 2, y: height * (fit ? base : 0.62), ppm: width / (fit ? 9.2 : 14), ky: 0.24, radius: 3.1 };
}

/** As large as asked, but so that the platform and the car's tallest pose fit. */
function artCamera(width: number, height: number, cfg: CarConfig, spr: PoseSprite, opts: ShowroomOptions): Camera {
  const { fit, base = 0.72, carro = fit ? 0.43 : 0.4 } = opts;
  const length = 2 * drawnSize({ cfg }).L;
  const ground = height * (fit ? base : 0.62);
  const tallest = highestContact(SPRITE_KEY[cfg.id]!) * TUNE.profileLift;
  const camera: Camera = {
    width,
    height,
    x: width / 2,
    y: ground,
    ppm: (Math.min(width, 1.9 * height) * carro) / (length * Math.SQRT2),
    ky: ART_SLOPE,
    radius: 0.8 * length,
  };
  for (let pass = 0; pass < 3; pass++) {
    const { ppm, ky, radius } = camera;
    camera.y = Math.min(ground, 0.96 * height - radius * ppm * Math.SQRT2 * ky - SLAB * ppm);
    const room = (camera.y - 0.06 * height) / (tallest * artScale(ppm, cfg, spr));
    if (room >= 1) break;
    camera.ppm *= room;
  }
  return camera;
}

/** Page pixels for each pixel of the car's picture. */
const artScale = (ppm: number, cfg: CarConfig, { maxW }: PoseSprite): number =>
  (ppm * 2 * drawnSize({ cfg }).L * Math.SQRT2) / maxW;

const highest = new Map<string, number>();

/** The largest height of a car's poses above the road, in picture pixels. */
function highestContact(key: string): number {
  let row = highest.get(key);
  if (!row) {
    row = Math.max(1, ...SPRITES.atlas![key]!.frames.map((frame) => (frame ? contactRow(frame) : 0)));
    highest.set(key, row);
  }
  return row;
}

function paintArt(g: Context, { x, y, ppm }: Camera, cfg: CarConfig, spr: PoseSprite, ratio: number, opts: ShowroomOptions): void {
  const { f, head } = spr;
  const profile = 1 + (TUNE.profileLift - 1) * Math.sin((head * Math.PI) / 180) ** 2;
  const s = artScale(ppm, cfg, spr) * (f.k || 1) * profile;
  const drop = f.apy ?? 0;
  const sharp = opts.fit && !opts.semNitidez ? nitido(spr, s * ratio, opts.nitidez) : null;
  withState(g, () => {
    g.imageSmoothingQuality = 'medium';
    g.translate(x, y + (drop * s * ART_SLOPE) / ISO_Y);
    g.scale(s, s);
    drawShade(g, spr, cfg, drop);
    g.drawImage(sharp ?? pictureAt(spr.im, s * ratio), -f.ax, -contactRow(f), f.w, f.h);
  });
}
