// Buildings and grandstands, cut into columns that can be sorted by depth.

import type { GroundPoint } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';

type Channels = readonly [number, number, number];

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
  /** Excitement of each 10 m of the front, 0.12 at rest. */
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

export function buildStructures(_scene: Cenario): { arqs: Grandstand[]; pecas: ScenePiece[]; sombras: SceneShadow[] } {
  return { arqs: [], pecas: [], sombras: [] };
}
