// Races that count need a car of one's own: claimed, bought, and driven by nobody who has gone elsewhere meanwhile.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { holdBack } from './page.ts';
import { connect, openSite, openWithWallet } from './server.ts';

/** The driver select before an arcade race. */
async function openArcade(prepare?: (page: Page) => Promise<unknown>): Promise<Page> {
  const { site } = await openSite();
  const page = await openWithWallet({ reducedMotion: 'reduce' });
  // This runs before the site is loaded, so that whatever it sets up on the page already applies
  // to the first requests.
  await prepare?.(page);
  await page.goto(site);
  await connect(page);
  // A wallet that the server does not know takes a name first.
  await page.locator('#pf [name=nick]').fill('Driver');
  await page.keyboard.press('Enter');
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();
  await page.keyboard.press('Escape');
  await drivers(page);
  return page;
}

/**
 * Goes straight to driver select through the game's own object, from whatever screen is showing,
 * so a test can come back here after it has reached the stage.
 */
const drivers = (page: Page): Promise<void> =>
  page.evaluate(() => {
    ZNK_GAME.state.arcade = true;
    ZNK_GAME.buildGarage();
    ZNK_GAME.show('s-garage');
  });
const goOn = (page: Page): Promise<void> => page.locator('#b-to-stage').click();
const screen = (page: Page): Promise<string> => page.evaluate(() => ZNK_GAME.state.screen);
const button = (page: Page, text: string) => page.locator('#veic button', { hasText: text });

test('the first car is free, the next is burned for, and each lets its driver go on', async () => {
  const page = await openArcade();
  await expect.poll(() => page.locator('.zv-lock').allInnerTexts()).toEqual(Array(6).fill('FREE'));
  await goOn(page);
  await button(page, 'CLAIM FREE VEHICLE').click();
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stage');

  await drivers(page);
  // Six locks less the claimed one makes five. The wait also keeps the keys below from arriving
  // before the claim shows.
  await page.waitForFunction(() => document.querySelectorAll('.zv-lock').length === 5);
  await page.keyboard.press('2');
  await page.keyboard.press('2');
  await page.keyboard.press('Enter');
  await expect.poll(() => page.locator('#veic').innerText()).toMatch(/VEHICLE LOCKED\s+5,000 \$MUZZO/);
  // Keys belong to the dialog: Escape leaves the screen below alone.
  await page.keyboard.press('Escape');
  expect([await page.locator('#veic').count(), await screen(page)]).toEqual([0, 's-garage']);
  await goOn(page);
  await button(page, 'BURN & BUY').click();
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stage');

  // A car of one's own asks nothing.
  await drivers(page);
  // No dialog button is clicked after this, so reaching the stage proves that the bought car needs
  // no further question.
  await goOn(page);
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stage');
});

test('whoever has gone elsewhere meanwhile is not taken away from there', async () => {
  const page = await openArcade();
  const answers: (() => void)[] = [];
  // Holds the claim on its way to the server until the test calls the stored function.
  await page.route('**/veiculo/gratis', async (route) => {
    await new Promise<void>((go) => answers.push(go));
    await route.continue();
  });
  await goOn(page);
  await button(page, 'CLAIM FREE VEHICLE').click();
  await page.waitForFunction(() => document.querySelector('#veic')!.textContent.includes('CLAIM'));
  // Without this wait `answers[0]` could still be undefined when it is called below.
  await expect.poll(() => answers.length).toBe(1);
  await page.keyboard.press('Escape');
  // Picks another driver, luna, while the claim for muzzo is still under way.
  await page.keyboard.press('4');
  answers[0]!();
  await page.waitForFunction(() => ZNK_VEICULOS!.tem('muzzo'));
  // A wrong jump to the stage would come after the claim has arrived. Nothing can be polled for
  // what must not happen, so the test gives it time.
  await page.waitForTimeout(300);
  expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject({ screen: 's-garage', driver: 'luna' });
});

test('whoever goes on before the drivers have come is asked for a car as well', async () => {
  // A placeholder until `openArcade` runs the preparation, which puts the real release function
  // here.
  let deliver = (): void => {};
  const page = await openArcade(async (opened) => void ({ deliver } = await holdBack(opened, 'VEHICLE LOCKED')));
  await goOn(page);
  expect([await screen(page), await page.locator('.zv-t').count()]).toEqual(['s-garage', 0]);
  // Going on is not clicked a second time: the earlier click must be remembered and open the
  // dialog once the held code arrives.
  deliver();
  await button(page, 'CLAIM FREE VEHICLE').click();
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stage');
});
