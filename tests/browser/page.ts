// Pages for browser tests.
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, inject, onTestFinished } from 'vitest';
import { writeSettings, type Settings } from '../../protocol/settings.ts';
import { serve } from '../../server/serve.ts';
import { pretendCard } from '../../tools/graphics-card.ts';
import { bundle } from '../../tools/site.ts';
import { openBrowser, PATIENT } from './browser.ts';

/** What the game fetches in the background: 9 MB of pictures that few tests look at. */
const ART = /\/assets\/(cars|itens3d|fx|ads)\//;

interface PageOptions extends BrowserContextOptions {
  art?: boolean;
  /** Draws as with a graphics card. */
  card?: boolean;
}

/** A fresh page of the game's site, closed when the test ends. Only blank pages get the race's pictures unasked. */
export async function openPage(path = '/', options: PageOptions = {}): Promise<Page> {
  const { art = path.startsWith('/blank'), card, ...rest } = options;
  const context = await (await openBrowser()).newContext({ baseURL: inject('site'), ...rest });
  onTestFinished(() => context.close());
  if (!art) await context.route(ART, (route) => route.abort());
  context.setDefaultTimeout(PATIENT);
  // Every page is served with its policy, whatever a test looks at.
  const broken: string[] = [];
  context.on('console', (message) => /Content Security Policy/.test(message.text()) && broken.push(message.text()));
  onTestFinished(() => expect(broken).toEqual([]));
  const page = await context.newPage();
  if (card) {
    await pretendCard(page);
    await page.addInitScript(blurTextures);
  }
  await page.goto(path);
  return page;
}

/** Runs in the page: textures that lie slanting are as sharp as the card says it can, which takes a processor most of its time. */
function blurTextures(): void {
  const MAX_TEXTURE_MAX_ANISOTROPY_EXT = 0x84ff;
  const { getParameter } = WebGLRenderingContext.prototype;
  WebGLRenderingContext.prototype.getParameter = function (name) {
    return name === MAX_TEXTURE_MAX_ANISOTROPY_EXT ? 1 : getParameter.call(this, name);
  };
}

const bundles = new Map<string, Promise<string>>();

/** Bundles a source file into the page; its exports stand in the global `unit`. What it exports as `ready` is waited for. */
export async function loadSource(page: Page, file: string): Promise<void> {
  if (!bundles.has(file)) bundles.set(file, bundle(file));
  await page.addScriptTag({ content: await bundles.get(file)! });
  await page.evaluate('unit.ready');
}

interface HeldBack {
  /** Whether this address is one of the parts. */
  holds(address: string): boolean;
  deliver(): void;
}

/** Keeps those parts of the game on their way in which a text stands, until they are delivered. */
export async function holdBack(page: Page, text: string): Promise<HeldBack> {
  const folder = join(inject('built'), 'parts');
  const parts = readdirSync(folder).filter((file) => readFileSync(join(folder, file), 'utf8').includes(text));
  if (!parts.length) throw new Error(`No part of the game holds "${text}".`);
  const holds = (address: string): boolean => parts.some((file) => new URL(address).pathname.endsWith(`/${file}`));
  let deliver = (): void => {};
  const delivered = new Promise<void>((go) => (deliver = go));
  await page.route((url) => holds(url.href), async (route) => {
    await delivered;
    // The page may have been closed meanwhile.
    await route.continue().catch(() => {});
  });
  return { holds, deliver };
}

/** A plain host of the game's pages that hands these settings out with them. Resolves to its address. */
export async function hostWith(settings: Partial<Settings>): Promise<string> {
  const folder = mkdtempSync(join(tmpdir(), 'hosted-site-'));
  cpSync(inject('built'), folder, { recursive: true });
  const page = join(folder, 'index.html');
  writeFileSync(page, writeSettings(readFileSync(page, 'utf8'), settings));
  const host = await serve(0, folder);
  onTestFinished(() => {
    host.close();
    rmSync(folder, { recursive: true });
  });
  return host.address;
}
