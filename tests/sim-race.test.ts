/*
 * Runs whole races tick by tick and checks the clock, the ranking, the events, contact between
 * cars and the computer drivers. Contact is tested by calling the collision pass alone, so that
 * nothing but the push moves the cars. Drivers are first asked for single decisions and then race
 * on every track. Generators get fixed seeds, which makes the long races repeatable.
 */
import { expect, test } from 'vitest';
import { content } from '../content/content.ts';
import { buildRace } from '../sim/builder.ts';
import { DT } from '../maths/numbers.ts';
import { sim } from '../sim/sim.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { carAt, greenRace, ovalTrack, stepsUntil } from './sim-fixture.ts';

const track = ovalTrack();

test('the light turns green on tick 193; real time is owed, never dropped', () => {
  const race = new sim.Race({ track, cars: [carAt(track, 0)] });
  Object.assign(race.cars[0]!.input, { throttle: 1, fire: true, boost: true });
  // A call returns how many ticks it ran. The long second yields 8 at once and 7 more on the next
  // call, which adds no time itself.
  expect([race.advance(1), race.advance(0), race.advance(0)]).toEqual([8, 7, 0]);
  expect([race.advance(DT), race.advance(DT), race.advance(0.05)]).toEqual([1, 1, 3]);
  // During the countdown throttle and fire are cleared, while boost may stay pressed.
  expect(race.cars[0]).toMatchObject({ speed: 0, ammo: 3, input: { throttle: 0, fire: false, boost: true } });
  while (race.state === 'countdown') race.tick();
  expect(race.ticks).toBe(193);
  race.tick();
  // Race time stands still until the light is green, so the first tick after it brings exactly one
  // DT.
  expect([race.ticks, race.time]).toEqual([194, DT]);
});

test('finished cars rank by their time, the others by distance, equals by the grid', () => {
  const [slow, fast, third, fourth] = [carAt(track, 0), carAt(track, 300), carAt(track, 600), carAt(track, 900)];
  const race = greenRace([slow, fast, third, fourth], { laps: 1 });
  third.s = fourth.s = 900;
  // The last two share one place to force a tie. They hang in the air because cars there do not
  // collide; on the ground they would be pushed apart and the tie broken.
  Object.assign(fourth, { x: third.x, z: third.z, hint: third.hint, airborne: true, y: 50 });
  Object.assign(third, { airborne: true, y: 50 });
  fast.lap = 1;
  race.tick();
  slow.lap = 1;
  race.tick();
  expect(race.order).toEqual([fast, slow, third, fourth]);
  expect(race.order.map((car) => car.pos)).toEqual([1, 2, 3, 4]);
  expect(race.results).toEqual([fast, slow]);
  // A finished car drives on by itself at a throttle of 0.4.
  expect(fast.input).toMatchObject({ throttle: 0.4 });
  third.lap = fourth.lap = 1;
  race.tick();
  expect([race.state, race.results]).toEqual(['finished', [fast, slow, third, fourth]]);
  expect(race.events.map((event) => event.type === 'finish' && event.data.place)).toEqual([1, 2, 3, 4]);
  race.tick();
  // Ticks go on counting after the finish, but the race time stops.
  expect([race.ticks, race.time]).toEqual([4, 3 * DT]);
});

test('only the newest 64 events are kept', () => {
  const car = carAt(track, 0);
  const race = greenRace([car]);
  for (let place = 1; place <= 70; place++) race.event('finish', { car, place });
  // Of 70 events the first six are gone, so the oldest left is the 7th.
  expect([race.events.length, race.events[0]!.data]).toEqual([64, { car, place: 7 }]);
});

test('hooks see every tick before it runs', () => {
  const race = greenRace([carAt(track, 0)]);
  const seen: number[] = [];
  race.beforeTick.push((of) => seen.push(of.ticks));
  race.tick();
  race.advance(0.05);
  // One tick and then three from 0.05 s; each hook call sees the count before its tick.
  expect(seen).toEqual([0, 1, 2, 3]);
});

function crash(a: Vehicle, b: Vehicle): ReturnType<typeof greenRace> {
  const race = greenRace([a, b]);
  race.collide();
  return race;
}

