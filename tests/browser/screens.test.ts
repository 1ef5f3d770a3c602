// The menus as a player without a mouse meets them, in any language.
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { LANGUAGES } from '../../i18n/languages.ts';
import { openPage } from './page.ts';

const press = async (page: Page, ...keys: string[]): Promise<void> => {
  for (const key of keys) await page.keyboard.press(key);
};

/** What can be seen and used but is not reached by Tab. */
async function unreached(page: Page): Promise<string[]> {
  // Runs anew at each call: before the tabbing it gives the number of controls, afterwards those
  // without a mark. A control without an id is named by the start of its markup.
  const names = (): Promise<string[]> =>
    page.evaluate(() => {
      const screen = document.querySelector('.screen.on')!;
      const controls = [...document.querySelectorAll<HTMLElement>('#barra button, .screen.on button, .screen.on a, [tabindex="0"]')];
      return controls
        .filter((control) => (screen.contains(control) || control.closest('#barra')) && control.checkVisibility())
        // Arrows lead from the chosen one of a group to the others.
        .filter((control) => !control.matches(':disabled, [aria-hidden="true"], .tabbed, [role="radio"][aria-checked="false"]'))
        .map((control) => control.id || control.outerHTML.slice(0, 120));
    });
  const count = (await names()).length;
  // Eight presses more than there are controls, since the focus may start in the middle or stop at
  // things that aren't counted.
  for (let i = 0; i < count + 8; i++) {
    await press(page, 'Tab');
    // The mark stays on the element, so the order in which Tab gets there doesn't matter.
    await page.evaluate(() => document.activeElement!.classList.add('tabbed'));
  }
  return names();
}

test('every screen is reached, used and left by keys alone', async () => {
  const page = await openPage('/', { reducedMotion: 'reduce' });
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // A copy, with four fields emptied so that what hangs on them needn't be sent out of the page.
  // The game's own state is left as it is.
  const state = () => page.evaluate(() => ({ ...ZNK_GAME.state, race: null, hero: null, track: null, recorder: null }));

  await press(page, 'Shift', 'd', 'ArrowUp', 'ArrowRight', 'ArrowRight');
  expect(await state()).toMatchObject({ screen: 's-title', driver: 'ronin' });
  await press(page, 'ArrowRight');
  expect(await state()).toMatchObject({ driver: 'whale' });
  expect(await unreached(page)).toEqual([]);

  // The tabbing has left the focus on some control, and Enter would press that one instead of
  // leading on from the title.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  // Each round starts with the Enter that opens its screen. The blur above prepares the first one,
  // the focus on `.go` at the end of a round the next.
  for (const screen of ['s-garage', 's-shop', 's-stage', 's-stake']) {
    await press(page, 'Enter');
    expect(await state()).toMatchObject({ screen });
    if (screen === 's-garage') {
      await page.locator('.zv-t').first().waitFor();
      await press(page, 'ArrowRight');
      // The choice is carried over from the title: one step to the right of whale is mev.
      expect(await state()).toMatchObject({ driver: 'mev' });
    }
    if (screen === 's-shop') {
      const second = page.getByLabel('TYRES 2');
      await second.focus();
      // The first Enter picks step 2 of the tyres. What the other keys do to the next control must
      // leave that choice alone.
      await press(page, 'Enter', 'Tab', 'Enter', 'Enter');
      expect((await state()).upgEscolha).toMatchObject({ tires: 2 });
      await page.locator('nav button', { hasText: 'RESET BUILD' }).press('Enter');
    }
    if (screen === 's-stage') {
      // The other cities are locked.
      await press(page, 'ArrowRight', 'ArrowDown');
      expect(await state()).toMatchObject({ stage: 'los-angeles' });
    }
    expect(await unreached(page)).toEqual([]);
    await page.locator(`#${screen} nav .go`).first().focus();
  }
  // Three presses lead back to the title from the last of four screens, and the driver picked in
  // the garage is kept.
  await press(page, 'Escape', 'Escape', 'Escape');
  expect(await state()).toMatchObject({ screen: 's-title', driver: 'mev' });
});

