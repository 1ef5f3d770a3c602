// The garage in a page: levels chosen in every way, what they cost, and what is left of it on other screens.
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { hostWith, openPage } from './page.ts';

const HOUR = 3_600_000;

/** Muzzo's car, with two levels of its engine paid for `left` milliseconds. */
async function openGarage(options: BrowserContextOptions = {}, left = 0, address = '/'): Promise<Page> {
  const page = await openPage('about:blank', options);
  await page.goto((await hostWith({ server: 'http://localhost:1', rpc: 'http://localhost:1', mint: 'unknown' })) + address);
  // buildShop is called right below, so the garage's view has to be loaded first.
  await page.waitForFunction(() => globalThis.ZNK_GARAGEM_VIEW);
  await page.evaluate((restaMs) => {
    // With `left` at 0 the page keeps the garage it has. Otherwise the remaining time is stamped
    // with the page's own clock. This must happen before buildShop, which draws from it.
    if (restaMs > 0) globalThis.ZNK_GARAGEM = { muzzo: { engine: 2, tires: 0, armor: 0, nitro: 0, restaMs, lidoEm: Date.now() } };
    ZNK_GAME.buildShop();
    ZNK_GAME.show('s-shop');
  }, left);
  return page;
}

const chosen = (page: Page) => page.evaluate(() => ZNK_GAME.state.upgEscolha);
/**
 * Line breaks and runs of spaces become one space, so expectations can be written on one line. The
 * locator is strict: a selector that matches two elements throws.
 */
const text = (page: Page, selector: string): Promise<string> => page.locator(`.gx ${selector}`).innerText().then((words) => words.replace(/\s+/g, ' ').trim());

test('levels are chosen, priced, and nothing is asked of a player without a wallet', async () => {
  const page = await openGarage();
  expect(await text(page, 'nav')).toContain('BURN 0 $MUZZO NO CHANGES');
  await page.getByLabel('ENGINE 3').click();
  expect(await text(page, '.engine .price')).toBe('750 $MUZZO');
  expect(await text(page, '.engine .gain')).toBe('+22 KM/H +3.3 ACC');
  // 164 plus the engine's gain of 22 makes 186, so the part and the summary must agree.
  expect(await text(page, '.line:first-child p')).toBe('164 → 186 km/h +22');
  await page.locator('button', { hasText: 'CURRENT' }).first().click();
  expect(await text(page, '.line:first-child p')).toBe('164 km/h');
  await page.getByLabel('TYRES 1').click();
  // The 22 km/h of ENGINE 3 are back once a tyre is chosen. CURRENT had only hidden the chosen
  // build from this line and not dropped it.
  expect(await text(page, '.line:first-child p')).toBe('164 → 186 km/h +22');
  await page.locator('button', { hasText: 'MAX BUILD' }).click();
  expect(await text(page, '.burn')).toContain('5,000 $MUZZO');
  expect(await text(page, 'nav')).toContain('WALLET REQUIRED');
  // Writes wallet and mode straight into the game, then builds the shop again so that its buttons
  // are drawn from them. Null stands for a player without a wallet.
  const prepare = (wallet: string | null, arcade: boolean): Promise<void> =>
    page.evaluate(([address, ranked]) => {
      ZNK_GAME.wallet.address = address;
      ZNK_GAME.state.arcade = ranked;
      ZNK_GAME.buildShop();
    }, [wallet, arcade] as const);
  await prepare('wallet', true);
  expect(await text(page, 'nav')).toContain('BURN 5,000 $MUZZO NOT IN RANKED RACES');
  // Back to no wallet, so that Enter below meets the button that asks for one.
  await prepare(null, false);

  // Enter presses what is lit; then keys belong to the question.
  await page.keyboard.press('Enter');
  expect(await page.locator('#gx-ask').innerText()).toContain('Nothing is charged until you confirm.');
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Escape');
  // Escape closed the question and went no further. Had the shop heard it as well, the screen
  // would now be s-garage.
  expect(await page.evaluate(() => ZNK_GAME.state.screen)).toBe('s-shop');
  await page.locator('button', { hasText: 'RESET BUILD' }).click();
  // Nothing is paid for here, so a reset goes down to zero in every part.
  expect(await chosen(page)).toEqual({ engine: 0, tires: 0, armor: 0, nitro: 0 });
});

