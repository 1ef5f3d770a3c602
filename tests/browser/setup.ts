// One server and one Chromium for all browser tests.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { serve } from '../../server/serve.ts';
import { findChromium } from '../../tools/chromium.ts';
import { buildPages } from '../../tools/site.ts';

/** The address bar's menus are pages of their own, loaded with every window that a test opens. The rest is what Playwright leaves out itself: a second list replaces its one. */
const LEFT_OUT = [
  'WebUIOmniboxPopup', 'WebUIOmniboxAimPopup',
  'AimEnabled', 'AvoidCorsURLLoaderRestartOnRedirect', 'AvoidUnnecessaryBeforeUnloadCheckSync', 'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable', 'HttpsUpgrades', 'LensOverlay', 'MediaRouter', 'NetworkTimeServiceQuerying', 'OptimizationHints',
  'PaintHolding', 'PreconnectToSearch', 'SuppressFullscreenFromUnfocusedView', 'TcpPortRandomizationWin', 'ThirdPartyStoragePartitioning',
];

declare module 'vitest' {
  export interface ProvidedContext {
    /** The folder of built pages, for tests with a server of their own. */
    built: string;
    site: string;
    browser: string;
  }
}

export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const built = mkdtempSync(join(tmpdir(), 'tested-site-'));
  await buildPages(built);
  const browser = await chromium.launchServer({
    executablePath: findChromium(),
    args: [
      '--autoplay-policy=no-user-gesture-required',
      // Tests reach nothing beyond this machine.
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost',
      `--disable-features=${LEFT_OUT.join()}`,
    ],
  });
  const site = await serve(0, built);
  project.provide('built', built);
  project.provide('site', site.address);
  project.provide('browser', browser.wsEndpoint());
  return async () => {
    site.close();
    await browser.close();
    rmSync(built, { recursive: true });
  };
}
