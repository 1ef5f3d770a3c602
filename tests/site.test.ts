// How much a player waits for before the title can be started.
import { gzipSync } from 'node:zlib';
import { build } from 'esbuild';
import { expect, test } from 'vitest';
import { PAGES, pages } from '../tools/site.ts';

test('the first load stays small', async () => {
  const { outputFiles, metafile } = await build({
    ...pages, entryPoints: PAGES, minify: true, write: false, metafile: true, absWorkingDir: process.cwd(),
  });
  // What the page names and what that imports at once; the rest comes when it is needed.
  const first = new Set(['dist/index.html', 'dist/build.js', 'dist/game.js', 'dist/game.css']);
  for (const name of first) {
    for (const { path, kind } of metafile.outputs[name]?.imports ?? []) {
      if (kind !== 'dynamic-import') first.add(path);
    }
  }
  const loaded = outputFiles.filter(({ path }) => first.has(path.slice(process.cwd().length + 1)));
  const compressed = (kind: RegExp): number =>
    loaded.filter(({ path }) => kind.test(path)).reduce((sum, file) => sum + gzipSync(file.contents).length, 0);
  expect(compressed(/\.js$/)).toBeGreaterThan(50_000);
  expect(compressed(/\.js$/)).toBeLessThan(400_000);
  expect(compressed(/./)).toBeLessThan(1_500_000);
});