test('paid levels stay, and the last chosen one goes when it is pressed again', async () => {
  // One second short of an hour, which the seal must round down to 59min.
  const page = await openGarage({}, HOUR - 1000);
  expect(await text(page, '.engine .owned')).toBe('PAID 2');
  expect(await text(page, '.seals')).toMatch(/24H BUILD · 59min/);
  // Levels that were there when the garage opened are no news and bring no banner.
  expect(await page.locator('.banner > div').count()).toBe(0);
  // Traced with two levels paid: pressing 2 leaves 2, pressing 4 gives 4, pressing 4 again takes
  // one off and gives 3, and pressing 1 stops at the paid 2.
  for (const [node, level] of [[2, 2], [4, 4], [4, 3], [1, 2]] as const) {
    await page.getByLabel(`ENGINE ${node}`).click();
    expect([node, (await chosen(page))!.engine]).toEqual([node, level]);
  }
  // What has been bought meanwhile is celebrated, and nothing leaves its place for that.
  const places = () => page.evaluate(() => [...document.querySelectorAll('.part, .build')].map((one) => JSON.stringify(one.getBoundingClientRect())));
  // The places are kept as text, one for each part and for the build, so a shift of even a
  // fraction of a pixel shows in the comparison.
  const before = await places();
  await page.evaluate(() => {
    // Two parts rise at once, tyres to 1 and nitro to 3, while the banner is expected to speak of
    // the tyres alone.
    globalThis.ZNK_GARAGEM = { muzzo: { ...ZNK_GARAGEM!['muzzo']!, tires: 1, nitro: 3 } };
    ZNK_GAME.buildShop();
  });
  expect(await text(page, '.banner')).toBe('GRIP CALIBRATION COMPLETE GRIP + DRIFT CONTROL +1');
  expect(await places()).toEqual(before);
});

test('a finger turns the car and scrolls nothing', async () => {
  const page = await openGarage({ hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 } });
  await page.getByLabel('ARMOR 2').tap();
  await expect.poll(() => chosen(page)).toMatchObject({ armor: 2 });
  // Not awaited here: the promise settles only when the car is turned, so waiting now would hang.
  // The hook has to be set before the finger goes down.
  const turned = page.evaluate(() => new Promise((done) => Object.assign(ZNK_GARAGEM_HOOKS!, { onCarRotate: done })));
  // Playwright's touchscreen can only tap. A drag has to be sent as raw touch events through the
  // browser's debugging protocol.
  const touch = await page.context().newCDPSession(page);
  const at = (type: string, x: number) => touch.send('Input.dispatchTouchEvent', { type: type as 'touchStart', touchPoints: type === 'touchEnd' ? [] : [{ x, y: 200 }] });
  await at('touchStart', 300);
  // Ten moves, from 300 to 210. The first repeats the starting point, so the finger travels 90
  // pixels in all.
  for (let x = 300; x > 200; x -= 10) await at('touchMove', x);
  await at('touchEnd', 0);
  expect(await turned).toBeGreaterThan(Math.PI / 4);
  // The same drag must have moved neither the window nor the shop's own scrolling box.
  expect(await page.evaluate(() => [scrollX, scrollY, document.querySelector('#s-shop')!.scrollTop])).toEqual([0, 0, 0]);
});

test('on a page turned by software its row of cameras and the sliders follow a finger', async () => {
  const page = await openGarage({ viewport: { width: 360, height: 640 }, hasTouch: true, isMobile: true });
  const line = await page.context().newCDPSession(page);
  /** Along the device, from the middle of what is touched. */
  const drag = async (selector: string, far: number): Promise<void> => {
    await page.locator(selector).first().waitFor();
    // A new view takes no touch at first.
    await page.locator('.ui-calm').waitFor({ state: 'detached' });
    const { x, y, width, height } = (await page.locator(selector).first().boundingBox())!;
    // The finger moves along the device's y axis, although the row and the sliders lie along the
    // page's x axis. A touchEnd must carry no points, so its distance is ignored.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', by: number): Promise<unknown> =>
      line.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x: x + width / 2, y: y + height / 2 + by }] });
    await touch('touchStart', 0);
    // The way is split into steps, for -60 at -18, -36 and -60, so that it is a drag and not a
    // single jump.
    for (const share of [0.3, 0.6, 1]) await touch('touchMove', far * share);
    await touch('touchEnd', far);
  };
  await drag('.gx .cams', -60);
  // Sixty pixels of finger must be sixty pixels of scrolling, with the sign turned round: the row
  // moves with the finger.
  expect(await page.locator('.gx .cams').evaluate((row) => Math.round(row.scrollLeft))).toBe(60);
  await page.evaluate(() => ZNK_CONFIG!.abrir());
  await drag('#cfg .ui-slider', 70);
  expect(Number(await page.locator('#cfg .ui-slider').first().inputValue())).toBeGreaterThan(70);
});

