// What the instruments over a race cost: HUD, minimap and standings, with the layout that they cause.
import { chromium } from 'playwright-core';
import { serve } from '../server/serve.ts';
import { findChromium } from './chromium.ts';
import { buildPages } from './site.ts';

const FRAMES = 300;

/** Milliseconds of a frame: median and the slowest twentieth. */
export async function benchHud(): Promise<{ median: number; p95: number }> {
  await buildPages(false);
  const site = await serve(0);
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage({ viewport: { width: 1920, height: 1080 } });
  await page.goto(`${site.address}/?auto=1&seed=7`);
  const costs = await page.evaluate(async (frames) => {
    const { state, drawHud, drawMinimap, drawStandings, handleEvents } = ZNK_GAME;
    state.running = false; // no frames but ours
    const times: number[] = [];
    while (times.length < frames) {
      // At the display's own pace: the map is drawn at most thirty times a second.
      await new Promise(requestAnimationFrame);
      state.race!.tick();
      handleEvents();
      const began = performance.now();
      drawHud(ZNK2.DT);
      drawMinimap();
      drawStandings();
      document.body.getBoundingClientRect();
      times.push(performance.now() - began);
    }
    return times;
  }, FRAMES);
  await browser.close();
  site.close();
  costs.sort((a, b) => a - b);
  return { median: costs[FRAMES / 2]!, p95: costs[Math.floor(0.95 * FRAMES)]! };
}