test('each step back leads one screen back, without a press in between, and from the title out of the game', async () => {
  const page = await openPage('about:blank');
  // The blank page stays in the history below the game, so that the last step back has somewhere
  // to go.
  await page.goto('/?seed=7&nointro=1');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  const back = (): Promise<void> => page.evaluate(() => history.back());
  /** Where the title is in the browser's history. */
  let home = 0;
  /** The game is ready for the next one, too. */
  const shows = (screen: string, paused = false): Promise<unknown> =>
    page.waitForFunction(([id, stands, home]) => {
      // Game and history have to agree: an entry above `home` belongs to any screen but the title.
      // At first `home` is 0 and the title's state may be null, and `null > 0` is false, as it
      // should be.
      const { state } = ZNK_GAME;
      return state.screen === id && state.paused === stands && (history.state > home) === (id !== 's-title');
    }, [screen, paused, home] as const);
  await press(page, 'Enter');
  await shows('s-garage');
  await page.evaluate(() => ZNK_GAME.startRace());
  // In a race a step back pauses, and the next one goes on. Five of them end in a pause, and the
  // history must have a step ready after each.
  for (const paused of [true, false, true, false, true]) {
    await back();
    await shows('', paused);
  }
  await press(page, 'ArrowUp', 'ArrowUp', 'ArrowUp');
  // Swipes that hardly wait for each other.
  const deep = await page.evaluate(async () => {
    // Remembered before the three steps, to tell below when the game has put back all that they
    // used up.
    const { state } = history;
    for (let i = 0; i < 3; i++) {
      history.back();
      await new Promise((next) => setTimeout(next, 20));
    }
    return state;
  });
  // The states are compared by `===` after a trip out of the page and in again, which works for
  // plain numbers but not for objects.
  await page.waitForFunction((state) => history.state === state, deep);
  await page.evaluate(() => ZNK_GAME.finishRace());
  await back();
  await shows('s-garage');
  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // A reload keeps the entry of the history with its state, so the title now stands on a number
  // above 0. `shows` has to measure from there.
  home = await page.evaluate(() => history.state);
  expect(home).toBeGreaterThan(0);
  await shows('s-title');
  // It hasn't been built since.
  await page.evaluate(() => ZNK_GAME.show('s-shop'));
  await back();
  // The garage is known by its parts here, as they have to be built after the reload.
  await page.locator('.zv-t').first().waitFor();
  await back();
  await shows('s-title');
  // What lies over the title goes first.
  await page.locator('#b-cfg').click();
  await page.locator('#cfg').waitFor();
  // This step closes the settings and must not leave the game: the title is still there
  // afterwards.
  await back();
  await page.locator('#cfg').waitFor({ state: 'detached' });
  await shows('s-title');
  // Nothing lies over the title any more, so this step goes to the page before the game.
  await page.goBack();
  await page.waitForURL('about:blank');
});

