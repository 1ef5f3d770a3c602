// What the instruments over the race say.
import { describe, expect, test } from 'vitest';
import { fmtTime } from '../ui/format.ts';
import { gArc, gXY } from '../race/hud/gauge-picture.ts';
import {
  gearChange, needleAfter, needleTarget, nitroLights, pedalLight, redlined, revLights,
} from '../race/hud/gauge-reading.ts';
import { hurtOpacity, hurtSide, onScreen } from '../race/hud/hurt.ts';
import { aroundCar } from '../race/hud/map-track.ts';
import { gapTo, rowLimit, shownCars } from '../race/hud/running-order.ts';
import { orderOnShow } from '../render/order-on-show.ts';

test.each([
  ['standing', needleTarget(0), -135],
  ['at 120 km/h', Math.round(needleTarget(120 / 3.6)), 0],
  ['beyond the scale', needleTarget(100), 135],
  ['almost there', needleAfter(-0.05, 0, 1 / 60), 0],
  ['a shift light at idle', revLights(0.14), 0],
  ['shift lights at the limiter', revLights(1), 24],
  ['shift lights beyond it', revLights(1.06), 24],
  ['nitro of a fresh tank', nitroLights(1), 10],
  ['nitro of a third', nitroLights(0.33), 3],
  ['the redline', redlined(0.95, 0), true],
  ['the redline in a gear change', redlined(0.95, 0.05), false],
  ['a free pedal', pedalLight(0), 0.14],
  ['a pressed pedal', pedalLight(1), 1],
  ['an upshift', gearChange(1, { gear: 2, shiftTime: 0.1 }), 1],
  ['an upshift seen again', gearChange(2, { gear: 2, shiftTime: 0.1 }), 0],
  ['a downshift', gearChange(3, { gear: 2, shiftTime: 0.05 }), -1],
  ['a car put back into first', gearChange(3, { gear: 0, shiftTime: 0 }), 0],
])('the gauge: %s', (_, shown, expected) => {
  expect(shown).toBe(expected);
});

test('the needle moves alike at any frame rate', () => {
  let slow = -135;
  let fast = -135;
  for (let i = 0; i < 6; i++) slow = needleAfter(slow, 60, 1 / 30);
  for (let i = 0; i < 24; i++) fast = needleAfter(fast, 60, 1 / 120);
  expect(fast).toBeCloseTo(slow, 6);
});

test('angles run clockwise from twelve o’clock', () => {
  expect([gXY(100, 0), gXY(100, 90), gXY(90, -135)]).toEqual(['120 20', '220 120', '56.36 183.64']);
  expect(gArc(90, 100, 0, 200)).toContain('A100 100 0 1 1');
});

test.each([
  [5.25, '0:05.25'],
  [75.5, '1:15.50'],
  [59.995, '1:00.00'],
  [600, '10:00.00'],
])('%f seconds read %s', (seconds, text) => {
  expect(fmtTime(seconds)).toBe(text);
});

test.each([
  [3, 'bottom'],
  [-3, 'bottom'],
  [1, 'right'],
  [-1, 'left'],
  [0.5, 'top'],
  [2 * Math.PI - 1, 'left'],
])('a hit from %f rad lights the edge: %s', (bearing, side) => {
  expect(hurtSide(bearing)).toBe(side);
});

test.each([
  [Math.PI / 4, 'bottom'],
  [-Math.PI / 4, 'right'],
  [(-3 * Math.PI) / 4, 'top'],
  [(3 * Math.PI) / 4, 'left'],
])('seen from above, a hit from %f rad on the ground lights the edge: %s', (yaw, side) => {
  expect(hurtSide(onScreen(yaw))).toBe(side);
});

test('the light of a hit fades', () => {
  expect([0.95, 0.9, 0.45, 0].map(hurtOpacity)).toEqual(['1.00', '1.00', '0.50', '0.00']);
});

describe('the running order', () => {
  const order = ['a', 'b', 'c', 'd', 'e', 'f'];

  test.each([
    ['a phone', 'e', rowLimit(true, 390), 'abe'],
    ['a low window', 'f', rowLimit(false, 460), 'abcf'],
    ['a desktop', 'f', rowLimit(false, 800), 'abcdef'],
    ['a leader on a phone', 'a', rowLimit(true, 390), 'abc'],
  ])('%s', (_, hero, limit, shown) => {
    expect(shownCars(order, hero, limit).join('')).toBe(shown);
  });

  test.each([
    ['level with the leader', 10_000, ''],
    ['on the same lap', 9160, '+840m'],
    ['far behind', 8800, '+1.2km'],
    ['across the line from the leader', 9996, '+4m'],
    ['lapped, metres behind on the road', 5997, '+1L'],
  ])('%s', (_, progress, gap) => {
    expect(gapTo({ progress: 10_000 }, { progress }, 4000)).toBe(gap);
  });

  test('shows cars side by side in one order until one is a metre ahead, or home', () => {
    const [a, b] = [{ name: 'a', progress: 100, pos: 1, finished: false }, { name: 'b', progress: 100, pos: 2, finished: false }];
    const race = { order: [a, b] } as never;
    const after = (change: () => unknown): string => (change(), orderOnShow(race).map(({ name }) => name).join(''));
    expect(after(() => (b.progress = 100.9))).toBe('ab');
    expect(after(() => (b.progress = 101.1))).toBe('ba');
    expect(after(() => (a.progress = 101.5))).toBe('ba');
    expect(after(() => (a.finished = true))).toBe('ab');
  });
});

test('the turning map shows what lies ahead above the car, and never mirrored', () => {
  // The car drives to the left of the map, so that the map's upper side lies to its right.
  const at = aroundCar([50, 50], [-1, 0], 200, 100, 0.5);
  expect(at(50, 50)).toEqual([100, 62]);
  expect(at(30, 50)).toEqual([100, 52]);
  expect(at(50, 30)).toEqual([110, 62]);
});
