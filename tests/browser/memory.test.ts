// A phone with little memory closes the page, and nothing says why.
import type { Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { openGame, raceIsOver, takeTheWheel, until } from './drive.ts';
import { megabytes, picturesHeld } from './pictures-held.ts';

/** Megabytes. A field of large cars, with explosions, comes near 350. */
const MOST = 380;
const MENUS = /^(title|modes|zinko|garagem|drivers|cidade)\/|^cars\/(giro|frente)-/;

const halfAMinuteDriven = (): boolean => (ZNK_GAME.state.race?.time ?? 0) > 30;

test('in the cockpit a phone holds only what the race shows, race after race', { timeout: 400_000 }, async () => {
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 }, deviceScaleFactor: 2 };
  const page = await openGame('/?unlockall=1&seed=7&clima=chuva&noite=1', { art: true, card: true, ...phone });
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error)));
  await page.evaluate(() => ZNK_VISAO!.escolher('dentro'));
  // Before the race is there: whatever it paints here costs seconds.
  await takeTheWheel(page, 'thumbs', 60);
  await page.evaluate(() => ZNK_MODO!.abrir());
  await page.locator('#modo .pronta').nth(2).waitFor({ state: 'attached' });
  await page.evaluate(() => ZNK_MODO!.fechar());
  const late: Route[] = [];
  await page.route(/giro-/, (route) => void late.push(route));
  const asked = page.waitForRequest(/giro-/);
  for (const button of ['#hot-start, #b-start', '#b-to-stage', '.gx nav .go', '#b-to-stake', '#b-race']) {
    // The garage's largest picture is on its way when the player leaves, and comes when nobody is there any more.
    if (button.startsWith('.gx')) await asked;
    await page.locator(button).and(page.locator(':visible')).first().tap();
    await page.clock.runFor(3000);
  }
  await Promise.all(late.map((route) => route.continue()));
  await page.touchscreen.tap(400, 200);
  for (let race = 1; race <= 2; race++) {
    await until(page, halfAMinuteDriven);
    const held = await picturesHeld(page);
    expect(held.filter(({ of }) => MENUS.test(of))).toEqual([]);
    const largest = held.toSorted((a, b) => b.w * b.h - a.w * a.h).slice(0, 40);
    expect(megabytes(held), `race ${race}: ${largest.map(({ w, h, of }) => `${of} ${w} × ${h}`).join(', ')}`).toBeLessThan(MOST);
    await until(page, raceIsOver);
    await page.locator('#b-again').tap();
  }
  expect(faults).toEqual([]);
});
