// Life around the track: how much of it, who comes, where they stand.
import { afterEach, expect, test, vi } from 'vitest';
import { atOnce } from '../render/idle.ts';
import { diceOf } from '../scenery/dressing/dice.ts';
import { placeBirds } from '../scenery/dressing/birds.ts';
import { manifestoDe } from '../scenery/dressing/manifest.ts';
import { Cast } from '../scenery/dressing/place-people.ts';
import { placeProps } from '../scenery/dressing/place-props.ts';
import { Places } from '../scenery/dressing/places.ts';
import { streaksOf } from '../scenery/dressing/rain.ts';
import { Sheets, sheets } from '../scenery/dressing/sheets.ts';
import { passoSpray, type SprayDrop } from '../scenery/dressing/spray.ts';
import { placePeople } from '../scenery/people/trackside.ts';
import { WIDENING } from '../sim/builder.ts';
import type { Race } from '../sim/race.ts';
import { site } from './circuit-site.ts';

// The density and sprites modules are imported inside their tests, after the stubs are in place.
// Dropping the module registry makes the next case load them anew instead of meeting values kept
// from the case before.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.resetModules();
});

// The address wins over the stored choice: `mobile` gives 0.25 although `ultra` is stored. An
// unknown word such as `lots` falls through to the stored `high`, 0.8. `constructor` and
// `toString` exist on every plain object, so they must not pass for known names; that row ends at
// 0.4, the value for touch at quality 1. The last three rows have neither source and rest on touch
// and quality alone.
test.each([
  ['?amb=low', null, false, 1, 0.4],
  ['?x=1&amb=mobile', 'ultra', false, 1, 0.25],
  ['?amb=lots', 'high', true, 1, 0.8],
  ['?amb=constructor', 'toString', true, 1, 0.4],
  ['', null, true, 0, 0.25],
  ['', null, false, 1, 1],
  ['', null, false, 0, 0.6],
] as const)('density for "%s", stored %s, touch %s, quality %i is %f', async (search, stored, touch, quality, density) => {
  vi.stubGlobal('location', { search });
  vi.stubGlobal('localStorage', { getItem: () => stored });
  vi.stubGlobal('matchMedia', () => ({ matches: touch }));
  const { densidade } = await import('../scenery/dressing/density.ts');
  expect(densidade({ quality })).toBe(density);
});

test('each city has its own seed, and each track its own dice', () => {
  const seeds = ['interlagos', 'cota', 'spa', 'zandvoort', 'monza', 'yas-marina'].map((scene) => manifestoDe(scene, sheets.table)!.seed);
  // These numbers are pinned because the seed decides what the dice give: another derivation would
  // move the figures of every city.
  expect(seeds).toEqual([119923, 112650, 106493, 118698, 109719, 109021]);
  // Seeds 0 and 1 must give the very same sequence.
  for (const seed of [0, 1]) {
    const dice = diceOf(seed, 0);
    expect([dice.next(), dice.next(), dice.next()]).toEqual([0.6270739405881613, 0.002735721180215478, 0.5274470399599522]);
  }
  expect(diceOf(106493, 1000).next()).toBe(0.804132953286171);
});

test('a city without a crowd says so and gets no life', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(manifestoDe('spa', { ...sheets.table, povo_ex: { ...sheets.table['povo_ex']!, ref: {} } })).toBeNull();
  // Counted before the unknown city is asked for, so this holds only for the city whose people
  // sheet has lost its reference heights.
  expect(warn).toHaveBeenCalledTimes(1);
  expect(manifestoDe('long-gone', sheets.table)).toBeNull();
});

/** A sheet with these frames, feet 140 pixels below the top. */
function sheetOf(frames: readonly number[]): Sheets {
  // Keys are padded to two digits, so frame 4 becomes `xy_04`. The last number of each frame is
  // the line of the feet.
  const s = Object.fromEntries(frames.map((k) => [`xy_${String(k).padStart(2, '0')}`, [0, 0, 10, 150, 5, 140] as const]));
  return new Sheets({ people: { ref: { xy_: 1.75 }, img: '', lod1: '', s } });
}
const upTo = (n: number): number[] => Array.from({ length: n }, (_, k) => k);

test('figures are four frames each, counted anew where a row is missing', () => {
  // Twenty-two frames in one run make five rows of four with two left over, and then the whole run
  // is refused.
  expect(sheetOf(upTo(22)).animacoes('xy_')).toEqual([]);
  // Frames 12 to 15 are absent. The count starts again at 16, so `xy_16` opens a row of its own.
  const rows = sheetOf([...upTo(12), 16, 17, 18, 19]).animacoes('xy_');
  expect(rows.map(([first]) => first)).toEqual(['xy_00', 'xy_04', 'xy_08', 'xy_16']);
  expect(sheetOf(upTo(4)).altPessoa('xy_00')).toBeCloseTo(1.75, 9);
});

/** What stands around a track at a density. */
function dress(id: string, density: number, widen = 1) {
  const { tr, circ, free, anuncios } = site(id, widen);
  // Boards that stand claim their ground first, half their width around the centre, so that
  // whatever is placed later through the same `free` finds it taken.
  for (const { cx, cz, w, _ok } of anuncios) if (_ok) free.take({ x: cx, z: cz }, w / 2);
  const posts = placePeople({ tr, circ, free });
  const manifest = manifestoDe(tr.def.cena, sheets.table)!;
  // One dice serves props, cast and birds. Each draw moves it on, so changing the order of the
  // steps below can change everything placed after them.
  const dice = diceOf(manifest.seed, tr.n);
  const places = new Places(tr, free);
  const props = atOnce(placeProps(places, dice, density));
  const cast = new Cast(places, dice, density, manifest);
  // The crews need the finished props, so this comes after `placeProps` has run to its end.
  for (const prop of props) cast.crew(prop);
  cast.patrol();
  for (const post of posts) cast.post(post);
  cast.spectators();
  cast.mascot();
  const birds = placeBirds(places, dice, density, manifest.aves);
  return { tr, free, props, people: cast.people, birds, posts };
}

