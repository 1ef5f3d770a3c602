// `npm run art -- boards [TRACK …]`: new boards into the catalogue, and a photo of every one that advertisers can rent, with
// the corners of its face.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { content } from '../content/content.ts';
import { boardId } from '../protocol/board-catalogue.ts';
import { serve } from '../server/serve.ts';
import type { BoardPhoto, photograph } from '../workshop/board-photos.ts';
import { addNewBoards } from './boards.ts';
import { findChromium } from './chromium.ts';
import { buildPages, bundle } from './site.ts';

const PAGES = 'node_modules/.cache/board-photos';
const FOLDER = 'public/assets/placas';
const QUALITY = '58';
const AT_ONCE = 3;
/** The sponsors' page opens with this one, and larger: see `screens/sponsors/showcase.ts`. */
const OPENING = 'los-angeles-09';

const wanted = process.argv.slice(2);
// The catalogue is completed first, so that the pages are built with the new boards in it.
await addNewBoards();
await buildPages(PAGES);
mkdirSync(FOLDER, { recursive: true });
const site = await serve(0, PAGES);
const browser = await chromium.launch({ executablePath: findChromium() });
const script = await bundle('workshop/board-photos.ts');
const table = `${FOLDER}/placas.json`;
/**
 * With tracks named, the corners of all others are kept and only those photographed again are
 * replaced. A full run starts from nothing, so entries of boards that are gone disappear.
 */
const corners: Record<string, BoardPhoto> = wanted.length > 0 && existsSync(table) ? JSON.parse(readFileSync(table, 'utf8')) : {};
const tracks = content.TRACKS.map(({ id }) => id).filter((id) => wanted.length === 0 || wanted.includes(id));
// Three loops draw from one shared list. `shift` takes a track out before anything is awaited, so
// no two loops get the same one.
await Promise.all(Array.from({ length: AT_ONCE }, async () => {
  for (let track = tracks.shift(); track; track = tracks.shift()) await take(track);
}));
await browser.close();
site.close();
// Sorted, because the tracks finish in changing order and the file should not change with it.
writeFileSync(table, `${JSON.stringify(Object.fromEntries(Object.entries(corners).sort()))}\n`);

async function take(pista: string): Promise<void> {
  // An address where there is nothing, so that nothing else is drawn.
  const page = await browser.newPage();
  // Fixed weather and daylight, so that the photos of all tracks match.
  await page.goto(`${site.address}/empty?clima=sol&noite=0`);
  await page.addScriptTag({ content: script });
  await page.evaluate('unit.ready');
  const photos = await page.evaluate<Awaited<ReturnType<typeof photograph>>>(`unit.photograph('${pista}')`);
  for (const { index, url, large, photo, seen } of photos) {
    const id = boardId({ pista, indice: index });
    // Only a message: a board that is partly hidden still gets its photo and corners.
    if (seen < 0.96) console.log(`${id}: ${Math.round(100 * seen)} % of it can be seen`);
    corners[id] = photo;
    // The pictures come out of the page as data addresses, whose base64 content follows the first
    // comma.
    const bytesOf = (address: string): Buffer => Buffer.from(address.slice(address.indexOf(',') + 1), 'base64');
    const picture = bytesOf(url);
    if (id === OPENING) writeFileSync('public/assets/ui/patrocinio.webp', bytesOf(large));
    // The last '-' makes `cwebp` read the picture from its input, so no temporary file is needed.
    spawnSync('cwebp', ['-quiet', '-q', QUALITY, '-m', '6', '-o', `${FOLDER}/${id}.webp`, '--', '-'], { input: picture });
  }
  console.log(pista, photos.length);
  await page.close();
}
