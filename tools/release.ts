// The site as players get it: small, packed for the line, and with addresses that browsers may keep for good.
import { createHash } from 'node:crypto';
import { cpSync, existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, relative, resolve } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import { build, type BuildOptions, type Metafile, type Plugin } from 'esbuild';
import { judgeCode } from '../server/ranked/judge-code.ts';
import { readPageSettings } from '../server/setup.ts';
import { setOf } from '../ui/asset-set.ts';
import { licencesOf } from './licences.ts';
import { common, GAME_PAGE, PAGES, pages, SITE, SPONSOR_PAGE, SPONSORS, WORKSHOP_PAGES } from './site.ts';

/** Where the list of a release's parts stands. */
const PARTS = 'parts/list.json';

/** Four letters are enough to tell files from their last version, and hundreds of them come with the title. */
function hashOf(...files: string[]): string {
  const hash = createHash('sha256');
  for (const file of files) hash.update(readFileSync(file));
  return hash.digest('base64url').slice(0, 4);
}

/** A picture's address tells what it and its set hold. Music, voices and the photos of boards have addresses of their own. */
const assetHashes: Plugin = {
  name: 'asset-hashes',
  setup({ onLoad }) {
    onLoad({ filter: /ui[\\/]asset-hashes\.ts$/ }, () => {
      const sets: Record<string, string[]> = {};
      for (const entry of readdirSync('public/assets', { recursive: true, withFileTypes: true })) {
        const file = `${entry.parentPath}/${entry.name}`;
        const name = relative('public/assets', file).replaceAll('\\', '/');
        if (entry.isFile() && !/^(tracks|voz|placas)\//.test(name)) (sets[setOf(name)] ??= []).push(file);
      }
      const hashes = Object.entries(sets).map(([set, files]) => [set, hashOf(...files.toSorted())]);
      return { contents: `export const HASHES = ${JSON.stringify(Object.fromEntries(hashes))};` };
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
      contents: `import './${PAGES['game']}'; export * from './${path}';`,
      resolveDir: resolve('.'),
    }));
  },
};

export const release = {
  ...pages,
  entryPoints: PAGES,
  plugins: [...pages.plugins!, assetHashes, rooms],
  minify: true,
  metafile: true,
} satisfies BuildOptions;

/** The same for the sponsors' page, whose rooms need nothing of the game. */
export const sponsorRelease = { ...release, entryPoints: SPONSORS, plugins: pages.plugins! } satisfies BuildOptions;

/** The whole site, ready to be copied to a host. What pages of the last release may still ask for stays. */
export async function buildSite(): Promise<void> {
  const last = `${SITE}.last`;
  rmSync(last, { recursive: true, force: true });
  if (existsSync(SITE)) renameSync(SITE, last);
  mkdirSync(SITE, { recursive: true });
  cpSync('public', SITE, { recursive: true, filter: (source) => ![...WORKSHOP_PAGES, GAME_PAGE, SPONSOR_PAGE].includes(source) });
  await buildRelease(SITE);
  if (existsSync(`${last}/${PARTS}`)) {
    for (const part of JSON.parse(readFileSync(`${last}/${PARTS}`, 'utf8')) as string[]) {
      if (!existsSync(`${SITE}/${part}`)) cpSync(`${last}/${part}`, `${SITE}/${part}`);
    }
  }
  rmSync(last, { recursive: true, force: true });
  await Promise.all([buildCore(), buildServer()]);
}

/** The pages with their scripts. */
export async function buildRelease(outdir: string): Promise<void> {
  const { metafile } = await build({ ...release, outdir });
  const sponsors = await build({ ...sponsorRelease, outdir });
  writeFileSync(`${outdir}/licences.txt`, licencesOf([metafile, sponsors.metafile]));
  const all = [...new Set([metafile, sponsors.metafile].flatMap(({ outputs }) => Object.keys(outputs)))];
  // The rooms' styles are the game's again, and nothing asks for them.
  const spare = all.filter((file) => /parts.*\.css$/.test(file));
  for (const file of spare) rmSync(file);
  const files = all.filter((file) => !spare.includes(file));
  for (const [name, built, scripts] of [['index', metafile, ['build', 'game']], ['patrocinadores', sponsors.metafile, ['sponsors']]] as const) {
    const page = `${outdir}/${name}.html`;
    writeFileSync(page, keepable(preloading(readFileSync(page, 'utf8'), built, scripts.map((script) => `${outdir}/${script}.js`), outdir), outdir));
  }
  // Not every host packs what it sends.
  const tables = (readdirSync('public/assets', { recursive: true }) as string[]).filter((file) => file.endsWith('.json'));
  for (const file of tables) {
    mkdirSync(dirname(`${outdir}/assets/${file}`), { recursive: true });
    cpSync(`public/assets/${file}`, `${outdir}/assets/${file}`);
    pack(`${outdir}/assets/${file}`);
  }
  const packed = files.filter((file) => /\.(js|css|html)$/.test(file)).flatMap(pack);
  const parts = [...files, ...packed].map((file) => relative(outdir, file)).filter((file) => file.startsWith('parts'));
  writeFileSync(`${outdir}/${PARTS}`, JSON.stringify(parts));
}

/** Puts the packed forms beside a file, and names them. Browsers take the better one over secure lines only. */
function pack(file: string): string[] {
  const content = readFileSync(file);
  const forms = [[`${file}.br`, brotliCompressSync(content)], [`${file}.gz`, gzipSync(content)]] as const;
  return forms.map(([name, packed]) => {
    writeFileSync(name, packed);
    return name;
  });
}

/** The page's own scripts and styles change their addresses with what they hold. */
const keepable = (page: string, outdir: string): string =>
  page.replace(/"((?:build|game|sponsors)\.(?:js|css))\?v=\w+"/g, (_, file: string) => `"${file}?h=${hashOf(`${outdir}/${file}`)}"`);

/** A browser would find the parts of a script only one after the other. */
function preloading(page: string, metafile: Metafile, scripts: readonly string[], outdir: string): string {
  // The game's first script goes first: it asks for the title's painting.
  const parts = [...loadedWith(metafile, scripts)].filter((part) => part !== scripts.at(-1)).map((part) => relative(outdir, part));
  const links = parts.map((part) => `<link rel="modulepreload" href="${part}${part.startsWith('parts') ? '' : '?v=1'}">\n`);
  return page.replace('</head>', () => `${links.join('')}</head>`);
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
