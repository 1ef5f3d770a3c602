// One column of a grandstand.

import type { Context, GroundPoint } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';
import type { Grandstand, ScenePiece } from './build.ts';

export function desenhaArqPeca(_scene: Cenario, _g: Context, _piece: ScenePiece & { o: Grandstand }): void {}

/** Height of the seats over the stand's base at a ground point. */
export function alturaArq(stand: Grandstand, x: number, z: number): number {
  const back = (x - stand.F0.x) * stand.Dv.x + (z - stand.F0.z) * stand.Dv.z;
  return stand.y0 + (stand.y1 - stand.y0) * Math.min(1, Math.max(0, back / stand.prof));
}

/** The part of a polygon that lies at least `d0` metres behind the front. */
export function cortaProf(polygon: readonly GroundPoint[], _stand: Grandstand, _d0: number): GroundPoint[] {
  return [...polygon];
}
