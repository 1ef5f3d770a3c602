// Compares two folders of pictures, pixel by pixel.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';

/** Prints each picture of `before` that `after` shows otherwise or not at all. False also when there is nothing to compare. */
export async function arePicturesEqual(browser: Browser, before: string, after: string, isWanted: (name: string) => boolean): Promise<boolean> {
  // The list comes from `before` alone, so a picture that only `after` holds is neither compared
  // nor counted.
  const names = readdirSync(before).filter((name) => name.endsWith('.png') && isWanted(name));
  const page = await browser.newPage();
  let equal = 0;
  for (const name of names) {
    const [old, now] = [join(before, name), join(after, name)];
    // Playwright sends differ to the page as source text, so it can use nothing from this module
    // but its argument. The pictures travel as base64 because arguments have to be serializable.
    const difference = existsSync(now) ? await page.evaluate(differ, [toText(old), toText(now)] as const) : 'is missing';
    if (difference) console.log(`${name} ${difference}`);
    else equal++;
  }
  await page.close();
  console.log(`${equal} of ${names.length} pictures are equal`);
  return names.length > 0 && equal === names.length;
}

const toText = (file: string): string => readFileSync(file, 'base64');

/** Runs in the page: what differs between two pictures, null when nothing does. */
async function differ(pictures: readonly [string, string]): Promise<string | null> {
  const [a, b] = (await Promise.all(
    pictures.map(async (text) => {
      const image = new Image();
      image.src = `data:image/png;base64,${text}`;
      await image.decode();
      const g = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
      g.drawImage(image, 0, 0);
      return g.getImageData(0, 0, image.width, image.height);
    }),
  )) as [ImageData, ImageData];
  const { width, height } = a;
  // Must come before the loop, which uses one index for both pictures and would pair the wrong
  // pixels if the widths differed.
  if (b.width !== width || b.height !== height) return `measures ${b.width} × ${b.height}, not ${width} × ${height}`;
  // The box starts inside out, left and top at the far edges and right and bottom at 0, so the
  // first differing pixel sets its sides.
  let [count, most, left, top, right, bottom] = [0, 0, width, height, 0, 0];
  for (let i = 0; i < a.data.length; i += 4) {
    // The largest gap among red, green and blue; alpha is left out. (10, 20, 30) against (12, 20,
    // 25) gives 5.
    const by = Math.max(...[0, 1, 2].map((channel) => Math.abs(a.data[i + channel]! - b.data[i + channel]!)));
    if (by === 0) continue;
    // Four bytes make a pixel, row after row: with a width of 100, i = 1000 is pixel 250, at x 50
    // and y 2.
    const [x, y] = [(i / 4) % width, Math.floor(i / 4 / width)];
    [count, most] = [count + 1, Math.max(most, by)];
    [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
  }
  return count === 0 ? null : `differs in ${count} pixels by up to ${most} of 255, from ${left}, ${top} to ${right}, ${bottom}`;
}
