// One row of people.

import type { Context, Point } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';

/** People from one screen point to another that lie `metros` apart; `fase` and `t0` choose who sits there. */
export function fileiraPovo(
  _scene: Cenario,
  _g: Context,
  _s0: Point,
  _s1: Point,
  _metros: number,
  _quadro: number,
  _costas: boolean,
  _fase: number,
  _t0: number,
  _pula: number,
): void {}
