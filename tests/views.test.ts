/*
 * Checks the rules behind the views without painting: which view is chosen and stored, where the
 * camera stands and looks, what is cut off or hidden, and which kerbs, people, lights and sky a
 * scene gets. The camera is one shared object that eases from frame to frame, so calls that place
 * it depend on those before. Its mark of being ready is cleared before each test, which makes the
 * next placing start afresh. The choice of view goes through a storage that lives in a map.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { Scenery } from '../render/scenery.ts';
import type { View } from '../render/view.ts';
import { projeta } from '../render/views/eye/batch.ts';
import { pecas2d } from '../render/views/eye/beside-road/pieces.ts';
import { cam, frame, horizonRow, look, perto, posiciona } from '../render/views/eye/camera.ts';
import type { ViewItem } from '../render/views/eye/items.ts';
import { seenPast } from '../render/views/eye/on-road/hidden.ts';
import { farolAlcance } from '../render/views/eye/road/headlights.ts';
import { ceuDe } from '../render/views/eye/sky/sky.ts';
import { kerbs } from '../render/views/eye/world.ts';
import { MODOS } from '../render/views/modes.ts';
import { atual, proximo, readChoice } from '../render/views/views.ts';
import type { Track } from '../sim/track.ts';
import type { Vehicle } from '../sim/vehicle.ts';

/**
 * Resting at the origin and facing along z unless changed. It has the fields named here and no
 * others, so tests that need a hull bring their own cfg.
 */
const car = (changes = {}): Vehicle => ({ x: 0, y: 0, z: 0, yaw: 0, vx: 0, vz: 0, speed: 0, ...changes }) as Vehicle;
const mode = (id: string) => MODOS.find((one) => one.id === id)!;

beforeEach(() => {
  cam.pronto = false;
});

describe('the choice', () => {
  const stored = new Map<string, string>();
  beforeEach(() => {
    stored.clear();
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => stored.set(key, value),
    });
  });
  afterEach(() => vi.unstubAllGlobals());

  // The third value is what is stored afterwards. Old names are replaced by those of today, while
  // an unknown one shows the classic view and is left in storage as it was.
  test.each([
    ['perseguicao', 'cima', 'cima'],
    ['tetolonge', 'cima', 'cima'],
    ['primeira', 'dentro', 'dentro'],
    ['teto', 'teto', 'teto'],
    ['nonsense', 'classica', 'nonsense'],
  ])('a stored %s shows %s', (id, shown, kept) => {
    stored.set('znk2_visao', id);
    readChoice();
    expect([atual().id, stored.get('znk2_visao')]).toEqual([shown, kept]);
  });

  test('goes round the table and is kept', () => {
    // Nothing is stored here, so the round starts at the classic view and is back there after four
    // steps.
    readChoice();
    expect([1, 2, 3, 4].map(() => proximo().id)).toEqual(['cima', 'dentro', 'teto', 'classica']);
    expect(stored.get('znk2_visao')).toBe('classica');
  });
});

test.each([
  ['cima', 1065.14, 144.1],
  ['dentro', 618.04, 228.3],
  ['teto', 819.16, 317],
])('at rest the camera %s has its focal length and horizon', (id, F, row) => {
  posiciona(mode(id), car(), 0, 1280, 720);
  expect(cam.F).toBeCloseTo(F, 1);
  expect(horizonRow()).toBeCloseTo(row, 1);
});

test('the camera turns the short way, and looks where a sliding car goes', () => {
  posiciona(mode('teto'), car({ yaw: -3.1 }), 0, 1280, 720);
  posiciona(mode('teto'), car({ yaw: 3.1 }), 1 / 60, 1280, 720);
  // From -3.1 to 3.1 the short way is 6.2 - 2π = -0.0832, across the seam. At a rate of 12 a
  // second, one frame of 1/60 s covers a fifth of it.
  expect(cam.yaw).toBeCloseTo(-3.1 - (0.0832 * 12) / 60, 3);
  // The car faces 0 and slides towards 0.5 rad. At a speed of 3.9 the camera ignores the slide, at
  // 8 it takes 0.425 of the angle, at 30 it takes 0.85.
  for (const [speed, yaw] of [[3.9, 0], [8, 0.425 * 0.5], [30, 0.85 * 0.5]] as const) {
    // Otherwise the camera would ease over from the case before and not yet be at its goal.
    cam.pronto = false;
    posiciona(mode('cima'), car({ vx: speed * Math.sin(0.5), vz: speed * Math.cos(0.5), speed }), 0, 1280, 720);
    expect(cam.yaw).toBeCloseTo(yaw);
  }
});

