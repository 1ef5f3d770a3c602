import { expect, test } from 'vitest';
import { loadSource, openPage } from './page.ts';

test.each([
  ['cima', 'sao-paulo', 'clima=sol&noite=0'],
  ['dentro', 'hong-kong', 'clima=neve&noite=0'],
  ['teto', 'tokyo', 'clima=tempestade&noite=1'],
])('a lap seen by the camera %s in %s ends as if nobody watched', async (view, track, weather) => {
  const page = await openPage(`/blank?${weather}`);
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  const lap = await page.evaluate<Record<string, unknown>>(`unit.raceInScenery('${track}', '${view}')`);
  expect(lap).toEqual({ drawn: lap['undrawn'], undrawn: lap['undrawn'], errors: [], scenery: true, view });
});

test('a key and a button go through the views, in a race only, and the choice is kept', async () => {
  const page = await openPage('/?auto=1&seed=7');
  const shown = () => page.evaluate(() => document.getElementById('visaobtn')!.textContent!.replace(/[^A-Z ]/g, '').trim());
  await page.locator('#visaobtn').waitFor();
  await page.keyboard.press('Control+KeyQ');
  expect(await shown()).toBe('CLASSIC');
  await page.keyboard.down('KeyQ');
  await page.keyboard.down('KeyQ');
  await page.keyboard.up('KeyQ');
  expect(await shown()).toBe('ABOVE THE CAR');
  await page.locator('#visaobtn').click();
  expect(await page.evaluate(() => [document.body.className.includes('visao-dentro'), ZNK_VISAO!.atual().id])).toEqual([true, 'dentro']);
  await page.goto('/');
  await page.keyboard.press('KeyQ');
  expect(await page.evaluate(() => ZNK_VISAO!.atual().id)).toBe('dentro');
});
