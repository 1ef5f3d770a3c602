// `npm run shots`: pictures of every screen in three sizes, and of each circuit by day, in rain and at night, in shots/. Words after `--` choose some by name.
import { mkdirSync } from 'node:fs';
import { chromium, type Browser, type Page } from 'playwright-core';
import { content } from '../content/content.ts';
import { serve } from '../server/serve.ts';
import { findChromium } from './chromium.ts';
import { buildPages } from './site.ts';

const FOLDER = 'shots';
const PAGES = 'node_modules/.cache/shots';
/** Width, height, and whether thumbs play on it. */
const SIZES: [number, number, boolean][] = [
  [1920, 1080, false],
  [1280, 720, false],
  [844, 390, true],
];
/** Milliseconds for pictures to arrive and movements to end. */
const SETTLE = 1500;

/** Each screen by its name and the way to it from the last one; the numbers are milliseconds. */
const WAY: [name: string, ...steps: (string | number)[]][] = [
  ['title'],
  ['drivers', 'Enter'],
  ['workshop', 'Enter'],
  ['city', 'Enter'],
  ['stake', 'Enter'],
  ['intro', 'Enter', 1500],
  ['start', 'Space', 1000],
  ['race', 8000],
  ['pause', 'Escape'],
  ['results'],
];

/** What the circuits are seen in. */
const WEATHER = { day: 'clima=sol&noite=0', rain: 'clima=chuva&noite=0', night: 'clima=sol&noite=1' };

const wanted = process.argv.slice(2);
mkdirSync(FOLDER, { recursive: true });
await buildPages(PAGES);
const site = await serve(0, PAGES);
const browser = await chromium.launch({ executablePath: findChromium() });
for (const size of SIZES) await takeScreens(browser, size);
await takeCircuits(browser);
await browser.close();
site.close();

async function takeScreens(from: Browser, [width, height, thumbs]: (typeof SIZES)[number]): Promise<void> {
  if (!WAY.some(([name]) => isWanted(`${name}-${width}x${height}`))) return;
  const page = await from.newPage({ viewport: { width, height }, hasTouch: thumbs, isMobile: thumbs, deviceScaleFactor: thumbs ? 2 : 1 });
  await page.goto(`${site.address}/?seed=7`);
  for (const [name, ...steps] of WAY) {
    for (const step of steps) {
      if (typeof step === 'number') await page.waitForTimeout(step);
      else await page.keyboard.press(step);
    }
    if (name === 'results') await endRace(page);
    await take(page, `${name}-${width}x${height}`);
  }
  await page.close();
}

/** The rest of the race in a moment, driven by nobody. */
async function endRace(page: Page): Promise<void> {
  await page.keyboard.press('Escape');
  await page.evaluate(() => {
    ZNK_GAME.state.hero!.finished = true;
    ZNK_GAME.state.endBeat = 0.1;
  });
}

async function takeCircuits(from: Browser): Promise<void> {
  for (const { id } of content.TRACKS) {
    await Promise.all(Object.entries(WEATHER).map(([name, address]) => takeLap(from, id, name, address)));
  }
}

/** Four places of a lap. */
async function takeLap(from: Browser, track: string, weather: string, address: string): Promise<void> {
  const names = [1, 2, 3, 4].map((place) => `race-${track}-${weather}-${place}`);
  if (!names.some(isWanted)) return;
  const page = await from.newPage({ viewport: { width: 1280, height: 720 } });
  await page.goto(`${site.address}/?auto=1&stage=${track}&seed=7&${address}`);
  for (const name of names) {
    await page.waitForTimeout(6000);
    await take(page, name);
  }
  await page.close();
}

function isWanted(name: string): boolean {
  return wanted.length === 0 || wanted.some((word) => name.includes(word));
}

async function take(page: Page, name: string): Promise<void> {
  if (!isWanted(name)) return;
  await page.waitForTimeout(SETTLE);
  await page.screenshot({ path: `${FOLDER}/${name}.png` });
  console.log(`${FOLDER}/${name}.png`);
}