test('six languages switch live, and back again', async () => {
  const page = await openPage('/', { locale: 'pt-BR', reducedMotion: 'reduce' });
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  const words = () =>
    page.evaluate(() => {
      // The walker asks for text, not for visibility, so words of hidden screens count as well.
      // The language menu, scripts and toasts are left out because their text isn't part of the
      // comparison.
      const inside = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
      const texts: string[] = [];
      while (inside.nextNode()) {
        const { parentElement, data } = inside.currentNode as Text;
        if (data.trim() && !parentElement!.closest('#lang, script, .ui-toasts')) texts.push(data.trim());
      }
      return texts.join('\n');
    });
  await press(page, 'Enter', 'Enter', 'Enter', 'Enter');
  // The first key asked for the whole screen; its button changes its words when that comes.
  await page.waitForSelector('body.is-fs');
  // Parts of the page that come later bring words along.
  for (const late of ['SUA MESA →', 'SEM CARTEIRA']) await page.getByText(late).first().waitFor({ state: 'attached' });
  const portuguese = await words();
  expect(portuguese).toContain('Modo treino. Nada é cobrado, nada é ganho.');
  expect(portuguese).toContain('VIRE O CELULAR');
  // As it is read aloud.
  for (const name of ['ligar ou desligar o som', 'Ajustes']) await page.getByRole('button', { name, exact: true }).waitFor();
  // These belong to the race and are hidden here, hence `includeHidden` and waiting for `attached`
  // instead of visible.
  for (const name of ['Pausar', 'Virar à esquerda']) await page.getByRole('button', { name, exact: true, includeHidden: true }).waitFor({ state: 'attached' });
  expect(await page.locator('#snd').getAttribute('aria-pressed')).toBe('true');

  const seen = [portuguese];
  await page.locator('#langBtn').focus();
  // The order of the keys is taken for the order of the menu, which is what lets `choose` count
  // its presses.
  const menu = Object.keys(LANGUAGES);
  let at = menu.indexOf('pt');
  /** Past either end of the menu comes the other one. */
  const choose = async (language: string, key: 'ArrowUp' | 'ArrowDown'): Promise<void> => {
    // One up is counted as `length - 1` down, which keeps the remainder from going negative: with
    // six languages, up from 0 gives (0 + 5) % 6 = 5, the last.
    const by = key === 'ArrowDown' ? 1 : menu.length - 1;
    // The first Enter opens the menu, each arrow moves `at` along with the focus, and the Enter
    // below chooses. `at` outlives the call, so the next one starts from the language chosen last.
    for (await press(page, 'Enter'); menu[at] !== language; at = (at + by) % menu.length) await press(page, key);
    await press(page, 'Enter');
  };
  for (const [language, key] of [['ko', 'ArrowUp'], ['en', 'ArrowDown'], ['es', 'ArrowDown'], ['zh', 'ArrowDown'], ['ru', 'ArrowUp']] as const) {
    await choose(language, key);
    expect(await page.evaluate(() => document.documentElement.lang)).toBe(language);
    // English has no words to wait for. Those of the others must have arrived before the page is
    // read, or the old ones would be compared.
    await page.waitForFunction((id) => id === 'en' || Object.hasOwn(globalThis.ZNK_I18N_EXTRA!, id), language);
    seen.push(await words());
  }
  // Every language must have as many lines as the others, so no text may vanish or split in
  // translation.
  expect(new Set(seen.map((text) => text.split('\n').length)).size).toBe(1);
  // Index 2 is English: Portuguese came first and Korean second.
  expect(seen[2]).toContain('Practice mode. Nothing is charged, nothing is won.');
  expect(seen[2]).toContain('TURN YOUR PHONE');
  await choose('pt', 'ArrowUp');
  // Nothing of the five languages in between may stick.
  expect(await words()).toBe(portuguese);

  await page.reload();
  expect(await page.evaluate(() => document.documentElement.lang)).toBe('pt-BR');
});

test('the track intro gives way to a key, but not too soon, and the game hears the key', async () => {
  const page = await openPage('about:blank');
  // Installed before the game is loaded, so that its timers run on this clock. Once it is paused
  // below, time passes by `runFor` alone.
  await page.clock.install({ time: 0 });
  await page.goto('/?seed=7');
  await page.clock.pauseAt(100_000);
  const intro = () => page.evaluate(() => ZNK_GAME.state.intro);
  /** The intro stays until the race can be seen. */
  const loaded = () => expect.poll(() => page.evaluate(() => ZNK_GAME.state.ready)).toBe(true);
  await page.evaluate(() => {
    // Painting isn't needed for what is tested here.
    ZNK_GAME.renderer.draw = () => {};
    ZNK_GAME.startRace();
    // A second start on top of the first must not leave two intros in the page.
    ZNK_GAME.startRace();
  });
  expect(await page.locator('#introp').count()).toBe(1);
  await loaded();
  await page.clock.runFor(1000);
  await press(page, 'w');
  // After 1000 ms a key is still too early. At 1300 ms Escape has no effect either, while `w` at
  // that same moment ends the intro.
  expect(await intro()).toBe(true);
  await page.clock.runFor(300);
  await press(page, 'Escape');
  expect(await intro()).toBe(true);
  // Held down instead of pressed, because the input is read afterwards and must still find the
  // key: throttle 1.
  await page.keyboard.down('w');
  expect(await intro()).toBe(false);
  expect(
    await page.evaluate(() => {
      ZNK_GAME.readInput(ZNK_GAME.state.hero!);
      return ZNK_GAME.state.hero!.input.throttle;
    }),
  ).toBe(1);
  // The element outlasts the intro itself and is gone half a second later.
  await page.clock.runFor(500);
  expect(await page.locator('#introp').count()).toBe(0);

  await page.evaluate(() => ZNK_GAME.startRace());
  await loaded();
  // Without a key the intro lasts about seven seconds: it is there at 6900 ms and over at 7050.
  await page.clock.runFor(6900);
  expect(await intro()).toBe(true);
  await page.clock.runFor(150);
  expect(await intro()).toBe(false);
});

