// Reads what has been painted. Browsers that hide their device answer with noise, and whoever painted with that would paint stripes.

import { surface } from './baked.ts';
import type { Context } from './view.ts';

/** A colour, and by how much each of its channels may come back changed: some browsers alter a shade or two, which does no harm. */
const PAINTED = [64, 128, 192];
const FAR_OFF = 24;
const SIDE = 16;

let honest: boolean | undefined;

/** Whether what is read is what was painted; of files made from a surface, too. */
export const canReadPixels = (): boolean => (honest ??= answersHonestly());

function answersHonestly(): boolean {
  const g = surface(SIDE, SIDE).getContext('2d', { willReadFrequently: true })!;
  g.fillStyle = `rgb(${PAINTED.join()})`;
  g.fillRect(0, 0, SIDE, SIDE);
  try {
    const { data } = g.getImageData(0, 0, SIDE, SIDE);
    return data.every((value, i) => Math.abs(value - (PAINTED[i % 4] ?? 255)) < FAR_OFF);
  } catch {
    return false;
  }
}

/** The pixels of a surface from its top left corner on, or null where the browser keeps them to itself. */
export function pixelsOf(g: Context, w: number, h: number): ImageData | null {
  try {
    return canReadPixels() ? g.getImageData(0, 0, w, h) : null;
  } catch {
    return null;
  }
}
