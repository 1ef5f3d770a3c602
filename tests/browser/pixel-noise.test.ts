// Browsers that hide their device answer with noise when a page reads what it has painted.
import { expect, test } from 'vitest';
import { loadSource, openPage } from './page.ts';

/** Runs in the page: each channel of what is read comes back changed by up to so much. */
function blur(most: number): void {
  const read = CanvasRenderingContext2D.prototype.getImageData;
  Object.assign(globalThis, { readTruly: read });
  for (const { prototype } of [CanvasRenderingContext2D, OffscreenCanvasRenderingContext2D]) {
    const { getImageData } = prototype;
    prototype.getImageData = function (...place: Parameters<typeof read>) {
      const pixels = getImageData.apply(this, place);
      pixels.data.forEach((value, i) => (pixels.data[i] = value + Math.round((2 * Math.random() - 1) * most)));
      return pixels;
    };
  }
}

async function frames(card: boolean, noise: number): Promise<Record<string, number[]>> {
  const page = await openPage('about:blank', { art: true, card });
  const said: string[] = [];
  page.on('pageerror', (error) => said.push(String(error)));
  await page.addInitScript(blur, noise);
  await page.goto('/blank?clima=nublado&noite=1');
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  const shown: Record<string, number[]> = {};
  for (const view of ['classica', 'cima', 'dentro']) shown[view] = await page.evaluate(`unit.samples('${view}')`);
  expect(said).toEqual([]);
  expect(await page.evaluate(() => localStorage.getItem('znk2_visao'))).toBe('dentro');
  return shown;
}

test.each([['with a graphics card', true], ['without one', false]])('%s, noise in what is read spoils no picture', async (_, card) => {
  const clear = await frames(card, 0);
  // A shade or two, and nothing but noise.
  for (const noise of [2, 255]) {
    for (const [view, samples] of Object.entries(await frames(card, noise))) {
      const changed = samples.filter((value, i) => Math.abs(value - clear[view]![i]!) > 40);
      expect(changed.length / samples.length, `${view}, noise of ${noise}`).toBeLessThan(0.05);
    }
  }
});
