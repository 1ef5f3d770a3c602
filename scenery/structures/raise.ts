// Makes room in the stands for a crowd that is drawn larger than life.

import type { AdBoard } from '../boards/place.ts';
import { boardRect, flatRect } from '../boards/plan.ts';
import { placeFlags, type SceneFlag } from '../people/flags.ts';
import { cross } from '../plane.ts';
import type { Grandstand } from './piece.ts';

/** Metres: the least and the most that a raised stand is high, and from which height on it has a roof. */
const HIGH = { least: 9, most: 13, roofed: 10 };

interface Stands {
  arqs: readonly Grandstand[];
  anuncios: readonly AdBoard[];
  bandeiras: SceneFlag[];
}

/** Stands that show their seats grow, unless they would then hide a board. */
export function raiseStands(scene: Stands): void {
  const boards = scene.anuncios.filter(({ _ok }) => _ok).map(boardRect);
  for (const stand of scene.arqs) {
    const { prof, poly, costas } = stand;
    const h = costas ? stand.h : Math.min(HIGH.most, Math.max(1.6 * stand.h, HIGH.least));
    const rect = flatRect(poly, h, 0);
    if (h > stand.h && boards.some((board) => cross(rect, board))) continue;
    const roofed = h >= HIGH.roofed;
    Object.assign(stand, { h, y1: 0.78 * h, fileiras: Math.max(4, Math.floor((prof * (roofed ? 0.62 : 0.95)) / 0.95)) });
    if (roofed) stand.tetoDe = 0.55 * prof;
  }
  scene.bandeiras = placeFlags(scene);
}
