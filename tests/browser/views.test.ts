/*
 * Checks in a real browser that a camera view changes what is drawn but not how a race ends, and
 * that the player's choice of view lasts. Some tests load the scenery lab into a blank page and
 * compare what its `unit` functions return. The others open the game itself and read `ZNK_GAME`
 * for the race and `ZNK_VISAO` for the view. The tests open their own pages, so a stored view or a
 * running race does not pass from one to the next.
 */
import { expect, test } from 'vitest';
import { expectHonestLog, openGame, raceIsOver, takeTheWheel, until } from './drive.ts';
import { loadSource, openPage } from './page.ts';

test.each([
  ['cima', 'sao-paulo', 'clima=sol&noite=0'],
  ['dentro', 'hong-kong', 'clima=neve&noite=0'],
  ['teto', 'tokyo', 'clima=tempestade&noite=1'],
])('a lap seen by the camera %s in %s ends as if nobody watched', async (view, track, weather) => {
  const page = await openPage(`/blank?${weather}`);
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  const lap = await page.evaluate<Record<string, unknown>>(`unit.raceInScenery('${track}', '${view}')`);
  // The undrawn lap is the yardstick, so no recorded outcome has to be kept up to date here: the
  // drawn one must equal it.
  expect(lap).toEqual({ drawn: lap['undrawn'], undrawn: lap['undrawn'], errors: [], scenery: true, view });
});

test('a race that may begin is seen in the chosen view from its first frame on', async () => {
  const page = await openPage('/blank?clima=sol&noite=0');
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  expect(await page.evaluate("unit.isThere('cima')")).toBe(true);
});

test('mirrors are drawn in every second and third frame, and leave the camera as it was', async () => {
  const page = await openPage('/blank?clima=sol&noite=0');
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  expect(await page.evaluate('unit.mirrors(12)')).toEqual({ drawn: [7, 5], moved: [] });
});

test('what the views show, and what they leave out', async () => {
  const page = await openPage('/blank?clima=sol&noite=0');
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  // Once each, however often mirrors and later frames show them too.
  expect(await page.evaluate('unit.blasts()')).toEqual({ embers: 60, debris: 24, smoke: 16 });
  expect(await page.evaluate('unit.leftOut()')).toEqual({ puffs: 140, trees: [60, 33] });
  const lights = await page.evaluate<string[]>('unit.headlights()');
  expect(lights.slice(0, 3)).toEqual(['0.110', '0.100', '0.120']);
  // The last two may come in either order, so they are sorted first. The first three must come in
  // the order given.
  expect(lights.slice(-2).toSorted()).toEqual(['0.020', '0.025']);
  expect(await page.evaluate('unit.garageSpeeds(0, 9.0908)')).toEqual([92, 348]);
});

test('pictures on walls lie in perspective, without seams', async () => {
  const page = await openPage('/blank');
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  const { columns, clear } = await page.evaluate<{ columns: [number, number][]; clear: number }>('unit.laid()');
  for (const [seen, meant] of columns) expect(Math.abs(seen - meant)).toBeLessThanOrEqual(1);
  // The count matters because the loop above would also pass with no columns at all.
  expect([columns.length, clear]).toEqual([3, 0]);
});

test('a hood that is missing is asked for once a race, and a plain one stands in', async () => {
  // The game is opened only after the route and the stored view are in place, or its first request
  // and first choice would slip past them.
  const page = await openPage('about:blank');
  let asked = 0;
  await page.route('**/capo-muzzo.webp*', (route) => {
    asked += 1;
    return route.fulfill({ status: 404 });
  });
  await page.addInitScript(() => localStorage.setItem('znk2_visao', 'teto'));
  await page.goto('/?auto=1&seed=7');
  // The camera must belong to the current race. After the restart, a camera still holding the
  // first race therefore does not end the wait.
  const drawn = () => page.waitForFunction(() => (ZNK_GAME.state.race?.ticks ?? 0) > 60 && ZNK_VISAO!.cam.race === ZNK_GAME.state.race);
  await drawn();
  // More than 60 ticks have passed with one request, so the failed picture is not asked for again
  // frame after frame. The view stays although its picture is missing.
  expect([asked, await page.evaluate(() => ZNK_VISAO!.atual().id)]).toEqual([1, 'teto']);
  await page.evaluate(() => ZNK_GAME.startRace());
  await drawn();
  // The new race tries once more: 1 + 1 = 2.
  expect([asked, await page.evaluate(() => ZNK_VISAO!.atual().id)]).toEqual([2, 'teto']);
});

