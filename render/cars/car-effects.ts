// What a car leaves in the air: smoke of its engine and its tyres, dust, spray and sparks. All by the second, at any frame rate.

import { byCar } from '../../content/cars/cars.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { jolt } from '../camera.ts';
import { times } from '../effects/particles.ts';
import { slides } from '../effects/skids.ts';
import type { GroundPoint, View } from '../view.ts';
import { rearTyres } from './on-car.ts';

const MOTOR_LZ = byCar((car) => car.motor);
/** Share of its health below which an engine smokes. */
const SICK = 1 / 3;

/** Seconds of a car's way over which its puffs lie, and no two alike: else they would be a row of balls. */
const SPREAD = 0.06;

/** Metres from the player's car beyond which nobody sees the finer of it. */
const REACH = 60;

const random = Math.random;
/** −0.5 to 0.5. */
const around = (): number => random() - 0.5;

export function carFx(view: View, car: Vehicle, dt: number): void {
  const tyres = rearTyres(car);
  const either = (): GroundPoint => tyres[random() < 0.5 ? 0 : 1];
  if (slides(car)) for (let n = times(42, dt); n > 0; n--) smokeRubber(view, either());
  if (car.wiped > 0) for (let n = times(33, dt); n > 0; n--) smokeWreck(view, car);
  if (car.wallHit > 0.28 && !car.airborne && !(car.wiped > 0)) {
    for (let n = times(60 * (2 + 7 * car.wallHit), dt); n > 0; n--) trailSpark(view, car);
  }
  const { hero } = view;
  if (hero && Math.hypot(car.x - hero.x, car.z - hero.z) > REACH) return;

  fumacaMotor(view, car, dt);
  const slide = Math.abs(car.drift || 0);
  if (car.driftActive || slide > 0.22) {
    if (car.speed > 6) {
      for (let n = times(13 + 24 * slide, dt); n > 0; n--) for (const tyre of tyres) smokeTyre(view, car, tyre, slide);
    }
  } else if (car.speed > 14) {
    for (let n = times(view.wet ? 33 : 15, dt); n > 0; n--) leaveTrail(view, car, either());
  }
  if (car.wallHit > 0.18) {
    for (let n = times(60 * (2 + 7 * car.wallHit), dt); n > 0; n--) flySpark(view, car);
    if (car === hero) jolt(view.cam, 13 * car.wallHit * dt, 0.6);
  }
}

function fumacaMotor(view: View, car: Vehicle, dt: number): void {
  if (car.wiped > 0 || !car.hpMax) return;
  const health = car.hp / car.hpMax;
  if (health > SICK) return;
  const severity = Math.min(1, (SICK - health) / SICK);
  const sin = Math.sin(car.yaw);
  const cos = Math.cos(car.yaw);
  const along = MOTOR_LZ[car.cfg.id] ?? -0.8;
  for (let n = times(32 + 19 * severity, dt); n > 0; n--) {
    const across = 1.1 * around();
    const back = along - car.speed * random() * SPREAD;
    const thick = 0.75 + 0.5 * random();
    view.spawn(car.x + sin * back + cos * across, car.z + cos * back - sin * across, 0.8 + 0.5 * random() + car.y, {
      vx: -0.08 * car.vx + 1.4 * around(),
      vz: -0.08 * car.vz + 1.4 * around(),
      vy: 1.7 + 1.3 * severity + 0.8 * random(),
      grav: -0.15,
      life: 1.1 + 0.8 * severity + 0.4 * random(),
      color: random() < 0.6 ? '#131217' : '#2B292E',
      size: (5.6 + 0.8 * severity) * thick,
      smoke: true,
      dens: (0.7 + 0.7 * severity) / thick,
    });
  }
}

/** Burnt rubber of a car that slides or brakes with locked wheels. */
function smokeRubber(view: View, { x, z }: GroundPoint): void {
  const smoke = { life: 0.85, color: '#CFCFE2', size: 1.9, vy: 2.4, grav: -1.1, smoke: true };
  view.spawn(x, z, 0.25, { ...smoke, vx: 5 * around(), vz: 5 * around() });
}

function smokeTyre(view: View, car: Vehicle, { x, z }: GroundPoint, slide: number): void {
  const back = car.speed * random() * SPREAD;
  view.spawn(x - Math.sin(car.yaw) * back, z - Math.cos(car.yaw) * back, 0.16, {
    vx: 1.4 * around(),
    vz: 1.4 * around(),
    vy: 0.9,
    grav: -0.2,
    life: 0.55 + 0.45 * random(),
    color: car.offTrack ? '#8A7A5E' : '#C9CBD4',
    size: 1.7 + 1.5 * slide,
    smoke: true,
    dens: 0.7,
  });
}

function leaveTrail(view: View, car: Vehicle, { x, z }: GroundPoint): void {
  if (!view.wet) {
    view.spawn(x, z, 0.12, { vy: 0.4, grav: -0.2, life: 0.4, color: '#7C7E86', size: 0.9, smoke: true, dens: 0.6 });
    return;
  }
  const back = -0.16 * car.speed;
  view.spawn(x, z, 0.1, {
    vx: Math.sin(car.yaw) * back + 2 * around(),
    vz: Math.cos(car.yaw) * back + 2 * around(),
    vy: 1.6 + 1.6 * random(),
    grav: -7,
    life: 0.26 + 0.16 * random(),
    color: '#AEB6C8',
    size: 0.26,
  });
}

function smokeWreck(view: View, { x, z }: Vehicle): void {
  const smoke = { life: 1.3, size: 2.3, vy: 3.4, grav: -0.8, smoke: true, vx: 2.5 * around(), vz: 2.5 * around() };
  view.spawn(x + 2 * around(), z + 2 * around(), 0.5, { ...smoke, color: random() < 0.25 ? '#FFC53D' : '#6E6880' });
}

/** Sparks that trail behind a car along a wall, and others that fly every way. */
function trailSpark(view: View, { x, z, yaw }: Vehicle): void {
  const way = yaw + Math.PI + 2.2 * around();
  view.spawn(x, z, 0.35, {
    vx: Math.sin(way) * (6 + 10 * random()),
    vz: Math.cos(way) * (6 + 10 * random()),
    vy: 2 + 5 * random(),
    life: 0.28 + 0.22 * random(),
    color: random() < 0.5 ? '#FFF4C8' : '#FFA23C',
    size: 0.7,
    grav: -16,
    glow: true,
  });
}

function flySpark(view: View, { x, z, wallHit }: Vehicle): void {
  const way = 6.283 * random();
  const speed = 5 + 16 * wallHit;
  view.spawn(x, z, 0.35 + 0.4 * random(), {
    vx: Math.cos(way) * speed,
    vz: Math.sin(way) * speed,
    vy: 3 + 5 * random(),
    grav: -16,
    life: 0.2 + 0.22 * random(),
    color: random() < 0.35 ? '#FFF4C8' : '#FFAE2B',
    size: 0.42,
    glow: true,
  });
}
