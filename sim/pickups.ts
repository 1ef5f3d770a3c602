// The item boxes on the road: where they lie and what they give.
import { isNear } from './near.ts';
import { Rng, roundHalfUp } from '../maths/numbers.ts';
import type { Race } from './race.ts';
import type { Track } from './track.ts';
import type { Vehicle } from './vehicle.ts';

export type PickupKind = 'ammo' | 'drop' | 'nitro' | 'repair' | 'armor' | 'shield' | 'muzzo';

/** Metres from a box at which a car takes it, and seconds until it is back. */
const REACH = 3.4;
const RETURN_TIME = 9;

const CYCLE: readonly PickupKind[] = ['ammo', 'drop', 'nitro', 'shield', 'ammo', 'repair', 'drop', 'armor', 'nitro', 'muzzo'];

export class Pickup {
  readonly s: number;
  readonly u: number;
  readonly kind: PickupKind;
  readonly x: number;
  readonly z: number;
  /** Seconds until it can be taken again. */
  cool = 0;

  constructor(track: Track, s: number, u: number, kind: PickupKind) {
    const at = track.pointAt(s, u);
    this.s = s;
    this.u = u;
    this.kind = kind;
    this.x = at.x;
    this.z = at.z;
  }

  step(dt: number, race: Race): void {
    if (this.cool > 0) {
      this.cool -= dt;
      return;
    }
    for (const car of race.cars) {
      if (car.wiped > 0 || !isNear(car, this.x, this.z, REACH)) continue;
      this.give(car, race);
      this.cool = RETURN_TIME;
      return;
    }
  }

  give(car: Vehicle, race: Race): void {
    switch (this.kind) {
      case 'ammo':
        car.ammo = Math.min(car.cfg.ammoMax, car.ammo + 2);
        break;
      case 'drop':
        car.drops = Math.min(car.cfg.dropMax, car.drops + 2);
        break;
      case 'nitro':
        car.boost = Math.min(1, car.boost + 0.55);
        break;
      case 'repair':
        car.hp = Math.min(car.hpMax, car.hp + car.hpMax * 0.35);
        car.fixDents(0.45);
        break;
      case 'armor':
        car.armor = Math.min(car.armorMax, car.armor + car.armorMax * 0.55);
        break;
      case 'shield':
        car.shield = Math.max(car.shield, 5.0);
        break;
      case 'muzzo':
        car.muzzoPicked += 1;
        break;
    }
    race.fx.push({ type: 'pickup', x: this.x, z: this.z, t: 0, kind: this.kind });
    race.event('pickup', { car, kind: this.kind });
  }
}

/** Boxes in three lanes along the lap, none so near the grid that it falls to a car at the start. */
export function buildPickups(track: Track, seed: number): Pickup[] {
  const rng = new Rng(seed);
  const count = Math.max(13, roundHalfUp((track.length / 110) * 1.3));
  const start = Math.max(160, track.length * 0.08);
  const span = track.length - start - 30;
  return Array.from({ length: count }, (_, i) => {
    const s = (start + (i / (count - 1)) * span) + rng.range(-10, 10);
    const lane = (i % 3) - 1;
    return new Pickup(track, s, lane * (track.lineHalf * 0.52), CYCLE[i % CYCLE.length]!);
  });
}
