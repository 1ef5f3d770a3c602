// What each room of the game may weigh on the line. A new room gets a row before it gets players.
import { readdirSync, statSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { build, type BuildOptions } from 'esbuild';
import { beforeAll, expect, test } from 'vitest';
import { licencesOf } from '../tools/licences.ts';
import { loadedWith, partOf, release, sponsorRelease } from '../tools/release.ts';

/** Kilobytes of script and style, packed. The title comes with the first; each later room by itself, by the file that it begins with. */
const SCRIPTS: readonly [room: RegExp, most: number][] = [
  [/^the title, and all that every screen shares$/, 258],
  // Stands beside the game. Its first payment brings what every payment needs.
  [/^the sponsors' page$/, 100],
  [/^i18n\/languages\//, 32],
  [/^content\/circuits\//, 25],
  [/^render\/views\//, 60],
  [/^scenery\/dressing\//, 40],
  [/^screens\//, 60],
  [/^(race\/(hud|counted)|shell|render\/debug)/, 5],
  [/^race\/(table|ranked)\//, 15],
  [/^wallet\//, 30],
  // Other people's wallets: only for players who choose one.
  [/^node_modules\//, 90],
];

/** Kilobytes of pictures and sounds that a place of the game may ask for. */
const ASSETS: readonly [files: RegExp, most: number, what: string][] = [
  [/^title(-larga)?\.webp$/, 420, 'the title'],
  [/^title-alta\.webp$/, 350, 'the same in an upright window'],
  [/^drivers\/cards/, 250, 'the choice of a driver'],
  [/^cidade\//, 470, 'the choice of a city'],
  [/^(modes|garagem|zinko|share)\//, 1400, 'the mode picker, the garages, the share card'],
  [/^cars\/([a-z]+_race\.webp|rodas2d(?!-between).*|\w+\.json)$/, 1850, 'six cars in a race'],
  [/^cars\/[a-z]+_small\.webp$/, 850, 'the same on a small screen'],
  [/^cars\/(\w+_between_race\.webp|rodas2d-between.*)$/, 1700, 'what they turn with, once it has begun'],
  [/^cars\/\w+_between_small\.webp$/, 900, 'the same on a small screen'],
  [/^cars\/((giro|frente)-\w+|\w+-(hero|ladob?|tras(34b?)?|frente34))\.webp$/, 9500, 'six cars on the turntable'],
  [/^itens3d\/\w+_race\.webp$/, 320, 'the items on the road'],
  [/^(fx\/\w+_race|icones\/|ads\/)/, 600, 'effects, icons, boards'],
  [/^fx\/(?!\w+_race)/, 750, 'effects from close by'],
  [/^ambiente\//, 6000, 'life around all circuits'],
  [/^placas\//, 8000, 'the boards that advertisers can rent'],
  [/^tracks\/MAIN/, 1600, 'the theme'],
];

/**
 * Packed kilobytes by room. Filled once in beforeAll, then held against SCRIPTS by the first test.
 */
const weights = new Map<string, number>();
let licences = '';

/**
 * Builds in memory, without writing, and packs each output by itself. The outputs come with
 * absolute paths while the metafile names them from the working folder, so the folder and its
 * slash are cut off to make the names agree. A name that is no output would turn the sum into NaN.
 */
async function weighed(options: BuildOptions & { metafile: true }) {
  const { outputFiles, metafile } = await build({ ...options, write: false });
  const packed = new Map(outputFiles.map(({ path, contents }) => [path.slice(process.cwd().length + 1), gzipSync(contents).length / 1000]));
  return { metafile, weigh: (files: Iterable<string>): number => [...files].reduce((sum, file) => sum + packed.get(file)!, 0) };
}

beforeAll(async () => {
  const sponsors = await weighed(sponsorRelease);
  weights.set("the sponsors' page", sponsors.weigh([...loadedWith(sponsors.metafile, [partOf(sponsors.metafile, 'sponsors.js')]), partOf(sponsors.metafile, 'sponsors.css')]));
  const { weigh, metafile } = await weighed(release);
  licences = licencesOf([metafile, sponsors.metafile]);
  // What is loaded with these two is there before a player enters any room, so it is counted once,
  // with the title, and left out of every room below.
  const first = loadedWith(metafile, ['build.js', 'game.js'].map((name) => partOf(metafile, name)));
  weights.set('the title, and all that every screen shares', weigh([...first, partOf(metafile, 'game.css')]));
  for (const [file, { entryPoint }] of Object.entries(metafile.outputs)) {
    // An output with an entry point is one that can be asked for by itself; other chunks are
    // counted with the rooms that load them.
    if (!entryPoint || first.has(file) || entryPoint.endsWith('.html')) continue;
    // A chunk that two later rooms share counts in full for both, since a player may enter either
    // one first. The name without its prefix is what the patterns in SCRIPTS are matched against.
    weights.set(entryPoint.replace('room:', ''), weigh([...loadedWith(metafile, [file])].filter((part) => !first.has(part))));
  }
});

test('no room weighs more than it may', () => {
  // The first pattern that fits decides. A room without a row may weigh nothing, so it fails until
  // it gets one.
  const limitOf = (room: string): number => SCRIPTS.find(([name]) => name.test(room))?.[1] ?? 0;
  const heavy = [...weights].filter(([room, weight]) => weight > limitOf(room)).map(([room, weight]) => `${room}: ${weight.toFixed(0)} kB`);
  expect(heavy).toEqual([]);
  // Shows that something was weighed at all: with no rooms the maximum is −Infinity, and one NaN
  // among the weights makes it NaN. Both fail here, though the comparison above would let them
  // pass.
  expect(Math.max(...weights.values())).toBeGreaterThan(100);
});

test('nor do its pictures and sounds', () => {
  const root = 'public/assets';
  // The recursive listing names folders as well, and names start below the root, which the ^ in
  // the patterns relies on.
  const files = (readdirSync(root, { recursive: true }) as string[]).filter((name) => statSync(`${root}/${name}`).isFile());
  const heavy = ASSETS.map(([pattern, most, what]) => {
    const found = files.filter((name) => pattern.test(name));
    // A pattern that fits no file would keep any limit, for instance after a folder was renamed.
    expect(found.length, what).toBeGreaterThan(0);
    // Sizes as they lie on the disk, not packed as the scripts are.
    return { what, most, weight: found.reduce((sum, name) => sum + statSync(`${root}/${name}`).size / 1000, 0) };
  }).filter(({ most, weight }) => weight > most);
  expect(heavy).toEqual([]);
});

test('whoever made a part of the site is named with their terms, and nobody else', () => {
  for (const name of ['© OpenStreetMap contributors', 'The Unbounded Project Authors', 'The Chakra Petch Project Authors', 'Twemoji', 'Copyright (c) 2021 MetaMask']) {
    expect(licences).toContain(name);
  }
  // With the m flag, ^ fits at the start of each line, so this looks for entries and not for
  // mentions inside a licence's text.
  expect(licences).not.toMatch(/^(sirv|esbuild|hono|undefined) /m);
});
