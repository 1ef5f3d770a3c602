// The renderer as the scenery uses it.

import type { GroundPoint, View } from '../render/view.ts';

export interface SceneView extends View {
  /** Level of the performance governor, 0 to 4. */
  readonly lod: number;
  /** Pins the camera on a place of the ground. */
  foco: GroundPoint | null;
  billboards: unknown[];
  /** Forgets every painted ground tile. */
  invalidaChao(): void;
}
