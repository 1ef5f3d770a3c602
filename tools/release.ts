// The site as players get it: small, packed for the line, and with addresses that browsers may keep for good.
import { createHash } from 'node:crypto';
import { cpSync, existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import { build, type BuildOptions, type Metafile, type Plugin } from 'esbuild';
import { judgeCode } from '../server/ranked/judge-code.ts';
import { readPageSettings } from '../server/setup.ts';
import { RULES_VERSION } from '../sim/header.ts';
import { setOf } from '../ui/asset-set.ts';
import { follow, lastRelease, moveIn, SERVED, type LastRelease } from './last-release.ts';
import { licencesOf } from './licences.ts';
import { common, GAME, PAGES, pages, SITE, SPONSORS, WORKSHOP_PAGES } from './site.ts';

const ASSETS = 'public/assets';

/** Four letters are enough to tell files from their last version, and hundreds of them come with the title. */
function hashOf(files: readonly string[]): string {
  const hash = createHash('sha256');
  for (const file of files) hash.update(readFileSync(`${ASSETS}/${file}`));
  return hash.digest('base64url').slice(0, 4);
}

/** Pictures by the sets that share a hash. Music, voices and the photos of boards have addresses of their own. */
function pictureSets(): [hash: string, files: string[], set: string][] {
  const sets: Record<string, string[]> = {};
  for (const entry of readdirSync(ASSETS, { recursive: true, withFileTypes: true })) {
    const name = relative(ASSETS, `${entry.parentPath}/${entry.name}`).replaceAll('\\', '/');
    if (entry.isFile() && !/^(tracks|voz|placas)\//.test(name)) (sets[setOf(name)] ??= []).push(name);
  }
  return Object.entries(sets).map(([set, files]) => [hashOf(files.toSorted()), files, set]);
}

/** A picture's address tells what it and its set hold. */
const assetHashes: Plugin = {
  name: 'asset-hashes',
  setup({ onLoad }) {
    onLoad({ filter: /ui[\\/]asset-hashes\.ts$/ }, () => {
      const hashes = Object.fromEntries(pictureSets().map(([hash, , set]) => [set, hash]));
      return { contents: `export const HASHES = ${JSON.stringify(hashes)};` };
    });
  },
};

/**
 * What the game shares with its later rooms is one file, instead of one for every choice of them: each room says that it
 * needs the whole game, which is there by then.
 */
const rooms: Plugin = {
  name: 'rooms',
  setup({ onResolve, onLoad }) {
    onResolve({ filter: /^\./ }, ({ kind, path, resolveDir }) =>
      kind === 'dynamic-import' && !path.includes('languages') ? { path: relative('.', resolve(resolveDir, path)), namespace: 'room' } : null,
    );
    onLoad({ filter: /./, namespace: 'room' }, ({ path }) => ({
      contents: `import './${GAME.game}'; export * from './${path}';`,
      resolveDir: resolve('.'),
    }));
  },
};

/** Scripts and styles are named by what they hold: a server can have two releases' at once, and browsers keep them for good. */
export const release = {
  ...pages,
  entryPoints: GAME,
  entryNames: '[name]-[hash]',
  plugins: [...pages.plugins!, assetHashes, rooms],
  minify: true,
  metafile: true,
} satisfies BuildOptions;

/** The same for the sponsors' page, whose rooms need nothing of the game. */
export const sponsorRelease = { ...release, entryPoints: SPONSORS, plugins: pages.plugins! } satisfies BuildOptions;

/** The whole site, ready to be copied to a host. Until it is whole, the one that stands there stays as it is. `from` is where the last release can be had. */
export async function buildSite(from?: string): Promise<void> {
  const last = await lastRelease(SITE, from);
  const folder = `${SITE}.next-${process.pid}`;
  const next = `${folder}/${SITE}`;
  try {
    await buildRelease(next, last);
    await Promise.all([buildCore(next), buildServer(`${folder}/server.mjs`)]);
    if (existsSync(`${SITE}/${SERVED}`)) writeFileSync(`${next}/${SERVED}`, '');
    moveIn(next, SITE);
    renameSync(`${folder}/server.mjs`, 'server.mjs');
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

/** The pages with all that they load, and with what those of the last release may still ask for. */
export async function buildRelease(outdir: string, last: LastRelease | null = null): Promise<void> {
  const sources = [...WORKSHOP_PAGES, ...Object.values<string>(PAGES)];
  cpSync('public', outdir, { recursive: true, filter: (source) => !sources.includes(source) });
  const game = await build({ ...release, outdir });
  const sponsors = await build({ ...sponsorRelease, outdir });
  await build({ ...pages, entryPoints: PAGES, outdir });
  writeFileSync(`${outdir}/licences.txt`, licencesOf([game.metafile, sponsors.metafile]));
  for (const [name, { metafile }, scripts] of [['index', game, GAME], ['patrocinadores', sponsors, SPONSORS]] as const) {
    const page = `${outdir}/${name}.html`;
    writeFileSync(page, withParts(readFileSync(page, 'utf8'), metafile, Object.keys(scripts), outdir));
  }
  // Whoever reloads in a table's race after the next release goes on in it, on this page.
  cpSync(`${outdir}/index.html`, `${outdir}/rules-${RULES_VERSION}.html`);
  // The rooms' styles are the game's again, and nothing asks for them.
  for (const file of readdirSync(`${outdir}/parts`)) if (/^\w+\.css$/.test(file)) rmSync(`${outdir}/parts/${file}`);
  writeFileSync(`${outdir}/parts/pictures.json`, JSON.stringify(pictureSets().flatMap(([hash, files]) => files.map((file) => `/assets/${file}?h=${hash}`))));
  await follow(outdir, last);
  // Not every host packs what it sends. Browsers take the better form over secure lines only.
  for (const file of readdirSync(outdir, { recursive: true }) as string[]) {
    if (!/\.(js|css|html)$|^assets.*\.json$/.test(file)) continue;
    const content = readFileSync(`${outdir}/${file}`);
    writeFileSync(`${outdir}/${file}.br`, brotliCompressSync(content));
    writeFileSync(`${outdir}/${file}.gz`, gzipSync(content));
  }
}

/** Where a build has put what its page calls `game.js`. */
export function partOf({ outputs }: Metafile, name: string): string {
  const pattern = new RegExp(`/${name.replace('.', '-\\w+\\.')}$`);
  return Object.keys(outputs).find((file) => pattern.test(file))!;
}

/** Names the parts that a page begins with. A browser would find those of its scripts only one after the other. */
function withParts(page: string, metafile: Metafile, names: readonly string[], outdir: string): string {
  const scripts = names.map((name) => partOf(metafile, `${name}.js`));
  // The game's first script goes first: it asks for the title's painting.
  const early = [...loadedWith(metafile, scripts)].filter((part) => part !== scripts.at(-1));
  const links = early.map((part) => `<link rel="modulepreload" href="${relative(outdir, part)}">\n`).join('');
  return page
    .replace('</head>', () => `${links}</head>`)
    .replace(/"(\w+\.(?:js|css))\?v=\w+"/g, (_, name: string) => `"${relative(outdir, partOf(metafile, name))}"`);
}

/** These files of a build and all that they import at once. */
export function loadedWith({ outputs }: Metafile, files: readonly string[]): Set<string> {
  const found = new Set(files);
  for (const file of found) {
    for (const { path, kind } of outputs[file]?.imports ?? []) if (kind === 'import-statement') found.add(path);
  }
  return found;
}

/** The race for game servers: plain Node, no page. */
export async function buildCore(outdir = SITE): Promise<void> {
  await build({
    ...common,
    entryPoints: { core: 'server/core.ts' },
    outdir,
    define: { PAGE_SETTINGS: JSON.stringify(JSON.stringify(readPageSettings(process.env))) },
    platform: 'neutral',
    target: 'node20',
    outExtension: { '.js': '.mjs' },
  });
}

/** The threads' program is built now: where the server runs, nothing can be. */
const threads: Plugin = {
  name: 'threads',
  setup({ onLoad }) {
    onLoad({ filter: /server[\\/]ranked[\\/]judge-code\.ts$/ }, async () => ({
      contents: `const code = ${JSON.stringify(await judgeCode())}; export const judgeCode = async () => code;`,
    }));
  },
};

/** The game server with its commands: stands beside the site, never in it, and needs nothing but the packages of `dependencies`. */
export async function buildServer(outfile = 'server.mjs'): Promise<Metafile> {
  const { metafile } = await build({
    entryPoints: ['tools/server.ts'],
    outfile,
    bundle: true,
    platform: 'node',
    target: 'node20',
    format: 'esm',
    packages: 'external',
    plugins: [threads],
    metafile: true,
    logLevel: 'warning',
  });
  return metafile;
}
