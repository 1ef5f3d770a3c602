// Measures the picture of a race and its instruments in the game's own page.
import { chromium, type Browser, type Page } from 'playwright-core';
import type { PictureCost } from '../workshop/bench-page.ts';
import { serve } from '../server/serve.ts';
import { benchHud, type HudCost } from '../workshop/hud-bench.ts';
import { findChromium } from './chromium.ts';
import { buildPages, bundle } from './site.ts';

const PAGES = 'node_modules/.cache/bench';
/** Measurements compare only in the same weather. */
const WEATHER = 'clima=sol&noite=0';

export async function pageCosts(): Promise<{ hud: HudCost; pictures: PictureCost[] }> {
  await buildPages(PAGES);
  const site = await serve(0, PAGES);
  const browser = await chromium.launch({ executablePath: findChromium() });
  const race = await open(browser, `${site.address}/?auto=1&seed=7&${WEATHER}`);
  const hud = await race.evaluate(benchHud, 300);
  await race.close();

  // An address of the site where there is nothing, so that nothing else is drawn.
  const blank = await open(browser, `${site.address}/empty?${WEATHER}`);
  await blank.addScriptTag({ content: await bundle('workshop/bench-page.ts') });
  const pictures = await blank.evaluate<PictureCost[]>('unit.benchPicture()');
  await browser.close();
  site.close();
  return { hud, pictures };
}

async function open(browser: Browser, address: string): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
  await page.goto(address);
  return page;
}
