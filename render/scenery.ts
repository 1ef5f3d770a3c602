// What stands around a track, as the picture uses it. Sceneries are made to fit this.

import type { Race } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import type { DrawItem } from './draw-item.ts';
import type { Context } from './view.ts';

/** What the opening flight asks of the camera. */
export interface FlightPose {
  x: number;
  z: number;
  zoom: number;
  /** 0 at the start of the flight, 1 when it has reached the car. */
  e: number;
}

export interface Scenery {
  /** Height of the land in metres, null where it is flat. */
  readonly relevo: ((x: number, z: number) => number) | null;
  /** Whether the road is wet. */
  readonly molhado: boolean;
  /** Builds all that stands still, a part at each step. It may throw: then a city stands in. */
  montar(): Iterable<void>;
  destruir(): void;
  /** The layers of the ground, from the lowest. */
  chao(g: Context): void;
  pista(g: Context): void;
  barreiras(g: Context): void;
  /** Moves the scenery on by `dt` seconds and adds what stands near the camera. */
  coletar(list: DrawItem[], race: Race, hero: Vehicle, dt: number): void;
  /** What lies over the finished frame: weather, lights, birds. */
  depois(g: Context, race: Race, hero: Vehicle, dt: number): void;
  /** Where the camera is `countdown` seconds before the start on its way to (x, z); null once it is there. */
  voo(car: Vehicle, countdown: number, x: number, z: number): FlightPose | null;
}
