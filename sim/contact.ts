// What ties a car to the track after every move: surface, walls, zones, checkpoints and laps.
import { hypot } from '../maths/dmath.ts';
import { aim, HULL_GAP, hullExt } from './hull.ts';
import { clamp } from '../maths/numbers.ts';
import type { Race } from './race.ts';
import { emptyProjection, type TrackProjection } from './track.ts';
import type { Vehicle } from './vehicle.ts';

/** Seconds between two looks at whether a car still gets ahead, and the metres it must have made. */
const STALL_TIME = 6;
const STALL_DISTANCE = 14;

const place = emptyProjection();

export function trackUpdate(car: Vehicle, t: number, dt: number, race: Race | null): void {
  const at = car.track.project(car.x, car.z, car.hint, place);
  car.hint = at.i;
  car.u = at.u;
  car.wallHit = 0;
  if (car.airborne) {
    car.offTrack = false;
    car.onKerb = false;
  } else {
    feelSurface(car, Math.abs(at.u));
    touchWall(car, at, race);
    crossZones(car, at, dt, race);
  }
  countLap(car, at.s, t);
  checkStall(car, dt, race);
}

function feelSurface(car: Vehicle, au: number): void {
  const { track, cfg } = car;
  car.offTrack = au > (track.halfWidth - cfg.halfWidth) * 0.98;
  car.onKerb = false;
  if (!track.superficies) return;
  if (au > track.asfalto + track.zebra + cfg.halfWidth * 0.5) car.offTrack = true;
  else if (au > track.asfalto - cfg.halfWidth * 0.5) car.onKerb = true;
}

function touchWall(car: Vehicle, at: TrackProjection, race: Race | null): void {
  const { track } = car;
  const side = at.u < 0 ? -1 : 1;
  const nx = side * -at.tan.z;
  const nz = side * at.tan.x;
  const walls = side > 0 ? track.wallPos : track.wallNeg;
  const limit = (walls ? walls[at.i]! : track.halfWidth) - hullExt(car, nx, nz) - HULL_GAP;
  const over = Math.abs(at.u) - limit;
  if (over <= 0) return;

  car.x -= nx * over;
  car.z -= nz * over;
  // The bounce works on the car's own axes: sideways speed turns back, forward speed is scrubbed.
  aim(car);
  const fx = car.sinYaw;
  const fz = car.cosYaw;
  let vr = car.vx * fz - car.vz * fx;
  let vf = car.vx * fx + car.vz * fz;
  car.wallHit = Math.min(1, Math.abs(vr) / 12 + over * 0.4);
  vr *= -0.25;
  vf *= 1 - 0.22 * car.wallHit;
  car.vx = fx * vf + fz * vr;
  car.vz = fz * vf - fx * vr;
  car.speed = hypot(car.vx, car.vz);
  car.offTrack = true;

  if (car.wallHit > 0.55 && car.dmgCool <= 0) {
    car.dmgCool = 0.45;
    car.damage(car.wallHit * 7, null, race, 'wall');
  }
  if (car.wallHit > 0.22 && car.dentCool <= 0) {
    car.dentCool = 0.3;
    // A corner met the wall, or the middle of a side when the car is square to it.
    const ahead = towards(fx * nx + fz * nz);
    const across = towards(fz * nx - fx * nz);
    const px = car.x + fx * car.cfg.hullHL * ahead + fz * car.cfg.hullHW * across;
    const pz = car.z + fz * car.cfg.hullHL * ahead - fx * car.cfg.hullHW * across;
    car.addDent(px, pz, clamp(car.wallHit * 0.9, 0.15, 0.9));
  }
}

function towards(share: number): number {
  return Math.abs(share) < 0.16 ? 0 : Math.sign(share);
}

/** Of each kind only the first zone acts. */
function crossZones(car: Vehicle, at: TrackProjection, dt: number, race: Race | null): void {
  const { pads, jumps, pits } = car.track;
  for (const pad of pads) {
    if (!car.inZone(at.s, at.u, pad)) continue;
    car.boost = Math.min(1, car.boost + 1.1 * dt);
    break;
  }
  for (const jump of jumps) {
    if (!car.inZone(at.s, at.u, jump) || car.speed <= 12) continue;
    car.airborne = true;
    car.vy = clamp(car.speed * 0.40, 6, 14) * (jump.power || 1);
    car.y = 0.01;
    race?.fx.push({ type: 'ramp', x: car.x, z: car.z, t: 0 });
    break;
  }
  for (let i = 0; i < pits.length; i++) {
    const pit = pits[i]!;
    if (!car.inZone(at.s, at.u, pit)) continue;
    if (pit.kind === 'slick') {
      car.slickTime = 0.9;
      car.slickSign = i % 2 === 1 ? 1 : -1;
    } else {
      car.damage((pit.dps || 40) * dt, null, race, 'pit');
    }
    break;
  }
}

function countLap(car: Vehicle, s: number, t: number): void {
  const { length, checkpoints } = car.track;
  const delta = s - car.s;
  car.s = s;
  // Checkpoints count in their order only, so a short cut counts no lap.
  if (Math.floor(s / (length / checkpoints)) === car.cpNext) {
    car.cpNext = (car.cpNext + 1) % checkpoints;
    car.cpHit += 1;
  }
  if (delta < -length * 0.5) {
    if (car.cpHit >= checkpoints - 1) passLine(car, t);
  } else if (delta > length * 0.5) {
    car.lap = Math.max(0, car.lap - 1);
  }
  car.progress = car.lap * length + s;
}

function passLine(car: Vehicle, t: number): void {
  car.lap += 1;
  if (car.preLine) {
    car.preLine = false;
  } else {
    if (car.pos === 1) car.lapsLed += 1;
    const lapTime = t - car.lapStart;
    if (lapTime > 3 && (car.bestLap === 0 || lapTime < car.bestLap)) car.bestLap = lapTime;
  }
  car.lapStart = t;
  car.cpHit = 0;
}

/** Puts a car that no longer gets ahead back on the road, so that every race comes to an end. */
function checkStall(car: Vehicle, dt: number, race: Race | null): void {
  if (car.wiped > 0 || car.crashCool > 0) return;
  car.stallTimer += dt;
  if (car.stallTimer < STALL_TIME) return;
  if (car.progress - car.stallRef < STALL_DISTANCE) {
    car.respawn();
    race?.event('unstuck', { car });
  }
  car.stallRef = car.progress;
  car.stallTimer = 0;
}
