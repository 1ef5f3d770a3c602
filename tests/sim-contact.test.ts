/*
 * Checks what the track does to a car: counting laps, walls, pads, pits, kerbs and putting back a
 * car that makes no headway. Lap tests do not drive; they set a car down at chosen places and let
 * the track update it there, with the clock given by hand. The others call the update or a full
 * step directly. Order matters in the lap tests, because the car remembers which checkpoints it
 * has met.
 */
import { expect, test } from 'vitest';
import { DT } from '../maths/numbers.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { carAt, greenRace, ovalTrack, stepsUntil } from './sim-fixture.ts';

const track = ovalTrack();
const { length, checkpoints } = track;

/** Shows the car to the track at one place after another. */
function visit(car: Vehicle, places: number[], t = 100): void {
  for (const s of places) {
    const at = track.pointAt(s);
    // `hint` moves with the position, so the car's index on the track fits its new place.
    Object.assign(car, { x: at.x, z: at.z, hint: at.i });
    car.trackUpdate(t, DT);
  }
}

/** The last place that does not yet count as the line: a car belongs to the nearest point. */
const end = length - 3;
/**
 * The middle of each sector: with 10 checkpoints on 3000 m these would be 150, 450 and so on up to
 * 2850.
 */
const sectors = Array.from({ length: checkpoints }, (_, k) => (k + 0.5) * (length / checkpoints));

test('a lap counts when its checkpoints were met in order', () => {
  const car = carAt(track, length - 7, { preLine: true });
  // Before the line the lap is −1, so progress is −length + (length − 7) = −7.
  expect(car).toMatchObject({ lap: -1, progress: expect.closeTo(-7, 6) });
  visit(car, [end, 1], 2);
  expect(car).toMatchObject({ lap: 0, preLine: false, bestLap: 0, lapStart: 2 });
  visit(car, [...sectors, end, 1], 62);
  // The clock started at the first crossing, at 2, so crossing at 62 makes a lap of 60.
  expect(car).toMatchObject({ lap: 1, bestLap: 60, lapsLed: 1, progress: expect.closeTo(length + 1, 6) });
  // A short cut across the infield.
  visit(car, [...sectors.filter((_, k) => k !== 5), end, 1], 90);
  expect(car.lap).toBe(1);
  visit(car, [...sectors, end, 1], 150);
  expect(car.lap).toBe(2);
});

test('a lap of three seconds counts but sets no time', () => {
  const car = carAt(track, 1);
  visit(car, [...sectors, end, 1], 3);
  // A `bestLap` of 0 means that no time is set.
  expect(car).toMatchObject({ lap: 1, bestLap: 0 });
});

test('backing over the line costs a lap', () => {
  const car = carAt(track, 1);
  visit(car, [...sectors, end, 1, end]);
  expect(car.lap).toBe(0);
  // Crossing forth and back once more ends on the same lap, so rocking on the line gains nothing
  // and loses nothing.
  visit(car, [1, end]);
  expect(car).toMatchObject({ lap: 0, progress: expect.closeTo(end, 6) });
});

test('a wall turns sideways speed back at a quarter, hurts once, and dents the side that met it', () => {
  const car = carAt(track, 100, { startU: 16 });
  const race = greenRace([car]);
  car.vx = -20;
  car.vz = 20;
  car.trackUpdate(0, DT, race);
  expect(car).toMatchObject({ wallHit: 1, vx: 5, vz: expect.closeTo(20 * 0.78, 9), offTrack: true });
  // The side of the box touches the wall, so the middle stops at 17.2 − 2.3184 = 14.8816 m; a
  // positive `startU` lies on the −x side.
  expect(car.x).toBeCloseTo(-(17.2 - car.cfg.hullHW), 4);
  expect(car.dents).toEqual([{ f: 0, r: -1, m: 0.9, k: 3 }]);
  expect(race.events).toMatchObject([{ type: 'hit', data: { cause: 'wall', amount: 7 } }]);
  expect(car.lastHitTime).toBe(0);
  // Back into the wall at the same moment: neither a second event nor a second dent may come of
  // it.
  car.x = -16;
  car.trackUpdate(0, DT, race);
  expect([race.events.length, car.dents.length]).toEqual([1, 1]);
});

test('the first pad fills the tank, the first pit harms, and a slick turns by its place in the list', () => {
  // Places are fractions of the lap. Both pads lie under the car, yet it gains 1.1 per second only
  // once.
  const zones = ovalTrack({ boostPads: [{ s: 0 }, { s: 0 }], pits: [{ s: 0.5 }, { s: 0, kind: 'slick' }] });
  const car = carAt(zones, 5);
  car.boost = 0.2;
  car.step(0, DT);
  expect(car).toMatchObject({ boost: 0.2 + 1.1 * DT, slickTime: 0.9, slickSign: 1 });
  const harmed = carAt(zones, zones.length / 2 + 5);
  harmed.step(0, DT);
  expect(harmed.hp + harmed.armor).toBeCloseTo(165 - 40 * DT, 9);
});

test('surfaces follow the car’s body, not its box', () => {
  const paved = ovalTrack({ pista: { asfalto: 10, zebra: 2 }, rua: true });
  // Measured by the box, the kerb would begin at 10 − 2.3184 ≈ 7.68, but at 9.4 the car is still
  // on asphalt.
  const under = [9.4, 9.6, 12.4, 12.6].map((startU) => {
    const car = carAt(paved, 100, { startU });
    car.step(0, DT);
    return [car.onKerb, car.offTrack];
  });
  expect(under).toEqual([[false, false], [true, false], [true, false], [false, true]]);
});

test('a car that does not get ahead is put back on its 361st step', () => {
  const car = carAt(track, length - 7, { preLine: true });
  const race = greenRace([car]);
  const unstuck = (): boolean => race.events.some((event) => event.type === 'unstuck');
  // No input is given, so progress stays at −7 throughout.
  expect(stepsUntil((dt) => car.step(0, dt, race), unstuck)).toBe(361);
});
