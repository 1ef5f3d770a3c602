// What a car leaves behind it: smoke of a dying engine, smoke of sliding tyres, dust and spray.

import { byCar } from '../../content/cars/cars.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { View } from '../view.ts';
import { tyrePatches } from './on-car.ts';

const MOTOR_LZ = byCar((car) => car.motor);
/** Share of its health below which an engine smokes. */
const SICK = 1 / 3;

const random = Math.random;
/** −0.5 to 0.5. */
const around = (): number => random() - 0.5;

export function carFx(view: View, car: Vehicle): void {
  fumacaMotor(view, car);
  const slide = Math.abs(car.drift || 0);
  if (car.driftActive || slide > 0.22) {
    if (car.speed > 6 && random() < 0.22 + 0.4 * slide) smokeTyres(view, car, slide);
  } else if (car.speed > 14 && random() < (view.wet ? 0.55 : 0.25)) {
    leaveTrail(view, car);
  }
}

function fumacaMotor(view: View, car: Vehicle): void {
  if (car.wiped > 0 || !car.hpMax) return;
  const health = car.hp / car.hpMax;
  if (health > SICK) return;
  const severity = Math.min(1, (SICK - health) / SICK);
  if (random() > 0.35 + 0.5 * severity) return;
  const sin = Math.sin(car.yaw);
  const cos = Math.cos(car.yaw);
  const along = MOTOR_LZ[car.cfg.id] ?? -0.8;
  const across = 0.7 * around();
  view.spawn(car.x + sin * along + cos * across, car.z + cos * along - sin * across, 0.95 + 0.3 * random() + car.y, {
    vx: -0.22 * car.vx + 0.9 * around(),
    vz: -0.22 * car.vz + 0.9 * around(),
    vy: 1.7 + 1.3 * severity + 0.8 * random(),
    grav: -0.15,
    life: 1.1 + 0.8 * severity + 0.4 * random(),
    color: '#0E0D12',
    size: 2.8 + 2.4 * severity,
    smoke: true,
    dens: 2.6 + 1.4 * severity,
  });
}

function smokeTyres(view: View, car: Vehicle, slide: number): void {
  for (const { x, z, rear } of tyrePatches(car, car.yaw)) {
    if (!rear) continue;
    view.spawn(x, z, 0.16, {
      vx: 1.4 * around(),
      vz: 1.4 * around(),
      vy: 0.9,
      grav: -0.2,
      life: 0.55 + 0.45 * random(),
      color: car.offTrack ? '#8A7A5E' : '#C9CBD4',
      size: 0.7 + 0.9 * slide,
      smoke: true,
    });
  }
}

function leaveTrail(view: View, car: Vehicle): void {
  const { x, z } = tyrePatches(car, car.yaw)[random() < 0.5 ? 0 : 1]!;
  if (!view.wet) {
    view.spawn(x, z, 0.12, { vy: 0.4, grav: -0.2, life: 0.3, color: '#6E7078', size: 0.3 });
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
