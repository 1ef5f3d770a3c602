// What the game's pages are built from.
import { cpSync, existsSync, mkdirSync, rmSync } from 'node:fs';
import { build, context, type BuildOptions } from 'esbuild';

export const SITE = 'dist';

/** Page scripts: name in the site → source. */
const PAGES: Record<string, string> = { game: 'shell/game.ts' };
/** Scripts of the pages that only developers see. */
const WORKSHOP: Record<string, string> = { race: 'render/race-page.ts', som: 'audio/som-page.ts' };
const WORKSHOP_PAGES = Object.keys(WORKSHOP).map((name) => `public/${name}.html`);

const common: BuildOptions = {
  bundle: true,
  format: 'esm',
  target: 'es2022',
  outdir: SITE,
  logLevel: 'warning',
  legalComments: 'none',
};

/** The whole site, ready to be copied to a host. */
export async function buildSite(): Promise<void> {
  rmSync(SITE, { recursive: true, force: true });
  mkdirSync(SITE, { recursive: true });
  cpSync('public', SITE, { recursive: true, filter: (source) => !WORKSHOP_PAGES.includes(source) });
  await build({ ...common, entryPoints: PAGES, minify: true, splitting: true, chunkNames: 'parts/[hash]' });
  await buildCore();
}

/** The race for game servers: plain Node, no page. */
export async function buildCore(): Promise<void> {
  await build({
    ...common,
    entryPoints: { core: 'server/core.ts' },
    platform: 'neutral',
    target: 'node20',
    outExtension: { '.js': '.mjs' },
  });
}

/** Scripts for the pages in public/, workshop included; with `watch` they follow their sources. */
export async function buildPages(watch: boolean): Promise<void> {
  const entryPoints = Object.fromEntries(
    Object.entries({ ...PAGES, ...WORKSHOP }).filter(([, source]) => existsSync(source)),
  );
  const options: BuildOptions = { ...common, entryPoints, splitting: true, chunkNames: 'parts/[hash]', sourcemap: true };
  if (!watch) {
    await build(options);
    return;
  }
  const pages = await context(options);
  await pages.rebuild();
  await pages.watch();
}
