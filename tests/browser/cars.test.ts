import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { loadSource, openPage } from './page.ts';

async function lab(ratio = 1): Promise<Page> {
  const page = await openPage('/blank', { deviceScaleFactor: ratio });
  await loadSource(page, 'tests/browser/cars-lab.ts');
  await page.evaluate('unit.load()');
  return page;
}

test('however often screens change, the art is asked for once, and what a race needs of it', async () => {
  const page = await openPage('/blank');
  const asked: string[] = [];
  page.on('request', (request) => {
    const file = /cars\/(atlas\.json|\w+_(?:small|race|\d\db?)\.webp.*)/.exec(request.url())?.[1];
    if (file) asked.push(file);
  });
  // One car's sheet can't be had, nor one of the pictures that stand in for it.
  for (const file of ['mev_small', 'mev_04']) await page.route(`**/${file}.webp*`, (route) => route.abort());
  await page.goto('/');
  for (const key of ['Enter', 'Enter', 'Escape', 'Enter', 'Escape', 'Escape', 'Enter']) await page.keyboard.press(key);
  const arrived = ({ key, missing }: { key: string; missing: number }): boolean =>
    ZNK_RENDER.SPRITES.img[key]?.every((image, pose) => image!.key !== key || (pose === missing ? image!._failed : image!._ok)) === true;
  await page.waitForFunction(arrived, { key: 'paws', missing: -1 });
  await page.waitForFunction(arrived, { key: 'mev', missing: 4 });
  // The other four come when the page has time for them.
  await expect.poll(() => asked.filter((file) => file.includes('_small'))).toHaveLength(6);
  expect(asked.filter((file) => file.startsWith('atlas'))).toHaveLength(1);
  const broken = asked.filter((file) => file.startsWith('mev_04.'));
  // A picture that fails is asked for twice: first with its version in the address, then without.
  expect(broken.map((file) => file.includes('?v='))).toEqual([true, false]);
  // The first cat's own car is looked at closely.
  const others = asked.filter((file) => !/^(mev|muzzo)_\d|muzzo_race|_small|atlas/.test(file));
  expect(others).toEqual([]);
});

test('a car that turns around stays on its box', async () => {
  const page = await lab();
  const turn = await page.evaluate<{ pose: string; left: number; right: number; below: number }[]>('unit.fullTurn()');
  // Six cars with 36 poses each; a shorter list would let the loop pass without having looked at
  // all of them.
  expect(turn).toHaveLength(6 * 36);
  for (const { pose, ...beyond } of turn) {
    for (const [side, metres] of Object.entries(beyond)) expect(Math.abs(metres), `${pose} ${side}`).toBeLessThan(1);
  }
});

test('a blinking car fades as one piece', async () => {
  const page = await lab();
  expect(await page.evaluate('unit.strongest("revolto", 1)')).toBe(1);
  // Parts that overlap and fade separately would add up: two layers at 0.6 give 1 − 0.4 × 0.4 =
  // 0.84.
  expect(await page.evaluate('unit.strongest("revolto", 0.6)')).toBeCloseTo(0.6, 2);
});

test('the showroom is as sharp as the screen, and without its stage only the car is there', async () => {
  const page = await lab(2);
  const show = (options: object) => page.evaluate<Record<string, number>>(`unit.showroom(${JSON.stringify(options)})`);
  expect(await show({ fit: true })).toEqual({ width: 600, height: 300, painted: 1 });
  // At two screen pixels per page pixel, `k: 2` yields three per page pixel, not four: 900 for a
  // width of 300.
  expect(await show({ fit: true, k: 2 })).toEqual({ width: 900, height: 450, painted: 1 });
  expect(await show({})).toEqual({ width: 500, height: 264, painted: 1 });
  const { painted } = await show({ fit: true, semPalco: true });
  expect(painted).toBeGreaterThan(0.05);
  expect(painted).toBeLessThan(0.3);
});
