// The show after the flag: what comes when, whose keys they are, and what is left behind.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { until } from './drive.ts';
import { openPage } from './page.ts';

/**
 * `var` is what makes these names reachable as properties of `globalThis`; `let` or `const` would
 * not.
 */
declare global {
  // `at` is in whole milliseconds of the page's clock, which the tests move by hand.
  var seen: { evento: string; extra: unknown; at: number }[];
  /** What the page has begun and not ended, by kind. */
  var alive: Record<string, Set<unknown>>;
}

/** A race on the road, with the ceremony there. Its clock moves when told. `dead`: what can't be had. */
async function open(options?: Parameters<typeof openPage>[1], dead?: RegExp): Promise<Page> {
  // The page starts empty because the blocked addresses, the clock and the listener must all be in
  // place before the game's own code runs.
  const page = await openPage('about:blank', options);
  if (dead) await page.route(dead, (route) => route.abort());
  await page.clock.install();
  await page.addInitScript(() => {
    globalThis.seen = [];
    addEventListener('znk-resultado', (event) => seen.push({ ...(event as CustomEvent).detail, at: Math.round(performance.now()) }));
  });
  await page.goto('/?nointro=1&seed=7&auto=1');
  // The show arrives during the race, whose picture nobody sees until then.
  await page.evaluate(() => void (ZNK_GAME.renderer.draw = () => {}));
  await until(page, () => Boolean(globalThis.ZNK_RESULTADO));
  // Removes the empty function that was laid over `draw`, so the renderer's own method is found
  // again.
  await page.evaluate(() => Reflect.deleteProperty(ZNK_GAME.renderer, 'draw'));
  // Jumps a minute ahead and stops the clock there. From then on the page's time moves when a test
  // calls `runFor`, which makes the moments of the show exact.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 60_000));
  return page;
}

/** Ends the race with the player at a place, that many coins and points before it. */
const end = (page: Page, place = 1, coins = 0, points = 0): Promise<void> =>
  page.evaluate(([at, muzzoPicked, rankPts]) => {
    // The order is rewritten inside the existing array, so whatever else holds that array sees the
    // new places too. For place 3 the player is taken out and put back at index 2, and `pos` then
    // follows from the index.
    const { race, hero } = ZNK_GAME.state;
    const order = race!.order.filter((car) => car !== hero);
    order.splice(at - 1, 0, hero!);
    race!.order.splice(0, order.length, ...order);
    order.forEach((car, i) => Object.assign(car, { pos: i + 1, finished: true, finishTime: 59.996 + i, wipeouts: 0, takedowns: 0, lapsLed: 0, driftTime: 0 }));
    race!.state = 'finished';
    hero!.muzzoPicked = muzzoPicked;
    ZNK_GAME.profile.rankPts = rankPts;
    // Events of an earlier race are dropped here, so `seen` tells of this ending alone.
    seen.length = 0;
    const begun = performance.now();
    ZNK_GAME.finishRace();
    // Added after `finishRace` but with the time from before it. The first test takes this as the
    // first entry and measures all later events from it.
    seen.push({ evento: 'staged', extra: null, at: Math.round(begun) });
  }, [place, coins, points] as const);

const text = (page: Page, selector: string): Promise<string> => page.locator(selector).innerText();
const screen = (page: Page): Promise<string> => page.evaluate(() => ZNK_GAME.state.screen);

