// What goes on about a car from one frame to the next, whichever view shows it and however often.

import { clamp } from '../../maths/numbers.ts';
import type { View } from '../view.ts';
import { carFx } from './car-effects.ts';
import type { DrawnCar } from './car-view.ts';
import { CAR_VIS, TUNE } from './tune.ts';

/** Share of its landing mark, and of the gap to a new brake light, that a car keeps for a sixtieth of a second. */
const LANDING_FADE = 0.86;
const BRAKE_FADE = 0.72;

export function stepCar(view: View, car: DrawnCar, dt: number): void {
  const frames = 60 * dt;
  car._lean = near(leanOf(car), car._lean, (1 - TUNE.rollSpring) ** frames);
  const braking = car.input.brake > 0.25 ? (car.speed < 0.5 ? 0.6 : 1) : 0;
  car._brake = near(braking, car._brake ?? 0, BRAKE_FADE ** frames);
  // The race only sets this one: it lets the picture take it back.
  car.landHit *= LANDING_FADE ** frames;
  carFx(view, car, dt);
}

const near = (to: number, from: number | undefined, kept: number): number => (from === undefined ? to : to + (from - to) * kept);

/** Sideways pull and drift lean the body; it follows them like a spring. */
function leanOf(car: DrawnCar): number {
  const pull = car.speed * car.yawRate * TUNE.rollPerLatG;
  const drift = car.driftActive ? car.drift * TUNE.rollDriftAdd : 0;
  return clamp((pull + drift) * (CAR_VIS[car.cfg.id]?.roll ?? 1), -TUNE.rollMax, TUNE.rollMax);
}
