// Measures the instruments over a race in the game's own page.
import { chromium } from 'playwright-core';
import { serve } from '../server/serve.ts';
import { benchHud, type HudCost } from '../shell/hud/bench.ts';
import { findChromium } from './chromium.ts';
import { buildPages } from './site.ts';

/**
 * The pages are built before they are served, and port 0 lets the system choose a free one. The
 * fixed seed keeps runs comparable.
 */
export async function hudCost(): Promise<HudCost> {
  await buildPages(false);
  const site = await serve(0);
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
  await page.goto(`${site.address}/?auto=1&seed=7`);
  // Playwright sends the function as source text, so it can't use anything from its module's
  // scope.
  const cost = await page.evaluate(benchHud, 300);
  await browser.close();
  site.close();
  return cost;
}
