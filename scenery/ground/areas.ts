// What lies flat on the ground: areas, water, streets, the pit lane.

import type { GroundPoint } from '../../render/view.ts';
import type { ScreenBox } from '../plane.ts';
import type { Cenario } from '../scenery.ts';

export interface GroundArea {
  k: string;
  p: GroundPoint[];
  caixa: ScreenBox;
}

export interface WaterArea {
  p: GroundPoint[];
  caixa: ScreenBox;
}

export interface StreetQuad {
  q: GroundPoint[];
  cor: string;
  k: string;
  caixa: ScreenBox;
}

export interface PitQuad {
  q: GroundPoint[];
  caixa: ScreenBox;
}

export interface GroundLists {
  areas: GroundArea[];
  aguas: WaterArea[];
  ruas: StreetQuad[];
  pit: PitQuad[];
  pitLinha: GroundPoint[];
}

export function groundLists(_scene: Cenario): GroundLists {
  return { areas: [], aguas: [], ruas: [], pit: [], pitLinha: [] };
}
