// The driver sheet in a page: who is chosen by what, and what stays behind when it is built again.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { holdBack, openPage } from './page.ts';

/** Counts listeners on what outlives a sheet. */
const countListeners = (): void => {
  // The wrappers below and the test share this one object: they change `live` in place, and the
  // test reads it as the global `counts`. A new object put in its place would stay at 0.
  const counts = { live: 0 };
  Object.assign(globalThis, { counts });
  const { addEventListener, removeEventListener } = EventTarget.prototype;
  // What sits inside a sheet goes away with its elements. Window, document, body and the screens
  // stay, so a listener left there would pile up with each new sheet.
  const lasting = (target: unknown): boolean => target === window || target === document || target instanceof HTMLElement && target.matches('body, .screen');
  // A plain function, since an arrow would lose the target. A bare `addEventListener(...)` from
  // strict code comes with no `this` and means the window, hence the fallback.
  EventTarget.prototype.addEventListener = function (...how) {
    if (lasting(this ?? window)) counts.live += 1;
    return addEventListener.apply(this ?? window, how);
  };
  EventTarget.prototype.removeEventListener = function (...how) {
    if (lasting(this ?? window)) counts.live -= 1;
    return removeEventListener.apply(this ?? window, how);
  };
};
declare const counts: { live: number };

async function openSheet(prepare?: (page: Page) => Promise<unknown>): Promise<Page> {
  const page = await openPage('about:blank');
  // Init scripts run before the page's own scripts, and from the next navigation on. So the blank
  // page comes first, then the counting and whatever `prepare` sets up, and then the game.
  await page.addInitScript(countListeners);
  await prepare?.(page);
  await page.goto('/');
  await page.waitForFunction(() => globalThis.ZNK_GAME && globalThis.ZNK_ZINKO);
  await page.keyboard.press('Enter');
  await page.locator('.zv-t').first().waitFor();
  return page;
}

/**
 * The state, the sheet and the row of tiles must agree. The tile has to be checked and be the tab
 * stop at once; if none is both, the evaluation throws instead of comparing.
 */
const chosen = (page: Page) =>
  page.evaluate(() => ({
    game: ZNK_GAME.state.driver,
    shown: document.querySelector<HTMLElement>('.zv')!.dataset['id'],
    tile: document.querySelector<HTMLElement>('.zv-t[aria-checked="true"][tabindex="0"]')!.dataset['id'],
  }));
const all = (id: string) => ({ game: id, shown: id, tile: id });

test('a driver is chosen by keys, by mouse and by Tab; choosing the same one goes on', async () => {
  const page = await openSheet();
  // The row runs muzzo, whale, mev, luna, ronin, paws, and is a ring: left from muzzo gives paws,
  // down from paws gives muzzo. Digits count from 1, so 7 and 0 hit no tile and mev stays.
  for (const [key, id] of [['ArrowRight', 'whale'], ['ArrowUp', 'muzzo'], ['ArrowLeft', 'paws'], ['ArrowDown', 'muzzo'], ['End', 'paws'], ['3', 'mev'], ['7', 'mev'], ['0', 'mev']] as const) {
    await page.keyboard.press(key);
    expect([key, await chosen(page)]).toEqual([key, all(id)]);
  }
  await page.locator('.zv-t[data-id="luna"]').click();
  expect(await chosen(page)).toEqual(all('luna'));
  // The keyboard stays in the row, and goes on from the driver who is chosen already.
  await page.keyboard.press('ArrowRight');
  // Tiles are told by their `data-id`, other elements by their `id`, so one helper can name both a
  // tile and the button below.
  const focus = () => page.evaluate(() => (document.activeElement as HTMLElement).dataset['id'] ?? document.activeElement!.id);
  expect(await focus()).toBe('ronin');
  // Ronin is the fifth and is chosen already, so this key moves the focus on to the button, and
  // Enter then opens the shop.
  await page.keyboard.press('5');
  expect(await focus()).toBe('b-to-stage');
  await page.keyboard.press('Enter');
  expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject({ screen: 's-shop', driver: 'ronin' });
});

