/*
 * Drives locks, shots, mines, slicks and boxes step by step with DT and checks the exact step at
 * which something happens. Each test places its own cars on one shared oval and puts them into a
 * race that has already started; the weapon or box is then stepped by hand, without the rest of
 * the race running. Results are read from the cars, from race.events and from race.fx. The step
 * counts depend on DT and on the weapons' values, so a change to either moves them.
 */
import { expect, test } from 'vitest';
import { DT } from '../maths/numbers.ts';
import { buildPickups, Pickup, type PickupKind } from '../sim/pickups.ts';
import { Ordnance, Projectile, WEAPON } from '../sim/weapons.ts';
import { carAt, greenRace, ovalTrack, stepsUntil } from './sim-fixture.ts';

const track = ovalTrack();

test('a lock takes 51 steps after the first, marks its target half-way, and is lost in 28', () => {
  const [hunter, prey] = [carAt(track, 0), carAt(track, 40)];
  const race = greenRace([hunter, prey]);
  const seek = (dt: number): void => race.updateLock(hunter, dt);
  // The first step just picks the target, with progress still at 0; the counts below begin after
  // it.
  seek(DT);
  expect(hunter).toMatchObject({ lockOn: prey, lockProgress: 0 });
  expect(stepsUntil(seek, () => hunter.lockProgress > 0.45)).toBe(23);
  // The lock goes on from where the line above left it, so the 23 steps already taken are added.
  expect(23 + stepsUntil(seek, () => hunter.lockProgress === 1)).toBe(51);
  const nearer = carAt(track, 20);
  race.cars.push(nearer);
  seek(DT);
  // A change of target does not begin from nothing: a quarter of the progress is there after the
  // first step, and the other three quarters take 39 steps instead of 51.
  expect(hunter).toMatchObject({ lockOn: nearer, lockProgress: 0.25 });
  expect(stepsUntil(seek, () => hunter.lockProgress === 1)).toBe(39);
  // Turned round, the hunter has both cars behind it. The progress runs down instead of vanishing,
  // and the target is let go when it reaches 0.
  hunter.yaw = Math.PI;
  expect(stepsUntil(seek, () => hunter.lockProgress === 0)).toBe(28);
  expect(hunter.lockOn).toBeNull();
});

test('at equal distance the later car is locked; wrecks and finished cars never', () => {
  // Cars 1 and 2 stand 40 m ahead, 6 m to either side. Cars 3 and 4 are nearer, at 30 m, but one
  // has finished and the other is a wreck, so the lock must pass over both.
  const cars = [carAt(track, 0), ...[6, -6, 0, 0].map((startU, i) => carAt(track, i < 2 ? 40 : 30, { startU }))];
  cars[3]!.finished = true;
  cars[4]!.wiped = 1;
  const race = greenRace(cars);
  race.updateLock(cars[0]!, DT);
  expect(cars[0]!.lockOn).toBe(cars[2]);
  // The same finished car is found when nearestAhead is asked directly, so a caller that wants
  // cars still racing cannot rely on it alone for that.
  expect(race.nearestAhead(cars[0]!, 0, 0, 0, 60)).toBe(cars[3]);
});

// Just a full lock gives a guided missile, and firing it uses the lock up. At 0.999 the straight
// shot leaves and the progress stays. The target is kept in both cases, and the event names the
// weapon 'missile' for both, so `locked` is what tells them apart.
test.each([
  ['locked', 1, WEAPON.missile, 0],
  ['almost locked', 0.999, WEAPON.dumb, 0.999],
])('one trigger fires a shot that fits: %s', (_, lockProgress, def, left) => {
  const [hunter, prey] = [carAt(track, 0), carAt(track, 40)];
  const race = greenRace([hunter, prey]);
  Object.assign(hunter, { lockOn: prey, lockProgress });
  hunter.input.fire = true;
  race.resolveWeapons(hunter);
  expect(race.projectiles).toMatchObject([{ def, x: 0, z: 2.35 + 1.2, yaw: 0 }]);
  expect(hunter).toMatchObject({ ammo: 2, lockProgress: left, lockOn: prey });
  expect(race.events).toMatchObject([{ type: 'fire', data: { weapon: 'missile', locked: lockProgress === 1 } }]);
});

test('triggers held down work every 34 and every 31 steps, while there is something left', () => {
  const car = carAt(track, 0);
  const race = greenRace([car]);
  car.input.fire = true;
  car.input.drop = true;
  const steps = { fire: [] as number[], drop: [] as number[] };
  for (let step = 0; step < 120; step++) {
    race.resolveWeapons(car);
    // Taking the events out at each step keeps a shot from being counted again in the next one.
    for (const { type } of race.events.splice(0)) if (type === 'fire' || type === 'drop') steps[type].push(step);
    car.step(0, DT);
  }
  // A fourth shot would be due at step 102 and a third drop at step 62, both within the 120 steps;
  // they are missing because the car has run out.
  expect(steps).toEqual({ fire: [0, 34, 68], drop: [0, 31] });
});

test.each([[WEAPON.missile, 157], [WEAPON.dumb, 133]])('a shot that meets nobody expires without a bang: %#', (def, steps) => {
  const race = greenRace([carAt(track, -300)]);
  const shot = new Projectile(race.cars[0]!, def, 0, -300, 0, race);
  expect(stepsUntil((dt) => shot.step(dt, race), () => shot.dead)).toBe(steps);
  // A burst would leave a 'boom' here, as in the test at the edge of the road below. None means
  // that the shot ended by its age.
  expect(race.fx).toEqual([]);
});

