// A page that came incomplete, and a store that holds odd things.
import { expect, test } from 'vitest';
import { openPage } from './page.ts';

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
