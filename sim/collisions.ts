// Cars against cars: two turned boxes are pushed apart along their shallowest axis.
import { hypot } from '../maths/dmath.ts';
import { aim, HULL_GAP, hullExt } from './hull.ts';
import { clamp } from '../maths/numbers.ts';
import type { Race } from './race.ts';
import type { Vehicle } from './vehicle.ts';

/** Closing speed kept after a contact, beyond a plain stop. */
const BOUNCE = 1.1;

export function collide(race: Race): void {
  const { cars } = race;
  for (let i = 0; i < cars.length; i++) {
    if (!touchable(cars[i]!)) continue;
    for (let j = i + 1; j < cars.length; j++) {
      if (touchable(cars[j]!)) collidePair(cars[i]!, cars[j]!, race);
    }
  }
}

function touchable(car: Vehicle): boolean {
  return !car.airborne && car.wiped <= 0;
}

function collidePair(a: Vehicle, b: Vehicle, race: Race): void {
  const dx = b.x - a.x;
  const dz = b.z - a.z;
  if (hypot(dx, dz) > a.cfg.hullR + b.cfg.hullR + 0.001) return;

  aim(a);
  aim(b);
  let best = 1e9;
  let nx = 0;
  let nz = 0;
  for (let axis = 0; axis < 4; axis++) {
    const owner = axis < 2 ? a : b;
    const along = axis % 2 === 0;
    const kx = along ? owner.sinYaw : owner.cosYaw;
    const kz = along ? owner.cosYaw : -owner.sinYaw;
    const overlap = hullExt(a, kx, kz) + hullExt(b, kx, kz) - Math.abs(dx * kx + dz * kz);
    if (overlap <= -HULL_GAP) return;
    if (overlap < best) {
      best = overlap;
      nx = kx;
      nz = kz;
    }
  }
  if (dx * nx + dz * nz < 0) {
    nx = -nx;
    nz = -nz;
  }

  const push = (best + HULL_GAP) / 2;
  a.x -= nx * push;
  a.z -= nz * push;
  b.x += nx * push;
  b.z += nz * push;

  const rel = (b.vx - a.vx) * nx + (b.vz - a.vz) * nz;
  if (rel < 0) impact(a, b, rel, dx, dz, nx, nz, race);
}

/** `rel` is the closing speed along the unit vector n, which points from a to b; it is negative. */
function impact(
  a: Vehicle, b: Vehicle, rel: number, dx: number, dz: number, nx: number, nz: number, race: Race,
): void {
  const ma = a.cfg.mass;
  const mb = b.cfg.mass;
  const tot = ma + mb;
  a.vx += nx * rel * BOUNCE * (mb / tot);
  a.vz += nz * rel * BOUNCE * (mb / tot);
  b.vx -= nx * rel * BOUNCE * (ma / tot);
  b.vz -= nz * rel * BOUNCE * (ma / tot);

  const force = Math.min(1, -rel / 14);
  a.wallHit = Math.max(a.wallHit, force);
  b.wallHit = Math.max(b.wallHit, force);

  if (force > 0.10) {
    // The middle of the stretch where the two boxes face each other.
    const tx = -nz;
    const tz = nx;
    const tB = dx * tx + dz * tz;
    const eA = hullExt(a, tx, tz);
    const eB = hullExt(b, tx, tz);
    const mid = (Math.max(-eA, tB - eB) + Math.min(eA, tB + eB)) / 2;
    const eN = hullExt(a, nx, nz);
    const px = a.x + nx * eN + tx * mid;
    const pz = a.z + nz * eN + tz * mid;
    const depth = clamp(force * 1.1 + 0.1, 0.12, 1);
    a.addDent(px, pz, depth * (mb / tot) * 1.4);
    b.addDent(px, pz, depth * (ma / tot) * 1.4);
  }

  if (force > 0.30 && a.dmgCool <= 0 && b.dmgCool <= 0) {
    a.dmgCool = 0.4;
    b.dmgCool = 0.4;
    a.damage(force * 11 * (mb / ma), b, race, 'ram');
    b.damage(force * 11 * (ma / mb), a, race, 'ram');
  }
}