test('a key and a button go through the views, in a race only, and the choice is kept', async () => {
  const page = await openPage('/?auto=1&seed=7');
  // Only capitals and spaces are kept, so an icon or other sign on the button does not matter.
  const shown = () => page.evaluate(() => document.getElementById('visaobtn')!.textContent.replace(/[^A-Z ]/g, '').trim());
  await page.locator('#visaobtn').waitFor();
  // With Control held the key must not change the view.
  await page.keyboard.press('Control+KeyQ');
  expect(await shown()).toBe('CLASSIC');
  await page.keyboard.down('KeyQ');
  // A second press without a release counts as a key held down and repeating. Both together must
  // move on by one view only.
  await page.keyboard.down('KeyQ');
  await page.keyboard.up('KeyQ');
  expect(await shown()).toBe('ABOVE THE CAR');
  await page.locator('#visaobtn').click();
  expect(await page.evaluate(() => [document.body.className.includes('visao-dentro'), ZNK_VISAO!.atual().id])).toEqual([true, 'dentro']);
  // Once they are there, nobody waits on the way round.
  await page.waitForFunction(() => document.getElementById('visaobtn')!.getAttribute('aria-busy') === 'false');
  // Starts at dentro, so four steps come full circle. The busy mark is read right after each step,
  // before a frame can pass and hide a short wait.
  const round = await page.evaluate(async () => {
    const seen: string[] = [];
    for (let i = 0; i < 4; i++) {
      ZNK_VISAO!.proximo();
      seen.push(`${ZNK_VISAO!.atual().id} ${document.getElementById('visaobtn')!.getAttribute('aria-busy')}`);
      await new Promise(requestAnimationFrame);
    }
    return seen;
  });
  expect(round).toEqual(['teto false', 'classica false', 'cima false', 'dentro false']);
  await page.goto('/');
  // This load starts no race, so the key must do nothing. Still finding dentro shows both that and
  // that the choice outlived the new page.
  await page.keyboard.press('KeyQ');
  expect(await page.evaluate(() => ZNK_VISAO!.atual().id)).toBe('dentro');
});

test.each([
  ['cima', 'keys'],
  ['cima', 'thumbs'],
  ['dentro', 'keys'],
  ['dentro', 'thumbs'],
  ['teto', 'keys'],
  ['teto', 'thumbs'],
] as const)('a race seen by the camera %s and driven by %s ends as its log tells', async (view, means) => {
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 } };
  const page = await openGame('/?nointro=1&seed=7', { art: true, ...(means === 'thumbs' ? phone : {}) });
  const faults: string[] = [];
  page.on('console', (message) => message.type() === 'error' && faults.push(message.text()));
  // View and driver are set before the start, so the whole race runs with them.
  await page.evaluate((id) => ZNK_VISAO!.escolher(id), view);
  await takeTheWheel(page, means, 90);
  await page.evaluate(() => ZNK_GAME.startRace());
  await until(page, raceIsOver);
  await expectHonestLog(page);
  expect(await page.evaluate(() => [ZNK_VISAO!.atual().id, ZNK_VISAO!.cam.R !== null])).toEqual([view, true]);
  // Only messages that begin with visao count here; other console errors do not fail this test.
  expect(faults.filter((fault) => fault.startsWith('visao'))).toEqual([]);
});
