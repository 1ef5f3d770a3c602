// Every screen and dialog, in every kind of window: nothing is cut off, lies over anything else, or is too small for a thumb.
import { expect, onTestFinished, test, vi } from 'vitest';
import { readSetup } from '../../server/setup.ts';
import { inEach, tour, windowOf, type Size } from '../../tools/tour.ts';
import { layoutFaults } from './layout-faults.ts';
import { openPage } from './page.ts';
import { openSite } from './server.ts';

/** Cars and banners drive past. */
const MOVING = /^(start|race|table-race)$/;
const ALLOWED = {
  // Names that players give themselves.
  cut: '.nome, .who',
  // Five levels beside each other, in two columns.
  small: '.ui-nodes',
};

test.each<[string, ...Size[]]>([
  ['desktops', [1280, 720], [960, 540], [1512, 982]],
  ['phones', [844, 390], [667, 375], [568, 320], [390, 844]],
])('%s show all of every screen, in English and in Russian', async (_, ...sizes) => {
  const { site } = await openSite({ ...readSetup({}), data: undefined, finality: 0, laps: 1 });
  const dice = vi.spyOn(Math, 'random');
  onTestFinished(() => void dice.mockRestore());
  const page = await openPage('about:blank', { ...windowOf(sizes[0]!), reducedMotion: 'reduce' });
  const faults: string[] = [];
  const look = async (name: string): Promise<void> => {
    if (MOVING.test(name)) return;
    await inEach(page, sizes, ['en', 'ru'], async (ending) => {
      faults.push(...(await page.evaluate(layoutFaults, ALLOWED)).map((fault) => `${name}${ending}: ${fault}`));
    });
  };
  await tour(page, site, look, (value) => void dice.mockReturnValue(value));
  expect(faults).toEqual([]);
});
