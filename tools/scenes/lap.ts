// A circuit as a scene plan speaks of it: lap fractions and metres to a side of the road.

import { perto, segs } from '../../content/clearance/centreline.ts';
import { content } from '../../content/content.ts';
import type { CircuitDef } from '../../content/circuitos.ts';
import type { GroundPoint } from '../../render/view.ts';
import { outerSide } from '../../scenery/geometry.ts';
import { WIDENING } from '../../sim/builder.ts';
import { Track } from '../../sim/track.ts';

/** "inside" is the ground that the lap encloses. */
export type Side = 'left' | 'right' | 'inside' | 'outside';

export class Lap {
  readonly track: Track;
  /** Metres from the middle of the road to the wall when a full field races. */
  readonly widest: number;
  private readonly road: ReturnType<typeof segs>;
  private readonly outside: 1 | -1;

  constructor(circuit: CircuitDef) {
    const def = content.TRACKS.find(({ cena }) => cena === circuit.id);
    if (!def) throw new Error(`no track races on ${circuit.id}`);
    this.track = new Track(def);
    this.widest = def.halfWidth * WIDENING;
    this.road = segs(this.track);
    this.outside = outerSide(this.track.pts);
  }

  get metres(): number {
    return this.track.length;
  }

  /** 1 to the left of travel, -1 to the right. */
  sign(side: Side): 1 | -1 {
    if (side === 'left' || side === 'right') return side === 'left' ? 1 : -1;
    return side === 'outside' ? this.outside : (-this.outside as 1 | -1);
  }

  /** The place `out` metres from the middle of the road. */
  at(s: number, side: Side, out: number): GroundPoint {
    const { x, z } = this.track.pointAt((((s % 1) + 1) % 1) * this.metres, this.sign(side) * out);
    return { x, z };
  }

  /** Metres to the middle of the nearest road. */
  distance({ x, z }: GroundPoint): number {
    return perto(this.road, x, z).d;
  }
}