test.each([
  ['a free race', true, { screen: 's-garage', running: false, intro: false }],
  ['a race that counts', false, { screen: '', running: true, intro: false, paused: true }],
])('a step back from the intro of %s loses nothing', async (_, treino, left) => {
  const page = await openPage('about:blank');
  await page.goto('/?seed=7');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await press(page, 'Enter');
  await page.evaluate((free) => {
    ZNK_GAME.startRace();
    // `startRace` sets the kind, so it is changed afterwards, in a copy that differs in `treino`
    // alone. A free race is dropped for the garage, the other one runs on, paused.
    ZNK_GAME.state.kind = { ...ZNK_GAME.state.kind!, treino: free };
  }, treino);
  // The step back needs an entry of the game to return from, and that may come after the race has
  // started.
  await page.waitForFunction(() => history.state > 0);
  await page.evaluate(() => history.back());
  await page.waitForFunction(() => !ZNK_GAME.state.intro);
  expect(await page.evaluate(() => ZNK_GAME.state)).toMatchObject(left);
  // An intro with the class `sai` may still be in the page and isn't counted.
  expect(await page.locator('#introp:not(.sai)').count()).toBe(0);
});

// Three are loaded at once: one of each visit to the garage, or those of the first cities.
test.each([
  ['s-shop', 'buildShop', /garagem.base/, [1, 2, 3]],
  ['s-stage', 'buildStages', /cidade/, [3]],
] as const)('paintings that are still on their way to %s hold up no race', async (screen, build, painting, visits) => {
  const page = await openPage('/?seed=7');
  let asked = 0;
  // The handler counts and neither continues nor answers, so these requests hang until the test
  // ends.
  await page.route(painting, () => void asked++);
  // The number asked for so far, visit by visit: one more each time in the shop, all three at once
  // for the stages.
  for (const count of visits) {
    await page.evaluate(([id, name]) => {
      ZNK_GAME[name]();
      ZNK_GAME.show(id);
    }, [screen, build] as const);
    await expect.poll(() => asked).toBe(count);
    await page.evaluate(() => ZNK_GAME.show('s-garage'));
  }
  await page.evaluate(() => ZNK_GAME.startRace());
  // After half a minute it would begin without its place.
  await page.waitForFunction(() => ZNK_GAME.state.ready, null, { timeout: 25_000 });
});

test.each([
  ['laid on its side', null, ['title.webp', 'title-larga.webp'], []],
  ['upright, by choice', '0', ['title-alta.webp'], ['title.webp', 'title-larga.webp']],
])('an upright phone whose page is %s fetches the painting that it shows, and the other one when it is turned', async (_, chosen, first, then) => {
  const page = await openPage('about:blank', { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  // Has to be stored before the page's own scripts read it. Without a choice nothing is stored,
  // and the page decides.
  if (chosen) await page.addInitScript((value) => localStorage.setItem('znk2_app_deitado', value), chosen);
  let asked: string[] = [];
  // Keeps the bare file name, such as title-alta.webp. Requests for anything else add nothing.
  page.on('request', (request) => asked.push(...(/title[\w-]*\.\w+/.exec(request.url()) ?? [])));
  // Each promise resolves to the held request for its script, so the test decides when `build.js`
  // and `game.js` go on.
  const [build, game] = [/\/build\.js/, /\/game\.js/].map((file) => new Promise<Route>((held) => void page.route(file, held)));
  const hung = async (...paintings: string[]): Promise<void> => {
    await page.locator('#s-title.painted').waitFor();
    // Repeated requests count once, and the order is that of the first ones. The list is emptied
    // afterwards, so the next call sees what the turning alone has asked for.
    await expect.poll(() => [...new Set(asked)]).toEqual(paintings);
    asked = [];
  };
  // The scripts are held back, so waiting for the page to load would not end.
  await page.goto('/', { waitUntil: 'commit' });
  const buttons = page.locator('#title-fit');
  const place = await buttons.boundingBox();
  await (await build!).continue();
  await hung(...first);
  // The line is slow, and the title stands before the game has come.
  await (await game!).continue();
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // The buttons were measured before either script had run, and must not have jumped since.
  expect(await buttons.boundingBox()).toEqual(place);
  await page.setViewportSize({ width: 844, height: 390 });
  // A page that lay on its side has its wide painting already, so turning the phone fetches
  // nothing.
  await hung(...then);
  expect(await page.evaluate(() => document.body.classList.contains('girado'))).toBe(false);
});
