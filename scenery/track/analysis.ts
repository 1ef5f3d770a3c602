// What the road is drawn from: its bends, its kerbs, its outlines and its wear.

import type { KerbBlock, Side } from '../../content/bordas.ts';
import type { GroundPoint } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';

/** Something for each side of the road: -1 right, 1 left of travel. */
export type BySide<Thing> = Record<Side, Thing>;

/** The road between two centreline points. */
export interface RoadSegment {
  i: number;
  j: number;
  /** Curvature without its sign, 1/m. */
  ac: number;
  /** The inside of the bend. */
  dentro: Side;
  /** Metres along the lap. */
  d0: number;
  asf: GroundPoint[];
  cx: number;
  cz: number;
  caixa: ScreenBox;
  zebraDentro: boolean;
  zebraFora: boolean;
  escape: 'brita' | 'asfalto' | null;
  /** Outline of the run-off, and of the paved bed in which gravel lies. */
  esc?: GroundPoint[];
  leito?: GroundPoint[];
  /** The white lines at the edges without a kerb. */
  borda?: Partial<BySide<GroundPoint[]>>;
}

/** One coloured block of a kerb. */
export interface KerbStripe extends Pick<KerbBlock, 'cor' | 's0' | 's1'> {
  l: Side;
  p?: GroundPoint[];
}

export interface AsphaltPatch {
  q: GroundPoint[];
  /** Below 1 darker than the road, above 1 lighter. */
  k: number;
  caixa: ScreenBox;
}

export interface AsphaltCrack {
  p: GroundPoint[];
  caixa: ScreenBox;
}

export interface BrakeMark {
  p: [GroundPoint, GroundPoint];
  /** Opacity. */
  a: number;
  caixa: ScreenBox;
}
