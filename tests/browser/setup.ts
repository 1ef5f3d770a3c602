// One server and one Chromium for all browser tests.
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { serve } from '../../server/serve.ts';
import { findChromium } from '../../tools/chromium.ts';
import { buildPages } from '../../tools/site.ts';

declare module 'vitest' {
  export interface ProvidedContext {
    site: string;
    browser: string;
  }
}

/** Apart from the folder that a running `npm start` writes to. */
const SITE = 'node_modules/.cache/tested-site';

export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  await buildPages(false, SITE);
  const browser = await chromium.launchServer({
    executablePath: findChromium(),
    args: ['--autoplay-policy=no-user-gesture-required'],
  });
  const site = await serve(0, SITE);
  project.provide('site', site.address);
  project.provide('browser', browser.wsEndpoint());
  return async () => {
    site.close();
    await browser.close();
  };
}
