// The barrier layer of a ground tile: fences, guard-rails, tyres, walls, and the boards before them.

import type { Context } from '../../render/view.ts';
import { paintBoards, type BoardScene } from '../boards/paint.ts';
import { dentro, janela, type ScreenBox } from '../plane.ts';
import type { BySide } from '../track/analysis.ts';
import { cercaContinua, trilhoContinuo } from './fallback.ts';
import type { BarrierLine, BarrierLines, BarrierPiece } from './lines.ts';
import { paintFence, paintGroundShade, paintRails, paintTyres } from './looks.ts';
import { paintWalls, type WalledRoad } from './walls.ts';

type BarrierScene = WalledRoad & BoardScene & Partial<BarrierLines>;

export function barreiras(scene: BarrierScene, g: Context): void {
  const window = janela(scene);
  if (scene.bTrilho) {
    bordasDesenha(scene, g, window);
  } else {
    cercaContinua(scene, g, window);
    trilhoContinuo(scene, g, window);
  }
  paintWalls(scene, g, window);
  paintBoards(scene, g, window);
}

/** From the farthest to the nearest, each covering only what stands behind it. */
export function bordasDesenha(scene: BarrierScene, g: Context, window: ScreenBox): void {
  const { R, clima, bTrilho, bCerca, bPneus } = scene;
  if (!bTrilho || !bCerca || !bPneus) return;
  const rails = piecesIn(bTrilho, window).filter((piece) => !piece.pit);
  paintGroundShade(R, g, rails, 0.82, clima.sombra);
  paintFence(scene.R, g, piecesIn(bCerca, window).filter((piece) => piece.far));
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
