// What the road is drawn from: its bends, its kerbs, its outlines and its wear.

import type { KerbBlock, Side, TrackEdges } from '../../content/bordas.ts';
import type { GroundPoint } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';

/** Something for each side of the road: -1 right, 1 left of travel. */
export type BySide<Thing> = Record<Side, Thing>;

/** What is known of a road once it has been studied; arrays hold a value for each centreline point. */
export interface Road {
  /** 1/m, positive for a left-hand bend. */
  curv: Float32Array;
  /** Metres from the middle to the racing line, and how hard cars brake, 0 to 1. */
  linha: Float32Array;
  freio: Float32Array;
  /** Side of the pit lane, 0 without one. */
  temPit: Int8Array;
  /** The ground point `u` metres left of a centreline point. */
  ponto: (i: number, u: number) => GroundPoint;
  faixas: RoadSegment[];
  zOn: BySide<Uint8Array>;
  zBlocos: (KerbStripe[] | null)[];
  /** Smooth edges; absent without the unit that makes them. */
  bordas: TrackEdges | undefined;
}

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
  runOff?: GroundPoint[];
  bed?: GroundPoint[];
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

/** What years of racing left on the asphalt. */
export interface Wear {
  remendos: readonly AsphaltPatch[];
  trincas: readonly AsphaltCrack[];
  marcas: readonly BrakeMark[];
}

export interface BrakeMark {
  /** From where the brakes bite. */
  p: GroundPoint[];
  /** Opacity. */
  a: number;
  caixa: ScreenBox;
}
