/*
 * Drives single cars over the oval in fixed steps and checks speed, gears, nitro, brakes,
 * drifting, wrecks and jumps against exact or narrow figures. Most tests go through one helper,
 * which sets a car's state and input once and then steps it without a race. The wreck and the jump
 * pass a race along and count steps until a condition holds. Results depend on the step length DT,
 * so step counts here are part of the expected behaviour.
 */
import { expect, test } from 'vitest';
import { applyUpgrades, CARS } from '../sim/cars.ts';
import { DT } from '../maths/numbers.ts';
import type { Vehicle, VehicleInput } from '../sim/vehicle.ts';
import { carAt, greenRace, ovalTrack, stepsUntil } from './sim-fixture.ts';

const track = ovalTrack();

/** A car on the straight, driven for some steps. */
function driven(start: Partial<Vehicle>, input: Partial<VehicleInput>, steps: number, watch?: (car: Vehicle, step: number) => void): Vehicle {
  // The car stands at the start of the lap, where the road leads along +z, so `vz` is its forward
  // speed.
  const car = carAt(track, 0);
  Object.assign(car, start);
  Object.assign(car.input, input);
  for (let step = 1; step <= steps; step++) {
    car.step(step * DT, DT);
    // The watcher sees the car after the step, and steps count from 1.
    watch?.(car, step);
  }
  return car;
}

test('boxes and upgrades are products, to the last bit', () => {
  // `hullR` reaches from the middle to a corner of the box: √(3.808² + 2.3184²) ≈ 4.458.
  // Multiplying in another order can change the last digits and fail this.
  expect(CARS.revolto).toMatchObject({ hullHL: 3.8080000000000003, hullHW: 2.3184, hullR: 4.4582331208675035 });
  expect(applyUpgrades(CARS.revolto!, { engine: 5, tires: 5, armor: 1, nitro: 5 })).toEqual({
    ...CARS.revolto,
    topSpeed: 55.786500000000004, accel: 27.3125, grip: 23.75, driftGrip: 10.319999999999999,
    armor: 125.40000000000002, boostTop: 9.498999999999999, boostDrain: 0.238,
  });
  const copy = applyUpgrades(CARS.vice!, {});
  expect(copy).toEqual(CARS.vice);
  // A car without upgrades still gets its own object, so setting a field on it leaves the table
  // alone.
  expect(copy).not.toBe(CARS.vice);
});

// Upshifts come nine steps apart and downshifts six. From gear 4 there are just four downshifts,
// though a fifth at step 25 would still fall within the 30 steps driven.
test.each([
  ['up', { vz: 40 }, 1, [1, 10, 19, 28]],
  ['down', { vz: 5, gear: 4 }, 0, [1, 7, 13, 19]],
])('the gearbox shifts %s as often as its cuts allow', (_, start, throttle, expected) => {
  const shifts: number[] = [];
  driven(start, { throttle }, 30, (car, step) => {
    // `shiftKick` differs from zero only on the step of the shift itself, so each shift is noted
    // once.
    if (car.shiftKick !== 0) shifts.push(step);
  });
  expect(shifts).toEqual(expected);
});

test('an upshift cuts the drive for eight steps', () => {
  const speeds: number[] = [];
  driven({ vz: 9.97 }, { throttle: 1 }, 12, (car) => speeds.push(car.speed));
  // The first gain has no speed before it in the list and is measured from the starting 9.97.
  const gains = speeds.map((speed, i) => speed - (speeds[i - 1] ?? 9.97));
  expect(gains.map((gain) => gain > 0.1)).toEqual([...Array(8).fill(false), true, true, true, true]);
});

test('nitro takes a car further, and without it the top speed holds at once', () => {
  const { topSpeed } = CARS.revolto!;
  const cruising = driven({}, { throttle: 1 }, 900).speed;
  expect(cruising).toBeGreaterThan(topSpeed * 0.85);
  expect(driven({ vz: cruising }, { throttle: 1, boost: true }, 120).speed).toBeGreaterThan(cruising + 1);
  // 50 m/s lies above the top speed. Nitro lets it stand, and the first step without nitro cuts it
  // to exactly the top speed instead of letting it fade.
  const fast = driven({ vz: 50 }, { boost: true }, 1);
  expect(fast.speed).toBeGreaterThan(topSpeed);
  fast.input.boost = false;
  fast.step(1, DT);
  expect(fast.speed).toBe(topSpeed);
});

test('nitro is spent only above 3 m/s', () => {
  expect(driven({ vz: 2 }, { boost: true }, 1).boost).toBe(1);
  expect(driven({ vz: 4 }, { boost: true }, 1).boost).toBeLessThan(1);
});

test('the brake stops a car and then backs it up to 9 m/s', () => {
  const car = driven({ vz: 20 }, { brake: 1 }, 60);
  expect(car.vz).toBeLessThan(0);
  expect(driven({}, { brake: 1 }, 120).vz).toBe(-9);
});

test('the handbrake turns the nose, not the way the car goes', () => {
  const gripping = driven({ vz: 30 }, { steer: 1 }, 20);
  const sliding = driven({ vz: 30 }, { steer: 1, handbrake: true }, 20);
  expect(sliding.driftActive).toBe(true);
  expect(sliding.yaw).toBeGreaterThan(gripping.yaw);
  // The angle of the velocity is measured like `yaw`, from +z, so the difference is the slip: the
  // nose is more than 0.2 radians ahead of the motion.
  expect(Math.atan2(sliding.vx, sliding.vz)).toBeLessThan(sliding.yaw - 0.2);
});

test('a push sideways ends at once where the car stands', () => {
  expect(driven({ vx: 3 }, {}, 1).speed).toBe(0);
});

test('a wreck pops up, comes down on its 37th step and is back on the road after 145', () => {
  const car = carAt(track, 100, { startU: 8 });
  const race = greenRace([car]);
  car.s = 100;
  car.vz = 45.54;
  car.wipeout(null, race);
  let top = 0;
  // The condition is tested after a step, so the car standing at y = 0 before the first one does
  // not count as landed.
  const landing = stepsUntil((dt) => {
    car.step(0, dt, race);
    top = Math.max(top, car.y);
  }, () => car.y === 0);
  expect([landing, top]).toEqual([37, expect.closeTo(1.42, 1)]);
  expect(landing + stepsUntil((dt) => car.step(0, dt, race), () => car.wiped === 0)).toBe(145);
  // It returns beside the centreline, shielded, where it was last seen.
  expect(car).toMatchObject({ x: -3, z: expect.closeTo(100, 6), hp: car.hpMax, shield: 2, vz: expect.closeTo(6, 9) });
});

test('a jump throws a car into the air, and landing slows it', () => {
  const ramp = ovalTrack({ jumps: [{ s: 0, len: 10, power: 1.5 }] });
  const car = carAt(ramp, 2);
  const race = greenRace([car]);
  car.vz = 30;
  car.step(0, DT, race);
  // The launch speed is the forward speed × 0.4 × the ramp's power: 30 × 0.4 × 1.5 = 18 m/s.
  expect(car).toMatchObject({ airborne: true, y: 0.01, vy: expect.closeTo(30 * 0.4 * 1.5, 1) });
  expect(race.fx).toMatchObject([{ type: 'ramp' }]);
  const speed = car.vz;
  stepsUntil((dt) => car.step(0, dt, race), () => !car.airborne);
  // The exact product also shows that flight leaves `vz` unchanged; only the landing takes 6 %.
  expect(car).toMatchObject({ y: 0, vz: speed * 0.94, landHit: expect.closeTo(0.95, 1) });
});
