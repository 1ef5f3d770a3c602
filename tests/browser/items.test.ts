import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { loadSource, openPage } from './page.ts';

/** The painters on a page that holds nothing else: there is none of that name. */
async function lab(prepare?: (page: Page) => Promise<unknown>): Promise<Page> {
  const page = await openPage('/blank');
  await prepare?.(page);
  await loadSource(page, 'tests/browser/items-lab.ts');
  return page;
}

test('every picture of items and weapons is there in its size', async () => {
  const page = await lab();
  const sizes = await page.evaluate<Record<string, string>>('unit.pictures()');
  expect(Object.keys(sizes).length).toBe(1 + 16 + 16 + 48 + 5 * 16);
  for (const [name, size] of Object.entries(sizes)) {
    if (name === 'missil') expect(size).not.toBe('missing');
    else expect(`${name}: ${size}`).toMatch(name.startsWith('missil3d') ? /: 440 × 300$/ : /: (\d+) × \1$/);
  }
});

test('without pictures everything is still drawn, and the context is left as it was', async () => {
  const page = await lab(async (page) => {
    await page.route('**/assets/**', (route) => route.abort());
    await page.evaluate('globalThis.ZNK_ICONES_ARTE = undefined');
  });
  const art = await page.evaluate<string>('unit.icones.url("drop")');
  expect(art).toMatch(/^data:image\/png/);
  expect(await page.evaluate('unit.icones.url("constructor")')).toBe('');
  const things = await page.evaluate<Record<string, { covers: number; left: string }>>('unit.paintEach()');
  expect(Object.keys(things)).toHaveLength(13);
  for (const [name, { covers, left }] of Object.entries(things)) {
    expect(covers, name).toBeGreaterThan(300);
    expect(left, name).toBe('1 source-over true,1 source-over true');
  }
  // A table that comes late is still used.
  expect(await page.evaluate('unit.hasArt("drop")')).toBe(false);
  await page.evaluate(`globalThis.ZNK_ICONES_ARTE = { drop: ${JSON.stringify(art)} }`);
  await expect.poll(() => page.evaluate('unit.hasArt("drop")')).toBe(true);
});

test('a rocket rises out of the hood and joins its path', async () => {
  const page = await lab();
  const drawn = await page.evaluate('[0, 0.11, 0.22, 1].map((age) => unit.rocketAt(age))');
  expect(drawn).toEqual([[0, 1.05, -4.2], [0, 1.025, -2.1], [0, 1, 0], [0, 1, 0]]);
});

test('the bars over an opponent', async () => {
  const page = await lab();
  const bars = (car: object) => page.evaluate<{ armor: number; health: number }>(`unit.bars(${JSON.stringify(car)})`);
  const full = await bars({ hp: 130, hpMax: 100, armor: 50, armorMax: 50 });
  expect(full.health).toBeGreaterThan(44);
  expect(full.health).toBe(full.armor);
  expect(await bars({ hp: 50, hpMax: 100, armor: 0, armorMax: 0 })).toEqual({ armor: 0, health: 0 });
});
