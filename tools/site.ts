// What the game's pages are built from.
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { build, context, transform, type BuildOptions, type Plugin } from 'esbuild';
import type { Words } from '../i18n/languages.ts';
import { writeSettings } from '../protocol/settings.ts';
import { assetLinks, readPageSettings } from '../server/setup.ts';
import { APP, BUILD } from '../shell/version.ts';
import { licencesOf } from './licences.ts';

export const SITE = 'dist';

/** Names in the site → sources. */
export const PAGES = { index: 'public/index.html', patrocinadores: 'public/patrocinadores.html', volta: 'public/volta.html' };
export const GAME = { build: 'shell/build.ts', game: 'shell/game.ts' };
/** The page for advertisers stands beside the game: neither loads the other's start. */
export const SPONSORS = { sponsors: 'screens/sponsors/patrocinadores.ts' };
/** Scripts of the pages that only developers see. */
const WORKSHOP = { race: 'workshop/race-page.ts', som: 'workshop/som-page.ts' };
export const WORKSHOP_PAGES = Object.keys(WORKSHOP).map((name) => `public/${name}.html`);

/** The oldest browsers that the game runs in, as the README says. */
const OLDEST = ['chrome109', 'firefox121', 'safari16'];

/** Puts the build into the page, so that a release's files are never taken for the old ones, and the settings. */
const stampPage: Plugin = {
  name: 'stamp-page',
  setup({ onLoad }) {
    onLoad({ filter: /\.html$/ }, async ({ path }) => {
      const { page, watchFiles } = await inlined(path);
      const stamped = page.replaceAll('%BUILD%', BUILD).replaceAll('%GAME%', process.env['GAME_ADDRESS'] ?? '/');
      return { contents: writeSettings(stamped, readPageSettings(process.env)), loader: 'copy', watchFiles };
    });
  },
};

/** Styles and scripts that a page marks `inline` are built into it, in words of 2017: older browsers read them too. */
async function inlined(path: string): Promise<{ page: string; watchFiles: string[] }> {
  let page = readFileSync(path, 'utf8');
  const watchFiles = [path];
  for (const [tag, source] of page.matchAll(/<(?:link|script) inline (?:href|src)="([^"]+)">(?:<\/script>)?/g)) {
    const { outputFiles, metafile } = await build({
      ...pages, target: ['es2017', ...OLDEST], splitting: false, plugins: [languages], entryPoints: [join(dirname(path), source!)], format: 'iife', minify: true, publicPath: '/', write: false, metafile: true,
    });
    const { text } = outputFiles.find((file) => /\.(css|js)$/.test(file.path))!;
    page = page.replace(tag, () => (source!.endsWith('.css') ? `<style>${text}</style>` : `<script>${text}</script>`));
    watchFiles.push(...Object.keys(metafile.inputs).map((file) => resolve(file)));
  }
  return { page, watchFiles };
}

/** Tells running pages which build is out. It comes with the page of that build: else they would load anew for ever. */
const releaseRecord: Plugin = {
  name: 'release-record',
  setup({ onEnd, initialOptions: { outdir, write } }) {
    const { INSTALLER, INSTALLER_BYTES, INSTALLER_SHA256, ANDROID_APP } = process.env;
    const installer = INSTALLER && { win: INSTALLER, winBytes: Number(INSTALLER_BYTES), winSha256: INSTALLER_SHA256 };
    onEnd(() => {
      if (write === false) return;
      mkdirSync(outdir!, { recursive: true });
      writeFileSync(`${outdir}/version.json`, JSON.stringify({ build: BUILD, ...APP, ...installer, apk: ANDROID_APP }));
      mkdirSync(`${outdir}/.well-known`, { recursive: true });
      writeFileSync(`${outdir}/.well-known/assetlinks.json`, JSON.stringify(assetLinks(process.env)));
    });
  },
};

/** A language's words stand in one file for all pages: each gets the parts that its import names. */
const languages: Plugin = {
  name: 'languages',
  setup({ onLoad }) {
    onLoad({ filter: /[\\/]languages[\\/][a-z]{2}\.ts$/ }, async ({ path, with: { parts } }) => {
      const { code } = await transform(readFileSync(path, 'utf8'), { loader: 'ts' });
      const { words } = (await import(`data:text/javascript,${encodeURIComponent(code)}`)) as { words: Words };
      const wanted = parts!.split(' ').map((part) => [part, words[part as keyof Words]]);
      return { contents: `export const words = ${JSON.stringify(Object.fromEntries(wanted))};`, watchFiles: [path] };
    });
  },
};

/** Styles that a later room brings along, imported as text: the page's own sheet stays small. */
const lateStyles: Plugin = {
  name: 'late-styles',
  setup({ onLoad, initialOptions: { minify } }) {
    onLoad({ filter: /\.css$/ }, async ({ path, with: { type } }) => {
      if (type !== 'text') return null;
      const { code } = await transform(readFileSync(path, 'utf8'), { loader: 'css', minify, target: OLDEST });
      return { contents: code, loader: 'text', watchFiles: [path] };
    });
  },
};

export const common: BuildOptions = {
  bundle: true,
  format: 'esm',
  target: 'es2022',
  outdir: SITE,
  logLevel: 'warning',
  legalComments: 'none',
  charset: 'utf8',
};

export const pages: BuildOptions = {
  ...common,
  target: OLDEST,
  splitting: true,
  chunkNames: 'parts/[hash]',
  assetNames: 'parts/[name]-[hash]',
  loader: { '.woff2': 'file', '.woff': 'file' },
  plugins: [stampPage, releaseRecord, languages, lateStyles],
};

/** The pages and their scripts, workshop included, in a folder of their own; with `watch` they follow their sources. */
export async function buildPages(outdir: string, watch = false): Promise<void> {
  rmSync(outdir, { recursive: true, force: true });
  const options = { ...pages, outdir, entryPoints: { ...PAGES, ...GAME, ...SPONSORS, ...WORKSHOP }, sourcemap: true, metafile: true } satisfies BuildOptions;
  const { metafile } = await build(options);
  writeFileSync(`${outdir}/licences.txt`, licencesOf([metafile]));
  if (!watch) return;
  const watched = await context(options);
  await watched.watch();
}

/** A source file with all that it imports, as a classic script that sets the global `unit`. */
export async function bundle(file: string): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: [file],
    bundle: true,
    format: 'iife',
    globalName: 'unit',
    write: false,
    target: 'es2022',
    loader: { '.css': 'empty' },
    plugins: [languages],
  });
  return outputFiles[0]!.text;
}
