// Where the trees of a circuit stand, and their shadows.

import type { ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';

export interface SceneTree {
  x: number;
  z: number;
  /** Scale. */
  e: number;
  /** Index in `arvTipos`. */
  tipo: number;
  /** Sway, in radians. */
  fase: number;
  d: number;
}

/** In the order of the trees. */
export interface TreeShadow {
  x: number;
  z: number;
  /** Metres. */
  r: number;
  caixa: ScreenBox;
}

export function placeTrees(_scene: Cenario): { arvores: SceneTree[]; sombrasArv: TreeShadow[] } {
  return { arvores: [], sombrasArv: [] };
}
