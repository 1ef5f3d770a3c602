// A player on an Android phone, whose wallet is an app beside the browser.
import type { BrowserContext, Page } from 'playwright-core';
import { expect, inject, onTestFinished, test } from 'vitest';
import { openApi, type Api } from '../../server/api.ts';
import { serve } from '../../server/serve.ts';
import { openPage } from './page.ts';
import { PhantomApp } from './phantom-app.ts';

const ANDROID = 'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/141.0.0.0 Mobile Safari/537.36';
export const PHONE = { userAgent: ANDROID, viewport: { width: 844, height: 390 }, hasTouch: true };

interface Phone {
  api: Api;
  page: Page;
  app: PhantomApp;
  browser: BrowserContext;
}

async function openPhone(): Promise<Phone> {
  const api = await openApi({ finality: 2 });
  const server = await serve(0, inject('built'), api);
  onTestFinished(async () => {
    server.close();
    await api.close();
  });
  const app = await PhantomApp.install();
  await api.game.chain!.answer({ method: 'requestAirdrop', params: [app.signer.address, 0] });
  const page = await openPage('about:blank', PHONE);
  app.serve(page);
  await page.goto(server.address);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  return { api, page, app, browser: page.context() };
}

const soon = <T>(look: () => Promise<T>) => expect.poll(look, { timeout: 60_000 });
const address = (page: Page): Promise<string | null> => page.evaluate(() => ZNK_GAME.wallet.address);

async function tapConnect(page: Page): Promise<void> {
  await page.locator('#hot-connect').click();
  await page.locator('#wpick-list button', { hasText: 'PHANTOM' }).first().click();
}

test('connects', async () => {
  const { page, app, browser } = await openPhone();
  page.on('console', (m) => console.log(m.text()));
  await tapConnect(page);
  const asked = await app.next('connect');
  console.log(String(asked.fields));
  await page.screenshot({ path: '/tmp/appsshots/notice.png' });
  const tab = await app.approve(asked, browser);
  await soon(() => address(page)).toBe(app.signer.address);
  await expect.poll(() => tab.isClosed()).toBe(true);
});
