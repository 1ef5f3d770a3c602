/*
 * Checks scenery code with small inputs whose results can be worked out by hand: random draws,
 * kerb smoothing, the turning of a scene, a corner's name and the opening camera flight. `scenery`
 * puts the content on `globalThis`, builds a race and makes the scenery for its track. The scene
 * handed to it is changed in place, which is why a test can pass the same one twice and see what
 * the second call does.
 */
import { expect, test, vi } from 'vitest';
import { bordas } from '../content/bordas.ts';
import { circuitos } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import { pistaLivre } from '../content/pista-livre.ts';
import { cenario } from '../scenery/cenario.ts';
import { chamadaCurva } from '../scenery/frame/callout.ts';
import { hash, Rnd } from '../scenery/random.ts';
import type { SceneDef } from '../content/circuits/scene.ts';
import type { SceneView } from '../scenery/view.ts';
import { suaviza } from '../scenery/track/kerbs.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { drawingContext } from './drawings.ts';

const view = { W: 100, H: 100, ppm: 10, cam: { x: 0, z: 0, shake: 0 }, camH: 0 } as SceneView;

/**
 * Made afresh on each call, because making the scenery turns the coordinates in the object itself.
 * A shared constant would carry that into the next test.
 */
function scene(): SceneDef {
  const empty = { predios: [], arquibancadas: [], chao: [], agua: [], ruas: [], cercas: [], fauna: [], clima: ['sol'] };
  return { fonte: '', ...empty, pitLane: [[100, 0]], arvores: [[300, 40, 1.2]] };
}

/** The scenery of London's circuit, which is dressed with one tree. */
function scenery(dressed = scene()) {
  // These have to be set before the calls below, which aren't handed the scene as an argument.
  // Each call of `scenery` replaces the scene of the one before.
  Object.assign(globalThis, {
    ZNK_CENAS: { silverstone: dressed },
    ZNK_CIRCUITOS: circuitos,
    ZNK_BORDAS: bordas,
    ZNK_PISTA_LIVRE: pistaLivre,
  });
  const { track, hero } = replay.buildRace(sim, content, { track: 'london', seed: 7, field: 4, driver: 'muzzo' });
  return { track, hero, made: cenario.criar(view, track)! };
}

test('fixed randomness gives the same scenery everywhere', () => {
  const draws = (seed: number): number[] => {
    const rnd = new Rnd(seed);
    return [rnd.next(), rnd.next(), rnd.next()];
  };
  // Seeds 0 and 1 share one sequence, so the two can't be used to tell sceneries apart.
  expect(draws(0)).toEqual(draws(1));
  expect(draws(1).map((v) => v.toPrecision(8))).toEqual(['0.000062950188', '0.015747428', '0.61640410']);
  expect(draws(77).map((v) => v.toPrecision(7))).toEqual(['0.004847134', '0.2111015', '0.3660790']);
  expect([0, 1, 2].map((n) => hash(n).toFixed(8))).toEqual(['0.00000000', '0.19197247', '0.40099446']);
});

// The cases sit right at the limits: a gap of 6 closes and one of 7 stays, a kerb of 4 goes and
// one of 5 stays. The mask is a closed lap, so in the fifth case the two zeros at the end and the
// one at the start are a single gap.
test.each([
  ['a short gap closes', '0111110000001111100', '0111111111111111100'],
  ['a longer one stays', '0111110000000111110', '0111110000000111110'],
  ['a short kerb goes', '0000000111100000000', '0000000000000000000'],
  ['the first gap stays however short it is', '1111101111111111111', '1111101111111111111'],
  ['also where it goes on at the end of the lap', '0111111111111111100', '0111111111111111100'],
  ['a whole lap of kerb', '1111111111111111111', '1111111111111111111'],
])('kerbs: %s', (_, mask, result) => {
  expect(suaviza(Uint8Array.from(mask, Number)).join('')).toBe(result);
});

test('a scene is turned with its circuit, once for all races', () => {
  const dressed = scene();
  const first = scenery(dressed);
  // A copy, since the scene's own arrays would change along with a second turn and still equal
  // themselves.
  const places = structuredClone([dressed.arvores, dressed.pitLane]);
  // The pit point goes from (100, 0) to (99.89, -4.6), about 2.6 degrees. The tree turns by the
  // same angle and keeps its size of 1.2. A second turn would bring the pit point to about z -9.2.
  expect(places).toEqual([[[301.52, 26.17, 1.2]], [[99.89, -4.6]]]);
  const second = scenery(dressed);
  expect([dressed.arvores, dressed.pitLane]).toEqual(places);
  expect(second.made).not.toBe(first.made);
});

test.each([
  ['in the lower left corner', false, 12],
  ['in the middle, where thumbs have that corner', true, 620],
])("a corner's name stands %s", (_, thumbs, left) => {
  vi.stubGlobal('document', { getElementById: () => ({ classList: { contains: () => thumbs } }) });
  const { g, drawn } = drawingContext();
  const track = { tr: { length: 1000 }, circ: { curvas: [{ nome: 'Parabolica', s: 0.5 }] }, nomeCirc: 'Monza', cores: ['#0A0', '#A00'] };
  // The corner lies at 0.5 of a lap of 1000, so the car at 495 is 5 short of it.
  chamadaCurva({ ...track, R: { W: 1280, H: 720, dot: 1 }, chamada: null, curvaVista: -1 } as never, g, { s: 495 } as Vehicle, 0.5);
  const [[x, top], , [, bottom]] = drawn.fills[0]!.shapes[0] as [[number, number], unknown, [number, number]];
  // A precision of -1 allows a difference of up to 5 either way.
  expect(x).toBeCloseTo(left, -1);
  expect(top).toBeGreaterThan(560);
  expect(bottom).toBeLessThan(720);
});

test('the camera flies in from down the lap and hands over before the start', () => {
  const { made, hero, track } = scenery();
  const ahead = (countdown: number) => {
    const pose = made.voo(hero, countdown, hero.x, hero.z);
    return pose && { e: pose.e, away: Math.hypot(pose.x - hero.x, pose.z - hero.z) };
  };
  const start = track.pointAt(hero.s + 150, 0);
  const from = made.voo(hero, 3.2, hero.x, hero.z)!;
  expect(Math.hypot(from.x - start.x, from.z - start.z)).toBeCloseTo(16, 6);
  // 2.15 is halfway between 3.2, where the flight is first looked at, and 1.1, where there is no
  // pose any more.
  expect(ahead(2.15)!.e).toBeCloseTo(0.5, 6);
  expect(ahead(1.2)!.away).toBeLessThan(3);
  expect(ahead(1.1)).toBeNull();
});
