// A seat at a table that is paid for: whatever its player does next, it leads to the race, and is paid once.
import { cpSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, inject, onTestFinished, test } from 'vitest';
import { cancel } from '../../server/tables/ends.ts';
import type { Table } from '../../server/tables/records.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import { connect, openWithWallet } from './server.ts';
import { main, openStakes, quickRobots, toStakes } from './stakes.ts';

test('a page that was loaded anew leads back to the paid seat, and to the race', async () => {
  quickRobots();
  const { page } = await openStakes();
  await page.locator('#b-race').click();
  await main(page, 'GET IN THE RACE').click();
  await page.locator('#mesa button', { hasText: 'RUN AT 10k' }).click();
  await main(page, 'PAY 10k $MUZZO').click();
  await page.locator('#mesa .told', { hasText: 'confirming your payment' }).waitFor();
  for (const _ of ['before the race', 'in the middle of it']) {
    await page.reload();
    await page.locator('#znk-mesa').waitFor();
    // One answer gets lost on the way back.
    await page.route('**/api/mesa/minha', (route) => route.abort(), { times: 1 });
    // A race that begins needs no press.
    await page.waitForFunction(() => {
      const back = document.getElementById('znk-mesa')!;
      if (back.textContent === 'YOUR RACE →' && !document.getElementById('mesa')) back.click();
      return ZNK_GAME.state.running;
    });
  }
  // A session may end before the seat does.
  await page.evaluate(() => sessionStorage.removeItem('znk.sessao.v1'));
  await page.reload();
  await page.locator('#znk-mesa').click();
  await main(page, 'SIGN IN').click();
  await page.waitForFunction(() => ZNK_GAME.state.running);
  expect(await page.evaluate(() => ZNK_GAME.state.mesa?.humans.length)).toBe(2);
});

test('whoever reloads in a race after a release goes on in it, on the page that knows its rules', async () => {
  quickRobots();
  const { page, api } = await openStakes({}, 30);
  await page.locator('#b-race').click();
  await main(page, 'GET IN THE RACE').click();
  await page.locator('#mesa button', { hasText: 'RUN AT 10k' }).click();
  await main(page, 'PAY 10k $MUZZO').click();
  await page.waitForFunction(() => ZNK_GAME.state.running);
  const raceBy = (rules: number) => api.game.database.atomic((query) => query('update stake_tables set rules = $1', rules));
  await raceBy(RULES_VERSION - 1);
  await page.reload();
  await page.locator('#znk-mesa', { hasText: 'YOUR RACE' }).click();
  const told = page.locator('#mesa .told', { hasText: 'This race needs another version of the game. Reload the page.' });
  // This host has let go of it.
  await told.waitFor();
  await page.locator('#mesa button', { hasText: 'CLOSE' }).click();

  const old = `rules-${RULES_VERSION - 1}.html`;
  const file = join(inject('built'), old);
  cpSync(join(inject('built'), 'index.html'), file);
  onTestFinished(() => rmSync(file));
  // From then on this page is the old one.
  await page.route(`**/${old}*`, (route) => (route.request().isNavigationRequest() ? raceBy(RULES_VERSION) : Promise.resolve()).then(() => route.continue()));
  await page.locator('#znk-mesa', { hasText: 'YOUR RACE' }).click();
  await page.waitForRequest((request) => request.isNavigationRequest() && request.url().includes(old));
  await page.waitForFunction(() => globalThis.ZNK_GAME?.state.running && ZNK_GAME.state.mesa);
  // Loaded anew it is the newest page again.
  expect(new URL(page.url()).pathname).toBe('/');
});

/** What a player presses who wants back to the table: true when the dialog shows that the entry is paid. */
function goToTable(): boolean {
  const [way, open] = [document.getElementById('znk-mesa'), document.getElementById('mesa')];
  if (!open && way && !way.hidden) way.click();
  const { passo } = globalThis.ZNK_MESA_TELA?.estado() ?? {};
  if (open && passo === 'entrar') open.querySelector<HTMLElement>('.pay .main')!.click();
  return open !== null && passo === 'esperar';
}

