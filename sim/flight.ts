// A car off the ground, and one that is out of play.
import { hypot } from '../maths/dmath.ts';
import { moveTowards, wrapAngle } from '../maths/numbers.ts';
import type { Vehicle } from './vehicle.ts';

/** A wrecked car pops up and slides to a stop; when its time is over it returns to the road. */
export function slideWiped(car: Vehicle, dt: number): void {
  car.wiped -= dt;
  car.y = Math.max(0, car.y + car.vy * dt);
  car.vy -= 30 * dt;
  const slowing = 1 - 3.2 * dt;
  car.vx *= slowing;
  car.vz *= slowing;
  glide(car, dt);
  if (car.wiped <= 0) car.respawn();
}

export function fly(car: Vehicle, t: number, dt: number): void {
  car.vy -= 32 * dt;
  car.y += car.vy * dt;
  car.yaw = wrapAngle(car.yaw + car.yawRate * dt);
  car.yawRate = moveTowards(car.yawRate, car.input.steer * 0.7, 2.2 * dt);
  glide(car, dt);
  if (car.y <= 0) {
    car.landHit = Math.min(1, Math.abs(car.vy) / 30 + 0.35);
    car.y = 0;
    car.vy = 0;
    car.airborne = false;
    car.vx *= 0.94;
    car.vz *= 0.94;
  }
  // Without the race: a car in the air reports nothing.
  car.trackUpdate(t, dt);
}

function glide(car: Vehicle, dt: number): void {
  car.x += car.vx * dt;
  car.z += car.vz * dt;
  car.speed = hypot(car.vx, car.vz);
}
