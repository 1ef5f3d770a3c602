/*
 * Checks the drawing code in a real browser: each test opens a blank page, loads the lab module
 * into it and calls its exports there as unit. The lab draws and measures inside the page and
 * hands back plain numbers and strings, which are compared here. Network routes and changes to the
 * device have to be in place before the lab call that depends on them, since pictures and tables
 * are fetched while it runs.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { content } from '../../content/content.ts';
import { loadSource, openPage } from './page.ts';

async function lab(prepare?: (page: Page) => Promise<unknown>): Promise<Page> {
  const page = await openPage('/blank');
  // Runs before the lab is loaded, so that routes set here also catch requests made while its
  // modules start.
  await prepare?.(page);
  await loadSource(page, 'tests/browser/render-lab.ts');
  return page;
}

test.each([
  ['with all pictures', async () => {}],
  ['without any', (page: Page) => page.route('**/assets/**', (route) => route.abort())],
] as const)('races are drawn to their end %s, and end as if nobody watched', async (_, prepare) => {
  const page = await lab(prepare);
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.message));
  for (const { id } of content.TRACKS) {
    const { drawn, undrawn, moved, frames } = await page.evaluate<Record<string, number>>(`unit.drawnRace('${id}')`);
    expect(drawn, id).toBe(undrawn);
    expect(moved, id).toBe(0);
    // The lab draws at most 4 frames in every 240 ticks, so 31 frames need at least eight such
    // stretches: a race that breaks off early cannot pass.
    expect(frames, id).toBeGreaterThan(30);
  }
  expect(errors).toEqual([]);
}, 180_000);

test('trouble with a part of the frame costs no more than that part, and is told once', async () => {
  const page = await lab();
  const { changed, errors, view } = await page.evaluate<{ changed: Record<string, number>; errors: string[]; view: string }>('unit.troubles()');
  for (const [trouble, share] of Object.entries(changed)) expect(share, trouble).toBeLessThan(0.002);
  // The order is that in which the lab causes the troubles. The overlay fails in three frames but
  // may appear once.
  expect(errors).toEqual(['things', 'overlay', 'visao'].map((part) => `${part} Error: a painter failed`));
  expect(view).toBe('classica');
});

test('a 4K frame keeps its ground instead of painting it again and again', async () => {
  const page = await lab();
  const [first, ...later] = await page.evaluate<number[]>('unit.tilesPainted(5)');
  expect(first).toBeGreaterThan(72);
  expect(later).toEqual([0, 0, 0, 0]);
});

test('a scenery that fails gives way to the city, with one line', async () => {
  const page = await lab();
  const { errors, houses, scenery } = await page.evaluate<Record<string, unknown>>('unit.brokenScenery()');
  expect(errors).toBe('cenário desligado: Error: no data');
  expect(houses).toBeGreaterThan(500);
  // The lab returns the scenery or, without one, its relief, so null means that neither outlived
  // the failure.
  expect(scenery).toBeNull();
});

test('what a frame takes over from the last one, or leaves out, cannot be seen', async () => {
  const page = await lab();
  expect(await page.evaluate('unit.movedGround()')).toEqual([0, 0, 0, 0, 0, 0, 0]);
  const lit = await page.evaluate<Record<string, number>>('unit.partlyLit()');
  for (const [light, share] of Object.entries(lit)) expect(share, light).toBe(0);
});

test('what a bad line kept from one race is there in the next', async () => {
  const page = await lab((blank) => blank.route('**/assets/**', (route) => route.abort()));
  expect(await page.evaluate('unit.arrivals(0)')).toEqual([]);
  // The page and its modules stay as they are, so the second call passes only if the failed
  // fetches are tried again.
  await page.unroute('**/assets/**');
  expect(await page.evaluate('unit.arrivals(4)')).toEqual(['car pictures', 'wheels', 'rocket', 'missile bays']);
});

test('a broken table of wheels ends in one line', async () => {
  const page = await lab((blank) => blank.route('**/rodas2d.json*', (route) => route.fulfill({ json: { carros: {} } })));
  const errors: string[] = [];
  page.on('pageerror', ({ message }) => errors.push(message));
  page.on('console', (line) => line.type() === 'error' && errors.push(line.text()));
  expect(await page.evaluate('unit.arrivals(3)')).toEqual(['car pictures', 'rocket', 'missile bays']);
  // Both listeners fill one list, so a second report by either way would fail. Polled because
  // messages reach the test separately from the result.
  await expect.poll(() => errors).toEqual(['cars/rodas2d.json: no wheels']);
});

// The counts are those at the green light, later on the road, after leaving for another view, and
// back again. The second is also the number that the lab waits for.
test.each([
  ['a desktop', '', [18, 36, 18, 36]],
  ['a phone with little memory', 'document.body.classList.add("is-touch"); Object.defineProperty(navigator, "deviceMemory", { value: 4 });', [18, 18, 18, 18]],
])('on %s cars get the poses in between once they drive, if there is room', async (_, device, poses) => {
  const page = await lab();
  await page.evaluate(device);
  expect(await page.evaluate(`unit.posesOnTheWay(${poses[1]})`)).toEqual(poses);
});
