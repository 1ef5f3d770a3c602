// What stands at a circuit, as its builders leave it to its painters.

import type { GroundPoint } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';

export type Channels = readonly [number, number, number];

interface Face {
  p: GroundPoint[];
  /** Height above the eaves at a ground point. */
  rise: (p: GroundPoint) => number;
  color: string;
}

export interface HouseRoof {
  /** Metres from the ground to the eaves. */
  eaves: number;
  faces: Face[];
}

export interface SceneBuilding {
  tipo: string;
  /** Metres. */
  h: number;
  /** Lowest terrain under the outline. */
  base: number;
  /** Counter-clockwise. */
  p: GroundPoint[];
  id: number;
  cor: Channels;
  teto: Channels;
  semente: number;
  /** The tiled roof of a house. */
  tiles: HouseRoof | null;
}

export interface Grandstand {
  tipo: 'arq';
  /** Front corner from which the stand is measured, and the unit vectors along its front and to its back. */
  F0: GroundPoint;
  Lv: GroundPoint;
  Dv: GroundPoint;
  /** Metres along the front, and from front to back. */
  comp: number;
  prof: number;
  h: number;
  base: number;
  /** Seat ramp at the front and at the back. */
  y0: number;
  y1: number;
  /** Metres behind the front at which the roof begins. */
  tetoDe: number;
  temp: boolean;
  /** It rises towards the viewer, who sees its back. */
  costas: boolean;
  fileiras: number;
  /** Excitement of each stretch of the front. */
  emo: Float32Array;
  id: number;
  cor: Channels;
  assento: string;
  /** Counter-clockwise. */
  poly: GroundPoint[];
}

/** One column of a building or stand. */
export interface ScenePiece {
  o: SceneBuilding | Grandstand;
  p: GroundPoint[];
  /** Depth of its nearest corner. */
  d: number;
  cx: number;
  cz: number;
  a0: number;
  a1: number;
}

export interface SceneShadow {
  p: GroundPoint[];
  caixa: ScreenBox;
}
