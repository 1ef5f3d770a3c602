// A player's hands on a running race: thumbs, keys, and windows that lose the focus.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { until } from './drive.ts';
import { openPage } from './page.ts';

const PHONE = { viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true };

/**
 * `id` tells the fingers apart from landing to lifting; `x` and `y` are pixels of the viewport.
 */
type Finger = { id: number; x: number; y: number };

/** Opens a race whose light is green. It stands still: the tests read the input themselves. */
async function race(options: Parameters<typeof openPage>[1] = {}): Promise<Page> {
  const page = await openPage('/?nointro=1&seed=7', options);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await page.evaluate(start);
  return page;
}

/**
 * Runs inside the page, so it may use the page's globals but nothing from this module. It also
 * serves to begin a second race on the same page.
 */
function start(): void {
  ZNK_GAME.startRace();
  // Stopped before the countdown is ticked through by hand, so that the frame loop does not move
  // the race between two readings.
  ZNK_GAME.state.running = false;
  while (ZNK_GAME.state.race!.state === 'countdown') ZNK_GAME.state.race!.tick();
}

/** One finger lands, moves or lifts; the others stay as they are. */
async function touchscreen(page: Page): Promise<(type: 'touchStart' | 'touchMove' | 'touchEnd', finger: Finger) => Promise<void>> {
  // Playwright's own touchscreen can tap but not hold or drag, so the touches go through
  // Chromium's devtools protocol.
  const devtools = await page.context().newCDPSession(page);
  return async (type, finger) => {
    await devtools.send('Input.dispatchTouchEvent', { type, touchPoints: [finger] });
  };
}

const middle = (page: Page, selector: string): Promise<{ x: number; y: number }> =>
  page.locator(selector).evaluate((element) => {
    // Measured at the moment of the call, with transforms included. A button that is not shown yet
    // has no useful middle, so ask after it has appeared.
    const { x, y, width, height } = element.getBoundingClientRect();
    return { x: x + width / 2, y: y + height / 2 };
  });

/** What the car is told in the next frame. */
const input = (page: Page) =>
  page.evaluate(() => {
    // The loop stands still, so the test calls `readInput` itself. It writes into the hero's
    // input, and a copy of that goes back to the test.
    const { hero } = ZNK_GAME.state;
    ZNK_GAME.readInput(hero!);
    return { ...hero!.input };
  });

/** Taps count until a tick has seen them. */
const nextTick = (page: Page): Promise<void> => page.evaluate(() => ZNK_GAME.state.race!.tick());

test('two thumbs drive a phone', async () => {
  const page = await race(PHONE);
  const touch = await touchscreen(page);
  // With no finger down the phone already gives full throttle; the thumbs add steering, fire and
  // brake.
  expect(await input(page)).toMatchObject({ throttle: 1, brake: 0, steer: 0 });

  const stick = { id: 1, ...(await middle(page, '#stick')) };
  // Fire and brake share id 2 because the same thumb presses them one after the other, while
  // finger 1 holds the stick.
  const fire = { id: 2, ...(await middle(page, '[data-k="fire"]')) };
  const brake = { id: 2, ...(await middle(page, '[data-k="brake"]')) };
  await touch('touchStart', stick);
  await touch('touchMove', { ...stick, x: stick.x + 60 });
  expect(await input(page)).toMatchObject({ steer: 1, fire: false });
  await touch('touchStart', fire);
  // The stick swings to the other side while fire is held: a move of one finger must not let go of
  // the other's button.
  await touch('touchMove', { ...stick, x: stick.x - 60 });
  expect(await input(page)).toMatchObject({ steer: -1, fire: true, throttle: 1 });
  await touch('touchEnd', fire);
  await touch('touchStart', brake);
  // A thumb that slides off the brake still means it.
  await touch('touchMove', { ...brake, y: brake.y - 150 });
  expect(await input(page)).toMatchObject({ steer: -1, brake: 1, throttle: 0 });
  await touch('touchEnd', brake);
  await touch('touchEnd', stick);
  // A press is remembered until a tick has taken it. Without this tick the lifted brake could
  // still show in the next reading.
  await nextTick(page);
  expect(await input(page)).toMatchObject({ steer: 0, brake: 0, throttle: 1, fire: false });

  // Changes the pad from the stick to two buttons, left and right.
  await page.locator('#modoDir').tap();
  const left = { id: 3, ...(await middle(page, '[data-k="left"]')) };
  await touch('touchStart', left);
  expect(await input(page)).toMatchObject({ steer: -1 });
  // The finger slides across without lifting. The tick clears the remembered press on the left, so
  // that the right alone decides the steering.
  await touch('touchMove', { ...left, ...(await middle(page, '[data-k="right"]')) });
  await nextTick(page);
  expect(await input(page)).toMatchObject({ steer: 1 });
});

