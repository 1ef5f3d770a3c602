// The Chromium that a test file opens its pages in.
import { chromium, type Browser } from 'playwright-core';
import { afterAll, inject } from 'vitest';

/** Milliseconds that a browser may take for anything: the machine may be busy. */
export const PATIENT = 120_000;

/** The address bar's menus are pages of their own, loaded with every window that a test opens, and a spare process waits for the next one. The rest is what Playwright leaves out itself: a second list replaces its one. */
const LEFT_OUT = [
  'WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'SpareRendererForSitePerProcess',
  'AimEnabled', 'AvoidCorsURLLoaderRestartOnRedirect', 'AvoidUnnecessaryBeforeUnloadCheckSync', 'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable', 'HttpsUpgrades', 'LensOverlay', 'MediaRouter', 'NetworkTimeServiceQuerying', 'OptimizationHints',
  'PaintHolding', 'PreconnectToSearch', 'SuppressFullscreenFromUnfocusedView', 'TcpPortRandomizationWin', 'ThirdPartyStoragePartitioning',
];

let browser: Promise<Browser> | undefined;
afterAll(async () => (await browser)?.close());

/** Each test file has its own: a browser opens windows, passes on requests and puts pictures together on one core each, and all files would wait for those. */
export const openBrowser = (): Promise<Browser> =>
  (browser ??= chromium.launch({
    executablePath: inject('chromium'),
    timeout: PATIENT,
    args: [
      // No room for painted pages: tests read them, and painting would take a third of the time. What canvases hold is painted all the same.
      '--force-gpu-mem-available-mb=1',
      '--autoplay-policy=no-user-gesture-required',
      // Tests reach nothing beyond this machine.
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost',
      `--disable-features=${LEFT_OUT.join()}`,
    ],
  }));
