// Measures what a visitor with an empty cache waits for, on a phone's slow line and on this machine.
import { rmSync } from 'node:fs';
import { chromium, type Browser, type BrowserContext } from 'playwright-core';
import { serve } from '../server/serve.ts';
import { findChromium } from './chromium.ts';
import { buildRelease } from './release.ts';

const SITE = 'node_modules/.cache/bench-load';
/** A phone's line, in bytes a second and milliseconds there and back; its processor is this many times slower than this one. */
const LINE = { bytes: 1.6e6 / 8, latency: 150 };
const SLOWER = 6;
const SCREEN = { viewport: { width: 844, height: 390 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true };
/** Milliseconds that a player looks at each menu, and after which the track intro can be skipped. */
const LOOK = 1000;
const INTRO = 1200;
const MENUS = ['hot-start', 'b-to-stage', 'b-shop-next', 'b-to-stake'];

export interface Visit {
  /** Seconds from the address on: the title's painting stands, its start button does something. */
  painting: number;
  answers: number;
  /** Seconds from TO THE GRID on: the car moves, and all that belongs to the player's car is there. */
  moves: number;
  wheels: number;
  /** Until the car moves. */
  requests: number;
  megabytes: number;
  /** The longest tasks of the page, in milliseconds. */
  tasks: number[];
}

export async function visits(): Promise<{ phone: Visit; here: Visit }> {
  rmSync(SITE, { recursive: true, force: true });
  await buildRelease(SITE);
  const site = await serve(0, SITE);
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--autoplay-policy=no-user-gesture-required'] });
  try {
    return { phone: await visit(browser, site.address, true), here: await visit(browser, site.address, false) };
  } finally {
    await browser.close();
    site.close();
  }
}

async function visit(browser: Browser, address: string, slow: boolean): Promise<Visit> {
  const title = await open(browser, address, slow, false);
  const answers = await title.seen('answers');
  await title.context.close();

  const { page, context, seen: until, loaded } = await open(browser, address, slow, true);
  const painting = await until('painting');
  const press = (id: string): Promise<number> =>
    page.evaluate((button) => {
      document.getElementById(button)!.click();
      return performance.now();
    }, id);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  for (const id of MENUS) {
    await press(id);
    await page.waitForTimeout(LOOK);
  }
  const pressed = await press('b-race');
  await page.waitForTimeout(INTRO);
  await page.evaluate(() => document.getElementById('introp')?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true })));
  await page.keyboard.down('w');
  const moves = await until('moves');
  const atStart = { ...loaded };
  const wheels = await until('wheels');
  const tasks = await page.evaluate(() => seen.tasks);
  await context.close();
  return {
    painting: painting / 1000,
    answers: answers / 1000,
    moves: (moves - pressed) / 1000,
    wheels: (Math.max(moves, wheels) - pressed) / 1000,
    ...atStart,
    tasks: tasks.toSorted((a, b) => b - a).slice(0, 5),
  };
}

/** A first visit. With `patient` nobody presses START. */
async function open(browser: Browser, address: string, slow: boolean, patient: boolean) {
  const context: BrowserContext = await browser.newContext(SCREEN);
  const page = await context.newPage();
  page.setDefaultTimeout(300_000);
  const line = await context.newCDPSession(page);
  const loaded = { requests: 0, megabytes: 0 };
  await line.send('Network.enable');
  line.on('Network.requestWillBeSent', () => loaded.requests++);
  line.on('Network.dataReceived', ({ encodedDataLength }) => (loaded.megabytes += encodedDataLength / 1e6));
  if (slow) {
    const { bytes, latency } = LINE;
    await line.send('Network.emulateNetworkConditions', { offline: false, latency, downloadThroughput: bytes, uploadThroughput: bytes });
    await line.send('Emulation.setCPUThrottlingRate', { rate: SLOWER });
  }
  await page.addInitScript(watchPage, patient);
  await page.goto(address, { waitUntil: 'commit' });
  const until = async (moment: Moment): Promise<number> => {
    const time = await page.waitForFunction((key) => seen[key], moment, { polling: 100 });
    return (await time.jsonValue()) as number;
  };
  return { page, context, loaded, seen: until };
}

type Moment = 'painting' | 'answers' | 'moves' | 'wheels';
declare const seen: Record<Moment, number> & { tasks: number[] };

/** Runs in the page before all else, and notes when things happen. */
function watchPage(patient: boolean): void {
  const notes: typeof seen = { painting: 0, answers: 0, moves: 0, wheels: 0, tasks: [] };
  Object.assign(globalThis, { seen: notes });
  performance.setResourceTimingBufferSize(5000);
  const observer = new PerformanceObserver((list) => notes.tasks.push(...list.getEntries().map(({ duration }) => Math.round(duration))));
  observer.observe({ type: 'longtask', buffered: true });
  const files = (...names: RegExp[]): number => {
    const all = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const ends = names.map((name) => Math.max(0, ...all.filter((file) => name.test(file.name)).map(({ responseEnd }) => responseEnd)));
    return ends.includes(0) ? 0 : Math.max(...ends);
  };
  const look = setInterval(() => {
    const title = document.getElementById('s-title');
    if (!title) return;
    const start = document.getElementById(title.classList.contains('no-art') ? 'b-start' : 'hot-start')!;
    if (notes.answers === 0) {
      if (!patient) start.click();
      if (!title.classList.contains('on')) notes.answers = performance.now();
    }
    if (notes.painting === 0 && files(/\/title(-loja)?\.webp/) && !title.classList.contains('no-art')) {
      // One frame paints it, the next one shows that it was painted.
      requestAnimationFrame(() => requestAnimationFrame(() => (notes.painting ||= performance.now())));
    }
    const hero = globalThis.ZNK_GAME?.state.hero;
    if (notes.moves === 0 && hero && hero.speed > 1) notes.moves = performance.now();
    notes.wheels = files(/muzzo_(race|small)/, /rodas2d-tex/, /rodas2d-furo/, /rodas2d\.json/);
    if (notes.moves > 0 && notes.wheels > 0) clearInterval(look);
  }, 50);
}
