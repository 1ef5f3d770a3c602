// The whole road from the title to the results, as players go it.
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { expectHonestLog, openGame, raceIsOver, takeTheWheel, until } from './drive.ts';
import { openPage } from './page.ts';

const onScreen = (page: Page): Promise<string> => page.evaluate(() => ZNK_GAME.state.screen);

/**
 * Evaluated inside the page, where ZNK_GAME lives, so it cannot use variables of the test. Before
 * there is a race it is simply false.
 */
const raceRuns = (): boolean => ZNK_GAME.state.race?.state === 'racing';

test('by keyboard alone, with every interruption a race can meet', async () => {
  const page = await openGame();
  // The name is checked before Enter leaves the screen, so a press that led nowhere fails on the
  // next round. The fifth press leaves s-stake.
  for (const screen of ['s-title', 's-garage', 's-shop', 's-stage', 's-stake']) {
    expect(await onScreen(page)).toBe(screen);
    await page.keyboard.press('Enter');
  }
  await takeTheWheel(page, 'keys');
  await page.clock.runFor(1500);
  await page.keyboard.press('Space'); // ends the intro
  await until(page, raceRuns);
  await page.clock.runFor(8000);

  const ticks = () => page.evaluate(() => ZNK_GAME.state.race!.ticks);
  // document.hidden is inherited and cannot be assigned, so an own property covers it. It has to
  // be configurable, or the second call could not define it again. Covering it fires no event,
  // which is why the event is sent by hand.
  const hide = (hidden: boolean) =>
    page.evaluate((value) => {
      Object.defineProperty(document, 'hidden', { value, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, hidden);
  for (const [stop, goOn] of [
    [() => page.keyboard.press('Escape'), () => page.keyboard.press('Escape')],
    [() => hide(true), () => hide(false).then(() => page.keyboard.press('Enter'))],
  ] as const) {
    await stop();
    // Read after the stop, so ticks that ran while the key was on its way do not count. A whole
    // minute of page time must then add none.
    const before = await ticks();
    await page.clock.runFor(60_000);
    expect(await ticks()).toBe(before);
    await goOn();
    await page.clock.runFor(1000);
    // One second must bring more than 50 ticks: from 480 the count has to reach at least 531. A
    // race that merely crawls on fails too.
    expect(await ticks()).toBeGreaterThan(before + 50);
  }

  // The key is never let go in this test, so only the loss of focus can clear the fire and the
  // throttle.
  await page.keyboard.down('KeyE');
  // In one breath: the next frame may hold keys again.
  const released = await page.evaluate(() => {
    dispatchEvent(new Event('blur'));
    return { ...ZNK_GAME.state.hero!.input };
  });
  expect(released).toMatchObject({ fire: false, throttle: 0 });
  await page.setViewportSize({ width: 900, height: 600 });
  // Polled, because the canvas may take its new height some time after the window does.
  await expect.poll(() => page.evaluate(() => ZNK_GAME.renderer.canvas.height)).toBe(600);

  await until(page, raceIsOver);
  await expectHonestLog(page);

  const focused = () => page.evaluate(() => document.activeElement!.id);
  // Focus is looked at before each Tab, so a button that already has it needs no press. If ten
  // presses do not reach b-menu, Enter goes elsewhere and the next check fails.
  for (let tabs = 0; tabs < 10 && (await focused()) !== 'b-menu'; tabs++) await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  expect(await onScreen(page)).toBe('s-garage');
  await page.keyboard.press('Escape');
  expect(await onScreen(page)).toBe('s-title');
});

test('by thumbs on a phone', async () => {
  const page = await openGame('/', { hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 } });
  for (const button of ['#hot-start, #b-start', '#b-to-stage', '.gx nav .go', '#b-to-stake', '#b-race']) {
    // A selector may match several elements, some of them hidden. The first visible one is tapped,
    // so either of the two start buttons will do.
    await page.locator(button).and(page.locator(':visible')).first().tap();
  }
  await takeTheWheel(page, 'thumbs');
  await page.clock.runFor(1500);
  await page.touchscreen.tap(400, 200);
  await until(page, raceIsOver);
  await expectHonestLog(page);

  // Read from storage and not from the game's state, so the result must really have been saved by
  // now.
  const stored = await page.evaluate(() => JSON.parse(localStorage.getItem('znk2_profile')!));
  expect(stored).toMatchObject({ races: 1, rankPts: expect.any(Number) });
  await page.locator('#b-again').tap();
  // An empty screen name means that no menu covers the race. endBeat must be null again, or the
  // new race would carry the end of the last one.
  expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject({ screen: '', running: true, endBeat: null });
});

// Looked up when needed: without one of them its feature is gone, and the game is not.
const OPTIONAL = [
  'ZNK_I18N',
  'ZNK_CIDADES',
  'ZNK_CIDADES_HOOKS',
  'ZNK_INTRO',
  'ZNK_ICONES',
  'ZNK_ICONES_ARTE',
  'ZNK_PISTA_LIVRE',
  'ZNK_BORDAS',
];

test('without any one of the optional modules', async () => {
  // The races run side by side, each on its own page. The name stays next to its problems so that
  // a failure tells which module was left out.
  const problems = await Promise.all(OPTIONAL.map(async (name) => ({ name, problems: await raceWithout(name) })));
  expect(problems).toEqual(OPTIONAL.map((name) => ({ name, problems: [] })));
});

/** Goes from the title to the results, with hardly any race between; returns what went wrong on the way. */
async function raceWithout(name: string): Promise<string[]> {
  // A blank page comes first, because the listeners, the clock and the script below must be in
  // place before the game's own code runs.
  const page = await openPage('about:blank', { viewport: { width: 640, height: 360 } });
  const problems: string[] = [];
  page.on('pageerror', (error) => problems.push(error.message));
  page.on('console', (message) => {
    // The browser reports files that fail to load as console errors too. Those are passed over,
    // and other errors count.
    const isCode = message.type() === 'error' && !message.text().startsWith('Failed to load resource');
    if (isCode) problems.push(message.text());
  });
  await page.clock.install();
  // Reading the global gives undefined, and the empty setter swallows the module's attempt to put
  // itself there. Without a setter that assignment would throw in strict code and be reported as a
  // problem itself.
  await page.addInitScript((global) => Object.defineProperty(globalThis, global, { get() {}, set() {} }), name);
  await page.goto('/?nointro=1', { waitUntil: 'domcontentloaded' });
  for (let i = 0; i < 5; i++) await page.keyboard.press('Enter');
  await takeTheWheel(page, 'keys', 10);
  // The countdown is cut short, half a second is really raced so that the driving code runs, and
  // then the hero is declared finished.
  await page.evaluate(() => (ZNK_GAME.state.race!.countdown = 0.1));
  await until(page, () => ZNK_GAME.state.race!.time > 0.5);
  await page.evaluate(() => (ZNK_GAME.state.hero!.finished = true));
  await until(page, raceIsOver);
  return problems;
}

describe('the address', () => {
  test('starts a race at once, on any city, with any driver', async () => {
    const page = await openPage('/?auto=1&stage=tokyo&driver=mev&seed=42');
    const { header, auto } = await page.evaluate(() => {
      const { raceHeader, hero, intro, running } = ZNK_GAME.state;
      return { header: raceHeader, auto: [hero!.isAI, intro, running] };
    });
    expect(header).toMatchObject({ track: 'tokyo', driver: 'mev', seed: 42 });
    expect(auto).toEqual([true, false, true]);
  });

  test('is not believed blindly', async () => {
    const page = await openPage('/?stage=atlantis&driver=nobody&mode=ruin&seed=abc');
    // Every value in this address is wrong, and each falls back by itself: the seed abc, for one,
    // becomes 0.
    expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject({
      screen: 's-title', stage: 'sao-paulo', driver: 'muzzo', mode: 'practice', pendingSeed: 0,
    });
  });

  test('can ask for the store build, which knows no token', async () => {
    // Starting blank lets the listener hear the requests of the first load as well.
    const page = await openPage('about:blank');
    const brands: string[] = [];
    page.on('request', (request) => void (request.url().includes('/ads/') && brands.push(request.url())));
    await page.goto('/?loja=1&seed=7');
    await page.waitForFunction(() => globalThis.ZNK_GAME);
    const words = (): Promise<string[]> =>
      page.evaluate(() => {
        // Walks all the text in the document. Words in hidden screens are dropped by
        // checkVisibility on their parent element.
        const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
        const found: string[] = [];
        while (texts.nextNode()) {
          const { parentElement, data } = texts.currentNode as Text;
          if (/\$|token|wallet|burn|wager/i.test(data) && parentElement!.checkVisibility()) found.push(data);
        }
        return found;
      });
    for (const screen of ['s-title', 's-garage', 's-shop', 's-stage', 's-stake', '']) {
      // The screen is compared together with its words, so a failure shows where a forbidden word
      // stood. The last round, with the empty name, looks at the race itself.
      expect([await onScreen(page), await words()]).toEqual([screen, []]);
      await page.keyboard.press('Enter');
    }
    // Its brands have no pictures to ask for.
    await page.waitForFunction(() => ZNK_GAME.state.ready);
    // Judged only once the game calls itself ready, since an empty list before that would prove
    // little.
    expect(brands).toEqual([]);
  });

  test('can ask for the store build, which talks to nobody', async () => {
    const page = await openPage('/?loja=1');
    // Each attempt ends as a plain value, so all can be compared at once. The page's own script
    // must still answer 200: the refusal concerns other hosts only.
    const answers = await page.evaluate(async () => ({
      away: await fetch('https://example.com/').catch(String),
      home: (await fetch('build.js')).status,
      socket: (() => {
        try {
          // The refusal is thrown by the constructor itself, hence the try. A socket that did get
          // made would return its address and fail the comparison.
          return new WebSocket('ws://localhost:1/').url;
        } catch (error) {
          return String(error);
        }
      })(),
      names: Object.values(ZNK2.CARS).filter((car) => car.name.includes('$')).length,
    }));
    expect(answers).toEqual({
      away: 'TypeError: offline: store build', home: 200, socket: 'Error: offline: store build', names: 0,
    });
  });
});
