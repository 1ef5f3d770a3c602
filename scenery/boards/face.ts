// The faces of the boards, and the boards themselves.

import type { Context, Point } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';
import type { AdBrand } from './brands.ts';
import type { AdBoard } from './place.ts';

export function emblema(_g: Context, _shape: AdBrand['emb'], _x: number, _y: number, _r: number, _brand: AdBrand): void {}

/** An ad board's face between four screen points, from the lower left one on; `ppm` sizes its frame. */
export function pintaFace(
  _scene: Cenario,
  _g: Context,
  _board: AdBoard,
  _z0: Point,
  _z1: Point,
  _z2: Point,
  _z3: Point,
  _ppm: number,
): void {}

/** Every board in the window: the texts on the wall, then the ads. */
export function paintBoards(_scene: Cenario, _g: Context, _j: ScreenBox): void {}
