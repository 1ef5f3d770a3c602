import { afterEach, expect, test, vi } from 'vitest';
import { circuitos } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import { vistaMapa } from '../content/map-view.ts';
import { giraEixo } from '../content/rotation.ts';
import { giraLargada } from '../content/start-line.ts';
import { buildTracks } from '../content/tracks.ts';
import { roundExact } from '../maths/numbers.ts';
import { checkCircuits } from '../tools/circuits/checker.ts';

const { TRACKS, QUEIMA, musicFor, menuMusic, custoQueima } = content;

afterEach(() => vi.unstubAllGlobals());

test('every circuit meets its targets, as stored and with its start line moved', () => {
  expect(checkCircuits().filter((finding) => !finding.met)).toEqual([]);
});

test('maps show every track leaving its line straight up, and the world is not mirrored', () => {
  for (const { id, control } of TRACKS) {
    const [right, down] = vistaMapa(control[1]!.x - control[0]!.x, control[1]!.z - control[0]!.z);
    expect(Math.abs(right), id).toBeLessThan(0.02);
    expect(down, id).toBeLessThan(-4.9);
  }
  expect(vistaMapa(0, 1)).toEqual([Math.SQRT1_2, Math.SQRT1_2]);
});

test('preparing the circuits a second time changes nothing', () => {
  const before = structuredClone(circuitos);
  giraLargada(circuitos);
  giraEixo(circuitos);
  expect(circuitos).toEqual(before);
  expect(buildTracks(circuitos)).toEqual(TRACKS);
});

test.each([
  [1.005, 2, 1],
  [0.125, 2, 0.13],
  [-0.125, 2, -0.13],
  [1.255, 2, 1.25],
  [0.99996, 4, 1],
])('%d to %i decimals is %d', (x, decimals, rounded) => {
  expect(roundExact(x, decimals)).toBe(rounded);
});

test('music comes from its stamped address', () => {
  const saoPaulo = TRACKS.find((track) => track.id === 'sao-paulo')!;
  expect(musicFor(saoPaulo)).toEqual({ url: 'assets/tracks/sao%20paulo.ogg?v=1', title: 'INTERLAGOS', trim: 1.103 });

  vi.stubGlobal('ZNK_BUILD', '2026120201');
  expect(menuMusic().url).toBe(
    'assets/tracks/MAIN%20MENU%20THEME%20%E2%80%94%20%E2%80%9CZINKO%20AFTER%20DARK%E2%80%9D.ogg?v=2026120201',
  );
  expect(musicFor({ id: 'new', name: 'Nürburg', subtitle: 'Eifel' })).toEqual({
    url: 'assets/tracks/N%C3%9CRBURG%20%E2%80%94%20EIFEL.ogg?v=2026120201',
    title: 'EIFEL',
    trim: 1.13,
  });
});

test.each([
  [undefined, 0],
  ['engine', 0],
  [{}, 0],
  [[], 0],
  [{ engine: 5, tires: 5, armor: 5, nitro: 5 }, 5_000_000_000],
  [{ engine: '3' }, 750_000_000],
  [{ engine: 1, wings: 1 }, -1],
  [{ engine: QUEIMA.maxNivel + 1 }, -1],
  [{ engine: -1 }, -1],
  [{ engine: 2.5 }, -1],
  [{ engine: 'many' }, -1],
  [[5], -1],
])('the upgrades %j cost %d', (levels, price) => {
  expect(custoQueima(levels)).toBe(price);
});
