// A driver's seeker and triggers: holding the nose on a rival turns the next shot into a guided one.
import { cos, sin } from '../maths/dmath.ts';
import { nearestInCone } from './near.ts';
import type { Race } from './race.ts';
import type { Vehicle } from './vehicle.ts';
import { Ordnance, Projectile, WEAPON, type ProjectileDef } from './weapons.ts';

/** Seconds on target until the lock is full. */
const LOCK_TIME = 0.85;
/** Radians off the nose, and metres, within which a rival can be held. */
const LOCK_ANGLE = 0.42;
/**
 * Beyond the 80 m a missile in flight sees, so a rival locked near this limit may not be followed
 * at once.
 */
const LOCK_RANGE = 92;

export function updateLock(race: Race, car: Vehicle, dt: number): void {
  if (car.wiped > 0) {
    car.lockOn = null;
    car.lockProgress = 0;
    return;
  }
  const target = nearestInCone(race.cars, car, car.x, car.z, car.yaw, LOCK_RANGE, LOCK_ANGLE, false);
  if (!target) {
    // Drains faster than it fills: a full lock is gone in about 0.45 s (1 / 2.2).
    car.lockProgress = Math.max(0, car.lockProgress - dt * 2.2);
  } else if (target === car.lockOn) {
    car.lockProgress = Math.min(1, car.lockProgress + dt / LOCK_TIME);
  } else {
    // A new rival inherits at most a quarter, which leaves 0.75 × 0.85, about 0.64 s, to a full
    // lock.
    car.lockProgress = Math.min(0.25, car.lockProgress);
  }
  // Null is stored too, so a rival lost for one step counts as new on its return and is capped at
  // 0.25.
  car.lockOn = target;
}

/**
 * The input holds between writes, so a held trigger shoots again whenever Vehicle.step has run the
 * cooldown down.
 */
export function resolveWeapons(race: Race, car: Vehicle): void {
  if (car.wiped > 0) return;
  if (car.input.fire && car.ammo > 0 && car.fireCool <= 0) fire(race, car);
  if (car.input.drop && car.drops > 0 && car.dropCool <= 0) drop(race, car);
}

function fire(race: Race, car: Vehicle): void {
  const { cfg, yaw } = car;
  const locked = car.lockProgress >= 1 && car.lockOn !== null;
  let def: ProjectileDef = WEAPON[cfg.weapon];
  // Without a count the lock alone picks the missile or the dumb shot; the spread keeps its own
  // definition, locked or not.
  if (!def.count) def = locked ? WEAPON.missile : WEAPON.dumb;

  const count = def.count || 1;
  const muzzle = cfg.halfLength + 1.2;
  for (let k = 0; k < count; k++) {
    // Centres the fan on the nose: three shots at 0.24 leave at −0.24, 0 and 0.24 rad.
    const aside = (k - (count - 1) / 2) * (def.spread || 0);
    const x = car.x + sin(yaw) * muzzle;
    const z = car.z + cos(yaw) * muzzle;
    race.projectiles.push(new Projectile(car, def, x, z, yaw + aside, race));
  }
  // A whole volley costs one round.
  car.ammo -= 1;
  car.fireCool = def.cooldown;
  if (locked) car.lockProgress = 0;
  race.fx.push({ type: 'muzzle', x: car.x, z: car.z, t: 0, yaw });
  race.event('fire', { car, weapon: cfg.weapon, locked });
}

function drop(race: Race, car: Vehicle): void {
  const { cfg, yaw } = car;
  const def = WEAPON[cfg.drop];
  const tail = cfg.halfLength + 1.4;
  race.ordnance.push(new Ordnance(car, def, cfg.drop, car.x - sin(yaw) * tail, car.z - cos(yaw) * tail));
  car.drops -= 1;
  car.dropCool = def.cooldown;
  race.event('drop', { car, weapon: cfg.drop });
}
