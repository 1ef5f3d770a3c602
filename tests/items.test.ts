import { expect, test } from 'vitest';
import { spawn } from '../render/effects/particles.ts';
import { consumeFx } from '../render/effects/race-effects.ts';
import type { Stage } from '../render/effects/stage.ts';
import { float, say } from '../render/effects/texts.ts';
import { m3dNome } from '../render/effects/fx-images.ts';
import type { Race, RaceEffect } from '../sim/race.ts';
import type { Vehicle } from '../sim/vehicle.ts';

function newStage(maxParticles = 620): Stage {
  const stage = {
    time: 5, cam: { x: 0, z: 0, shake: 0 }, maxParticles,
    particles: [], pool: [], explosoes: [], floaters: [], bubbles: [],
    spawn: (...words: [number, number, number, object]) => spawn(stage, ...words),
  } as unknown as Stage;
  return stage;
}

const at = { x: 1, z: 2, t: 0 };
const boom: RaceEffect = { ...at, type: 'boom' };
const wipeout: RaceEffect = { ...at, type: 'wipeout', color: '' };

test.each<[string, RaceEffect[], { blasts: number; particles: number; shake: number; texts?: string[] }]>([
  ['two hits', [boom, boom], { blasts: 2, particles: 40, shake: 0.6 }],
  ['nine hits', Array.from({ length: 9 }, () => boom), { blasts: 8, particles: 180, shake: 1 }],
  ['a wiped-out car', [wipeout], { blasts: 0, particles: 78, shake: 1.7, texts: ['REKT'] }],
  ['a hit after it calms the camera', [wipeout, boom], { blasts: 1, particles: 98, shake: 1, texts: ['REKT'] }],
  ['a shielded car', [{ ...at, type: 'shielded' }], { blasts: 0, particles: 10, shake: 0, texts: ['BLOCKED'] }],
  ['a box, a shot and a ramp', [{ ...at, type: 'pickup', kind: 'nitro' }, { ...at, type: 'muzzle', yaw: 0 }, { ...at, type: 'ramp' }], { blasts: 0, particles: 10, shake: 0 }],
  ['something unknown in between', [boom, { ...at, type: 'comet' } as unknown as RaceEffect, boom], { blasts: 2, particles: 40, shake: 0.6 }],
])('%s', (_, fx, { texts = [], ...expected }) => {
  const stage = newStage();
  consumeFx(stage, { fx } as Race);
  expect(fx).toEqual([]);
  const { explosoes, particles, cam, floaters } = stage;
  expect({ blasts: explosoes.length, particles: particles.length, shake: cam.shake }).toEqual(expected);
  expect(floaters.map(({ text }) => text)).toEqual(texts);
});

test('the newest effect survives on slow machines', () => {
  const stage = newStage(120);
  consumeFx(stage, { fx: [boom, boom, boom, boom, boom, boom, wipeout] } as Race);
  expect(stage.particles).toHaveLength(120);
  expect(stage.particles.filter(({ smoke }) => smoke)).toHaveLength(14);
});

test('texts and bubbles make room for newer ones', () => {
  const stage = newStage();
  for (let i = 0; i < 21; i++) float(stage, 0, 0, `${i}`);
  expect(stage.floaters.map(({ text }) => text).slice(0, 2)).toEqual(['1', '2']);
  const cars = Array.from({ length: 7 }, () => ({}) as Vehicle);
  for (const car of cars) say(stage, car, 'miau', '#123456');
  say(stage, cars[3]!, 'ffft');
  expect(stage.bubbles.map(({ car, text }) => `${cars.indexOf(car)} ${text}`)).toEqual([
    '1 MIAU', '2 MIAU', '4 MIAU', '5 MIAU', '6 MIAU', '3 FFFT',
  ]);
});

test('words beside each other have a line each', () => {
  const stage = newStage();
  for (const [x, text] of [[0, 'REKT'], [1, '+TAKEDOWN'], [30, 'BLOCKED'], [0, 'STYLE']] as const) float(stage, x, 0, text);
  expect(stage.floaters.map(({ row }) => row)).toEqual([0, 1, 0, 2]);
  const [left, right, far] = [0, 3, 40].map((x) => ({ x, z: 0 }) as Vehicle);
  for (const car of [left!, right!, far!, right!]) say(stage, car, 'miau');
  expect(stage.bubbles.map(({ car, row }) => [car.x, row])).toEqual([[0, 0], [40, 0], [3, 1]]);
});

test('each heading of a rocket has its picture', () => {
  expect([0, 1, 2, 29, 30, 31].map(m3dNome)).toEqual(['00', '02', '02', '30', '30', '00'].map((n) => `missil3d/p_${n}`));
});