/**
 * Lamps are left out of the counts below, which bound only the other props.
 */
const isLamp = ({ t }: { t: string }): boolean => t === 'poste';

test.each(['los-angeles', 'new-york', 'hong-kong', 'ibiza'])('%s is dressed alike in every race, off the road and thinner on phones', (id) => {
  const full = dress(id, 1);
  const again = dress(id, 1);
  // Two separate runs must agree in full, which fails if any step draws on chance outside the dice
  // or keeps something from the run before.
  expect([again.props, again.people]).toEqual([full.props, full.people]);

  const planned = full.props.filter((prop) => !isLamp(prop));
  expect(planned.length).toBeGreaterThan(12);
  expect(planned.length).toBeLessThanOrEqual(32);
  const phone = dress(id, 0.25);
  expect(phone.props.filter((prop) => !isLamp(prop)).length).toBeLessThanOrEqual(23);
  expect(phone.people.length).toBeLessThan(full.people.length);
  // Birds are counted by their distinct `casa`, not one by one: at phone density there may be many
  // birds but two homes at most.
  expect(new Set(phone.birds.map(({ casa }) => casa)).size).toBeLessThanOrEqual(2);

  // The same distances must hold on the widened track, where the walls stand elsewhere.
  for (const { free, props, people, posts } of [full, dress(id, 1, WIDENING)]) {
    // A prop keeps its own radius plus 0.1 from the wall, while people keep a fixed 0.9. Comparing
    // the filtered list with an empty one shows the offenders when it fails.
    expect(props.filter((prop) => free.fromWall(prop) < prop.P.r + 0.1 || !free.isOpen(prop))).toEqual([]);
    expect(people.filter((person) => free.fromWall(person) < 0.9 || !free.isOpen(person))).toEqual([]);
    // Every marshal of the scenery is there, in the city's uniform.
    expect(people.filter(({ tipo }) => tipo === 'fiscal').length).toBe(posts.filter(({ tipo }) => tipo === 'fiscal').length);
  }
});

test('rain is a handful of streaks on each tile', () => {
  expect([0, 1, 2].map((c) => streaksOf(c, { rain: 1, fine: true }, 1).count)).toEqual([35, 25, 7]);
});

test('spray comes from fast cars on a wet road, and never too much', () => {
  const cars = upTo(12).map((k) => ({ x: k, z: 0, yaw: 0, vx: 0, vz: 60, speed: 60 }));
  // Plays two seconds in 120 steps on one list of drops, which `passoSpray` changes in place, and
  // returns the fullest moment, since the list may have shrunk again by the end.
  const run = (wet: number, list: object[]): number => {
    const drops: SprayDrop[] = [];
    let most = 0;
    for (let k = 0; k < 120; k++) {
      passoSpray(drops, { cars: list } as unknown as Race, wet, 1 / 60);
      most = Math.max(most, drops.length);
    }
    return most;
  };
  expect(run(1.5, cars)).toBeGreaterThan(200);
  // More than 200 drops at 1.5 and still no more than 220 at 5: the number is capped and does not
  // grow with the water.
  expect(run(5, cars)).toBeLessThanOrEqual(220);
  expect(run(0, cars)).toBe(0);
  // The road is as wet as in the first run, so it is the speed of 8.9 that keeps the drops away.
  expect(run(1.5, [{ ...cars[0], speed: 8.9 }])).toBe(0);
});

test.each([
  ['half size', false, 1300, ['povo_ex_lod1', 'povo_lod1']],
  ['full size, where a frame has more lines', false, 1301, ['povo_ex', 'povo_ex_lod1']],
  ['half size only, on phones', true, 1301, ['povo_ex_lod1', 'povo_lod1']],
])('crowds come in %s', async (_, half, lines, some) => {
  const asked: string[] = [];
  // Stands in for the browser's `Image`: setting `src` notes the name and answers by itself a
  // microtask later, so listeners must be attached by then.
  class Picture {
    private readonly heard: Record<string, () => void> = {};
    addEventListener(name: string, hear: () => void): void {
      this.heard[name] = hear;
    }
    set src(url: string) {
      // Leaves the bare sheet name: `atlas_povo_ex.webp` becomes `povo_ex`.
      asked.push(url.replace(/^.*atlas_|\.webp.*$/g, ''));
      // The full size of a crowd isn't there.
      queueMicrotask(() => this.heard[asked.at(-1)!.endsWith('povo_ex') ? 'error' : 'load']!());
    }
    decode = async (): Promise<void> => {};
  }
  vi.stubGlobal('Image', Picture);
  vi.stubGlobal('location', { href: 'http://game/', origin: 'http://game' });
  const { carrega } = await import('../scenery/dressing/sprites.ts');
  carrega(half, 'ex', lines, () => {});
  // `carrega` is not awaited and the pictures answer later, hence the polling.
  await expect.poll(() => asked).toEqual(expect.arrayContaining(some));
  // Crowds that belong to other places must not be fetched. The common `povo_lod1` does not match
  // this pattern.
  expect(asked.filter((name) => /povo_(sp|lb|rh|ib|hk)/.test(name))).toEqual([]);
  // On phones this covers every sheet asked for, not just the crowds.
  if (half) expect(asked.every((name) => name.endsWith('_lod1'))).toBe(true);
});
