// The player's hands and feet are seen and heard at once, though the race learns of them later. Where the car is and what
// becomes of it belongs to the ticks that the server has confirmed.
import { moveTowards } from '../../maths/numbers.ts';
import type { DrawnCar } from '../../render/cars/car-view.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { state } from '../state.ts';
import type { Controls } from './controls.ts';

/** From this tank and speed on the race lights the nitro. */
const NITRO = { tank: 0.02, speed: 3 };

/** Radians that the driver looks into a turn at this speed and above, and those in a second that the head turns. */
const GAZE = { most: 0.12, speed: 15, rate: 0.4 };

/** The camera turns as soon as the wheel does. When the car follows, it is there already. */
export function turnHead(car: DrawnCar, { wheel }: Controls, dt: number): void {
  const ahead = car.finished || car.wiped > 0 ? 0 : wheel - car.steerSmooth;
  const gaze = GAZE.most * ahead * Math.min(1, car.speed / GAZE.speed);
  car._gaze = moveTowards(car._gaze ?? 0, gaze, GAZE.rate * dt);
}

/** Shows or sounds the car with the player's own hands on it, and gives it back to the race, also after a throw. */
export function withHands(race: Race, car: Vehicle, show: () => void): void {
  const { mesa } = state;
  if (!mesa || race.state !== 'racing' || car.finished || car.wiped > 0 || car.airborne) return show();
  const { input, wheel } = mesa.controls;
  const confirmed = { input: car.input, steerSmooth: car.steerSmooth, boosting: car.boosting };
  const boosting = input.boost && car.boost > NITRO.tank && car.speed > NITRO.speed;
  Object.assign(car, { input, steerSmooth: wheel, boosting });
  try {
    show();
  } finally {
    Object.assign(car, confirmed);
  }
}
