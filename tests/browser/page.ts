// Pages for browser tests.
import { chromium, type BrowserContextOptions, type Page } from 'playwright-core';
import { inject, onTestFinished } from 'vitest';
import { bundle } from '../../tools/site.ts';

/** A fresh page of the game's site, closed when the test ends. */
export async function openPage(path = '/', options: BrowserContextOptions = {}): Promise<Page> {
  const browser = await chromium.connect(inject('browser'));
  onTestFinished(() => browser.close());
  const context = await browser.newContext({ baseURL: inject('site'), ...options });
  context.setDefaultTimeout(120_000); // the machine may be busy
  const page = await context.newPage();
  await page.goto(path);
  return page;
}

/** Bundles a source file into the page; its exports stand in the global `unit`. */
export async function loadSource(page: Page, file: string): Promise<void> {
  await page.addScriptTag({ content: await bundle(file) });
}
