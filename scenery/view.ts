// The renderer as the scenery uses it.

import type { Explosion } from '../render/effects/stage.ts';
import type { GroundPoint, View } from '../render/view.ts';

export interface SceneView extends View {
  /** Level of the performance governor, 0 to 4. */
  readonly lod: number;
  /** Pins the camera on a place of the ground. */
  foco: GroundPoint | null;
  billboards: unknown[];
  readonly explosoes: readonly Explosion[];
  /** The scenery itself and its terrain, as the renderer keeps them. */
  cena: unknown;
  relevo: unknown;
  camH: number;
  buildCity(): void;
  /** Forgets every painted ground tile. */
  invalidaChao(): void;
  repaintGround(): void;
}
