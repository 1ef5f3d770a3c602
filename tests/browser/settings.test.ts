// Settings, the performance meter, and the page that brings itself up to date.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { BUILD } from '../../shell/version.ts';
import { openPage } from './page.ts';

async function openStored(stored: Record<string, string>, address = '/'): Promise<Page> {
  const page = await openPage('about:blank');
  // Installed ahead of the game so that its timers can be moved on by `runFor`. Until then the
  // clock runs as usual.
  await page.clock.install();
  await page.addInitScript((entries) => {
    // The script runs at each load of a page. `seen` keeps a later load from writing over what the
    // game has stored in the meantime.
    if (!localStorage.getItem('seen')) for (const [key, value] of Object.entries({ ...entries, seen: '1' })) localStorage.setItem(key, value);
  }, stored);
  await page.goto(address);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  return page;
}
const stored = (page: Page, key: string): Promise<string | null> => page.evaluate((name) => localStorage.getItem(name), key);

test('choices are read as they were stored, work at once, and are kept', async () => {
  const page = await openStored({ znk2_som: '{"musica":300,"efeitos":"x"}', znk2_qual: 'alta', znk2_desemp: 'turbo' });
  // 300 is cut to 100, a value that is no number becomes 75, and the missing voice 80. The last
  // two are the same that DEFAULT gives below.
  expect(await page.evaluate(() => ZNK_CONFIG!.som())).toEqual({ musica: 100, efeitos: 75, voz: 80 });
  await page.locator('#b-cfg').click();
  const row = (name: string) => page.locator('#cfg .row', { has: page.locator('b', { hasText: name }) });
  // The keys go to whatever has the focus, so wait until it is on the music. ArrowLeft then takes
  // it from 100 to 99.
  await expect.poll(() => page.evaluate(() => (document.activeElement as HTMLElement).dataset['som'])).toBe('musica');
  await page.keyboard.press('ArrowLeft');
  // A key of the game that is typed here steers nothing.
  await page.keyboard.press('a');
  expect(await row('MUSIC').locator('output').innerText()).toBe('99%');

  expect(await row('RESOLUTION').locator('output').innerText()).toBe('FULL HD');
  // `turbo` was stored, and is shown as automatic.
  expect(await row('GRAPHICS').locator('output').innerText()).toBe('AUTOMATIC');
  for (const name of ['RESOLUTION', 'GRAPHICS', 'DRIVING MODE', 'PERFORMANCE METER']) await row(name).locator('button').click();
  expect(await row('DRIVING MODE').locator('output').innerText()).toBe('ABOVE THE CAR');
  await page.locator('#cfg footer button', { hasText: 'DEFAULT' }).click();
  expect(JSON.parse((await stored(page, 'znk2_som'))!)).toEqual({ musica: 55, efeitos: 75, voz: 80 });
  const kept = ['znk2_qual', 'znk2_desemp', 'znk2_perf', 'znk2_visao'];
  // One click on each has moved it on and stored it. DEFAULT, pressed after that, resets the sound
  // and leaves these four alone.
  expect(await Promise.all(kept.map((key) => stored(page, key)))).toEqual(['4k', 'alto', '1', 'cima']);
  await page.keyboard.press('Escape');
  // Escape closes the settings and goes no further: the title stays.
  expect([await page.locator('#cfg.on').count(), await page.evaluate(() => ZNK_GAME.state.screen)]).toEqual([0, 's-title']);
});