test('a full head-on hit hurts and dents both, and they part at a tenth of their speed', () => {
  const [a, b] = [carAt(track, 0), carAt(track, 7, { startYaw: Math.PI })];
  a.vz = 10;
  b.vz = -10;
  const race = crash(a, b);
  // Two half lengths make 7.616 m, so at 7 m the cars overlap by 0.616 and are pushed apart by
  // that much.
  expect(b.z - a.z).toBeCloseTo(2 * a.cfg.hullHL, 4);
  expect([a.vz, b.vz]).toEqual([-1, 1].map((v) => expect.closeTo(v, 9)));
  for (const car of [a, b]) {
    expect(car).toMatchObject({ wallHit: 1, dmgCool: 0.4, dents: [{ f: expect.closeTo(1, 4), r: expect.closeTo(0, 4), m: 0.7 }] });
  }
  expect(race.events).toMatchObject([{ data: { car: a, by: b, amount: 11, cause: 'ram' } }, { data: { car: b, by: a } }]);
});

test('boxes are pushed apart to a hundredth of a millimetre, and left alone beyond it', () => {
  const width = 2 * carAt(track, 0).cfg.hullHW;
  // A gap of 0.9e-5 m still counts as contact although the boxes do not overlap, and is widened to
  // 1e-5; at 2e-5 nothing happens.
  const gaps = [0, 0.9e-5, 2e-5].map((gap) => {
    const [a, b] = [carAt(track, 0), carAt(track, 0)];
    b.x = width + gap;
    crash(a, b);
    return b.x - a.x - width;
  });
  expect(gaps).toEqual([1e-5, 1e-5, 2e-5].map((gap) => expect.closeTo(gap, 10)));
});

test('cars in the air and wrecks touch nobody', () => {
  for (const state of [{ airborne: true }, { wiped: 1 }]) {
    // At 2 m the boxes overlap deeply, so any push would show in `z`.
    const [a, b] = [carAt(track, 0), carAt(track, 2)];
    Object.assign(b, state);
    crash(a, b);
    expect([a.z, b.z]).toEqual([0, expect.closeTo(2, 9)]);
  }
});

test('a computer driver on the wrong way turns round before it thinks of anything else', () => {
  const car = carAt(track, 100, { startYaw: Math.PI });
  const ai = new sim.AiDriver(car, 0.96, new sim.Rng(3));
  // Copied before the call, to show that neither timer nor generator moved. The other car stands
  // 40 m in front of the turned nose, which still must not lead to a shot.
  const { fireTimer, decide } = ai;
  const draws = ai.rng.s;
  ai.think(1, 0, greenRace([car, carAt(track, 60)]));
  expect(car.input).toMatchObject({ throttle: 0, brake: 1, fire: false });
  expect([ai.fireTimer, ai.decide, ai.rng.s]).toEqual([fireTimer, decide, draws]);
});

test('a computer driver alone on the road draws no chance and uses its nitro on the straight', () => {
  const car = carAt(track, 0);
  const ai = new sim.AiDriver(car, 0.96, new sim.Rng(3));
  const race = greenRace([car], { ais: [ai] });
  // The generator's state changes with each draw, so an equal state means that none was made.
  const draws = ai.rng.s;
  stepsUntil(() => race.tick(), () => car.boosting);
  expect([ai.state, ai.rng.s, car.speed > 19]).toEqual(['RACE', draws, true]);
});

test.each([4, 6])('%i computer drivers bring a race home on every track', (field) => {
  for (const { id } of content.TRACKS) {
    const { race, hero } = buildRace(sim, content, { track: id, seed: 11, driver: 'luna', field, laps: 2 });
    // The hero gets a computer driver too, since nobody steers him here.
    race.ais.unshift(new sim.AiDriver(hero, 0.96, new sim.Rng(12)));
    stepsUntil(() => race.tick(), () => race.state === 'finished', 12_000);
    expect(race.state, id).toBe('finished');
    for (const { bestLap, finishTime } of race.cars) {
      // This also rules out 0, which would mean that no lap time was set.
      expect(bestLap, id).toBeGreaterThan(25);
      expect(finishTime, id).toBeLessThan(120);
    }
  }
});
