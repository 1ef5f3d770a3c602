/*
 * Loads a lab module into a blank page of a real browser and judges the scenery of the circuits by
 * what the lab reports. `lab` puts the weather into the page's address before the module is
 * loaded, and the tests then call `unit` by strings that are evaluated in the page. What comes
 * back is plain data, compared here. Tests about the live sprites call `unit.fetchLife()` before
 * they ask for anything else, and loops over the circuits pass the id along as the message of a
 * failure.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { content } from '../../content/content.ts';
import { loadSource, openPage } from './page.ts';

/**
 * An argument replaces the whole default, so a test that adds to it has to repeat it, as
 * `clima=sol&noite=0&amb=low` does.
 */
async function lab(weather = 'clima=sol&noite=0'): Promise<Page> {
  const page = await openPage(`/blank?${weather}`);
  await loadSource(page, 'tests/browser/scenery-lab.ts');
  return page;
}

test('every circuit has its scenery, and races end in it as they do unseen', async () => {
  const page = await lab();
  await page.evaluate('unit.fetchLife()');
  for (const { id } of content.TRACKS) {
    // No result is written down here: the race with scenery is held against the same race without
    // it, and `rest` tells whether the scenery lasted.
    const { drawn, undrawn, ...rest } = await page.evaluate<Record<string, unknown>>(`unit.raceInScenery('${id}')`);
    expect(drawn, id).toBe(undrawn);
    expect(rest, id).toMatchObject({ errors: [], scenery: true });
  }
});

test.each([
  ['montar', ['cenário desligado: Error: broken'], 'city'],
  // Once for the step, and once when the scenery is given up.
  ['reagir', ['cenário reagir Error: broken', 'cenário desligado'], 'city'],
  ['desenhaPortico', ['cenário desenhaPortico Error: broken', 'cenário desligado'], 'city'],
])('a race goes on when %s fails', async (method, errors, place) => {
  const page = await lab();
  const left = await page.evaluate<Record<string, unknown>>(`unit.failing('${method}')`);
  // The whole list has to match, so an error repeated through the 130 ticks would fail here.
  expect(left['errors']).toEqual(errors);
  expect(left['houses'], place).toBeGreaterThan(100);
  expect(left['scenery']).toBe(false);
  expect(left['ticks']).toBe(130);
});

test.each(['placing', 'collect', 'ground', 'react'])('a race goes on without its live sprites when %s fails', async (where) => {
  const page = await lab();
  await page.evaluate('unit.fetchLife()');
  // Unlike the failures above, this one leaves the scenery standing and costs the sprites alone,
  // with a single line of error.
  expect(await page.evaluate(`unit.failingLife('${where}')`)).toEqual({
    errors: ['ambiente Error: broken'], scenery: true, life: false, ownBirds: true, ticks: 130,
  });
});

test.each([['amb=0', false, 'undefined'], ['amb=low', true, 'object']])('%s', async (address, life, unit) => {
  const page = await lab(`clima=sol&noite=0&${address}`);
  await page.evaluate('unit.fetchLife()');
  // `typeof` gives 'undefined' for a name that was never declared, where reading it would throw.
  expect(await page.evaluate('[typeof ZNK_AMBIENTE, typeof ZNK_AMB_VIS]')).toEqual([unit, 'object']);
  expect(await page.evaluate("unit.hasLife('london')")).toBe(life);
});

test('kept pictures of the life beside the road are whole, and cats move in them', async () => {
  const page = await lab();
  await page.evaluate('unit.fetchLife()');
  const { seen, ...faults } = await page.evaluate<{ seen: number }>("unit.keptLife('new-york')");
  // A run that saw nothing would have no faults either.
  expect(seen).toBeGreaterThan(20);
  expect(faults).toEqual({ cut: [], still: 0 });
});

test('neighbouring ground tiles match along their seams', async () => {
  // Snow, wet road and floodlights: all that the weather puts on the ground.
  const page = await lab('clima=neve&noite=1');
  await page.evaluate('unit.fetchLife()');
  for (const { id } of content.TRACKS) {
    expect(await page.evaluate<number>(`unit.seams('${id}')`), id).toBeLessThan(0.0002);
  }
});

test('stands come back after the page has lost its pictures', async () => {
  const page = await lab();
  expect(await page.evaluate<number>("unit.afterLoss('london')")).toBeLessThan(0.01);
});

test('a sponsor without a sound address leaves the board to its brand, in one line', async () => {
  const page = await lab();
  const result = await page.evaluate("unit.booked(['/art/1.webp', 'http://', 'javascript:alert(1)', 7, {}])");
  // Four of the five are refused. They leave a gap in their place, so the first stays first, and
  // one line is logged for each.
  expect(result).toEqual({ kept: ['/art/1.webp', undefined, undefined, undefined, undefined], lines: 4 });
});

test('nothing stands on the road', async () => {
  const page = await lab();
  for (const { id } of content.TRACKS) {
    for (const field of [4, 6]) {
      expect(await page.evaluate<string[]>(`unit.onTheRoad('${id}', ${field})`), id).toEqual([]);
    }
  }
});

test('a circuit sounds once the game does, and only while it is drawn', async () => {
  const page = await lab('clima=chuva');
  const levels = (): Promise<{ crowd: number; rain: number } | null> => page.evaluate('place.levels()');
  const patient = { interval: 200 };

  // `place` is made global because the later calls are separate strings that have to find it
  // again.
  await page.evaluate("globalThis.place = unit.listen('sao-paulo'); place.draw()");
  expect(await levels()).toBeNull();
  await page.evaluate('ZNK_AUDIO.init(); globalThis.drawing = setInterval(place.draw, 50)');
  await expect.poll(async () => (await levels())?.rain, patient).toBeGreaterThan(0.04);
  expect((await levels())?.crowd).toBeGreaterThan(0.01);
  await page.evaluate('clearInterval(drawing)');
  // With the drawing stopped, the rain has to fall from above 0.04 to below 0.002, a twentieth,
  // before the place is left.
  await expect.poll(async () => (await levels())?.rain, patient).toBeLessThan(0.002);
  // Leaving a second time must do no harm.
  await page.evaluate('place.leave(); place.leave()');
  expect(await levels()).toBeNull();
});
