// What a circuit sounds like: its crowd, its rain, its birds.

import type { GroundPoint } from '../../render/view.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Cenario } from '../scenery.ts';

/** The sound graph. It never starts the audio engine by itself. */
export interface Ambience {
  ctx: AudioContext;
}

export function audio(_scene: Cenario): Ambience | null {
  return null;
}

export function som(_scene: Cenario, _race: Race, _hero: Vehicle, _dt: number): void {}

export function torcida(_scene: Cenario, _strength: number): void {}

export function piado(_scene: Cenario, _bird: GroundPoint): void {}

/** Ends every sound of a circuit; more calls change nothing. */
export function silence(_scene: Cenario): void {}