test('each stage has its moment; a rise shows once, however far it goes', async () => {
  const page = await open();
  // 120 for a clean win, times the city's bonus.
  await end(page, 1, 0, 140);
  // Stops short of the rise, which comes at 2550, so the old rank must still be there. The next
  // two seconds carry the show past its last stage.
  await page.clock.runFor(1000);
  expect(await text(page, '.ra-rank .line')).toContain('BRONZE III');
  await page.clock.runFor(2000);
  const [staged, ...events] = await page.evaluate(() => seen);
  // The points gained are 149, and 140 + 149 = 289 is the total checked below. `rank-up` may
  // appear once in this list, since the whole list is compared.
  expect(events.map(({ evento, extra, at }) => [at - staged!.at, evento, extra])).toEqual([
    [0, 'fundo', null],
    [200, 'campeao', null],
    [600, 'podio', null],
    [800, 'jogador', null],
    [1000, 'recompensas', null],
    [1200, 'rp-tick', 149],
    [2200, 'botoes', null],
    [2550, 'rank-up', 'BRONZE II'],
    [2600, 'rank', null],
  ]);
  expect(await text(page, '.ra-rank .line')).toMatch(/BRONZE II\s+BRONZE I$/);
  expect(await text(page, '.ra-rank .total')).toContain('289');
  // 59.996 seconds are a minute.
  expect(await text(page, '.ra-stat b >> nth=0')).toBe('1:00.00');

  // In windows of every shape the new rank is in sight.
  await page.addStyleTag({ content: '* { animation: none !important; }' });
  for (const [width, height] of [[820, 900], [1024, 768], [768, 1024], [600, 960], [1280, 1024], [390, 844], [568, 320]] as const) {
    await page.setViewportSize({ width, height });
    // The rank has to lie wholly between the lower edge of the bar and the upper edge of the
    // button.
    const inSight = await page.evaluate(() => {
      const [bar, rank, buttons] = ['#barra', '.ra-rank', '#b-again'].map((one) => document.querySelector(one)!.getBoundingClientRect());
      return rank!.top >= bar!.bottom && rank!.bottom <= buttons!.top;
    });
    // The window's size is compared along with the result so that a failure names the window.
    expect([width, height, inSight]).toEqual([width, height, true]);
  }
});

test('only a race that the server pays for promises a bonus for sharing; it is prepared, offered and paid, in another language too', async () => {
  const page = await open();
  const body = '.ra-free .body';
  await end(page, 1, 60);
  expect((await text(page, '.ra-free')).split(/\s+/)).toEqual(['$MUZZO', 'FREE', '60', 'COLLECTED']);

  // Stands in for the server: `emitir` hands out a race at once, while `enviar` never settles, so
  // no answer about the result can change the screen during the test.
  await page.evaluate(async () => {
    const race = { track: 'sao-paulo', seed: 7, driver: 'luna', field: 4, laps: 1, upgrades: { engine: 0, tires: 0, armor: 0, nitro: 0 } };
    Object.assign(ZNK_RANKING!, { emitir: async () => ({ raceId: 'one', race }), enviar: () => new Promise(() => {}) });
    await ZNK_CORRER_RANKING!();
  });
  await until(page, () => ZNK_GAME.state.ready);
  await end(page, 1, 60);
  // Counts the badge just while the button pulses, so an empty list means that nothing is being
  // offered.
  const badge = (): Promise<string[]> => page.locator('#b-share.ra-pulse .badge').allTextContents();
  expect(await text(page, body)).toMatch(/\+5,000 \$MUZZO\s+SHARE TO EARN\s+Preparing your share code…/);
  expect(await badge()).toEqual([]);

  await page.evaluate(() => ZNK_RES_BONUS!('4,200'));
  expect(await text(page, body)).toMatch(/\+4,200 \$MUZZO[^]*You only get this/);
  expect(await badge()).toEqual(['+4,200']);

  // In the middle of the show, which then stands at once.
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await expect.poll(() => text(page, '.ra-card .title')).toBe('VITÓRIA');
  // The change of language builds the show anew; a second copy beside the old one would be found
  // here.
  expect(await page.locator('#res-aaa').count()).toBe(1);
  expect(await text(page, '.ra-rank .total')).toContain('149');
  // Looks for animations inside the show that are meant to run once. Endless ones may go on, but
  // an entrance that played again would mean that the show had restarted.
  expect(await page.evaluate(() => document.getAnimations().filter((one) => one.effect?.getTiming().iterations === 1 && (one.effect as KeyframeEffect).target?.closest('#res-aaa')).length)).toBe(0);
  expect(await badge()).toEqual(['+4,200']);

  await page.evaluate(() => ZNK_RES_BONUS_OK!());
  await page.evaluate(() => ZNK_I18N!.definir('en'));
  await expect.poll(() => text(page, body)).toMatch(/\+4,200 \$MUZZO\s+Confirmed! Your \$MUZZO is on its way\./);
  expect(await badge()).toEqual([]);

  // Null withdraws the offer and empties the block, even after it was confirmed.
  await page.evaluate(() => ZNK_RES_BONUS!(null));
  expect(await text(page, body)).toBe('');
});

