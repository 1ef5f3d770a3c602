// Paints every face in a browser and stores it as WebP.
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { findChromium } from '../../tools/chromium.ts';

const FOLDER = 'public/assets/ads';
const FONT = 'node_modules/@fontsource/unbounded/files/unbounded-latin-900-normal.woff2';

const { outputFiles } = await build({ entryPoints: ['art/ads/faces.ts'], bundle: true, format: 'iife', write: false });
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
await page.addStyleTag({
  content: `@font-face { font-family: Unbounded; font-weight: 900; src: url(data:font/woff2;base64,${readFileSync(FONT, 'base64')}); }`,
});
await page.evaluate(() => document.fonts.load('900 100px Unbounded'));
await page.addScriptTag({ content: outputFiles[0]!.text });
const pictures = await page.evaluate(() => (globalThis as unknown as { pictures: Record<string, string> }).pictures);
await browser.close();

mkdirSync(FOLDER, { recursive: true });
for (const [key, data] of Object.entries(pictures)) {
  writeFileSync(`${FOLDER}/${key}.webp`, Buffer.from(data.slice(data.indexOf(',') + 1), 'base64'));
}
console.log(`${Object.keys(pictures).length} faces in ${FOLDER}`);