test('a guided missile finds a car beside its path, a straight one passes it', () => {
  const hits = [WEAPON.missile, WEAPON.dumb].map((def) => {
    const [hunter, prey] = [carAt(track, 0), carAt(track, 60, { startU: 12 })];
    const race = greenRace([hunter, prey]);
    const shot = new Projectile(hunter, def, 0, 3, 0, race);
    stepsUntil((dt) => shot.step(dt, race), () => shot.dead);
    // 110 is the health of an undamaged car, so anything below it means a hit.
    return prey.hp < 110;
  });
  expect(hits).toEqual([true, false]);
});

test('a shot bursts 1.5 m beyond the half-width, and flies through cars in the air', () => {
  const [hunter, jumper] = [carAt(track, 0), carAt(track, 0, { startU: -8 })];
  jumper.airborne = true;
  const race = greenRace([hunter, jumper]);
  const shot = new Projectile(hunter, WEAPON.dumb, 0, 0, Math.PI / 2, race);
  stepsUntil((dt) => shot.step(dt, race), () => shot.dead);
  // The shot flies along +x, to the right, through the jumping car at x = 8. This oval has no
  // walls, so its half-width of 17.2 m plus 1.5 m sets the limit.
  expect(shot.x).toBeGreaterThan(18.7);
  expect([race.fx, jumper.hp]).toMatchObject([[{ type: 'boom' }], 110]);
});

test('a mine waits 36 steps for others and 72 for its owner', () => {
  const owner = carAt(track, 0);
  const explodes = (cars = [owner]): number => {
    const race = greenRace(cars);
    // The mine lies right where its owner stands, so the owner is in reach from the first step and
    // just the waiting time holds the blast back.
    const mine = new Ordnance(owner, WEAPON.mine, 'mine', 0, 0);
    return stepsUntil((dt) => mine.step(dt, race), () => mine.dead);
  };
  expect([explodes(), explodes([owner, carAt(track, 3)])]).toEqual([72, 36]);
  // Nothing faces the attacker, and nobody earns a takedown.
  expect(owner).toMatchObject({ dents: [], takedowns: 0, lastHitTime: 0.9 });
});

test('a slick arms on its 13th step, turns cars by where it lies, and dries after 960', () => {
  const [owner, car] = [carAt(track, 200), carAt(track, 0)];
  const race = greenRace([owner, car]);
  const slick = new Ordnance(owner, WEAPON.slick, 'slick', -2.5, 0);
  expect(stepsUntil((dt) => slick.step(dt, race), () => car.slickTime === 1)).toBe(13);
  // Left is −x here: the slick at −2.5 lies to the left of the car at 0, which gives a sign of 1.
  expect(car.slickSign).toBe(1);
  expect(13 + stepsUntil((dt) => slick.step(dt, race), () => slick.dead)).toBe(960);
});

test('a box goes to the first car and is back after 541 steps', () => {
  const cars = [carAt(track, 0), carAt(track, 1)];
  const race = greenRace(cars);
  const box = new Pickup(track, 0, 0, 'muzzo');
  const take = (dt: number): void => box.step(dt, race);
  take(DT);
  expect(cars.map((car) => car.muzzoPicked)).toEqual([1, 0]);
  // The first car has not moved, so it takes the box again in the very step in which it returns.
  expect(stepsUntil(take, () => cars[0]!.muzzoPicked === 2)).toBe(541);
});

test('every box gives its item, up to what the car can carry', () => {
  // Calls give directly, so neither the reach of a box nor the time until its return matters here.
  const gift = (kind: PickupKind, before: object): object => {
    const car = Object.assign(carAt(track, 0), before);
    new Pickup(track, 0, 0, kind).give(car, greenRace([car]));
    return car;
  };
  expect(gift('ammo', { ammo: 5 })).toMatchObject({ ammo: 6 });
  expect(gift('drop', { drops: 1 })).toMatchObject({ drops: 3 });
  expect(gift('nitro', { boost: 0.25 })).toMatchObject({ boost: 0.8 });
  expect(gift('shield', { shield: 6 })).toMatchObject({ shield: 6 });
  expect(gift('armor', { armor: 0 })).toMatchObject({ armor: 55 * 0.55 });
  // A fresh car holds more health than a repair leaves it.
  expect(gift('repair', {})).toMatchObject({ hp: 110 * 0.55 });
});

test('boxes lie in three lanes, the same ones for the same seed', () => {
  const boxes = buildPickups(track, 7);
  expect(buildPickups(track, 7)).toEqual(boxes);
  // Thirteen boxes for every ten stretches of 110 m: a lap of 1100 m would get 13.
  expect(boxes).toHaveLength(Math.round((track.length / 110) * 1.3));
  expect(boxes.slice(0, 4).map((box) => box.u / track.lineHalf)).toEqual([-0.52, 0, 0.52, -0.52].map((u) => expect.closeTo(u, 9)));
  // The beginning of the lap, about 8 % of it, stays free of boxes, and so do its last 20 m.
  expect(boxes[0]!.s).toBeGreaterThan(track.length * 0.08 - 10);
  expect(boxes.at(-1)!.s).toBeLessThan(track.length - 20);
});
