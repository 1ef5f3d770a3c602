// The pictures of the live sprites: which files a race needs, and one sprite on the screen with its feet on a point.

import { assetUrl, imageSettled, lazyImage, letGo } from '../../render/images.ts';
import type { Context } from '../../render/view.ts';
import { inTurn } from '../../ui/load-order.ts';
import type { Reach } from './kept.ts';
import { sheets } from './sheets.ts';

interface Atlas {
  url: string;
  /** 1 in full size, 0.5 in half size. */
  k: number;
  picture: CanvasImageSource | null;
}

/** Lines of the frame up to which crowds look no better in full size. */
const SHARP = 1300;
/** Scale below which the half-size picture serves: reading the large one only to shrink it costs most of the drawing. */
const SMALL = 0.55;

/** By group: the picture of this race, and the small one beside a large one. */
const atlases = new Map<string, Atlas>();
const smaller = new Map<string, Atlas>();

/** Starts loading what a race in a city needs; `arrived` hears of every picture of a crowd. */
export function carrega(half: boolean, cid: string, lines: number, arrived: () => void): void {
  for (const [group, { img, lod1 }] of Object.entries(sheets.table)) {
    const isCrowd = group.startsWith('povo_');
    if (isCrowd && group !== `povo_${cid}` && group !== 'povo_bn') {
      // The crowds of one city are enough to keep.
      atlases.delete(group);
      smaller.delete(group);
      continue;
    }
    const k = half || (isCrowd && lines <= SHARP) ? 0.5 : 1;
    if (atlases.get(group)?.k === k) continue;
    const put = (to: Map<string, Atlas>, file: string, size: number, failed?: () => void): void => {
      const atlas = { url: assetUrl(file.replace('assets/', '')), k: size, picture: null };
      to.set(group, atlas);
      void load(atlas).then(() => {
        if (!atlas.picture) failed?.();
        else if (isCrowd) arrived();
      });
    };
    if (k < 1) {
      put(atlases, lod1, k);
    } else {
      put(atlases, img, 1, () => put(atlases, lod1, 0.5));
      put(smaller, lod1, 0.5);
    }
  }
}

/** A bitmap stays decoded, so that no frame has to wait for it. */
async function load(atlas: Atlas): Promise<void> {
  await inTurn('grid', () => imageSettled(atlas.url));
  const image = lazyImage(atlas.url);
  if (!image) return;
  atlas.picture = typeof createImageBitmap === 'function' ? await createImageBitmap(image).catch(() => image) : image;
  if (atlas.picture !== image) letGo(atlas.url);
}

export function pronto(name: string): boolean {
  return Boolean(atlases.get(sheets.groupOf(name) ?? '')?.picture);
}

/** Where a sprite comes from when it is drawn at a scale of its full size; null until its picture is there. */
export function sourceOf(name: string, scale: number): { picture: CanvasImageSource; k: number } | null {
  const group = sheets.groupOf(name) ?? '';
  const atlas = atlases.get(group);
  if (!atlas?.picture) return null;
  const small = atlas.k === 1 && scale < SMALL ? smaller.get(group) : undefined;
  const { picture, k } = small?.picture ? small : atlas;
  return { picture: picture!, k };
}

/**
 * Draws a sprite `hpx` pixels high, feet on (x, y); false when it can't yet. `pe` is the share of its height
 * at which the middle of its footprint lies.
 */
export function spr(g: Context, name: string, x: number, y: number, hpx: number, flip = false, pe = 0): boolean {
  const sprite = sheets.info(name);
  if (!sprite) return false;
  const [sx, sy, w, h, footX, footY] = sprite;
  const scale = hpx / footY;
  const source = sourceOf(name, scale);
  if (!source) return false;
  const { picture, k } = source;
  const top = y - (footY - pe * h) * scale;
  if (!flip) {
    g.drawImage(picture, sx * k, sy * k, w * k, h * k, x - footX * scale, top, w * scale, h * scale);
    return true;
  }
  g.save();
  g.translate(x, top);
  g.scale(-1, 1);
  g.drawImage(picture, sx * k, sy * k, w * k, h * k, -footX * scale, 0, w * scale, h * scale);
  g.restore();
  return true;
}

/** How far a sprite drawn by `spr` goes from its point. */
export function reachOf(name: string, hpx: number, flip: boolean, pe = 0): Reach {
  const [, , w, h, footX, footY] = sheets.info(name) ?? [0, 0, 0, 0, 0, 1];
  const scale = hpx / footY;
  const [before, after] = [footX * scale, (w - footX) * scale];
  const up = (footY - pe * h) * scale;
  return { left: flip ? after : before, right: flip ? before : after, up, down: h * scale - up };
}
