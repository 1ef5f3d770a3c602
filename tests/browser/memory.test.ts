// A phone with little memory closes the page, and nothing says why.
import type { Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { openGame, raceIsOver, takeTheWheel, until } from './drive.ts';
import { megabytes, picturesHeld } from './pictures-held.ts';

/** Megabytes. */
const MOST = 350;
const MENUS = /^(title|modes|zinko|garagem|drivers|cidade)\/|^cars\/(giro|frente)-/;
/** Only seen by those who don't look from high above. */
const ROAD = /^visao\/(ceu|horizonte|props)/;

const halfAMinuteDriven = (): boolean => (ZNK_GAME.state.race?.time ?? 0) > 30;
const aMomentLater = (): boolean => ZNK_GAME.state.race!.time > 37;

test('a phone holds only what the race shows, race after race: from the cockpit, from above the car, and from high above after the hood', { timeout: 400_000 }, async () => {
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 }, deviceScaleFactor: 2 };
  const page = await openGame('/?unlockall=1&seed=7&clima=chuva&noite=1', { art: true, card: true, ...phone });
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error)));
  const look = (view: string): Promise<void> => page.evaluate((id) => ZNK_VISAO!.escolher(id), view);
  await look('dentro');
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
  for (const view of ['dentro', 'cima', 'classica']) {
    await look(view === 'classica' ? 'teto' : view);
    await until(page, halfAMinuteDriven);
    await look(view);
    await until(page, aMomentLater);
    const held = await picturesHeld(page);
    expect(held.filter(({ of }) => MENUS.test(of) || (view === 'classica' && ROAD.test(of)))).toEqual([]);
    // Only drivers see other cars so near that they need large pictures.
    expect(new Set(held.flatMap(({ of }) => /^cars\/[a-z]+_\d+(b?)\.webp/.exec(of)?.[1] ?? []))).toEqual(new Set(view === 'dentro' ? ['b'] : []));
    const largest = held.toSorted((a, b) => b.w * b.h - a.w * a.h).slice(0, 40);
    expect(megabytes(held), `${view}: ${largest.map(({ w, h, of }) => `${of} ${w} × ${h}`).join(', ')}`).toBeLessThan(MOST);
    await until(page, raceIsOver);
    await page.locator('#b-again').tap();
  }
  expect(faults).toEqual([]);
});
