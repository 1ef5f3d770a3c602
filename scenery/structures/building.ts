// One column of a building.

import type { Context } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';
import type { Grandstand, ScenePiece } from './build.ts';

export function desenhaPeca(scene: Cenario, g: Context, piece: ScenePiece): void {
  if (piece.o.tipo === 'arq') scene.desenhaArqPeca(g, piece as ScenePiece & { o: Grandstand });
}
