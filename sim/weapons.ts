// Missiles and mines: what they do, how they fly, whom they hit.
import { atan2, cos, sin } from '../maths/dmath.ts';
import { isNear } from './near.ts';
import { clamp, wrapAngle } from '../maths/numbers.ts';
import type { Race } from './race.ts';
import { emptyProjection } from './track.ts';
import type { Vehicle } from './vehicle.ts';

interface WeaponDef {
  kind: 'projectile' | 'drop';
  /** Seconds; 0 lasts for ever. */
  life: number;
  damage: number;
  /** Metres beyond the car's half-width at which it hits. */
  radius: number;
  cooldown: number;
}

export interface ProjectileDef extends WeaponDef {
  kind: 'projectile';
  speed: number;
  homing: number;
  /** Several shots at once, and the angle between two of them. */
  count?: number;
  spread?: number;
}

interface DropDef extends WeaponDef {
  kind: 'drop';
  /** Seconds until it can go off. */
  arm: number;
}

/** Oil also says how a car on it slides; the track's own slicks do the same. */
interface SlickDef extends DropDef {
  grip: number;
  spin: number;
}

const missile: ProjectileDef = { kind: 'projectile', speed: 68, life: 2.6, damage: 24, radius: 3.2, cooldown: 0.55, homing: 0.9 };
const dumb: ProjectileDef = { kind: 'projectile', speed: 82, life: 2.2, damage: 38, radius: 2.9, cooldown: 0.55, homing: 0.0 };
const spread: ProjectileDef = {
  kind: 'projectile', speed: 58, life: 1.7, damage: 15, radius: 2.8, cooldown: 0.75, homing: 0.0, count: 3, spread: 0.24,
};
const mine: DropDef = { kind: 'drop', life: 0, damage: 34, radius: 4.0, cooldown: 0.5, arm: 0.6 };
const slick: SlickDef = { kind: 'drop', life: 16, damage: 0, radius: 5.0, cooldown: 0.5, arm: 0.2, grip: 0.38, spin: 1.35 };

export const WEAPON = { missile, dumb, spread, mine, slick };

/** How far a guided missile sees, in metres. */
const HOMING_RANGE = 80;
/** How long a driver is safe from what he dropped. */
const OWNER_GRACE = 1.2;

const place = emptyProjection();

export class Projectile {
  readonly owner: Vehicle;
  readonly def: ProjectileDef;
  x = 0;
  z = 0;
  yaw = 0;
  life = 0;
  readonly speed: number;
  dead = false;
  hint = 0;
  readonly race: Race;

  constructor(owner: Vehicle, def: ProjectileDef, x: number, z: number, yaw: number, race: Race) {
    this.owner = owner;
    this.def = def;
    this.x = x;
    this.z = z;
    this.yaw = yaw;
    this.life = def.life;
    this.speed = def.speed;
    this.hint = owner.hint;
    this.race = race;
  }

  step(dt: number, race: Race): void {
    this.life -= dt;
    if (this.life <= 0) {
      this.dead = true;
      return;
    }
    if (this.def.homing > 0) this.turnToTarget(dt, race);
    this.x += sin(this.yaw) * this.speed * dt;
    this.z += cos(this.yaw) * this.speed * dt;

    const at = race.track.project(this.x, this.z, this.hint, place);
    this.hint = at.i;
    if (Math.abs(at.u) > race.track.halfWidth + 1.5) {
      this.boom(race);
      return;
    }
    for (const car of race.cars) {
      if (car === this.owner || car.wiped > 0 || car.airborne) continue;
      if (!isNear(car, this.x, this.z, this.def.radius + car.cfg.halfWidth)) continue;
      car.damage(this.def.damage, this.owner, race, 'missile');
      this.boom(race);
      return;
    }
  }

  boom(race: Race): void {
    this.dead = true;
    race.fx.push({ type: 'boom', x: this.x, z: this.z, t: 0 });
  }

  /** Towards the nearest car in its own view, which need not be the one that was locked. */
  private turnToTarget(dt: number, race: Race): void {
    const target = race.nearestAhead(this.owner, this.x, this.z, this.yaw, HOMING_RANGE);
    if (!target) return;
    const err = wrapAngle(atan2(target.x - this.x, target.z - this.z) - this.yaw);
    this.yaw = wrapAngle(this.yaw + clamp(err, -1, 1) * this.def.homing * dt * 3.4);
  }
}

/** A mine or an oil slick on the road. */
export class Ordnance {
  readonly owner: Vehicle;
  readonly def: DropDef;
  readonly kind: 'mine' | 'slick';
  readonly x: number;
  readonly z: number;
  life = 0;
  age = 0;
  /** Seconds until it is armed. */
  arm = 0;
  dead = false;

  constructor(owner: Vehicle, def: DropDef, kind: 'mine' | 'slick', x: number, z: number) {
    this.owner = owner;
    this.def = def;
    this.kind = kind;
    this.x = x;
    this.z = z;
    this.life = def.life;
    this.arm = def.arm;
  }

  step(dt: number, race: Race): void {
    this.age += dt;
    if (this.arm > 0) this.arm -= dt;
    if (this.def.life > 0) {
      this.life -= dt;
      if (this.life <= 0) {
        this.dead = true;
        return;
      }
    }
    if (this.arm > 0) return;
    for (const car of race.cars) {
      if (car.wiped > 0 || car.airborne || (car === this.owner && this.age < OWNER_GRACE)) continue;
      if (!isNear(car, this.x, this.z, this.def.radius + car.cfg.halfWidth)) continue;
      this.catch(car, race);
      return;
    }
  }

  private catch(car: Vehicle, race: Race): void {
    if (this.kind === 'slick') {
      car.slickTime = 1.0;
      car.slickSign = Math.floor(this.x + this.z) % 2 === 0 ? -1 : 1;
      return;
    }
    car.damage(this.def.damage, this.owner, race, 'mine');
    race.fx.push({ type: 'boom', x: this.x, z: this.z, t: 0 });
    this.dead = true;
  }
}
