import { expect, test } from 'vitest';
import { pistaLivre } from '../content/pista-livre.ts';
import { roundExact } from '../maths/numbers.ts';

const { limpa } = pistaLivre;

/** A road along x, with its way back far off. */
const road = {
  halfWidth: 17.2,
  pts: [{ x: -500, z: 0 }, { x: 500, z: 0 }, { x: 500, z: 2000 }, { x: -500, z: 2000 }],
};

const block = (x: number, z: number, side = 10): [number, number][] => [[x, z], [x + side, z], [x + side, z + side], [x, z + side]];

test('scenery ends up clear of the road, and what stood on it is dropped', () => {
  const scene = {
    nome: 'TEST',
    predios: [
      { p: block(0, 300), k: 'far' },
      { p: block(0, 20), h: 8, k: 'low, pushed' },
      { p: block(0, 40), h: 60, k: 'tall, lowered' },
      { p: block(0, -60, 120), h: 8, k: 'across the road' },
    ],
    arquibancadas: [{ p: block(0, 10), h: 13 }, { p: block(0, -70, 100), h: 13 }],
    arvores: [[0, 300, 1.2], [0, 300], [0, -20, 1], [0, 0, 1]] as [number, number, number?][],
  };
  const before = structuredClone(scene);
  const clear = limpa(road, scene);

  expect(scene).toEqual(before);
  expect(clear).toMatchObject({ nome: 'TEST', _pistaLivre: { removidos: 3, afastados: 4, baixados: 1 } });
  expect(clear.predios.map(({ k, h, p }) => [k, h, roundExact(p[0]![1], 3)])).toEqual([
    ['far', 10, 300],
    ['low, pushed', 8, 31.216],
    ['tall, lowered', 42, 59.334],
  ]);
  expect(clear.arquibancadas.map(({ h, p }) => [h, roundExact(p[0]![1], 3)])).toEqual([[13, 27.6]]);
  expect(clear.arvores).toEqual([[0, 300, 1.2], [0, 300], [0, -24.6, 1]]);
});

test('a scene without lists gets empty ones; without a scene or a road nothing happens', () => {
  expect(limpa(road, {})).toMatchObject({ predios: [], arquibancadas: [], arvores: [] });
  expect(limpa(road, undefined)).toBeUndefined();
  const scene = { arvores: [[0, 0] as const] };
  expect(limpa(null, scene)).toBe(scene);
});
