// What a hit does to a car: armour, health, dents, the wipeout, and the way back to the road.
import { atan2, hypot } from '../maths/dmath.ts';
import { IDLE_RPM } from './gearbox.ts';
import { aim, hullExt } from './hull.ts';
import { clamp } from '../maths/numbers.ts';
import type { DamageCause, Race } from './race.ts';
import { emptyPoint } from './track.ts';
import type { Vehicle } from './vehicle.ts';

export interface Dent {
  /** −1 (tail) to 1 (nose). */
  f: number;
  /** −1 to 1 across the car, positive to its right vector. */
  r: number;
  /** Depth, 0 to 1.5. */
  m: number;
  /** Keeps a dent's shape the same for as long as it lasts. */
  k: number;
}

const MAX_DENTS = 14;
const MAX_DEPTH = 1.5;
/** Dents nearer than this, in half-lengths, become one. */
const SAME_DENT = 0.42;

export function damage(car: Vehicle, amount: number, from: Vehicle | null, race: Race | null, cause: DamageCause): void {
  if (car.wiped > 0 || amount <= 0) return;
  if (car.shield > 0) {
    race?.fx.push({ type: 'shielded', x: car.x, z: car.z, t: 0 });
    car.shieldHit = 0.3;
    return;
  }

  let toArmor = 0;
  if (car.armor > 0) {
    toArmor = Math.min(car.armor, amount * 0.65);
    car.armor -= toArmor;
    if (car.armor <= 0.001) {
      car.armor = 0;
      race?.event('armorgone', { car });
    }
  }
  car.hp -= amount - toArmor;
  car.hitFlash = 0.22;

  // Walls and rams leave their dents at the point of contact.
  const shot = cause !== 'ram' && cause !== 'wall' && cause !== 'pit';
  if (from && from !== car && shot) {
    const dx = from.x - car.x;
    const dz = from.z - car.z;
    const d = hypot(dx, dz) || 1;
    const tx = dx / d;
    const tz = dz / d;
    const reach = hullExt(car, tx, tz);
    addDent(car, car.x + tx * reach, car.z + tz * reach, clamp(amount / 34, 0.12, 0.8));
  }
  race?.event('hit', { car, by: from, amount, cause });

  if (cause !== 'wall' && cause !== 'pit') {
    car.lastHitYaw = from ? atan2(from.x - car.x, from.z - car.z) : car.yaw;
    car.lastHitTime = 0.9;
  }
  if (car.hp <= 0) {
    car.hp = 0;
    car.wipeout(from, race, cause);
  }
}

export function wipeout(car: Vehicle, from: Vehicle | null, race: Race | null, cause: DamageCause): void {
  if (car.wiped > 0) return;
  car.wiped = 2.4;
  car.wipeouts += 1;
  car.vy = 9;
  car.airborne = false;
  car.driftActive = false;
  if (!race) return;
  race.fx.push({ type: 'wipeout', x: car.x, z: car.z, t: 0, color: car.color });
  race.event('wipeout', { car, by: from, cause });
  if (from && from !== car) from.takedowns += 1;
}

const home = emptyPoint();

/** Puts a car back on the road where it was last seen, whole and shielded for a moment. */
export function respawn(car: Vehicle): void {
  const { x, z, tan } = car.track.pointAt(car.s, clamp(car.u, -3, 3), home);
  car.x = x;
  car.z = z;
  car.y = 0;
  car.vy = 0;
  car.airborne = false;
  car.yaw = atan2(tan.x, tan.z);
  car.vx = tan.x * 6;
  car.vz = tan.z * 6;
  car.yawRate = 0;
  car.drift = 0;
  car.driftActive = false;
  car.gear = 0;
  car.rpm = IDLE_RPM;
  car.shiftTime = 0;
  car.shiftKick = 0;
  car.slickTime = 0;
  car.crashCool = 1.2;
  car.stallTimer = 0;
  car.stallRef = car.progress;
  car.wiped = 0;
  car.hp = car.hpMax;
  car.armor = car.armorMax;
  car.dents = [];
  car.dentVer += 1;
  car.shield = 2.0;
  car.lockOn = null;
  car.lockProgress = 0;
  car.boost = Math.max(car.boost, 0.35);
}

export function addDent(car: Vehicle, wx: number, wz: number, mag: number): void {
  aim(car);
  const dx = wx - car.x;
  const dz = wz - car.z;
  const f = clamp((dx * car.sinYaw + dz * car.cosYaw) / car.cfg.hullHL, -1, 1);
  const r = clamp((dx * car.cosYaw - dz * car.sinYaw) / car.cfg.hullHW, -1, 1);
  const { dents } = car;
  const near = nearestDent(dents, f, r);
  if (near) {
    const w = mag / (near.m + mag);
    near.f += (f - near.f) * w;
    near.r += (r - near.r) * w;
    near.m = Math.min(MAX_DEPTH, near.m + mag);
  } else if (dents.length < MAX_DENTS) {
    dents.push({ f, r, m: Math.min(MAX_DEPTH, mag), k: dents.length * 7 + 3 });
  } else {
    let shallowest = 0;
    dents.forEach((dent, i) => {
      if (dent.m < dents[shallowest]!.m) shallowest = i;
    });
    dents[shallowest] = { f, r, m: Math.min(MAX_DEPTH, mag), k: dents[shallowest]!.k };
  }
  car.dentVer += 1;
}

/** Sides count for about half, so dents along a door merge sooner. */
function nearestDent(dents: readonly Dent[], f: number, r: number): Dent | null {
  let best: Dent | null = null;
  let bestD = SAME_DENT;
  for (const dent of dents) {
    const d = hypot((dent.f - f) * 1.0, (dent.r - r) * 0.55);
    if (d < bestD) {
      bestD = d;
      best = dent;
    }
  }
  return best;
}

/** A repair: every dent keeps a part of its depth, the shallow ones go. */
export function fixDents(car: Vehicle, keep: number): void {
  for (const dent of car.dents) dent.m *= keep;
  car.dents = car.dents.filter((dent) => dent.m > 0.12);
  car.dentVer += 1;
}