test('what passes the camera is cut off, what lies behind it is gone', () => {
  Object.assign(cam, { x: 0, y: 2, z: 0, W: 1280, H: 720, espelho: false });
  look(0, 0);
  frame(1280, 720, 600, 0.5);
  const road = (from: number, to: number) => projeta([[-3, 0, from], [3, 0, from], [3, 0, to], [-3, 0, to]]);
  expect(road(-5, 20)).toHaveLength(4);
  // The near edge is cut at 0.45 m before the camera. From a height of 2 m that lies 600 * 2 /
  // 0.45 = 2667 pixels below the horizon at 360.
  expect(Math.max(...road(-5, 20)!.map(([, y]) => y))).toBeCloseTo(360 + (600 * 2) / 0.45);
  expect(road(-20, -5)).toBeNull();
  cam.espelho = true;
  // In the mirror things are left out sooner: at 149 m this one is still near enough, at 151 m no
  // longer.
  expect([perto(0, 149, 430), perto(0, 151, 430)]).toEqual([true, false]);
  // What runs before each test does not reset the mirror, so it is put back here.
  cam.espelho = false;
});

test('kerbs close short gaps and leave out lone short ones', () => {
  // One sample each 3 m, on a lap of 180 m.
  const s = Array.from({ length: 60 }, (_, i) => 3 * i);
  const bends = (...runs: [number, number][]) => s.map((_, i) => (runs.some(([from, to]) => i >= from && i <= to) ? 1 / 100 : 0));
  const runs = (curv: number[]) => kerbs(curv, s, 60).join('').match(/1+/g)?.map((run) => run.length) ?? [];
  // Samples 18 to 21 between the bends are straight, but the kerb runs through them: 10 to 30
  // makes 21.
  expect(runs(bends([10, 17], [22, 30]))).toEqual([21]);
  expect(runs(bends([10, 14]))).toEqual([]);
  expect(runs(bends([0, 2], [40, 50]))).toEqual([3, 11]);
});

test('live sprites take the place of painted people', () => {
  posiciona(mode('cima'), car(), 0, 1280, 720);
  const at = (z: number) => ({ x: 0, z });
  const paint = (): void => {};
  const scenery = { arvores: [at(60)], bandeiras: [], gente: [at(30)], _fns: { arvore: paint, bandeira: paint, pessoa: paint } };
  const life = { props: [at(40)], gente: [at(50), at(70)], _f: { prop: paint, pessoa: paint } };
  const seen = (_amb: unknown): number[] => {
    const list: ViewItem[] = [];
    pecas2d(list, { ...scenery, _amb } as unknown as Scenery, {} as View);
    return list.map(({ z }) => z!);
  };
  expect(seen(null)).toEqual([60, 30]);
  // The painted person at 30 is gone, and the live ones at 50 and 70 have come. The tree stays in
  // both cases.
  expect(seen(life)).toEqual([60, 40, 50, 70]);
});

test.each([
  ['in line before it', 'teto', 0, 12, true],
  ['beside it', 'teto', 5, 12, false],
  ['far before it', 'teto', 0, 40, false],
  ['behind it', 'teto', 0, 3, false],
  ['in line, seen from above', 'cima', 0, 13, false],
])('a car hides the one %s: by the camera %s', (_, view, x, z, hidden) => {
  const cfg = { hullHL: 3.7, hullHW: 2.3 };
  posiciona(mode(view), car(), 0, 1280, 720);
  // The near car reaches from z 3.3 to 10.7. In the list is also the car asked about, which must
  // not hide itself.
  const [near, other] = [car({ z: 7, cfg }), car({ x, z, cfg })];
  expect(seenPast([near, other], other, x, 0.7, z) === 0).toBe(hidden);
});

test('headlights end at the wall and at the next car', () => {
  const track = { halfWidth: 8, project: (x: number) => ({ i: 0, u: -x }) } as unknown as Track;
  const other = car({ z: 20, cfg: { hullHL: 2.4, hullHW: 1.05 } });
  expect(farolAlcance(track, [], 0, 0, 0, 1, 0)).toBe(44);
  // The light stops at the tail of the other car: 20 - 2.4 = 17.6. With a free road it reaches 44.
  expect(farolAlcance(track, [other], 0, 0, 0, 1, 0)).toBeCloseTo(17.6, 0);
  expect(farolAlcance(track, [], 0, 0, 1, 0, 0)).toBeCloseTo(8, 0);
});

test.each([
  ['sol', false, 'limpo'],
  ['neve', true, 'chuva_noite'],
  ['tempestade', true, 'tempestade_noite'],
  ['hail', false, 'limpo'],
])('the sky in %s, night %s, is %s', (nome, noite, sky) => {
  // Snow shares the sky of rain, and a name that is not known falls back to the clear one.
  expect(ceuDe({ clima: { nome, noite, chuva: 0, sombra: 0, tom: null } })).toBe(sky);
});
