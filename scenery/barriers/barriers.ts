// The barrier layer of a ground tile: fences, guard-rails, tyres, walls, and the boards before them.

import type { Context } from '../../render/view.ts';
import { paintBoards } from '../boards/paint.ts';
import { dentro, type ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';
import type { BySide } from '../track/analysis.ts';
import type { BarrierLine, BarrierPiece } from './lines.ts';
import { paintFence, paintGroundShade, paintRails, paintTyres } from './looks.ts';
import { paintWalls } from './walls.ts';

export function barreiras(scene: Cenario, g: Context): void {
  const window = scene.janela();
  if (scene.bTrilho) {
    scene.bordasDesenha(g, window);
  } else {
    scene.cercaContinua(g, window);
    scene.trilhoContinuo(g, window);
  }
  paintWalls(scene, g, window);
  paintBoards(scene, g, window);
}

/** From the farthest to the nearest, each covering only what stands behind it. */
export function bordasDesenha(scene: Cenario, g: Context, window: ScreenBox): void {
  const { R, clima, bTrilho, bCerca, bPneus } = scene;
  if (!bTrilho || !bCerca || !bPneus) return;
  const rails = piecesIn(bTrilho, window).filter((piece) => !piece.pit);
  paintGroundShade(R, g, rails, 0.82, clima.sombra);
  paintFence(scene, g, piecesIn(bCerca, window).filter((piece) => piece.far));
  paintRails(R, g, rails.filter((piece) => piece.far), false);
  bPneus
    .filter((stack) => dentro(stack.caixa, window))
    .map((stack) => ({ stack, y: R.toScreen(stack.x, 0, stack.z).y }))
    .sort((a, b) => a.y - b.y)
    .forEach(({ stack }) => paintTyres(R, g, stack, stack.k % 2 === 1));
  paintRails(R, g, rails.filter((piece) => !piece.far), true);
}

function piecesIn(lines: BySide<BarrierLine[]>, window: ScreenBox): BarrierPiece[] {
  return [...lines[-1], ...lines[1]]
    .flatMap((line) => line.groups)
    .filter((group) => dentro(group.caixa, window))
    .flatMap((group) => group.pieces)
    .filter((piece) => dentro(piece.caixa, window));
}
