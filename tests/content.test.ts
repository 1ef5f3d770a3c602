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

test('pads and boards follow the moved start lines', () => {
  expect(TRACKS.map(({ id, boostPads, billboards }) => [id, boostPads.map((pad) => pad.s), billboards.map((board) => board.s)])).toEqual([
    ['los-angeles', [0.324, 0.944], [0.084, 0.244, 0.424, 0.594, 0.764, 0.914]],
    ['sao-paulo', [0.2233, 0.9533], [0.0483, 0.1783, 0.3083, 0.4683, 0.6583, 0.8183, 0.9383]],
    ['new-york', [0.0763, 0.7963], [0.9363, 0.0963, 0.2763, 0.4463, 0.6163, 0.7663]],
    ['london', [0.5566, 0.1866], [0.3266, 0.4866, 0.6666, 0.8366, 0.0066, 0.1566]],
    ['tokyo', [0.2295, 0.8795], [0.0495, 0.2095, 0.3895, 0.5595, 0.7295, 0.8795]],
    ['seoul', [0.9903, 0.1803], [0.3003, 0.4603, 0.6403, 0.8103, 0.9803, 0.1303]],
    ['hong-kong', [0.2587, 0.8887], [0.0287, 0.1887, 0.3687, 0.5387, 0.7087, 0.8587]],
    ['ibiza', [0.2844, 0.9244], [0.0644, 0.2244, 0.4044, 0.5744, 0.7444, 0.8944]],
  ]);
});

test('maps show every track leaving its line straight up, and the world is not mirrored', () => {
  for (const { id, control } of TRACKS) {
    const [right, down] = vistaMapa(control[1].x - control[0].x, control[1].z - control[0].z);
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
