/*
 * Races four pairings of camera and city to the end on a page opened with a graphics card, and
 * fails on any console message or page error that is not the browser's own driver message.
 */
import { expect, test } from 'vitest';
import { openGame, raceIsOver, takeTheWheel, until } from './drive.ts';

/** What the browser says of itself when it draws without a card. */
const ITS_OWN = /GL Driver Message/;

test.each([
  ['classica', 'london', 'clima=chuva&noite=0'],
  ['cima', 'hong-kong', 'clima=sol&noite=1'],
  ['dentro', 'tokyo', 'clima=tempestade&noite=1'],
  ['teto', 'sao-paulo', 'clima=neve&noite=0'],
])('with a graphics card a race seen by the camera %s in %s leaves the console empty', async (view, track, weather) => {
  const page = await openGame(`/?nointro=1&seed=7&unlockall=1&stage=${track}&${weather}`, { art: true, card: true, viewport: { width: 640, height: 360 } });
  const said: string[] = [];
  // The address of the source is added to the text, since a message about a failed file often
  // doesn't name it.
  page.on('console', (message) => ITS_OWN.test(message.text()) || said.push(message.text() + message.location().url));
  page.on('pageerror', (error) => said.push(String(error)));
  await page.evaluate((id) => ZNK_VISAO!.escolher(id), view);
  await takeTheWheel(page, 'keys', 30);
  await page.evaluate(() => ZNK_GAME.startRace());
  await until(page, raceIsOver);
  expect(said).toEqual([]);
  // Makes sure that the silence belongs to the camera and the city asked for, not to some
  // fallback.
  expect(await page.evaluate(() => [ZNK_VISAO!.atual().id, ZNK_GAME.state.race!.track.def.id])).toEqual([view, track]);
});
