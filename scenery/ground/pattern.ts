// A texture laid on the ground.

import type { Picture } from '../../render/baked.ts';
import { groundOrigin } from '../../render/projection.ts';
import type { Context, View } from '../../render/view.ts';

/** Pixels of a texture for each metre at scale 1. */
const DENSITY = 30;

/** The texture as a fill that lies still in the world, so that it runs on from tile to tile. */
export function padrao(view: View, g: Context, tex: Picture, escala = 1): CanvasPattern | null {
  const pattern = g.createPattern(tex, 'repeat');
  if (!pattern) return null;
  const k = (escala * view.ppm) / DENSITY;
  const { x, y } = groundOrigin(view);
  pattern.setTransform(new DOMMatrix([k, 0, 0, k, x, y]));
  return pattern;
}