test('odd ways at a paid table: nobody loses the seat or the entry', { timeout: 900_000 }, async () => {
  const dice = quickRobots();
  const { page: first, api, site } = await openStakes({}, 30);
  const lines: { cut(): void }[] = [];
  await first.context().routeWebSocket(/mesa/, (line) => {
    const server = line.connectToServer();
    lines.push({ cut: () => void Promise.all([line.close({ code: 1001 }), server.close({ code: 1001 })]) });
  });
  await first.locator('#b-race').click();
  await main(first, 'GET IN THE RACE').click();
  await first.locator('#mesa button', { hasText: 'RUN AT 10k' }).waitFor();
  // They pay when they are told to.
  dice.mockReturnValue(0.999);
  await first.locator('#mesa button', { hasText: 'RUN AT 10k' }).click();
  await main(first, 'PAY 10k $MUZZO').click();
  await first.waitForFunction(goToTable);
  const wallet = await first.evaluate(() => ZNK_GAME.wallet.address!);
  const paid = async (): Promise<void> => {
    const seats = await api.game.database.read('select status from stake_seats where wallet = $1', wallet);
    expect(seats).toEqual([{ status: 'pago' }]);
  };

  const takeOtherDoor = async (): Promise<void> => {
    await first.keyboard.press('Escape');
    await first.evaluate(() => (ZNK_GAME.state.mode = 'grandprix'));
    await first.locator('#b-race').click();
  };
  for (const leave of [() => first.goBack(), takeOtherDoor, () => first.reload()]) {
    await leave();
    await first.waitForFunction(goToTable);
    expect(await first.locator('#mesa').innerText()).toMatch(/ZINKO DUEL[^]*PER PLAYER · 2 players/i);
    await paid();
  }
  const tab = await first.context().newPage();
  const device = await openWithWallet({ storageState: await first.context().storageState() });
  const pages = [first, tab, device];
  for (const page of [tab, device]) {
    await page.goto(site);
    await connect(page);
    await page.waitForFunction(goToTable);
  }

  const forecast = (clima: string): Promise<void> =>
    first.evaluate((now) => {
      const dados = Object.fromEntries(Object.keys(ZNK_CLIMA_REAL!.AUTODROMOS).map((id) => [id, { clima: now, dia: 1 }]));
      localStorage.setItem('znk2_clima_real', JSON.stringify({ t: Date.now(), dados }));
    }, clima);
  await forecast('neve');
  const races = (page: Page): Promise<boolean> => page.evaluate(() => ZNK_GAME.state.mesa !== null && ZNK_GAME.state.running);
  const way = (page: Page) => page.locator('#znk-mesa:visible', { hasText: 'YOUR RACE' });
  /** One page races; the others say so, and offer to take the race over. */
  const onlyOne = async (): Promise<[driver: Page, other: Page]> => {
    await expect.poll(async () => (await Promise.all(pages.map(races))).filter(Boolean).length, { timeout: 60_000 }).toBe(1);
    const racing = await Promise.all(pages.map(races));
    const others = pages.filter((_, index) => !racing[index]);
    await Promise.all(others.map((page) => way(page).waitFor()));
    return [pages[racing.indexOf(true)]!, others[0]!];
  };
  const told = Promise.any(pages.map((page) => page.locator('.ui-toast', { hasText: 'This race goes on in another window.' }).waitFor()));
  dice.mockReturnValue(0.35);
  const [began, other] = await onlyOne();
  await told;
  await way(other).click();
  await other.waitForFunction(() => ZNK_GAME.state.mesa);
  expect(await onlyOne()).not.toContain(undefined);
  expect(await races(began)).toBe(false);

  // Back to the first page, which goes through the rest.
  if (!(await races(first))) await way(first).click();
  await first.waitForFunction(() => ZNK_GAME.state.mesa);
  await first.mouse.click(5, 400);
  await first.goBack();
  await first.locator('#mesa-leave button', { hasText: 'RESUME' }).click();
  expect(await races(first)).toBe(true);
  const weather = (): Promise<unknown> =>
    first.waitForFunction(() => ZNK_GAME.state.ready && ZNK_GAME.renderer.cena!.clima).then((clima) => clima.jsonValue());
  expect(await weather()).toMatchObject({ nome: 'neve' });
  await forecast('sol');
  await first.reload();
  await way(first).click();
  await first.waitForFunction(() => globalThis.ZNK_GAME?.state.mesa);
  expect(await weather()).toMatchObject({ nome: 'neve' });
  lines.at(-1)!.cut();
  await first.waitForFunction(() => !ZNK_GAME.state.mesa);
  await first.waitForFunction(() => ZNK_GAME.state.mesa);
  await paid();

  // The server has lost the race.
  const [table] = await api.game.database.read<Table>(`select * from stake_tables where status = 'correndo'`);
  await api.game.database.atomic((query) => cancel(query, table!));
  lines.at(-1)!.cut();
  await first.locator('.ui-toast', { hasText: 'No result: the $MUZZO goes back' }).waitFor();
});

/** What the server says to the first confirmations of an entry. */
const ANSWERS = {
  'with an error of its own': { status: 500, json: { error: { code: 'SERVER_ERROR', message: 'Something broke here.' } } },
  'that the session is over': { status: 401, json: { error: { code: 'SESSION_INVALID', message: 'Sign in with your wallet again.' } } },
  'not at all': null,
};

test.each(Object.entries(ANSWERS))('an entry is signed once when the server answers %s, and Escape and a reload give up nothing', async (_, answer) => {
  quickRobots();
  const { page, api } = await openStakes();
  let sent = 0;
  let left = 0;
  let silent = true;
  page.on('request', (request) => {
    if (request.postData()?.includes('"sendTransaction"')) sent += 1;
    if (request.url().endsWith('/api/mesa/sair')) left += 1;
  });
  await page.route('**/api/mesa/pagar', (route) => (!silent ? route.continue() : answer ? route.fulfill(answer) : route.abort()));
  await page.locator('#b-race').click();
  await main(page, 'GET IN THE RACE').click();
  await page.locator('#mesa button', { hasText: 'RUN AT 10k' }).click();
  await main(page, 'PAY 10k').click();
  await page.locator('#mesa .told', { hasText: 'confirming your payment' }).or(page.locator('#mesa .told', { hasText: 'Sign in' })).first().waitFor();
  await page.keyboard.press('Escape');
  await page.waitForFunction(() => !document.getElementById('mesa'));
  await page.reload();
  await toStakes(page);
  silent = false;
  await page.locator('#b-race').click();
  // Nobody pays a second time: the stored payment is confirmed by itself, or the server has found it.
  await page.waitForFunction(() => {
    const { passo } = globalThis.ZNK_MESA_TELA?.estado() ?? {};
    // The reload may have come before the new session.
    if (passo === 'entrar') document.querySelector<HTMLElement>('#mesa .pay .main')?.click();
    return passo === 'esperar' || passo === 'correndo';
  });
  expect([sent, left]).toEqual([1, 0]);
  const seats = await api.game.database.read<{ status: string }>(`select status from stake_seats where signature is not null and status = 'pago'`);
  expect(seats.length).toBeGreaterThan(0);
});
