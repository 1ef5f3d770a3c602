// Draws cars between two ticks: where the race has them belongs to the race and is always put back.

import { wrapAngle } from '../../maths/numbers.ts';
import type { Race } from '../../sim/race.ts';
import type { DrawnCar, DrawnRace } from './car-view.ts';

/** Metres in one tick beyond which a car was put somewhere else and did not drive there. */
const TELEPORT = 8;

function keepPoses(race: Race): void {
  for (const car of race.cars as DrawnCar[]) {
    car._px = car.x;
    car._pz = car.z;
    car._pyaw = car.yaw;
  }
}

/** Has every car's pose remembered before each tick of this race. */
export function watchPoses(race: Race): void {
  if (!race.beforeTick.includes(keepPoses)) race.beforeTick.push(keepPoses);
}

/** Runs `draw` with every car where it is between the last two ticks, and puts the race's own poses back, also after a throw. */
export function betweenTicks(race: DrawnRace, draw: () => void): void {
  const { alfa } = race;
  if (alfa === undefined || !(alfa < 0.999)) {
    draw();
    return;
  }
  const share = Math.max(0, alfa);
  const simulated = race.cars.map(({ x, z, yaw }) => ({ x, z, yaw }));
  for (const car of race.cars as DrawnCar[]) place(car, share);
  try {
    draw();
  } finally {
    race.cars.forEach((car, i) => Object.assign(car, simulated[i]));
  }
}

function place(car: DrawnCar, share: number): void {
  const { _px: x, _pz: z, _pyaw: yaw } = car;
  if (x === undefined || z === undefined || yaw === undefined) return;
  const dx = car.x - x;
  const dz = car.z - z;
  if (dx * dx + dz * dz > TELEPORT * TELEPORT) return;
  car.x = x + dx * share;
  car.z = z + dz * share;
  car.yaw = yaw + wrapAngle(car.yaw - yaw) * share;
}
