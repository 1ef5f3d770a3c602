// Other subsystems as the renderer uses them. Each may be missing: look it up at the moment of use.

import type { Race } from '../sim/race.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import type { FlightPose } from './camera.ts';
import type { DrawItem } from './frame-list.ts';
import type { Context } from './view.ts';

/** The scenery of one circuit, for one race. */
export interface Cenario {
  /** Height of the terrain in metres, null on flat circuits. */
  relevo: ((x: number, z: number) => number) | null;
  molhado: boolean;
  /** Builds everything that stands still; may throw. */
  montar(): void;
  destruir?(): void;
  /** The three layers of the ground, from the lowest. */
  chao(g: Context): void;
  pista(g: Context): void;
  barreiras(g: Context): void;
  /** Adds the scenery's things to the list of a frame. */
  coletar(list: DrawItem[], race: Race, hero: Vehicle, dt: number): void;
  /** Paints what comes over everything that stands on the ground. */
  depois(g: Context, race: Race, hero: Vehicle, dt: number): void;
  voo?(car: Vehicle, countdown: number, x: number, z: number): FlightPose | null;
}

interface Neighbours {
  ZNK_CENARIO?: { criar(renderer: object, track: Track): Cenario | null };
  ZNK_VISAO?: { aquecer?(race: Race): void };
  ZNK_GAME?: { state?: { race: Race | null; running: boolean; paused: boolean } };
  /** Finished icons of items and crowns, as data addresses. */
  ZNK_ICONES_ARTE?: Readonly<Record<string, string | undefined>>;
  /** Stamp of the build, in every address of a file. */
  ZNK_BUILD?: string;
}

export const neighbours = globalThis as unknown as Neighbours;