test('fields and dialogs keep their keys, the gamepad too; a key held down starts one race', async () => {
  const page = await open();
  // The browser gets a gamepad of plain data. It is kept on `globalThis` so that later evaluations
  // can press its buttons by changing `pressed`.
  await page.evaluate(() => {
    const pad = { connected: true, buttons: [{ pressed: false }, { pressed: false }] };
    Object.assign(globalThis, { pad });
    navigator.getGamepads = () => [null, pad as unknown as Gamepad];
    Object.assign(globalThis, { presses: 0 });
    document.getElementById('b-again')!.addEventListener('click', () => Object.assign(globalThis, { presses: (globalThis as unknown as { presses: number }).presses + 1 }));
  });
  // Pressing and releasing each get 130 milliseconds of the page's clock. With the clock standing
  // still, the page would have no chance to notice either.
  const padPresses = async (button: number): Promise<void> => {
    for (const pressed of [true, false]) {
      await page.evaluate(([i, down]) => void ((globalThis as unknown as { pad: { buttons: { pressed: boolean }[] } }).pad.buttons[i]!.pressed = down), [button, pressed] as const);
      await page.clock.runFor(130);
    }
  };
  await end(page);
  expect(await text(page, '.ra-pad')).toBe('A / ✕ RACE AGAIN · B / ○ GARAGE');

  await page.evaluate(() => document.getElementById('s-results')!.append(Object.assign(document.createElement('input'), { id: 'typed' })));
  await page.locator('#typed').focus();
  // The letter that leads to the garage, and a space, must end up in the field as text. Neither
  // the Enter nor the gamepad button after them may start a race.
  await page.keyboard.type('g ');
  await page.keyboard.press('Enter');
  await padPresses(0);
  expect(await page.locator('#typed').inputValue()).toBe('g ');
  await page.evaluate(() => document.getElementById('typed')!.remove());

  await page.locator('#b-cfg').click();
  await page.locator('.ui-dialog').waitFor();
  await page.keyboard.press('g');
  // With the dialog open, neither the button for the garage nor the one for another race may reach
  // the results behind it.
  await padPresses(1);
  await padPresses(0);
  expect(await screen(page)).toBe('s-results');
  await page.keyboard.press('Escape');

  await page.keyboard.press('g');
  expect(await screen(page)).toBe('s-shop');
  await page.evaluate(() => ZNK_GAME.startRace());
  await end(page);
  await padPresses(1);
  expect(await screen(page)).toBe('s-shop');

  await page.evaluate(() => ZNK_GAME.startRace());
  await end(page);
  // Nothing starts, as when a wallet is still asked: the second press is part of the first.
  await page.evaluate(() => document.getElementById('b-again')!.addEventListener('click', (event) => event.stopImmediatePropagation(), { capture: true, once: true }));
  // Pressing a key that is already down counts as its automatic repeat, so this is one press held
  // for a while. The first click is swallowed above, and neither the repeats nor the quick press
  // after release may click again.
  for (let i = 0; i < 5; i++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await page.keyboard.press('Enter');
  expect(await screen(page)).toBe('s-results');
  // After a little over a second the button answers again. The race screen's name is the empty
  // string.
  await page.clock.runFor(1100);
  await padPresses(0);
  expect(await screen(page)).toBe('');
});

test('a dead line leaves nothing broken on the podium, and its blocks come when they can be had', async () => {
  const page = await open({}, /podio/);
  await end(page);
  const missing = page.locator('.ra-block > img.missing');
  // The failed pictures are marked and hidden, so no broken image shows. Once the route is lifted,
  // three seconds of the page's clock are enough for all of them to be fetched again.
  await expect.poll(() => missing.count()).toBe(3);
  expect(await missing.first().isVisible()).toBe(false);
  await page.unroute(/podio/);
  await page.clock.runFor(3000);
  await expect.poll(() => missing.count()).toBe(0);
});

test('a result without a show, and one whose show fails, stand plain', async () => {
  const page = await open();
  await end(page, 2);
  // What has the keyboard is read aloud.
  expect(await page.evaluate(() => document.activeElement!.ariaLabel)).toBe('PODIUM, 2nd');
  expect(await page.locator('.res-hero').isVisible()).toBe(false);
  expect(await page.locator('#res-table .me td >> nth=0').textContent()).toBe('2');

  // The plain result means that the table and its heading are visible, and that nothing of the
  // show, nor the pulse on the share button, remains.
  const plain = async (): Promise<void> => {
    expect(await page.locator('#res-table, .res-hero').evaluateAll((all) => all.map((one) => one.checkVisibility()))).toEqual([true, true]);
    expect(await page.locator('#res-aaa, #res-table-old, #b-share.ra-pulse').count()).toBe(0);
  };
  await page.evaluate(() => ZNK_GAME.startRace());
  // Breaks the show for one race: the replacement puts the real `montar` back first and then calls
  // it with data it can't use. The race after this one gets the working function again.
  await page.evaluate(() => {
    const { montar } = ZNK_RESULTADO!;
    ZNK_RESULTADO!.montar = (data) => {
      ZNK_RESULTADO!.montar = montar;
      montar({ ...data, camp: null as never });
    };
  });
  await end(page, 3);
  await plain();
  expect(await page.locator('#res-table .me td >> nth=0').textContent()).toBe('3');

  // Without the painted icons the drawn ones serve.
  await page.evaluate(() => void (globalThis.ZNK_ICONES_ARTE = undefined));
  await page.evaluate(() => ZNK_GAME.startRace());
  await end(page, 1);
  expect(await page.locator('#res-aaa svg.medal').count()).toBe(2);
  // Leaving the show by hand has to end in the same plain result as a failure does.
  await page.evaluate(() => ZNK_RESULTADO!.sair());
  await plain();
});

test('ten races leave nothing behind', async () => {
  const page = await open();
  // Wraps the window's functions to keep count of what is open. Intervals are kept by their id and
  // listeners by their callback, so a callback that is added twice counts once.
  await page.evaluate(() => {
    const alive = (globalThis.alive = { timers: new Set(), listeners: new Set() });
    const { setInterval: begin, clearInterval: stop, addEventListener: hear, removeEventListener: forget } = window;
    Object.assign(window, {
      setInterval: (...args: Parameters<typeof begin>) => {
        const id = begin(...args);
        alive.timers.add(id);
        return id;
      },
      clearInterval: (id: number) => {
        alive.timers.delete(id);
        stop(id);
      },
      addEventListener: (...args: Parameters<typeof hear>) => {
        alive.listeners.add(args[1]);
        hear.apply(window, args);
      },
      removeEventListener: (...args: Parameters<typeof forget>) => {
        alive.listeners.delete(args[1]);
        forget.apply(window, args);
      },
    });
  });
  // Counts after the next race has begun, when the show before it should have taken everything
  // down.
  const race = async (): Promise<object> => {
    await end(page, 1, 3);
    await page.clock.runFor(3000);
    await page.evaluate(() => ZNK_GAME.startRace());
    await page.clock.runFor(300);
    return page.evaluate(() => ({
      timers: alive['timers']!.size,
      listeners: alive['listeners']!.size,
      canvases: document.querySelectorAll('canvas').length,
      elements: document.querySelectorAll('#s-results *, head > style').length,
    }));
  };
  // Other rooms still arrive during the first ones.
  for (let i = 1; i < 5; i++) await race();
  const fifth = await race();
  for (let i = 6; i < 10; i++) await race();
  // The tenth race is held against the fifth. Anything left behind by each race would have piled
  // up five times by now.
  expect(await race()).toEqual(fifth);
});
