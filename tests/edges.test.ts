import { createHash } from 'node:crypto';
import { describe, expect, test } from 'vitest';
import { bordas, type Centreline, type EdgeLine, type RailOptions } from '../content/bordas.ts';
import { content } from '../content/content.ts';
import type { TrackDef } from '../content/tracks.ts';
import { buildRace } from '../sim/builder.ts';
import { sim } from '../sim/sim.ts';
import { Track } from '../sim/track.ts';

type Point = Centreline['pts'][number];
const between = (a: Point, b: Point) => Math.hypot(b.x - a.x, b.z - a.z);

/** Two straights of 201 m, 30 m apart, the first along +x, joined by half circles. Left is the outside. */
function stadium(): Centreline {
  const pts: Point[] = [];
  for (let x = 0; x <= 201; x += 3) pts.push({ x, z: 15 });
  for (let k = 1; k < 16; k++) pts.push({ x: 201 + 15 * Math.sin((k * Math.PI) / 16), z: 15 * Math.cos((k * Math.PI) / 16) });
  const half = pts.map(({ x, z }) => ({ x: 201 - x, z: -z }));
  const loop = [...pts, ...half];
  const next = (i: number) => loop[(i + 1) % loop.length]!;
  const dist = new Float64Array(loop.length + 1);
  const tan = loop.map((a, i) => {
    const length = between(a, next(i));
    dist[i + 1] = dist[i]! + length;
    return { x: (next(i).x - a.x) / length, z: (next(i).z - a.z) / length };
  });
  return { pts: loop, n: loop.length, tan, dist, length: dist[loop.length]! };
}

const road = stadium();
const HW = 17.2;
const edges = bordas.criar(road, { HW });
const set = (...runs: [from: number, to: number][]) =>
  Uint8Array.from(road.pts, (_, i) => Number(runs.some(([from, to]) => i >= from && i < to)));

describe('masks', () => {
  test.each([
    ['a run across the line', [1, 1, 0, 1, 1], [{ i0: 3, len: 4 }]],
    ['the whole lap', [1, 1, 1], [{ i0: 0, len: 3 }]],
    ['nothing', [0, 0, 0], []],
    ['runs in the order of the lap from the first gap', [0, 1, 0, 0, 1], [{ i0: 1, len: 1 }, { i0: 4, len: 1 }]],
  ])('find %s', (_, mask, runs) => expect(bordas.trechosMascara(mask, mask.length)).toEqual(runs));

  test.each([
    ['1111100000011111', '1111111111111111', 'a gap of 6 closes'],
    ['111111000000011111', '111111000000011111', 'a gap of 7 stays'],
    ['000000011110000000', '000000000000000000', 'a run of 4 goes'],
    ['000000011111000000', '000000011111000000', 'a run of 5 stays'],
    ['0000000111001110000000', '0000000111111110000000', 'two short runs close up and stay'],
    ['0000', '0000', 'nothing stays nothing'],
    ['1111', '1111', 'everything stays everything'],
  ])('%s becomes %s: %s', (before, after) => {
    const mask = [...before].map(Number);
    expect(bordas.suavizaMascara(mask, mask.length, 6, 5).join('')).toBe(after);
    expect(mask.join('')).toBe(before);
  });
});

describe('a lap of two straights and two hairpins', () => {
  test('room is half the way to the other straight, and capped where there is none', () => {
    expect(edges.tLongeEm(-1, 100)).toBeLessThanOrEqual(15);
    expect(edges.tLongeEm(-1, 100)).toBeGreaterThanOrEqual(15 - (HW + 4) / 65536);
    expect(edges.tLongeEm(1, 100)).toBe(HW + 4);
    expect(edges.dists(1000, 1000, 0)).toEqual({ perto: 1e9, longe: 1e9, min: 1e9 });
  });

  test('ground strips stop short of the centre of a bend, other offsets pass it', () => {
    const apex = 201 + (15 * Math.PI) / 2;
    const centre = { x: 201, z: 0 };
    const from = edges.P(apex, 0);
    expect(between(from, edges.Pc(apex, -20))).toBeCloseTo(0.97 * between(from, centre), 1);
    expect(edges.P(apex, -20).x).toBeLessThan(centre.x - 4);
    expect(edges.Pc(apex, 20)).toEqual(edges.P(apex, 20));
  });

  test.each<[string, 1 | -1, number, RailOptions, string[]]>([
    ['all round the outside', 1, HW, {}, ['closed 604']],
    ['none where there is less room than asked for', -1, HW, { min: 15.5 }, []],
    ['one shared rail between the straights, out and back', -1, HW, { min: 12, espinho: 0.01 }, ['closed 258']],
    ['no shared rail when tongues are cut', -1, HW, { min: 12 }, ['closed 6']],
  ])('rail: %s', (_, side, U, options, lines) => {
    const { linhas, pontas } = edges.linha(side, U, options);
    expect(linhas.map(({ fechada, comp }) => `${fechada ? 'closed' : 'open'} ${Math.round(comp)}`)).toEqual(lines);
    expect(pontas).toBe(0);
  });

  test('0 rounding passes are none, 0 for any other rail option is its default', () => {
    const [rounded] = edges.linha(1, HW).linhas;
    const [plain] = edges.linha(1, HW, { alisa: 0 }).linhas;
    expect(rounded!.p).toHaveLength(plain!.p.length * 8);
    expect(edges.linha(1, HW, { passo: 0, tol: 0, espinho: 0, reamostra: 0 }).linhas).toEqual([rounded]);
  });

  test.each([
    [4.93, 5],
    [4.13, 5],
    [3.87, 3],
    [4, 3],
    [0.33, 1],
  ])('a kerb of %f block lengths gets %i blocks', (ratio, count) => {
    // 60 m of kerb on the first straight, to the right.
    const blocks = edges.zebras({ [-1]: set([10, 30]), 1: set() }, 12, 13.4, 60 / ratio, ['red', 'white']);
    expect(blocks).toHaveLength(count);
    expect(blocks.at(-1)).toMatchObject({ cor: 'red', lado: -1, s1: 90 });
  });

  test('a kerb across the line ends beyond the lap', () => {
    const blocks = edges.zebras({ [-1]: set(), 1: set([0, 5], [road.n - 5, road.n]) }, 12, 13.4, 1.5, ['red', 'white']);
    expect(blocks[0]!.s0).toBe(road.dist[road.n - 5]);
    expect(blocks.at(-1)!.s1).toBeCloseTo(road.length + 15, 9);
  });

  test('tyres stand evenly along the rail, on its track side, and keep their colours under any mask', () => {
    const { linhas } = edges.linha(1, HW);
    const all = edges.pneus(linhas, set([0, road.n]), 1.12, 0.6);
    expect(all).toHaveLength(Math.floor(linhas[0]!.comp / 1.12 + 0.5));
    for (const stack of all) expect(edges.dists(stack.x, stack.z, stack.s).min).toBeCloseTo(HW - 0.6, 0);
    const some = set([20, 40]);
    expect(edges.pneus(linhas, some, 1.12, 0.6)).toEqual(all.filter(({ s }) => some[edges.trecho(s)]));
  });
});

