// The cars' pictures against the tables that place things on them. Places and sizes are pixels of a picture.
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { basename } from 'node:path';
import { expect, test } from 'vitest';
import type { CarArtSet } from '../render/cars/art.ts';
import { contatosRodas2d, type Box, type Pair, type Wheel2dTable } from '../render/cars/wheel-data.ts';
import { SIZE as TURNING } from '../render/views/eye/on-road/turning-wheels.ts';
import { photosOf } from '../screens/garage/view/photos.ts';

const FOLDER = 'public/assets/cars';
/** Poses in which tyres are seen from the side. */
const SIDE_ON = [1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 13, 14, 15, 16];

const read = (name: string) => JSON.parse(readFileSync(`${FOLDER}/${name}`, 'utf8'));
const atlas: Record<string, CarArtSet> = read('atlas.json');
/** Each car has a second set, seen from eye level. */
const KEYS = Object.keys(atlas).filter((set) => !set.endsWith('_b'));
const wheels: Wheel2dTable = read('rodas2d.json');

const frameOf = (key: string, pose: number | string) => atlas[key]!.frames[Number(pose)]!;

/** Width and height of a PNG, or of a WebP with transparency. */
function sizeOf(file: string): Pair {
  const head = readFileSync(`${FOLDER}/${file}`).subarray(0, 30);
  if (head.toString('latin1', 1, 4) === 'PNG') return [head.readUInt32BE(16), head.readUInt32BE(20)];
  expect(head.toString('latin1', 8, 16), file).toBe('WEBPVP8X');
  return [head.readUIntLE(24, 3) + 1, head.readUIntLE(27, 3) + 1];
}

function expectInside([x, y]: Pair, [w, h]: Pair, what: string, slack = 0): void {
  const inside = x >= -slack && y >= -slack && x <= w + slack && y <= h + slack;
  expect(inside, `${what}: ${x}, ${y} on ${w} × ${h}`).toBe(true);
}

function expectBoxInside([x, y, w, h]: Box, area: Pair, what: string): void {
  expect(Math.min(w, h), what).toBeGreaterThan(0);
  expectInside([x, y], area, what);
  expectInside([x + w, y + h], area, what);
}

test('each pose is there, as large as the catalogue says, with its anchor and outlets on it', () => {
  expect(Object.keys(atlas)).toEqual([...KEYS, ...KEYS.map((key) => `${key}_b`)]);
  for (const [set, { frames, headReal, headings, maxW }] of Object.entries(atlas)) {
    const poses = set.endsWith('_b') ? 23 : 36;
    expect([frames.length, headReal?.length, headings?.length], set).toEqual([poses, poses, poses]);
    expect(maxW, set).toBeGreaterThan(0);
    const [key, eyeLevel = ''] = set.split('_');
    for (const [pose, frame] of frames.entries()) {
      const { file, w, h, ax, ay, apy, bocais = [] } = frame!;
      expect(file).toBe(`${key}_${String(pose).padStart(2, '0')}${eyeLevel}.webp`);
      expect(sizeOf(file), file).toEqual([w, h]);
      expectInside([ax, ay], [w, h], `anchor of ${file}`);
      expect(apy, file).toBeGreaterThan(0);
      for (const outlet of bocais) expectInside(outlet, [w, h], `outlet of ${file}`, 6);
    }
  }
});

test('cars turn in steps of some ten degrees, seen from above and by the drivers behind them', () => {
  for (const key of KEYS) {
    const { headReal, first } = atlas[key]!;
    const around = headReal!.toSorted((a, b) => a - b);
    expect(Math.max(...around.map((head, i) => (around[i + 1] ?? 360) - head)), key).toBeLessThan(12.5);
    expect(first, key).toBe(18);
    const turns = atlas[`${key}_b`]!.headReal!.map((head) => (head > 180 ? head - 360 : head)).filter((head) => Math.abs(head) < 63).toSorted((a, b) => a - b);
    expect([turns[0]! < -59, turns.at(-1)! > 59], key).toEqual([true, true]);
    expect(Math.max(...turns.slice(1).map((head, i) => head - turns[i]!)), key).toBeLessThan(12);
  }
});

test('the open bays are painted', () => {
  const strips = KEYS.map((key) => (key === 'muzzo' ? 'baia-faixa-muzzo.webp' : `baia-faixa-muzzo-${key}.webp`));
  expect(readdirSync(FOLDER)).toEqual(expect.arrayContaining(strips));
});

const TURNTABLE = /^frente-|-(hero|lado|ladob|tras|tras34|tras34b|frente34)\.webp$/;
/** Photos, and the sheets of what lies between them. */
const inGarage = (name: string): boolean => TURNTABLE.test(name) || name.startsWith('giro-');
const FROM_THE_SEAT = /^(cabine|volante|manopla|maos|piloto|capo|baia-capo|lancador)/;

/** Other cars, as the views from the road show them. */
const FROM_THE_ROAD = /\db\.webp$|_b_small|_turning/;
/** What a race begins without. */
const WHILE_DRIVING = /between|_(1[89]|[23]\d)\.webp$/;

test('the turntable has every side of every car', () => {
  const photos = KEYS.flatMap((key) => photosOf(key)!.photos.map(({ url }) => basename(url.split('?')[0]!)));
  expect(readdirSync(FOLDER).filter((name) => TURNTABLE.test(name)).toSorted()).toEqual([...new Set(photos)].toSorted());
});