test('while one thumb steers the other presses buttons, each once and by the finger that is still on it', async () => {
  const page = await openPage('/?nointro=1&seed=7', PHONE);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // Not `start`, which stops the loop: pausing and going on are tested on a race that runs.
  await page.evaluate(() => ZNK_GAME.startRace());
  const touch = await touchscreen(page);
  const stick = { id: 1, ...(await middle(page, '#stick')) };
  // Looks the place up when it is needed, since `#b-resume` and `#b-quit` belong to the pause and
  // are measured after it has come.
  const on = async (selector: string): Promise<Finger> => ({ id: 2, ...(await middle(page, selector)) });
  const paused = (): Promise<boolean> => page.evaluate(() => ZNK_GAME.state.paused);
  await touch('touchStart', stick);
  const pause = await on('#pausabtn');
  await touch('touchStart', pause);
  // The finger slides 150 pixels off before it lifts, which takes the press back, so the race must
  // still run.
  await touch('touchMove', { ...pause, x: pause.x + 150 });
  await touch('touchEnd', { ...pause, x: pause.x + 150 });
  expect(await paused()).toBe(false);
  // The state is read after each press, so a press that counted twice would show: it would pause
  // and go on again, and give false where true is due.
  for (const [button, now] of [['#pausabtn', true], ['#b-resume', false], ['#pausabtn', true]] as const) {
    const at = await on(button);
    await touch('touchStart', at);
    await touch('touchEnd', at);
    expect([button, await paused()]).toEqual([button, now]);
  }
  // The thumb on the stick leaves first.
  const quit = await on('#b-quit');
  // The order matters: quit goes down, the stick thumb lifts, then quit lifts. The first lift
  // belongs to another finger and must neither press the button nor cancel it.
  await touch('touchStart', quit);
  await touch('touchEnd', stick);
  await touch('touchEnd', quit);
  expect(await page.evaluate(() => ZNK_GAME.state.screen)).toBe('s-garage');
});

test('a phone that was zoomed shows the whole race, and its thumbs reach as far as ever', async () => {
  const page = await openPage('/?nointro=1&seed=7', PHONE);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setPageScaleFactor', { pageScaleFactor: 2 });
  // The new scale reaches the page a little later, and the race has to begin with the zoom in
  // place.
  await page.waitForFunction(() => visualViewport!.scale === 2);
  // Fullscreen would take the zoom back; iPhones have none.
  await page.evaluate(() => Object.assign(Element.prototype, { requestFullscreen: undefined, webkitRequestFullscreen: undefined }));
  await page.evaluate(start);
  const seen = (selector: string): Promise<boolean> =>
    page.locator(selector).evaluate((element) => {
      // At scale 2 the glass shows half the width and height, from an offset on. The offsets and
      // the element's box are both counted from the layout viewport, so they compare directly.
      const { offsetLeft, offsetTop, width, height } = visualViewport!;
      const { left, top, right, bottom } = element.getBoundingClientRect();
      return left >= offsetLeft && top >= offsetTop && right <= offsetLeft + width && bottom <= offsetTop + height;
    });
  for (const button of ['#stick', '#pausabtn', '[data-k="boost"]', '[data-k="brake"]']) expect([button, await seen(button)]).toEqual([button, true]);
  await page.locator('#stick').evaluate((target) => {
    const { x, y, width, height } = target.getBoundingClientRect();
    // What 42 pixels are where nothing is zoomed.
    for (const [type, far] of [['touchstart', 0], ['touchmove', 21]] as const) {
      // Client pixels are twice as large on the glass at scale 2, so a move of 21 is one of 42
      // there. Full steering is due at that distance, as without zoom.
      const touch = new Touch({ identifier: 1, target, clientX: x + width / 2 + far, clientY: y + height / 2 });
      target.dispatchEvent(new TouchEvent(type, { touches: [touch], changedTouches: [touch], bubbles: true }));
    }
  });
  expect(await input(page)).toMatchObject({ steer: 1 });
  // The menus keep the zoom that the player made.
  await page.evaluate(() => ZNK_GAME.show('s-garage'));
  // Whatever the race does to the root element to fit the zoomed glass must be undone in the
  // menus, while the scale itself stays at 2.
  expect(await page.evaluate(() => [document.documentElement.style.transform, visualViewport!.scale])).toEqual(['', 2]);
});

test('an upright phone shows the page turned, and its stick turns along', async () => {
  const page = await race({ ...PHONE, viewport: { width: 390, height: 844 } });
  const touch = await touchscreen(page);
  // `offsetWidth` and `offsetHeight` leave transforms out. The glass is 390 by 844, yet the body
  // is laid out as 844 by 390 and then turned.
  const size = await page.evaluate(() => [document.body.offsetWidth, document.body.offsetHeight]);
  expect(size).toEqual([844, 390]);

  const stick = { id: 1, ...(await middle(page, '#stick')) };
  await touch('touchStart', stick);
  // Down the glass is to the right on the turned page, so 60 pixels of y must steer as 60 pixels
  // of x do on a phone held sideways.
  await touch('touchMove', { ...stick, y: stick.y + 60 });
  expect(await input(page)).toMatchObject({ steer: 1 });

  await page.setViewportSize({ width: 844, height: 390 });
  await page.waitForFunction(() => !document.body.classList.contains('girado'));
});

