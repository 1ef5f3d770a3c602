import { readFileSync } from 'node:fs';
import { describe, expect, test, vi } from 'vitest';
import { BETWEEN, SPRITES, type CarArtSet, type PoseImage } from '../render/cars/art.ts';
import { baiaEstado } from '../render/cars/bay.ts';
import type { DrawnCar } from '../render/cars/car-view.ts';
import { ART_SLOPE, FRAME0_YAW, screenAxis, spriteFor, yawDaArte } from '../render/cars/pose.ts';
import { chaoDosPneus } from '../render/cars/stance.ts';
import { limitaEsterco } from '../render/cars/wheels.ts';
import { ISO_Y } from '../render/projection.ts';

vi.mock('../render/software.ts', () => ({ drawsInSoftware: () => false }));

const atlas: Record<string, CarArtSet> = JSON.parse(readFileSync('public/assets/cars/atlas.json', 'utf8'));

/** Fills the store as if these poses had arrived, all unless told. */
function arrived(only?: number): void {
  SPRITES.atlas = { ...atlas, plain: { ...atlas.mev!, headReal: undefined, headings: undefined } };
  SPRITES.img = Object.fromEntries(
    Object.keys(SPRITES.atlas).map((key) => [
      key,
      atlas.mev!.frames.map((_, i) => ({ key: i < atlas.mev!.first! ? key : key + BETWEEN, _ok: only === undefined || i === only }) as PoseImage),
    ]),
  );
}

const yawAt = (degrees: number): number => FRAME0_YAW + (degrees * Math.PI) / 180;

test.each([
  ['muzzo', 0, 0], ['muzzo', 20, 17], ['muzzo', 10, 0], ['muzzo', 25, 1], ['muzzo', 350, 0],
  ['mev', 360, 0], ['mev', -360, 0], ['mev', 175, 8], ['mev', 350, 17], ['mev', -730, 17],
  ['whale', 179, 9], ['whale', 181, 8], ['whale', 180.25, 8],
  ['plain', 350, 0], ['plain', 337, 15],
])('%s turned by %d degrees shows pose %d', (key, degrees, pose) => {
  arrived();
  const shown = spriteFor(key, yawAt(degrees));
  expect(shown?.idx).toBe(pose);
  expect(shown?.frameYaw).toBeCloseTo(yawAt(shown!.head));
});

test('a car keeps its picture until it has clearly turned on', () => {
  arrived();
  let shown: number | undefined;
  const turn = (degrees: number): number => {
    const pose = spriteFor('muzzo', yawAt(degrees), shown, true)!;
    shown = pose.frameYaw;
    return pose.head;
  };
  // Halfway between 50 and 61.7 degrees, and beyond it on both sides.
  expect([55, 56.5, 55, 57.5, 55, 59, 56.5, 55, 52].map(turn)).toEqual([50, 50, 50, 50, 50, 61.7, 61.7, 61.7, 50]);
  // Others have no use for what lies between the first poses.
  expect([10, 71].map((degrees) => [turn(degrees), spriteFor('muzzo', yawAt(degrees))!.head])).toEqual([[10, 0], [71.1, 61.7]]);
});

test('seen from the side, a car turns on between its pictures', () => {
  arrived();
  const car = { cfg: { id: 'revolto' }, yaw: 0, wiped: 0 } as DrawnCar;
  // How steeply its flank lies on the screen, degree by degree.
  const slopes = Array.from({ length: 60 }, (_, i) => {
    car.yaw = yawAt(60 + i);
    const shown = spriteFor('muzzo', car.yaw, car._pose, true)!;
    car._pose = shown.frameYaw;
    return Math.tan(screenAxis(shown.frameYaw)) * (ART_SLOPE / ISO_Y) + chaoDosPneus(shown, car).m;
  });
  const steps = slopes.slice(1).map((slope, i) => slope - slopes[i]!);
  // A new picture alone would be a step of 0.07.
  expect(Math.max(...steps)).toBeLessThan(0.03);
  expect(Math.min(...steps)).toBeGreaterThan(0);
});

