/*
 * Hits cars directly, without driving them, and checks how armour, health, shields, dents and the
 * score of wipeouts respond. Each test takes a fresh pair, since damage changes the cars for good.
 * The race is handed in so that events and effects can be read back from it.
 */
import { expect, test } from 'vitest';
import { carAt, greenRace, ovalTrack } from './sim-fixture.ts';

const track = ovalTrack();
/**
 * The rival stands 20 m straight ahead, so a hit from him comes from angle 0.
 */
const pair = () => {
  const [car, rival] = [carAt(track, 100), carAt(track, 120)];
  return { car, rival, race: greenRace([car, rival]) };
};

test.each([['a fresh car', false, 165], ['a car that was put back', true, 115.5]])('%s stands its armour and health', (_, back, total) => {
  const { car } = pair();
  if (back) {
    car.respawn();
    // A car put back is shielded, and the shield would swallow the hits.
    car.shield = 0;
  }
  let taken = 0;
  while (car.wiped <= 0) {
    // Small bites keep the overshoot of the last one far below the tolerance of half a point. A
    // fresh car stands 55 armour + 110 health = 165.
    car.damage(0.05);
    taken += 0.05;
  }
  expect(taken).toBeCloseTo(total, 0);
});

test('armour takes its share as far as it reaches', () => {
  const { car, rival, race } = pair();
  car.armor = 10;
  car.damage(40, rival, race, 'missile');
  // Armour takes 10 of the 40 and health the other 30, from 110 to 80; the event still reports the
  // whole 40.
  expect(car).toMatchObject({ armor: 0, hp: 80, lastHitYaw: 0, lastHitTime: 0.9, hitFlash: 0.22 });
  expect(race.events).toMatchObject([
    { type: 'armorgone', data: { car } },
    { type: 'hit', data: { car, by: rival, amount: 40, cause: 'missile' } },
  ]);
  // The dent faces the rival, straight ahead.
  expect(car.dents).toEqual([{ f: 1, r: expect.closeTo(0, 9), m: 0.8, k: 3 }]);
});

test('a wipeout counts for the one who caused it, unless that was the driver himself', () => {
  const { car, rival, race } = pair();
  car.damage(1000, rival, race, 'mine');
  rival.damage(1000, rival, race, 'mine');
  expect([car.wipeouts, rival.wipeouts, car.takedowns, rival.takedowns]).toEqual([1, 1, 0, 1]);
  expect(race.fx).toMatchObject([{ type: 'wipeout', color: car.color }, { type: 'wipeout' }]);
  // A wreck cannot be wiped out again.
  car.damage(1000, rival, race, 'mine');
  expect(car.wipeouts).toBe(1);
});

test('a shield turns everything away', () => {
  const { car, rival, race } = pair();
  car.shield = 1;
  car.damage(1000, rival, race, 'wall');
  expect(car).toMatchObject({ hp: 110, armor: 55, shieldHit: 0.3, dents: [] });
  expect([race.events, race.fx]).toMatchObject([[], [{ type: 'shielded' }]]);
});

test('near dents become one; the fifteenth takes the place of the shallowest', () => {
  const { car } = pair();
  car.addDent(car.x, car.z + 3, 0.5);
  car.addDent(car.x, car.z + 2.5, 1.4);
  // The depths do not simply add up: 0.5 + 1.4 would be 1.9.
  expect(car.dents).toMatchObject([{ m: 1.5, k: 3 }]);
  car.dents = Array.from({ length: 14 }, (_, i) => ({ f: 1, r: 1, m: i === 5 ? 0.2 : 0.6, k: i * 7 + 3 }));
  // 3.8 m behind the middle is −0.998 of the half length 3.808, far from the dents in front. It
  // therefore merges with none of them and takes slot 5, where `k` is 5 × 7 + 3 = 38.
  car.addDent(car.x, car.z - 3.8, 0.5);
  expect(car.dents[5]).toEqual({ f: expect.closeTo(-1, 2), r: 0, m: 0.5, k: 38 });
  car.fixDents(0.22);
  expect(car.dents).toHaveLength(13);
});
