// How much of a slow frame a race makes up for.
import { expect, test } from 'vitest';
import { moveOn } from '../race/kinds/strides.ts';
import { demoRace } from '../workshop/demo-race.ts';

test('the lights keep their time on a slow machine, and no stutter throws a car off the road', () => {
  const { race } = demoRace({ track: 'london', field: 4, laps: 1 });
  const lights = race.countdown;
  const frame = 0.4;
  moveOn(race, frame);
  expect(lights - race.countdown).toBeCloseTo(frame, 1);
  for (let time = frame; time < lights + frame; time += frame) moveOn(race, frame);
  expect(race.state).toBe('racing');
  const before = race.ticks;
  moveOn(race, frame);
  expect(race.ticks - before).toBeLessThanOrEqual(8);
});