test('forty sheets later nothing of the first is left, and nobody has chosen anything', async () => {
  const page = await openSheet();
  // The focused tile is thrown away by each rebuild, so the focus has to be put on its successor;
  // the result below expects it on muzzo again.
  await page.locator('.zv-t[data-id="muzzo"]').focus();
  const seen = await page.evaluate(() => {
    const told: string[] = [];
    Object.assign(ZNK_ZINKO_HOOKS!, { onCharacterSelect: (id: string) => told.push(id) });
    const before = counts.live;
    // Forty rounds make a leak plain: one listener forgotten per sheet would give 40 and not 0.
    for (let i = 0; i < 40; i++) ZNK_GAME.buildGarage();
    return { told, leaked: counts.live - before, sheets: document.querySelectorAll('.zv').length, focus: (document.activeElement as HTMLElement).dataset['id'] };
  });
  expect(seen).toEqual({ told: [], leaked: 0, sheets: 1, focus: 'muzzo' });
  await page.keyboard.press('ArrowRight');
  expect(await chosen(page)).toEqual(all('whale'));
});

test('of two quick choices the last one stands in front, whichever picture comes last', async () => {
  const late: (() => void)[] = [];
  const page = await openSheet((page) =>
    page.route('**/zinko/*.webp*', async (route) => {
      // The first driver's picture passes at once. The others wait in `late` until the test lets
      // them go.
      if (route.request().url().includes('muzzo')) return route.continue();
      await new Promise<void>((go) => late.push(go));
      // The page may have dropped the request or closed by then, and that must not fail the test.
      await route.continue().catch(() => {});
    }),
  );
  const front = () =>
    page.evaluate(() => [...document.querySelectorAll<HTMLImageElement>('.zv-art > .on')].map(({ src }) => /zinko\/(\w+)/.exec(src)![1]));
  await expect.poll(front).toEqual(['muzzo']);
  await page.keyboard.press('2');
  await page.keyboard.press('4');
  // Until one of them has come, the last picture stays.
  expect(await front()).toEqual(['muzzo']);
  await expect.poll(() => late.length).toBeGreaterThan(1);
  // Newest request first, with a pause so that a picture can land before the next is released. The
  // choice made first thus gets its picture last, and must not cover luna.
  for (const go of late.reverse()) {
    go();
    await page.waitForTimeout(100);
  }
  await expect.poll(front).toEqual(['luna']);
});

test('a sheet that comes late leaves the keyboard on the button that the player has gone to', async () => {
  const page = await openPage('about:blank');
  const { deliver } = await holdBack(page, 'zv-art');
  await page.goto('/');
  await page.keyboard.press('Enter');
  await page.locator('#s-garage[aria-busy]').waitFor();
  // The sheet is still held back here, so the focus moves to the button before it. Enter at the
  // end must press that button, which leads to the title; a sheet that grabbed the focus would
  // take the key.
  await page.keyboard.press('Shift+Tab');
  deliver();
  await page.locator('.zv-t').first().waitFor();
  await page.keyboard.press('Enter');
  expect(await page.evaluate(() => ZNK_GAME.state.screen)).toBe('s-title');
});

test('a sheet that fails gives way to plain cards', async () => {
  const page = await openSheet();
  await page.evaluate(() => {
    // A copy with one method replaced: the rest of the module still works, and the next build runs
    // into the error.
    ZNK_ZINKO = { ...ZNK_ZINKO!, montar: () => { throw new Error('no sheet today'); } };
    ZNK_GAME.buildGarage();
  });
  expect(await page.locator('#s-garage .choice').count()).toBe(6);
  expect(await page.locator('.zvx').count()).toBe(0);
  await page.keyboard.press('ArrowRight');
  expect(await page.evaluate(() => ZNK_GAME.state.driver)).toBe('whale');
});
