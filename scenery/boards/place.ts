// Where the boards stand: text boards on the wall, ad boards in the open ground behind it.

import type { GroundPoint } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';
import type { AdBrand } from './brands.ts';

export interface TextBoard {
  p: [GroundPoint, GroundPoint];
  texto: string;
  cor: string;
  /** White text on the colour instead of the colour on a light face. */
  inv: boolean;
  caixa: ScreenBox;
  /** Whether it may be shown; known once it has been painted. */
  _ok?: boolean;
}

export interface AdBoard {
  cx: number;
  cz: number;
  w: number;
  /** Unit vector along the board. */
  ex: number;
  ez: number;
  /** Heights of the face's lower and upper edge. */
  y0: number;
  y1: number;
  a: GroundPoint;
  b: GroundPoint;
  tipo: 'M' | 'L' | 'XL';
  m: AdBrand;
  caixa: ScreenBox;
  /** Address of a sponsor's picture. */
  patro?: string;
  previa?: boolean;
  _ok?: boolean;
}

export function placeTextBoards(_scene: Cenario): TextBoard[] {
  return [];
}

export function placeAdBoards(_scene: Cenario): AdBoard[] {
  return [];
}

/** Moves the featured brand's large board to the other side of the track. */
export function moveFeaturedBoard(_scene: Cenario): void {}

/** Takes out the trees that would hide a board. */
export function clearTreesOfBoards(_scene: Cenario): void {}
