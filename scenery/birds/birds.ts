// Birds on the ground and in the air.

import type { Context } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { Cenario } from '../scenery.ts';

export interface SceneBird {
  tipo: 'quero' | 'pombo' | 'urubu';
  gaivota?: boolean;
  x: number;
  z: number;
  y: number;
  voo: boolean;
  casa: { x: number; z: number };
  t: number;
  ang: number;
  ritmo: number;
  raio?: number;
  dur?: number;
}

export function montarAves(_scene: Cenario): SceneBird[] {
  return [];
}

export function passoAves(_scene: Cenario, _race: Race, _dt: number): void {}

export function desenhaAveChao(_scene: Cenario, _g: Context, _bird: SceneBird): void {}

export function desenhaAvesVoo(_scene: Cenario, _g: Context): void {}
