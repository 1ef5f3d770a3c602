/*
 * Checks the simulation's own mathematics: functions at their edges, agreement with the
 * platform's, the random generator, rounding, conversion to 32 bits and wrapping. Exact figures
 * are compared wherever a race must come out the same on every machine, and a tolerance is used
 * only against the platform's functions. Random samples come from the generator under test with
 * fixed seeds, so a failure can be repeated.
 */
import { expect, test } from 'vitest';
import { dmath } from '../maths/dmath.ts';
import { lastAtOrBelow, Rng, roundExact, roundHalfUp, toI32, toU32, wrapAngle, wrapLap } from '../maths/numbers.ts';

const { atan, atan2, cos, exp, hypot, log, PI, pow, pow2, sin, tan } = dmath;

// Some answers differ from the platform's on purpose of the table: the sign of zero is ignored, so
// atan2(-0, -1) is PI and pow(-0, -1) is Infinity, where Math gives the negatives. Squaring 1e200
// would overflow, so hypot cannot just square and add. wrapAngle keeps both ends, PI and −PI.
test.each([
  // The platform's own functions give other last bits for the first two.
  ['exp(1)', exp(1), 2.7182818284590455],
  ['pow(0.5, 1.3)', pow(0.5, 1.3), 0.4061261981781178],
  ['exp of a subnormal result', exp(-720) > 2.03e-313 && exp(-720) < 2.04e-313, true],
  ['pow2 at the bottom', [pow2(-1074), pow2(-1075)], [Number.MIN_VALUE, 0]],
  ['pow2 at the top', [pow2(1023), pow2(1024)], [2 ** 1023, Infinity]],
  ['pow of a negative base', [pow(-8, 1 / 3), pow(-2, 3)], [NaN, -exp(3 * log(2))]],
  ['pow of zero', [pow(-0, -1), pow(0, 3), pow(0, 0)], [Infinity, 0, 1]],
  ['log at its edges', [log(0), log(-1), log(Infinity)], [-Infinity, NaN, Infinity]],
  ['atan far out', [atan(1e11), atan(1e12), atan(-Infinity)], [1.5707963267948966, 1.5707963267948966, -1.5707963267948966]],
  ['atan2 on the axes', [atan2(0, -1), atan2(-0, -1), atan2(0, 0), atan2(-1, 0)], [PI, PI, 0, -PI / 2]],
  ['hypot', [hypot(3, 4), hypot(0, -7), hypot(1e200, 1e200)], [5, 7, 1e200 * Math.SQRT2]],
  ['angles that are none', [sin(Infinity), cos(NaN), tan(-Infinity)], [NaN, NaN, NaN]],
  ['wrapAngle', [wrapAngle(3 * PI), wrapAngle(-PI), wrapAngle(PI + 0.1)], [PI, -PI, PI + 0.1 - 2 * PI]],
])('%s', (_, value, expected) => {
  // NaN equals NaN here, which the undefined cases rely on.
  expect(value).toEqual(expected);
});

test('agrees with the platform to the last digits everywhere', () => {
  const rng = new Rng(9);
  // The relative error, with a floor of 0.001 under the divisor, so that results near zero do not
  // blow it up.
  const off = (own: number, theirs: number): number => Math.abs(own - theirs) / Math.max(Math.abs(theirs), 1e-3);
  let worst = 0;
  for (let i = 0; i < 20_000; i++) {
    const x = rng.range(-7, 7);
    const y = rng.range(-7, 7);
    worst = Math.max(
      worst,
      off(sin(x), Math.sin(x)), off(cos(x), Math.cos(x)), off(atan(x), Math.atan(x)), off(atan2(y, x), Math.atan2(y, x)),
      off(exp(x), Math.exp(x)), off(log(x + 8), Math.log(x + 8)), off(pow(x + 8, y), Math.pow(x + 8, y)),
    );
  }
  expect(worst).toBeLessThan(1e-13);
});

test('the generator repeats its numbers, and takes any seed', () => {
  const rng = new Rng(1);
  expect([rng.next(), rng.next(), rng.next()]).toEqual([0.6270739405881613, 0.002735721180215478, 0.5274470399599522]);
  expect(new Rng(0).next()).toBe(0.26642920868471265);
  // Seeds are reduced to 32 bits, so −1 and 4294967295 start the same sequence.
  expect(new Rng(-1)).toEqual(new Rng(4294967295));
  expect(new Rng(2 ** 32 + 5)).toEqual(new Rng(5));
  expect(new Rng(NaN)).toEqual(new Rng(0));
});

test('whole numbers and decimals', () => {
  // Halves go upwards, −2.5 to −2. Adding 0.5 to 0.49999999999999994 already gives 1 in floating
  // point, so flooring that sum would be wrong.
  expect([-2.5, 2.5, 0.49999999999999994].map(roundHalfUp)).toEqual([-2, 3, 0]);
  expect([roundExact(1.005, 2), roundExact(2.5, 0), roundExact(-2.5, 0), roundExact(0.125, 2)]).toEqual([1, 3, -3, 0.13]);
  expect([toU32(-1), toU32('7.9'), toU32(undefined), toI32(2 ** 31), toI32('x')]).toEqual([4294967295, 7, 0, -(2 ** 31), 0]);
  // The result is an index: 9.5 gives 2, the place of 7. A value below the first entry gives 0 as
  // well.
  expect([-1, 0, 3, 9.5, 10, 25].map((value) => lastAtOrBelow([0, 3, 7, 10], value))).toEqual([0, 0, 1, 2, 3, 3]);
});

test('wrapping a lap distance is two remainders, to the last bit', () => {
  const rng = new Rng(4);
  for (let i = 0; i < 50_000; i++) {
    const length = rng.range(1, 2000);
    // Four kinds take turns: up to three laps either way, whole laps, just below zero and just
    // short of a lap. For −1e-17, adding the length rounds to the length itself, and the second
    // remainder makes it 0.
    const s = [rng.range(-3, 3) * length, rng.int(5) * length, -1e-17, length - 1e-13][i % 4]!;
    expect(wrapLap(s, length)).toBe(((s % length) + length) % length);
  }
});