describe.each(content.TRACKS.map((row) => row.id))('%s', (id) => {
  test.each([4, 6])('rails of %i cars are unbroken and off the road, and the walls stand on them', (field) => {
    const { track } = buildRace(sim, content, { track: id, driver: 'muzzo', field, seed: 1 });
    const { def, halfWidth, wallPos, wallNeg } = track;
    const kerbEnd = track.asfalto + track.zebra;
    const min = kerbEnd + (def.trilhoFolga ?? 2.5);
    const beside = bordas.criar(track, { HW: halfWidth });
    const rails = ([-1, 1] as const).flatMap(
      (side) => beside.linha(side, halfWidth, { min, espinho: def.trilhoEspinho }).linhas,
    );
    for (const { p, fechada } of rails) {
      expect(fechada).toBe(true);
      p.forEach((q, k) => {
        if (between(q, p[(k + 1) % p.length]!) > 2) throw new Error(`rail broken at ${q.s}`);
        if (beside.dists(q.x, q.z, q.s).min < kerbEnd) throw new Error(`rail on the road at ${q.s}`);
      });
    }

    for (const [side, walls] of [[1, wallPos!], [-1, wallNeg!]] as const) {
      walls.forEach((wall, i) => {
        // Beyond the tip of a rail inside a hairpin, a normal can miss it.
        if (wall === halfWidth + 8 && field === 6) return;
        const { x, z } = track.pts[i]!;
        const foot = { x: x - side * track.tan[i]!.z * wall, z: z + side * track.tan[i]!.x * wall };
        if (distanceTo(rails, foot) > (field === 6 ? 1e-6 : 3)) throw new Error(`no rail at the wall of point ${i}`);
      });
    }
  });
});

function distanceTo(lines: readonly EdgeLine[], q: Point): number {
  let best = Infinity;
  for (const { p } of lines) {
    p.forEach((a, k) => {
      const b = p[(k + 1) % p.length]!;
      const ex = b.x - a.x;
      const ez = b.z - a.z;
      const t = Math.min(1, Math.max(0, ((q.x - a.x) * ex + (q.z - a.z) * ez) / (ex * ex + ez * ez)));
      best = Math.min(best, between(q, { x: a.x + ex * t, z: a.z + ez * t }));
    });
  }
  return best;
}

test('the walls are the same to the last bit; when they should move, RULES_VERSION goes up', () => {
  const hash = createHash('sha256');
  for (const { id } of content.TRACKS) {
    const { track } = buildRace(sim, content, { track: id, driver: 'muzzo', field: 6, seed: 1 });
    hash.update(track.wallPos!).update(track.wallNeg!);
  }
  expect(hash.digest('hex').slice(0, 16)).toBe('a5d0178676b50256');
});

test('walls follow the track they are built for, not one built before', () => {
  const row = content.TRACKS[0]!;
  const first = new Track(row);
  const { wallPos } = first;
  const expected = [...wallPos!];
  wallPos!.fill(1);
  expect([...new Track(row).wallPos!]).toEqual(expected);

  const longer = { ...row, control: row.control.map(({ x, z }) => ({ x: x * 2, z: z * 2 })) };
  expect(new Track(longer).wallPos).toHaveLength(new Track(longer).n);
});

const ON_THE_RAIL = { muroNoTrilho: true, trilhoEspinho: 0.01 };

test.each<[string, Partial<TrackDef>, [left?: number, right?: number]]>([
  ['at the half-width beside a rail, out of sight where none has room', {}, [HW, HW + 8]],
  ['on the rail, which two straights may share', { ...ON_THE_RAIL, trilhoFolga: 0 }, [HW, 15]],
  ['on the rail, or out of sight when none is crossed', ON_THE_RAIL, [HW, HW + 8]],
  ['absent on a street track', { rua: true }, []],
  ['absent without surfaces', { pista: undefined }, []],
])('between straights 30 m apart the walls are %s', (_, changes, [left, right]) => {
  const track = new Track({ ...content.TRACKS[0], control: [...road.pts], ...changes } as TrackDef);
  const [pos, neg] = [track.wallPos?.[33], track.wallNeg?.[33]].map((wall) => wall && Number(wall.toFixed(3)));
  expect([pos, neg]).toEqual([left, right]);
});
