// Who gets a key: whatever lies over the page, the intro, the race, the screen.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openPage } from './page.ts';

const open = async (address = '/?seed=7'): Promise<Page> => {
  const page = await openPage(address, { reducedMotion: 'reduce' });
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  return page;
};
const screen = (page: Page): Promise<string> => page.evaluate(() => ZNK_GAME.state.screen);

/** A key that is held: the browser repeats its press. */
async function hold(page: Page, key: string): Promise<void> {
  for (let i = 0; i < 5; i++) await page.keyboard.down(key);
  await page.keyboard.up(key);
}

test('on the title other keys than these start a game', async () => {
  const page = await open();
  for (const key of ['Escape', 'F1', 'F11', 'CapsLock', 'NumLock', 'ScrollLock', 'Control', 'Alt', 'Control+x', 'f']) {
    await page.keyboard.press(key);
    expect([key, await screen(page)]).toEqual([key, 's-title']);
  }
  await hold(page, 'k');
  expect(await screen(page)).toBe('s-garage');
  await hold(page, 'Escape');
  expect(await screen(page)).toBe('s-title');
});

test.each([
  ['a click', (page: Page) => page.locator('#hot-start').click()],
  ['Enter', (page: Page) => page.keyboard.press('Enter')],
])('%s that comes before the game is shown at once, and answered', async (_, press) => {
  const page = await openPage('about:blank');
  let deliver = (): void => {};
  const line = new Promise<void>((go) => (deliver = go));
  await page.route('**/game.js*', async (route) => {
    await line;
    await route.continue();
  });
  await page.goto('/', { waitUntil: 'commit' });
  // The page's own script comes last in it.
  await page.waitForFunction(() => document.readyState !== 'loading');
  await press(page);
  await page.locator('#hot-start[aria-busy="true"]').waitFor();
  deliver();
  await page.waitForFunction(() => globalThis.ZNK_GAME?.state.screen === 's-garage');
  expect(await page.evaluate(() => [document.fullscreenElement, document.querySelector('.ui-toast, #hot-start[aria-busy]')])).toEqual([null, null]);
});

test('a double click takes one step', async () => {
  const page = await open();
  for (const [button, next] of [['#hot-start', 's-garage'], ['#b-to-stage', 's-shop'], ['.gx nav .go', 's-stage']] as const) {
    await page.locator(button).dblclick();
    await page.waitForTimeout(500);
    expect(await screen(page)).toBe(next);
  }
});

test('Enter goes on from every screen, also after a pick by mouse', async () => {
  const page = await open('/?seed=7&unlockall=1');
  await page.mouse.click(5, 400);
  const picks = { 's-title': null, 's-garage': '.zv-t[data-id="luna"]', 's-shop': '.cams button', 's-stage': '.cidade:not(.sel):not(.closed)', 's-stake': '.choice' };
  for (const [name, pick] of Object.entries(picks)) {
    expect(await screen(page)).toBe(name);
    if (pick) await page.locator(`#${name} ${pick}`).first().click();
    await hold(page, name === 's-stage' ? 'Space' : 'Enter');
  }
  expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject({ screen: '', running: true, driver: 'luna' });
});

test('a race waits when the browser leaves fullscreen, but not when the player does by F', async () => {
  const page = await open('/?nointro=1&seed=7');
  await page.evaluate(() => ZNK_GAME.startRace());
  const full = (on: boolean) => page.waitForFunction((wanted) => document.body.classList.contains('is-fs') === wanted, on);
  const paused = () => page.evaluate(() => ZNK_GAME.state.paused);
  for (const leave of [() => page.keyboard.press('f'), () => page.evaluate(() => document.exitFullscreen())]) {
    expect(await paused()).toBe(false);
    await page.keyboard.press('f');
    await full(true);
    await leave();
    await full(false);
  }
  expect(await paused()).toBe(true);
});

test('the mouse pointer leaves the picture with the first key of a race, until it moves', async () => {
  const page = await open('/?nointro=1&seed=7');
  const pointer = () => page.evaluate(() => getComputedStyle(document.elementFromPoint(640, 360)!).cursor);
  await page.mouse.move(640, 360);
  await page.evaluate(() => ZNK_GAME.startRace());
  expect(await pointer()).toBe('auto');
  await page.keyboard.press('w');
  expect(await pointer()).toBe('none');
  await page.mouse.move(640, 365);
  expect(await pointer()).toBe('auto');
});

test('Enter on the results races again, but not while it is still held from the race', async () => {
  const page = await open('/?nointro=1&seed=7');
  await page.evaluate(() => ZNK_GAME.startRace());
  await page.keyboard.down('Enter');
  await page.evaluate(() => ZNK_GAME.finishRace());
  await page.keyboard.down('Enter');
  expect(await screen(page)).toBe('s-results');
  await page.keyboard.up('Enter');
  await page.keyboard.press('Enter');
  expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject({ screen: '', running: true, endBeat: null });
});