test('by keys and mouse: every part, every view; on other screens nothing of them is left', async () => {
  const page = await openGarage();
  // Takes the second word of the class attribute, so the part's name has to stay right after
  // `part` there.
  const selected = () => page.evaluate(() => document.querySelector('.part.sel')!.className.split(' ')[1]);
  // The first e leads from engine to tires. After nitro it wraps round to engine, and q wraps the
  // other way.
  for (const [key, part] of [['e', 'tires'], ['e', 'armor'], ['e', 'nitro'], ['e', 'engine'], ['q', 'nitro']] as const) {
    await page.keyboard.press(key);
    expect(await selected()).toBe(part);
  }
  const view = () => page.locator('.cams [aria-pressed="true"]').innerText();
  await page.locator('.cams button', { hasText: 'SIDE' }).click();
  expect(await view()).toBe('SIDE');
  await page.mouse.dblclick(500, 330);
  expect(await view()).toBe('FRONT');
  await page.locator('button', { hasText: 'FOCUS' }).click();
  // The first Escape leaves only the focus mode, and the second leaves the shop. If one press did
  // both, the game would be a screen further back by the end.
  await page.keyboard.press('Escape');
  expect(await page.locator('.focoModo').count()).toBe(0);
  await page.keyboard.press('Escape');
  expect(await page.evaluate(() => [ZNK_GAME.state.screen, document.querySelectorAll('.gx, .gxon').length])).toEqual(['s-garage', 0]);
  await page.keyboard.press('e');
});

test('a photo that comes late is drawn as soon as it is there, though nothing moves', async () => {
  const page = await openGarage();
  const asked = new Promise<() => void>((resolve) => {
    // The request is held, and the promise hands out a function that lets it go on. The route must
    // be set before the click that asks for the photo.
    void page.route(/muzzo-lado\./, (route) => resolve(() => void route.continue()));
  });
  await page.locator('.cams button', { hasText: 'SIDE' }).click();
  const arrive = await asked;
  const picture = () => page.evaluate(() => document.querySelector<HTMLCanvasElement>('.palco canvas')!.toDataURL());
  let without = '';
  // The left side is read before the assignment on the right, so each try compares the last
  // picture with a new one. Two equal ones a second apart mean that the canvas rests.
  await expect.poll(async () => without === (without = await picture()), { interval: 1000 }).toBe(true);
  arrive();
  // The canvas was at rest, so a difference now comes from the photo that was let through.
  await expect.poll(picture).not.toBe(without);
});

test('whoever has left by the time that its largest pictures come is spared them', async () => {
  const page = await openGarage();
  const large = /giro-|garagem\/base/;
  // Who hurries through hasn't even asked for all of them.
  await page.evaluate(() => ZNK_GAME.show('s-stage'));
  const late: string[] = [];
  // Listening starts after the shop has been left, so requests already made do not count against
  // it.
  page.on('request', (request) => late.push(request.url()));
  // A player who stays on a screen gets what can wait.
  await page.waitForTimeout(4000);
  expect(late.filter((url) => large.test(url))).toEqual([]);
  const hung = () => page.evaluate(() => [...document.images].filter(({ src }) => src.includes('garagem/base')).length);
  expect(await hung()).toBe(0);
  await page.evaluate(() => ZNK_GAME.show('s-shop'));
  await page.evaluate(() => ZNK_GAME.buildShop());
  // Showing the shop and then building it again must hang the base picture once, not twice.
  await expect.poll(hung).toBe(1);
});

