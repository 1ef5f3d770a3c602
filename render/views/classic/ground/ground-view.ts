// What the painters of the ground see beside the frame itself.

import type { Scenery } from '../../../scenery.ts';
import type { GroundPoint, View } from '../../../view.ts';
import type { CityGrid } from '../city/plan.ts';
import type { RoadStrip } from './strips.ts';

/** A stack of tyres along the road. */
export interface CityTyre extends GroundPoint {
  /** Lit in the colour of the track. */
  hot: boolean;
}

export interface GroundView extends View {
  readonly cena: Scenery | null;
  readonly strips: readonly RoadStrip[];
  readonly tyres: readonly CityTyre[];
  readonly cityGrid: CityGrid | null;
  /** True while a ground tile is painted: what moves or glows stays out of it. */
  readonly _assando: boolean;
}