test('the meter names the device before the line', async () => {
  const page = await openStored({}, '/?perf=1&seed=7');
  // Feeds the meter frames `gap` milliseconds apart and, if given, a table with its delay and its
  // ticks per second, then waits for the verdict.
  const judges = async (verdict: string, gap: number, table?: { rtt: number; rate: number }): Promise<void> => {
    await page.evaluate(([milliseconds, link]) => {
      ZNK_PERF!.ligar(true);
      document.body.classList.add('racing');
      const begun = performance.now();
      // The tick follows from the time passed: in 2600 ms a rate of 60 reaches 156, a rate of 40
      // only 104.
      globalThis.ZNK_MESA = link
        ? ({ estado: () => ({ fase: 'correndo', tick: ((performance.now() - begun) * link.rate) / 1000, atrasoFila: 3, rtt: link.rtt }) } as unknown as typeof ZNK_MESA)
        : undefined;
      // Stops the frames of the call before, which would mix their gap with the new one. The first
      // time `frames` is still the browser's own property, and nothing is cleared. `configurable`
      // below lets the next call define it again.
      clearInterval(globalThis.frames as unknown as number);
      // Frames as even as no test machine paints them.
      let now = 1;
      const feed = (): void => {
        // The times come from this counter, not from the clock, so the gap is exact however late
        // the timer fires.
        for (let i = 0; i < 10; i++) ZNK_PERF!.quadro((now += milliseconds));
      };
      Object.defineProperty(globalThis, 'frames', { value: setInterval(feed, 20), configurable: true });
    }, [gap, table] as const);
    // Long enough for the meter to take its measure from the new frames.
    await page.clock.runFor(2600);
    await expect.poll(() => page.locator('#perf small').innerText()).toBe(verdict);
  };
  // 39 frames a second and a delay of 300 ms are both bad, and the device is named.
  await judges('bottleneck: RENDERING (device)', 1000 / 39, { rtt: 300, rate: 60 });
  // The bounds from both sides: 120 ms is still good, 121 at the limit and 221 the bottleneck.
  // With a short delay, 40 ticks a second instead of 60 blame the network too.
  await judges('all good', 1000 / 60, { rtt: 120, rate: 60 });
  await judges('network at the limit', 1000 / 60, { rtt: 121, rate: 60 });
  await judges('bottleneck: NETWORK', 1000 / 60, { rtt: 221, rate: 60 });
  await judges('bottleneck: NETWORK', 1000 / 60, { rtt: 20, rate: 40 });
  await judges('bottleneck: RENDERING (device)', 999);
  // A gap of a second is a pause: nothing was measured.
  await judges('all good', 1000);
  expect(await page.locator('#perf p').first().innerText()).toContain('— FPS');

  const off = await openStored({}, '/?perf=10');
  // `perf=10` merely begins like `perf=1` and must not switch the meter on.
  expect(await off.evaluate(() => [ZNK_PERF!.ligado(), document.getElementById('perf')])).toEqual([false, null]);
});

test('a newer build is fetched from a menu, once, and never in a race', async () => {
  const page = await openPage('about:blank');
  let build = BUILD;
  await page.clock.install();
  // `build` is read anew for each request, so raising it below is all it takes to publish. The
  // version told here is lower than the page's own: the build number decides.
  await page.route('**/version.json?*', (route) => route.fulfill({ json: { build, appVersion: '1.31.0' } }));
  await page.goto('/?seed=7');
  await page.waitForFunction(() => globalThis.ZNK_ATUALIZADOR);
  await page.evaluate(() => ZNK_ATUALIZADOR!.checar());
  expect(await page.evaluate(() => ZNK_ATUALIZADOR!.achada())).toBeNull();
  expect(await page.locator('#znk-ver').innerText()).toBe(`v1.32.0 · build ${BUILD}`);

  build = String(Number(BUILD) + 1);
  await page.evaluate(async () => {
    ZNK_GAME.show('s-results');
    await ZNK_ATUALIZADOR!.checar();
  });
  // Real time, so that a notice that comes late would still be caught.
  await page.waitForTimeout(500);
  expect(await page.locator('#upd').count()).toBe(0);
  // Nor from a table where a paid seat waits for its race.
  await page.evaluate(async () => {
    globalThis.ZNK_MESA = { estado: () => ({ fase: 'sala' }) } as unknown as typeof ZNK_MESA;
    ZNK_GAME.show('s-garage');
    await ZNK_ATUALIZADOR!.checar();
  });
  await page.waitForTimeout(500);
  expect(await page.locator('#upd').count()).toBe(0);
  // The page is replaced by itself, but not before it has been looked at.
  let looked = (): void => {};
  const seen = new Promise<void>((go) => (looked = go));
  // Holds back the reload until `looked` is called. Otherwise the page could be gone before the
  // notice has been examined.
  await page.route('**/*_u=*', (route) => seen.then(() => route.continue()));
  // With the table gone and the garage open nothing stands in the way, and the page finds the
  // build within five seconds without being asked.
  await page.evaluate(() => void (globalThis.ZNK_MESA = undefined));
  await page.clock.runFor(5000);
  await page.locator('#upd', { hasText: `v1.31.0 · build ${build}` }).waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('Tab');
  // Neither key takes the notice away.
  expect(await page.locator('#upd.on').count()).toBe(1);
  await page.clock.runFor(4000);
  looked();
  // The address keeps its seed and gains `_u`, which gets past a stored copy of the page.
  await page.waitForURL(/\/\?seed=7&_u=\d+$/);
  // This host still hands out the old page. It can be played.
  await page.waitForFunction(() => globalThis.ZNK_ATUALIZADOR);
  // The newer build is still announced, but this page has come from a reload already. The notice
  // goes away instead of starting another one.
  await page.evaluate(() => ZNK_ATUALIZADOR!.checar());
  await page.locator('#upd').waitFor({ state: 'detached' });
});

test('the site tells the build that its page has', async () => {
  const page = await openPage();
  const reply = await page.evaluate(async () => {
    // No route is set in this test, so the answer is the server's own. `no-store` keeps the
    // browser from answering later checks with an old copy.
    const response = await fetch('version.json?t=1');
    return [response.headers.get('cache-control'), (await response.json()).build === ZNK_BUILD];
  });
  expect(reply).toEqual(['no-store', true]);
});
