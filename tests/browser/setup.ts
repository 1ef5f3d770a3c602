// The built pages, one server for them, and the path of Chromium, for all browser tests.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import { serve } from '../../server/serve.ts';
import { findChromium } from '../../tools/chromium.ts';
import { buildPages } from '../../tools/site.ts';

declare module 'vitest' {
  export interface ProvidedContext {
    /** The folder of built pages, for tests with a server of their own. */
    built: string;
    site: string;
    chromium: string;
  }
}

export default async function setup(project: TestProject): Promise<() => void> {
  const built = mkdtempSync(join(tmpdir(), 'tested-site-'));
  await buildPages(built);
  const site = await serve(0, built);
  project.provide('built', built);
  project.provide('site', site.address);
  project.provide('chromium', findChromium());
  return () => {
    site.close();
    rmSync(built, { recursive: true });
  };
}
