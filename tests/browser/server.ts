// A game server with its test chain for one test, and pages whose wallet pays there.
import type { Page } from 'playwright-core';
import { inject, onTestFinished } from 'vitest';
import { openApi, type Api } from '../../server/api.ts';
import { serve } from '../../server/serve.ts';
import type { Setup } from '../../server/setup.ts';
import { openPage } from './page.ts';

/** Closed when the test ends. */
export async function openSite(setup: Setup = {}): Promise<{ api: Api; site: string }> {
  const api = await openApi({ finality: 2, ...setup });
  const server = await serve(0, inject('built'), api);
  onTestFinished(async () => {
    server.close();
    await api.close();
  });
  return { api, site: server.address };
}

/** Runs in a page that nobody looks at: most of its time would go into painting it. What moves is laid out anew all the same: let it rest too. */
export const unseen = (): void => addEventListener('DOMContentLoaded', () => (document.documentElement.style.opacity = '0'));

/** A blank page. The test wallet agrees to everything there, and in other tabs of its browser. */
export async function openWithWallet(options?: Parameters<typeof openPage>[1]): Promise<Page> {
  const page = await openPage('about:blank', { reducedMotion: 'reduce', ...options });
  await page.context().addInitScript(unseen);
  await page.context().addInitScript(() => {
    sessionStorage.setItem('test-wallet.answer', 'approve');
    // Races on a canvas are painted all the same, so they get few frames.
    globalThis.requestAnimationFrame = (paint) => window.setTimeout(() => paint(performance.now()), 100);
    globalThis.cancelAnimationFrame = clearTimeout;
  });
  return page;
}

/** Connects the test wallet, and resolves to its address. */
export async function connect(page: Page): Promise<string> {
  await page.evaluate(() => document.getElementById('b-connect')!.click());
  await page.locator('#wpick-list button', { hasText: 'Test Wallet' }).click();
  await page.waitForFunction(() => ZNK_GAME.wallet.address);
  return page.evaluate(() => ZNK_GAME.wallet.address!);
}