test('the nearest pose that has arrived stands in for others', () => {
  arrived(3);
  expect(spriteFor('mev', yawAt(0))).toMatchObject({ idx: 3, head: 61.7 });
  arrived(-1);
  expect(spriteFor('mev', 0)).toBeNull();
  expect(spriteFor('nobody', 0)).toBeNull();
});

test.each([
  ['at rest, almost from behind', 348, {}, 0],
  ['at rest, almost from the front', 168, {}, 180],
  ['at rest, seen from the side', 300, {}, 300],
  ['rolling off', 348, { speed: 5.9 }, 0],
  ['driving off', 348, { speed: 6 }, 348],
  ['over the line', 348, { preLine: false }, 348],
  ['wiped out', 348, { wiped: 1 }, 348],
])('a car on the grid %s', (_, degrees, changes, drawn) => {
  const car = { preLine: true, speed: 0, wiped: 0, ...changes } as DrawnCar;
  expect(yawDaArte(car, yawAt(degrees))).toBeCloseTo(yawAt(drawn));
});

test('steering passes up to its knee and never reaches the limit', () => {
  const steered = [0.29, 0.6, -0.6, 5].map((angle) => limitaEsterco(angle, [0.415, 1]));
  expect(steered[0]).toBe(0.29);
  expect(steered[1]).toBeCloseTo(0.4133, 4);
  expect(steered[2]).toBe(-0.6);
  expect(steered[3]).toBeLessThanOrEqual(0.415);
});

describe('the missile bay', () => {
  /** Lets time pass in frames of a 60th; tells hatch, cradle and missile after it. */
  function wait(car: DrawnCar, seconds: number) {
    let now = car._baia?.t ?? 0;
    for (let i = 0; i < Math.round(60 * seconds); i++) baiaEstado(car, (now += 1 / 60));
    const { p, s, m, flash, fumo } = car._baia!.l[0];
    return { hatch: p, cradle: s, missile: m, smoke: fumo.length, launched: flash < seconds + 0.001 };
  }
  const ready = { hatch: 1, cradle: 1, missile: true, smoke: 0, launched: false };
  const closed = { hatch: 0, cradle: 0, missile: false, smoke: 0, launched: false };
  const armed = (ammo: number): DrawnCar => {
    const car = { ammo, wiped: 0 } as DrawnCar;
    baiaEstado(car, 0);
    expect(wait(car, 0.85)).toEqual(ready);
    return car;
  };

  test('reloads after a shot and closes after the last', () => {
    const car = armed(2);
    car.ammo = 1;
    expect(wait(car, 0.1)).toMatchObject({ missile: false, smoke: 8, launched: true });
    expect(wait(car, 1.1)).toEqual(ready);
    car.ammo = 0;
    expect(wait(car, 0.1).launched).toBe(true);
    expect(wait(car, 0.9)).toEqual(closed);
  });

  test('keeps a missile that was not raised, and moves once a picture', () => {
    const car = { ammo: 3, wiped: 0 } as DrawnCar;
    baiaEstado(car, 0);
    wait(car, 0.45);
    car.ammo = 2;
    const state = structuredClone(baiaEstado(car, 0.5));
    expect(state.l[0]).toMatchObject({ m: true, flash: expect.closeTo(9.5) });
    expect(baiaEstado(car, 0.5)).toEqual(state);
  });

  test('a wipe-out takes all missiles, a repaired car brings them back', () => {
    const car = armed(3);
    car.wiped = 2;
    expect(wait(car, 0.1).launched).toBe(true);
    expect(wait(car, 1.2)).toEqual(closed);
    car.wiped = 0;
    expect(wait(car, 0.85)).toEqual(ready);
  });
});
