// Browsers that are too old for the game, and pages that came incomplete.
import { expect, test } from 'vitest';
import { openPage } from './page.ts';

test.each([
  [':has()', () => (CSS.supports = (rule: string) => !rule.includes(':has'))],
  ['container queries', () => (CSS.supports = (rule: string) => !rule.includes('container'))],
  ['Object.hasOwn', () => Reflect.deleteProperty(Object, 'hasOwn')],
])('a browser without %s reads which ones run the game, and loads nothing of it', async (_, forget) => {
  const page = await openPage('about:blank', { locale: 'pt-BR' });
  await page.addInitScript(forget);
  await page.goto('/', { waitUntil: 'commit' });
  await page.getByText('Este navegador é antigo demais para o jogo.').waitFor();
  expect(await page.evaluate(() => [document.body.children.length, typeof globalThis.ZNK_BUILD])).toEqual([1, 'undefined']);
});

test('a page without its styles or scripts loads itself again, five times, and then says so', async () => {
  const page = await openPage('about:blank');
  const missing = { styles: 2, parts: 0, line: 0 };
  let loads = 0;
  page.on('domcontentloaded', () => loads++);
  for (const [what, files] of [['styles', '**/game.css*'], ['parts', '**/parts/*.js'], ['line', '**/version.json']] as const) {
    await page.route(files, (route) => (loads < missing[what] ? route.abort() : route.continue()));
  }
  const isWhole = (): boolean => Boolean(globalThis.ZNK_GAME && globalThis.ZNK_BUILD && getComputedStyle(document.documentElement).getPropertyValue('--night-1'));
  const whole = () => expect.poll(() => page.evaluate(isWhole).catch(() => false));
  const notice = page.getByRole('alert').getByRole('button');
  await page.goto('/');
  await whole().toBe(true);
  expect([loads, await notice.isVisible()]).toEqual([3, false]);

  missing.parts = Infinity;
  loads = 0;
  await page.reload();
  await notice.waitFor();
  await expect.poll(() => loads).toBe(6);

  // On a dead line the browser would take this page away, too.
  missing.line = Infinity;
  loads = 0;
  await notice.click();
  await expect.poll(() => loads).toBe(1);
  await notice.waitFor();
  expect(loads).toBe(1);

  Object.assign(missing, { parts: 0, line: 0 });
  await notice.click();
  await whole().toBe(true);
  expect(await notice.isVisible()).toBe(false);
});
