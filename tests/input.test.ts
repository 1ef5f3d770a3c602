// Taps and the stick.
import { expect, test } from 'vitest';
import { Latch } from '../race/input/latch.ts';
import { readStick } from '../race/input/stick-reading.ts';
import { state } from '../race/state.ts';
import type { Race } from '../sim/race.ts';
import { quantSteer } from '../sim/input.ts';

test.each([
  ['half way', 21, 0, false, 55 / 127],
  ['within the dead zone', 3, 0, false, 0],
  ['beyond the rim', 60, 0, false, 1],
  ['to the left', -42, 0, false, -1],
  ['straight up', 0, -42, false, 0],
  ['down the screen of a turned page', 0, 42, true, 1],
  ['across the screen of a turned page', 42, 0, true, 0],
])('a thumb %s', (_, dx, dy, turned, steer) => {
  expect(quantSteer(readStick(dx, dy, turned).steer)).toBeCloseTo(steer, 9);
});

test('the knob never leaves its base', () => {
  const { x, y } = readStick(300, -400, false);
  expect([x, y].map((v) => v.toFixed(1))).toEqual(['25.2', '-33.6']);
});

test('a tap between two ticks is seen by the next tick, and only by that one', () => {
  const race = { ticks: 10 } as Race;
  state.race = race;
  const latch = new Latch();
  latch.press('KeyE');
  latch.release('KeyE');
  expect(latch.reads('KeyE')).toBe(true);
  expect(latch.reads('KeyE')).toBe(true);
  race.ticks = 11;
  expect(latch.reads('KeyE')).toBe(false);

  latch.press('KeyE');
  latch.clear();
  expect(latch.reads('KeyE')).toBe(false);
});