test('another language in the middle, and forty visits, leave one garage and no listener more', async () => {
  const page = await openGarage();
  await page.getByLabel('ENGINE 3').click();
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await expect.poll(() => text(page, '.lab')).toContain('LABORATÓRIO DE DESEMPENHO');
  // The choice made in English must outlive the rebuilding in another language.
  expect(await chosen(page)).toMatchObject({ engine: 3 });
  await page.evaluate(() => ZNK_I18N!.definir('en'));
  await expect.poll(() => text(page, '.lab')).toContain('PERFORMANCE LAB');

  await page.mouse.move(1, 1);
  const left = await page.evaluate(() => {
    let live = 0;
    const { addEventListener, removeEventListener } = EventTarget.prototype;
    // Only targets that outlive a garage are counted. Listeners on its own elements vanish
    // together with them.
    const lasting = (target: unknown): boolean => target === window || target === document || target === document.getElementById('s-shop');
    EventTarget.prototype.addEventListener = function (...how) {
      // A bare call to addEventListener arrives without `this` and means the window. Calls are
      // counted, not listeners, so each one added here must be taken off by a removeEventListener
      // call.
      live += Number(lasting(this ?? window));
      return addEventListener.apply(this ?? window, how);
    };
    EventTarget.prototype.removeEventListener = function (...how) {
      live -= Number(lasting(this ?? window));
      return removeEventListener.apply(this ?? window, how);
    };
    // Counting starts and ends with an open garage. If it holds three listeners, the first leave
    // gives -3 and the last entry brings the sum back to 0. buildShop is called off the shop's
    // screen on purpose: it must not leave a second garage.
    for (let i = 0; i < 40; i++) {
      ZNK_GAME.show('s-garage');
      ZNK_GAME.buildShop();
      ZNK_GAME.show('s-shop');
    }
    return { live, garages: document.querySelectorAll('.gx').length };
  });
  expect(left).toEqual({ live: 0, garages: 1 });
  // One press must move on by exactly one part, from engine to tires. A handler left twice would
  // go on to armor.
  await page.keyboard.press('e');
  expect(await page.locator('.part.sel.tires').count()).toBe(1);
});

test('the cockpit is painted only while somebody sees it', async () => {
  const page = await openGarage();
  const painted = () => page.evaluate(() => (globalThis as unknown as { painted: number }).painted);
  await page.evaluate(() => {
    Object.assign(globalThis, { painted: 0 });
    // The painter is replaced by a counter, so what is measured is how often the garage calls it.
    ZNK_VISAO!.cabineGaragem = () => void Object.assign(globalThis, { painted: (globalThis as unknown as { painted: number }).painted + 1 });
  });
  const seat = page.locator('.cams button', { hasText: 'COCKPIT' });
  // Takes an action already under way and waits for it before the first reading. One more painting
  // within 700 ms is allowed, for a frame that was already due.
  const restsAfter = async (leave: Promise<void>): Promise<void> => {
    await leave;
    const before = await painted();
    await page.waitForTimeout(700);
    expect((await painted()) - before).toBeLessThan(2);
  };
  await seat.click();
  await expect.poll(painted).toBeGreaterThan(3);
  // A second press on the same button leaves the cockpit view.
  await restsAfter(seat.click());
  await seat.click();
  await restsAfter(page.keyboard.press('Escape'));
});

test('coins of the store build buy for good', async () => {
  const page = await openGarage({}, 0, '/?loja=1');
  await page.evaluate(() => {
    // 250 coins lie between the prices: level 3 costs 300 and is refused, level 2 costs 200 and
    // leaves the 50 checked at the end.
    ZNK_GAME.profile.coins = 250;
    ZNK_GAME.buildShop();
  });
  await page.getByLabel('ENGINE 3').click();
  expect(await text(page, 'nav')).toContain('COST 300 COINS NOT ENOUGH COINS');
  expect(await page.locator('button', { hasText: 'CONFIRM BUILD' }).isDisabled()).toBe(true);
  await page.getByLabel('ENGINE 2').click();
  await page.locator('button', { hasText: 'CONFIRM BUILD' }).click();
  await page.locator('#gx-ask .main').click();
  expect(await text(page, '.engine .owned')).toBe('PAID 2');
  expect(await text(page, '.burn')).toContain('50 COINS');
});
