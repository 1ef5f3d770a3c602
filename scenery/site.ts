// The circuit that a race brings along.

import type { CircuitDef } from '../content/circuits/line.ts';
import type { SceneDef } from '../content/circuits/scene.ts';
import { content } from '../content/content.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { Track } from '../sim/track.ts';
import type { FreeGround } from './free-ground.ts';
import type { Terrain } from './plane.ts';

/** Builders and painters name the parts of the scenery that they read: these, the road's, the weather's. */
export interface Site extends Terrain {
  readonly tr: Track;
  /** The scene as it is built: cleared off the road. */
  readonly d: SceneDef;
  /** The same as all races on the circuit share it. */
  readonly shared: SceneDef;
  readonly circ: Partial<CircuitDef>;
  readonly def: TrackDef;
  /** A street circuit: concrete walls, no gravel. */
  readonly rua: boolean;
  /** Metres: half the asphalt, and a kerb. */
  readonly pista0: TrackDef['pista'];
  /** What of its ground is taken so far. */
  readonly free: FreeGround;
}

/** The track as its table has it: scene and boards were laid out for that road. A full field races on a wider one. */
export function laidOutFor(tr: Track): TrackDef {
  return content.TRACKS.find(({ id }) => id === tr.id) ?? tr.def;
}
