// The wheels of cars that drive: blurred ones, over the sharp ones in their pictures from eye level.

import { lazyData } from '../../../data-file.ts';
import { assetUrl, imageSettled, lazyImage, letGo } from '../../../images.ts';
import type { Context } from '../../../view.ts';

/** Against the cars' pictures, as art/cars/turning.py packs them: what is blurred needs few pixels. */
export const SIZE = 0.6;

/** Place and size in the sheet, and place on the car's picture. */
type Face = readonly [x: number, y: number, w: number, h: number, left: number, top: number];
const faces = lazyData<Record<string, Record<number, readonly Face[]> | undefined>>('cars/turning.json');

const sheetOf = (key: string): string => assetUrl(`cars/${key}_turning.webp`);

/** Asks for a car's; done when they have come or won't. */
export const loadTurning = async (key: string): Promise<void> => void (await Promise.all([faces.settled(), imageSettled(sheetOf(key))]));

/** Gives up all but those of some cars. */
export const keepTurning = (keys: readonly string[]): void => void letGo(new RegExp(`cars/(?!(${keys.join('|')})_)\\w+_turning`));

/** Paints a pose's, as strong as they are blurred, where one pixel of the car's picture is one unit. */
export function turningWheels(g: Context, key: string, pose: number, blur: number): void {
  const wheels = blur > 0 && faces()?.[key]?.[pose];
  const sheet = wheels && lazyImage(sheetOf(key));
  if (!sheet) return;
  g.globalAlpha *= blur;
  for (const [x, y, w, h, left, top] of wheels) g.drawImage(sheet, x, y, w, h, left, top, w / SIZE, h / SIZE);
}
