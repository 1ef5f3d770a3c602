// What a race tells the player: callouts, and who leads the championship.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { PlayerCar } from '../../race/identity.ts';
import { writeSettings } from '../../protocol/settings.ts';
import { openPage } from './page.ts';

/** Starts a race without frames and runs it until something is said: not while GO! is on the screen. */
async function firstWords(page: Page): Promise<{ strip: string; leader: string; time: number }> {
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  return page.evaluate(() => {
    ZNK_GAME.startRace();
    const { state, handleEvents } = ZNK_GAME;
    state.running = false;
    const race = state.race!;
    // Ends with the first line on the strip, or at 20 on the race's clock, so that a silent race
    // cannot hang the page.
    while (!document.querySelector('#announcer.on') && race.time < 20) {
      race.tick();
      handleEvents();
    }
    // Strip and leader are read after the same tick, before a later one can change the order.
    return { strip: document.querySelector('#announcer')!.textContent, leader: race.order[0]!.name, time: race.time };
  });
}

test('leaders and takedowns are called out, in every race alike', async () => {
  const page = await openPage('/?nointro=1&seed=7');
  // Both rounds share one page, so the second race meets whatever the first left behind; a callout
  // made once per page would fail here.
  for (let race = 0; race < 2; race++) {
    const { strip, leader, time } = await firstWords(page);
    expect(strip).toContain(leader);
    expect(time).toBeGreaterThan(1.2);

    const told = await page.evaluate(() => {
      const { state, handleEvents, renderer } = ZNK_GAME;
      const { race, hero } = state;
      const [, victim, other] = race!.cars;
      renderer.bubbles = [];
      // Ten hits of 5 in one batch come to 50, as much as the single hit by the wall below. Only
      // the car that the hero hit may speak, and only once: hence the expected [2], its index in
      // race.cars.
      for (let i = 0; i < 10; i++) race!.event('hit', { car: other!, by: hero, amount: 5, cause: 'missile' });
      race!.event('hit', { car: victim!, by: null, amount: 50, cause: 'wall' });
      handleEvents();
      const spoke = renderer.bubbles.map((bubble) => race!.cars.indexOf(bubble.car));
      victim!.wipeout(hero, race, 'missile');
      handleEvents();
      // A takedown cuts into the line about the leader.
      return { spoke, freeze: state.hitStop, praised: document.querySelectorAll('#announcer.gain.loud').length };
    });
    expect(told).toEqual({ spoke: [2], freeze: 0.13, praised: 1 });

    // The next line waits until this one has been read.
    // Names come from outside: they are not read as placeholders, patterns or markup.
    const [early, named] = await page.evaluate(() => {
      const { state, handleEvents, drawHud } = ZNK_GAME;
      const [, victim, attacker] = state.race!.cars;
      // In a string replacement $& would turn into the matched text, and read as markup the tag
      // would vanish from textContent, so only a literal insertion passes.
      victim!.name = '{b} <i>$&';
      state.race!.event('wipeout', { car: victim!, by: attacker!, cause: 'ram' });
      handleEvents();
      const strip = (): string => document.querySelector('#announcer.on')!.textContent;
      // The wipeout has been handled by now, yet the older line must still stand; the waiting one
      // may show only after drawHud(1.5).
      const before = strip();
      drawHud(1.5);
      return [before, strip()];
    });
    expect(early).not.toContain('{b}');
    expect(named).toContain('{b} <i>$&');
  }
});

test('nobody says the same thing twice in a row, and a shot far away is softer than one close by', async () => {
  const page = await openPage('/?nointro=1&seed=7');
  await firstWords(page);
  const { lines, shots } = await page.evaluate(() => {
    const { state, handleEvents, falar, renderer } = ZNK_GAME;
    const { race, hero } = state;
    const other = race!.cars.find((car) => car !== hero)!;
    const lines = Array.from({ length: 20 }, () => {
      falar(hero, 'explodiu');
      return renderer.bubbles.find(({ car }) => car === hero)!.text;
    });
    const shots: unknown[] = [];
    ZNK_AUDIO.sfx.fire = (near) => void shots.push(near);
    // Only x differs from the hero's position, so the gap is 10 or 160 metres. Events are handled
    // inside the loop because one car fires both shots: handled together afterwards, both would
    // find it at 160.
    for (const metres of [10, 160]) {
      Object.assign(other, { x: hero!.x + metres, z: hero!.z });
      race!.event('fire', { car: other, weapon: 'dumb', locked: false });
      handleEvents();
    }
    return { lines, shots };
  });
  // The first line has no predecessor and compares with undefined, so only true repeats are left.
  expect(lines.filter((line, i) => line === lines[i - 1])).toEqual([]);
  expect(shots).toEqual([true, false]);
});

test('the leaders of the championship wear their crowns, and the board is read once', async () => {
  const page = await openPage('/silence');
  let reads = 0;
  await page.route('**/api/perfil/ranking?n=3', (route) => {
    reads += 1;
    // ZORRO must match the racer zorro despite its capitals, and late is third but gets no crown
    // with 0 points.
    const linhas = [
      { pos: 1, nick: 'ZORRO', pontos: 90, wallet: 'a' },
      { pos: 2, nick: 'Mia', pontos: 40 },
      { pos: 3, nick: 'late', pontos: 0 },
    ];
    return route.fulfill({ json: { linhas }, headers: { 'access-control-allow-origin': '*' } });
  });
  // Whoever serves the page says where the game server is.
  await page.route('**/?nointro=1', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: writeSettings(await response.text(), { server: '/' }) });
  });
  await page.goto('/?nointro=1');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  for (const [nick, crown] of [['mia', 2], ['zorro', 1], ['late', 0]] as const) {
    await page.evaluate((name) => {
      // The profile changes before each start while the page stays loaded, so three races can
      // share one read of the board.
      Object.assign(globalThis, { ZNK_PERFIL: { perfil: () => ({ nick: name }), nick: () => name, abrir() {} } });
      ZNK_GAME.startRace();
      ZNK_GAME.state.running = false;
    }, nick);
    const crowns = () => page.evaluate(() => ZNK_GAME.state.race!.cars.map((car) => (car as PlayerCar).coroa));
    // Polled because the board may arrive after the start. The player's car comes first.
    await expect.poll(crowns).toEqual([crown, 0, 0, 0]);
  }
  expect(reads).toBe(1);
});
