// Marshals and photographers at the corners.

import type { Context } from '../../render/view.ts';
import type { Cenario } from '../scenery.ts';

export interface TracksidePerson {
  x: number;
  z: number;
  d: number;
  tipo: 'fiscal' | 'foto';
  /** Brightness of the photographer's flash. */
  flash: number;
  /** Seconds that the marshal still waves. */
  bandeira: number;
}

export function placePeople(_scene: Cenario): TracksidePerson[] {
  return [];
}

export function desenhaPessoa(_scene: Cenario, _g: Context, _person: TracksidePerson): void {}