test('a race waits behind the notice that asks for the phone to be turned, from its intro on', async () => {
  const page = await openPage('about:blank', { ...PHONE, viewport: { width: 390, height: 844 } });
  // Clock and storage are set up on the blank page, because the game must find both when it loads.
  await page.clock.install();
  // Its player has turned the page back once.
  await page.addInitScript(() => localStorage.setItem('znk2_app_deitado', '0'));
  await page.goto('/?seed=7');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await page.evaluate(() => {
    // The test reads text and ticks, never the picture, so drawing is left out.
    ZNK_GAME.renderer.draw = () => {};
    ZNK_GAME.startRace();
  });
  // Takes the state once the race is covered, lets 1.5 seconds pass on the page's clock and
  // demands the same state. It returns what stood still, so that the caller can check which moment
  // it was.
  const stands = async (): Promise<unknown> => {
    await page.waitForFunction(() => ZNK_GAME.state.covered);
    const seen = () => page.evaluate(() => [document.querySelector('#introp footer span')?.textContent, ZNK_GAME.state.race!.ticks]);
    const before = await seen();
    await page.clock.runFor(1500);
    expect(await seen()).toEqual(before);
    return before;
  };
  expect(await stands()).toEqual(['RACE STARTS IN 7', 0]);
  await page.setViewportSize({ width: 844, height: 390 });
  await until(page, () => ZNK_GAME.state.race!.ticks > 60);
  await page.setViewportSize({ width: 390, height: 844 });
  // The intro is gone this time, hence `undefined`. The tick count depends on how far the race
  // ran, and what matters is that `stands` saw it unchanged.
  expect(await stands()).toEqual([undefined, expect.any(Number)]);
});

test('a touch brings the pad to a screen with a mouse, and a key takes it away', async () => {
  const page = await openPage('about:blank', { hasTouch: true });
  await page.addInitScript(() => {
    const real = matchMedia.bind(globalThis);
    // The browser has touch, but the page must take it for a machine with a mouse. A query for
    // zero width never matches, so the coarse pointer is denied; other queries pass unchanged.
    globalThis.matchMedia = (query) => real(query === '(pointer: coarse)' ? '(width: 0)' : query);
  });
  await page.goto('/?nointro=1&seed=7');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await page.evaluate(() => ZNK_GAME.startRace());
  const pad = page.locator('#touch');
  await page.keyboard.press('w');
  expect(await pad.isVisible()).toBe(false);
  await page.touchscreen.tap(600, 300);
  expect(await pad.isVisible()).toBe(true);
  // Along with the pad comes its automatic throttle, although the last key is no longer held.
  expect(await input(page)).toMatchObject({ throttle: 1 });
  await page.keyboard.press('d');
  expect(await pad.isVisible()).toBe(false);
});

test('keys steer, and nothing held is left over', async () => {
  const page = await race();
  await page.keyboard.down('w');
  await page.keyboard.down('ArrowRight');
  expect(await input(page)).toMatchObject({ throttle: 1, steer: 1 });

  // No key was released, and after a real loss of focus no keyup would come. The input is read
  // here without `readInput`, so the blur itself must have cleared it.
  await page.evaluate(() => dispatchEvent(new Event('blur')));
  expect(await page.evaluate(() => ZNK_GAME.state.hero!.input)).toMatchObject({ throttle: 0, steer: 0 });

  // Held down across the start of a new race: a key from the old one must not fire in the new one.
  await page.keyboard.down('e');
  await page.evaluate(start);
  expect(await input(page)).toMatchObject({ fire: false });
});

test('only a hand on the keyboard takes the pedal from the thumbs, and a finger takes it back', async () => {
  const page = await race(PHONE);
  // A tap, as everybody comes to a race, and the gesture that goes back.
  await page.touchscreen.tap(420, 100);
  // Neither the tap nor going back is a key press, so the throttle stays with the thumbs.
  await page.goBack();
  expect(await input(page)).toMatchObject({ throttle: 1 });
  await page.evaluate(() => {
    const field = document.createElement('input');
    document.body.append(field);
    field.focus();
  });
  // This `w` is typed into a field and must not count as driving. The field is removed afterwards
  // so that the next key goes to the game.
  await page.keyboard.press('w');
  await page.evaluate(() => (document.activeElement as HTMLElement).remove());
  expect(await input(page)).toMatchObject({ throttle: 1 });
  // A key that is not the throttle: the keyboard has taken over, nobody holds the pedal, and so it
  // drops to 0.
  await page.keyboard.press('q');
  expect(await input(page)).toMatchObject({ throttle: 0 });
  await page.locator('[data-k="fire"]').tap();
  expect(await input(page)).toMatchObject({ throttle: 1 });
});
