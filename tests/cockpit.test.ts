import { beforeEach, expect, test } from 'vitest';
import { flashes, shownRevs } from '../render/views/cockpit/dials/unit.ts';
import { passoDedos, passoMao } from '../render/views/cockpit/driver/hands.ts';
import { posMarcha } from '../render/views/cockpit/driver/lever-place.ts';
import { passoCambio } from '../render/views/cockpit/driver/lever.ts';
import { holeAt } from '../render/views/cockpit/glass-mask.ts';
import { leituras } from '../render/views/cockpit/readings.ts';
import { keepTime, type DriverState } from '../render/views/cockpit/state.ts';
import { dadosPainel } from '../render/views/cockpit/wheel-data.ts';
import { cam } from '../render/views/eye/camera.ts';
import { tremor } from '../render/views/eye/sway.ts';
import type { InteriorCar } from '../render/views/interior/car.ts';
import type { Race } from '../sim/race.ts';

const FRAME = 1 / 240;
const car = (changes: Partial<InteriorCar> = {}): InteriorCar => ({
  cfg: { id: 'revolto' }, speed: 0, gear: 0, rpm: 0.14, boost: 1, boosting: false, offTrack: false, steerSmooth: 0, lap: 0, ammo: 3, drops: 2,
  input: { throttle: 0, brake: 0 }, ...changes,
});
const race = (state: string, more = {}): Race => ({ state, countdown: 0, laps: 3, order: [], ...more }) as unknown as Race;

beforeEach(() => {
  const nothing: Record<keyof DriverState, undefined> = {
    painel: undefined, alavanca: undefined, bola: undefined, mao: undefined, dedos: undefined, pes: undefined, garagem: undefined,
  };
  Object.assign(cam, nothing, { tempo: 10, dtQ: FRAME });
});

/** Milliseconds until a step has come to its end. */
function lasts(step: () => void, done: () => boolean): number {
  const began = cam.tempo;
  for (let i = 0; i < 1000 && !done(); i++) {
    cam.tempo += FRAME;
    step();
  }
  return (cam.tempo - began) * 1000;
}

test.each([['1', '2', 77], ['2', '3', 115], ['2', '5', 154]])('the lever goes from %s to %s in %i ms', (from, to, ms) => {
  passoCambio(posMarcha(from));
  const [u, v] = posMarcha(to);
  const time = lasts(() => passoCambio([u, v]), () => cam.alavanca!.u === u && cam.alavanca!.v === v);
  expect(Math.abs(time - ms)).toBeLessThan(1000 * FRAME + 0.5);
});

test.each([
  ['muzzo', race('countdown', { countdown: 3 }), 0, '1', null],
  ['whale', race('countdown', { countdown: 2 }), 0, 'N', 'N'],
  ['whale', race('countdown', { countdown: 1.8 }), 0, '1', 'D'],
  ['muzzo', race('racing'), 0, '1', null],
  ['muzzo', race('racing'), 30, '4', null],
  ['muzzo', null, 0, 'N', null],
  ['whale', null, 0, 'N', 'N'],
])('%s has its gear in', (key, at, speed, gear, selector) => {
  const { mcR, sel } = leituras(car({ speed, gear: 3 }), at, key);
  expect([mcR, sel]).toEqual([gear, selector]);
});

test('a new gear shows when the lever is in it, and no later than a third of a second', () => {
  const racing = race('racing');
  const show = (gear: number): string => leituras(car({ speed: 30, gear }), racing, 'muzzo').mc;
  for (let i = 0; i < 3; i++) passoMao('muzzo');
  expect(show(0)).toBe('1');
  passoCambio(posMarcha('1'));
  expect(show(1)).toBe('1');
  expect(lasts(() => show(1), () => cam.painel!.mc === '2')).toBeCloseTo(354, -1);
  show(2);
  passoCambio(posMarcha('3'));
  Object.assign(cam.alavanca!, { u: 1, v: -1 });
  expect(show(2)).toBe('3');
});

test('instruments tell revs in fifties, flash at the limit, and have fuel left after the last lap', () => {
  expect([0.5, 0.503, 1].map(shownRevs)).toEqual([4500, 4550, 9000]);
  expect([0, 0.09, 0.17, 0.26].map((t) => flashes(0.94, t))).toEqual([false, true, false, true]);
  expect(flashes(0.93, 0.09)).toBe(false);
  expect(leituras(car({ lap: 3 }), race('finished'), 'muzzo').comb).toBeCloseTo(0.35);
  for (let i = 0; i < 2000; i++) {
    cam.tempo += 1 / 60;
    cam.dtQ = 1 / 60;
    leituras(car(), race('countdown', { countdown: 3 }), 'muzzo');
  }
  expect(Math.abs(cam.painel!.rpm - 0.49)).toBeLessThan(0.04);
});

test('thumbs press what is used: a missile goes before nitro', () => {
  passoDedos('muzzo', car());
  cam.tempo += FRAME;
  passoDedos('muzzo', car({ drops: 1, ammo: 2, boosting: true }));
  expect(cam.dedos).toMatchObject({ e: 'mina', d: 'missil' });
  const fired = car({ drops: 1, ammo: 2, boosting: true });
  expect(lasts(() => passoDedos('muzzo', fired), () => cam.dedos!.d === 'nitro')).toBeCloseTo(300, -1);
});

test('no hand stays on the gear lever when the clock changes', () => {
  keepTime(cam);
  leituras(car({ speed: 20 }), race('racing'), 'muzzo');
  passoMao('muzzo');
  leituras(car({ speed: 20, gear: 1 }), race('racing'), 'muzzo');
  passoMao('muzzo');
  expect(cam.mao!.ate).toBeGreaterThan(cam.tempo);
  cam.tempo = 2;
  keepTime(cam);
  expect(cam.mao!.ate).toBe(0);
});

test('the wheel shows the first lap before the line, and a lock only with a missile', () => {
  const target = { wiped: 0 } as unknown as InteriorCar['lockOn'];
  expect(dadosPainel(car({ lap: -1 }), race('racing')).volta).toBe(1);
  expect(dadosPainel(car({ lap: 9 }), race('racing')).volta).toBe(3);
  expect([3, 0].map((ammo) => dadosPainel(car({ ammo, lockOn: target, lockProgress: 1 }), null).trava)).toEqual([true, false]);
});

test('a car shakes with its speed, and three times as much off the road', () => {
  const most = (changes: Partial<InteriorCar>): number =>
    Math.max(...Array.from({ length: 500 }, (_, i) => (cam.tempo = i / 97, tremor(car(changes)).x)));
  expect(most({})).toBe(0);
  expect(most({ speed: 60 })).toBeCloseTo(0.8, 2);
  expect(most({ speed: 40, offTrack: true })).toBeCloseTo(2.56, 2);
});

test('the glass of a mirror is the hole in its middle, not the windscreen in the corner', () => {
  const rows = ['....######', '..########', '###....###', '###....###', '##########', '##########'];
  const rgba = rows.flatMap((row) => [...row].flatMap((pixel) => [0, 0, 0, pixel === '#' ? 255 : 0]));
  const hole = holeAt(rgba, 10, 6)!;
  expect(hole[0]).toBe(0);
  expect(hole[33]).toBe(1);
  expect(hole.reduce((sum, inside) => sum + inside)).toBeGreaterThan(8);
  expect(holeAt(rgba.fill(255), 10, 6)).toBeNull();
});
