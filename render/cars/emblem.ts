// The badge at a car's tail.

import { lazyData } from '../data-file.ts';
import { assetUrl, lazyImage } from '../images.ts';
import type { Context } from '../view.ts';
import { artKey } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import type { PoseSprite } from './pose.ts';

interface EmblemDef {
  /** Size in picture pixels at full width, and the point of it that is placed. */
  tpl: [w: number, h: number];
  c: [x: number, y: number];
  /** For each pose that shows the tail: where that point goes, and how much the badge is narrowed. */
  poses: Record<string, [x: number, y: number, sx: number, sy: number] | undefined>;
}

/** Screen pixels below which a badge is not worth painting. */
const NARROWEST = 1.5;

export const emblemTable = lazyData<Record<string, EmblemDef | undefined>>('cars/emblemas.json');

/** Called inside the body's transform, after the wheels. */
export function emblema2d(g: Context, car: DrawnCar, spr: PoseSprite, sc: number, contact: number): void {
  const key = artKey(car);
  const def = emblemTable()?.[key];
  const place = def?.poses[spr.idx];
  if (!def || !place) return;
  const image = lazyImage(assetUrl(`cars/emblema-${key}.webp`));
  const [x, y, sx, sy] = place;
  const { f, im } = spr;
  const scale = (f.w * sc) / (im.naturalWidth || f.w);
  const [w, h] = def.tpl;
  if (!image || w * sx * scale < NARROWEST) return;
  const left = (x - def.c[0] * sx) * scale - f.ax * sc;
  const top = (y - def.c[1] * sy) * scale - contact * sc;
  g.drawImage(image, left, top, w * sx * scale, h * sy * scale);
}
