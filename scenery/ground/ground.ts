// The lowest layer of a ground tile: grass, woods, water, streets, shadows.

import type { Context } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';

export function chao(_scene: Cenario, g: Context): void {
  g.fillStyle = _scene.padrao(g, _scene.tex.grama, 1.2) ?? '#5E8A3A';
  g.fillRect(0, 0, _scene.R.W, _scene.R.H);
}

/** Light and shade of the relief. */
export function sombreado(_scene: Cenario, _g: Context, _j: ScreenBox): void {}