test.each([
  ['a race', 8, ['cars'], (name: string) => !inGarage(name) && ![FROM_THE_SEAT, FROM_THE_ROAD, WHILE_DRIVING].some((others) => others.test(name))],
  ['a race that runs', 12, ['cars'], (name: string) => WHILE_DRIVING.test(name)],
  ['a race seen from the road', 6, ['cars'], (name: string) => FROM_THE_ROAD.test(name)],
  ['driver select and garage', 12, ['zinko', 'garagem', 'cars'], (name: string, folder: string) => folder !== 'cars' || inGarage(name)],
  ['the views from the car', 12, ['cars'], (name: string) => FROM_THE_SEAT.test(name)],
])('the pictures of %s are small enough to load', (_, megabytes, folders, belongs) => {
  const files = folders.flatMap((folder) => readdirSync(`public/assets/${folder}`).filter((name) => belongs(name, folder)).map((name) => `public/assets/${folder}/${name}`));
  expect(files.length).toBeGreaterThan(6);
  expect(files.reduce((sum, file) => sum + statSync(file).size, 0)).toBeLessThan(1e6 * megabytes);
});

test.each(KEYS)('wheels, badge and missile bay lie on the pictures of %s', (key) => {
  const area = (pose: number | string): Pair => [frameOf(key, pose).w, frameOf(key, pose).h];

  const contacts: Record<string, Record<'r' | 'f', number[]>> = read('rodas.json').carros[key];
  for (const pose of SIDE_ON) {
    for (const contact of [contacts[pose]!.r, contacts[pose]!.f]) {
      expect(contact.length).toBeGreaterThanOrEqual(9);
      expectInside([contact[7]!, contact[8]!], area(pose), `contact in pose ${pose}`);
    }
  }

  const [texture, first, between] = [wheels.texFile, wheels.furoFile, wheels.furoBetween].map(sizeOf) as [Pair, Pair, Pair];
  for (const [x, y] of Object.values(wheels.tex[key]!)) expectBoxInside([x, y, wheels.ts, wheels.ts], texture, 'cell of wheel parts');
  const faces = [...atlas[key]!.headReal!.keys()].filter((pose) => Math.abs(Math.sin((atlas[key]!.headReal![pose]! * Math.PI) / 180)) > 0.1);
  expect(Object.keys(wheels.carros[key]!).map(Number), 'poses whose wheels turn').toEqual(expect.arrayContaining(faces));
  for (const [pose, tyres] of Object.entries(wheels.carros[key]!)) {
    for (const { c, so, o, m, b } of [tyres!.r, tyres!.f]) {
      expectInside(c, area(pose), `hub in pose ${pose}`);
      if (so === 1) continue;
      expectBoxInside(m!, Number(pose) < atlas[key]!.first! ? first : between, `shape of a wheel in pose ${pose}`);
      expectBoxInside(b!, area(pose), `new wheel in pose ${pose}`);
      expectBoxInside([...o!, m![2], m![3]], area(pose), `painted wheel in pose ${pose}`);
    }
  }

  const { frames, headReal } = atlas[`${key}_b`]!;
  const sheet = sizeOf(`${key}_turning.webp`);
  for (const [pose, { w, h }] of frames.map((frame) => frame!).entries()) {
    const faces: number[][] = read('turning.json')[key][pose] ?? [];
    if (Math.abs(Math.sin((headReal![pose]! * Math.PI) / 180)) > 0.1) expect(faces, `turning wheels in pose ${pose}`).toHaveLength(2);
    for (const [x, y, wide, high, left, top] of faces as [number, number, number, number, number, number][]) {
      expectBoxInside([x, y, wide, high], sheet, `turning wheel of pose ${pose}`);
      expectBoxInside([left, top, wide / TURNING, high / TURNING], [w + 1, h + 1], `turning wheel in pose ${pose}`);
    }
  }

  const badge: { tpl: Pair; poses: Record<string, Box> } = read('emblemas.json')[key];
  expect(sizeOf(`emblema-${key}.webp`)[0]).toBeGreaterThanOrEqual(badge.tpl[0]);
  for (const [pose, [x, y]] of Object.entries(badge.poses)) expectInside([x, y], area(pose), `badge in pose ${pose}`);

  const bay: { poses: Record<string, { o: Pair }> } = read('baias.json')[key];
  for (const [pose, { o }] of Object.entries(bay.poses)) {
    const { ax, ay } = frameOf(key, pose);
    expectInside([o[0] + ax, o[1] + ay], area(pose), `missile bay in pose ${pose}`);
  }
});

test('the launcher has its missile', () => {
  expect(read('lancador.json').muzzo.missil).toHaveLength(3);
});

test.each(KEYS)('each pose of %s stands on its nearest tyre', (key) => {
  const table = structuredClone(wheels);
  contatosRodas2d(table);
  for (const [pose, tyres] of Object.entries(table.carros[key]!)) {
    const lowest = Math.max(tyres!.r.chao[1], tyres!.f.chao[1]);
    // A fifth of a metre: the contact row lies under the middle of the tread.
    expect(Math.abs(lowest - frameOf(key, pose).ay), `pose ${pose}`).toBeLessThan(18);
  }
});

test.each([
  ['no wheels', {}],
  ['a wheel of mev in pose 3 lacks its measures', { tex: {}, carros: { mev: { 3: { r: { c: [1, 2], F: [1, 0], Z: [0, 1] } } } } }],
  ['a wheel of mev in pose 3 lacks its measures', { tex: {}, carros: { mev: { 3: { r: { c: [1], F: [1, 0], Z: [0, 1], N: [1, 0], W: 3, rho: 0.7 } } } } }],
])('a broken table of wheels is refused: %s', (message, table) => {
  expect(() => contatosRodas2d(table as unknown as Wheel2dTable)).toThrow(message);
});
