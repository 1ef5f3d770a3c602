// A page that came incomplete, and a store that holds odd things.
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

test.each(['**/game.js*', '**/parts/*.js'])('without %s the page says so and offers to load again', async (part) => {
  const page = await openPage('about:blank');
  await page.route(part, (route) => route.abort());
  await page.goto('/');
  const again = page.getByRole('alert').getByRole('button');
  await again.waitFor();
  await page.unroute(part);
  await again.click();
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  expect(await again.isVisible()).toBe(false);
});
