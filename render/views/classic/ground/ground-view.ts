// What the painters of the ground see beside the frame itself.

import type { Scenery } from '../../../scenery.ts';
import type { View } from '../../../view.ts';
import type { CityGrid } from '../city/plan.ts';
import type { RoadStrip } from './strips.ts';
import type { CityTyre } from './tyre-wall.ts';

export interface GroundView extends View {
  readonly cena: Scenery | null;
  readonly strips: readonly RoadStrip[];
  readonly tyres: readonly CityTyre[];
  readonly cityGrid: CityGrid | null;
  /** True while a ground tile is painted: what moves or glows stays out of it. */
  readonly _assando: boolean;
}
