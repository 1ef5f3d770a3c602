// The way to a stake table, for tests that sit down there.
import type { Page } from 'playwright-core';
import { onTestFinished, vi, type MockInstance } from 'vitest';
import type { Api } from '../../server/api.ts';
import type { openPage } from './page.ts';
import { connect, openSite, openWithWallet } from './server.ts';

/** Robots that sit down, answer and pay at once, but propose nothing, as long as their dice show this. */
export function quickRobots(): MockInstance<() => number> {
  onTestFinished(() => void vi.restoreAllMocks());
  return vi.spyOn(Math, 'random').mockReturnValue(0.35);
}

interface Opened {
  page: Page;
  api: Api;
  site: string;
}

/** Closed when the test ends. */
export async function openStakes(options?: Parameters<typeof openPage>[1], laps = 1): Promise<Opened> {
  const { api, site } = await openSite({ laps });
  return { page: await enter(site, 'Driver', options), api, site };
}

/** The stake screen before a duel, for somebody who has a wallet, a name and a car. */
export async function enter(site: string, nick: string, options?: Parameters<typeof openPage>[1]): Promise<Page> {
  const page = await openWithWallet(options);
  await page.goto(site);
  await connect(page);
  await page.locator('#pf [name=nick]').fill(nick);
  await page.keyboard.press('Enter');
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();
  await page.keyboard.press('Escape');
  await toStakes(page);
  return page;
}

export async function toStakes(page: Page): Promise<void> {
  await page.waitForFunction(() => ZNK_GAME.wallet.address && globalThis.ZNK_MESA_MODOS?.length);
  await page.evaluate(() => {
    ZNK_GAME.state.apostaReal = true;
    ZNK_GAME.buildGarage();
    ZNK_GAME.show('s-garage');
    document.getElementById('b-to-stage')!.click();
  });
  const claim = page.locator('#veic button', { hasText: 'CLAIM FREE VEHICLE' });
  await claim.or(page.locator('#s-stake.on')).first().waitFor();
  if (await claim.isVisible()) await claim.click();
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stake');
}

/** The main button of a table's dialog, once it says so. */
export const main = (page: Page, words: string) => page.locator('#mesa .pay .main', { hasText: words });
