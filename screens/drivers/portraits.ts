// The cats' portrait cards: the painted picture, or a drawn cat until it comes.
import { content } from '../../content/content.ts';
import type { DriverDef } from '../../content/drivers.ts';
import { rgba } from '../../render/colors.ts';
import { assetUrl } from '../../render/images.ts';
import { cutSheet } from '../../render/sheet.ts';
import { inTurn } from '../../ui/load-order.ts';
import { CARD, drawCrown, drawVectorPortrait, fade, frame } from './vector-portrait.ts';

/** All portraits come in one file, side by side in the order of the drivers. As art/sheets.py packs them. */
const FILE = 'drivers/cards.webp';
const SIZE = { w: 380, h: 500 };
/** Share of the height that does not fit which is cut off above: the face stays, the chest goes. */
const CUT_ABOVE = 0.18;

const portraits = new Map<string, ImageBitmap>();
let coming: Promise<void> | null = null;
let portraitRepaint = (): void => {};

/** Asked for early, so that they are there when the first screen wants them. A line that fails is tried again. */
export function preloadPortraits(): Promise<void> {
  const cells = content.DRIVERS.map((_, i) => [i * SIZE.w, 0, SIZE.w, SIZE.h] as const);
  return (coming ??= inTurn('s-garage', () => cutSheet(assetUrl(FILE), cells)).then(
    (pictures) => {
      pictures.forEach((picture, i) => portraits.set(content.DRIVERS[i]!.id, picture));
      portraitRepaint();
    },
    () => void (coming = null),
  ));
}

/** A portrait by itself, empty until it arrives. */
export function plainPortrait(id: string): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIZE.w, height: SIZE.h });
  void preloadPortraits().then(() => portraits.has(id) && canvas.getContext('2d')!.drawImage(portraits.get(id)!, 0, 0));
  return canvas;
}

/** Runs when the portraits arrive; the last one set counts. */
export function onPortrait(repaint: () => void): void {
  portraitRepaint = repaint;
}

export function drawPortrait(canvas: HTMLCanvasElement, driver: DriverDef): void {
  const density = 2;
  canvas.width = CARD.w * density;
  canvas.height = CARD.h * density;
  canvas.style.width = '100%';
  canvas.style.height = 'auto';
  const g = canvas.getContext('2d')!;
  g.scale(density, density);
  void preloadPortraits();
  const portrait = portraits.get(driver.id);
  if (portrait) drawPicture(g, portrait, driver);
  else drawVectorPortrait(g, driver);
}

/** Graded in the driver's colour, so that six pictures read as one set. */
function drawPicture(g: CanvasRenderingContext2D, image: ImageBitmap, { color, crown }: DriverDef): void {
  const { w, h } = CARD;
  const layer = (fill: string | CanvasGradient, top = 0, height = h): void => {
    g.fillStyle = fill;
    g.fillRect(0, top, w, height);
  };
  layer('#08060F');
  const scale = Math.max(w / image.width, h / image.height);
  const wide = image.width * scale;
  const high = image.height * scale;
  g.drawImage(image, (w - wide) / 2, CUT_ABOVE * (h - high), wide, high);
  g.globalCompositeOperation = 'soft-light';
  layer(rgba(color, 0.4));
  g.globalCompositeOperation = 'source-over';
  layer(fade(g, [0, 0.55 * h, 0, h], 'rgba(12,10,22,0)', 'rgba(12,10,22,0.92)'), 0.55 * h, 0.45 * h);
  const vignette = g.createRadialGradient(w / 2, 0.42 * h, 0.28 * w, w / 2, 0.45 * h, 0.86 * w);
  vignette.addColorStop(0, 'rgba(0,0,0,0)');
  vignette.addColorStop(1, 'rgba(0,0,0,0.55)');
  layer(vignette);
  layer(fade(g, [0, 0, 0, 0.3 * h], rgba(color, 0.3), rgba(color, 0)), 0, 0.3 * h);
  frame(g, 1, 2, rgba(color, 0.85));
  frame(g, 3, 4, rgba(color, 0.25));
  if (crown) drawCrown(g, w - 22, 16);
}
