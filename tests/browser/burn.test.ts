// A player burns for an upgrade, with a wallet, a server and a chain that are real, all of them on this machine.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Api } from '../../server/api.ts';
import { expectSafe, type Road } from './broken-line.ts';
import { hostWith, openPage } from './page.ts';
import { connect, openSite, openWithWallet } from './server.ts';

/**
 * In the token's smallest units: with six decimals 750_000_000 is the 750 $MUZZO that the wallet
 * names when it asks.
 */
const PRICE = 750_000_000n;
/** What the faucet gives at a time. */
const PURSE = 5_000_000_000_000n;

/**
 * Asks the chain through the server's own object rather than through the page, so a balance that
 * the page merely shows can't satisfy a test.
 */
async function tokensOf(api: Api, wallet: string): Promise<bigint> {
  const params = [wallet, { mint: api.game.settings.mint }, { encoding: 'jsonParsed' }];
  const { result } = (await api.game.chain!.answer({ jsonrpc: '2.0', id: 1, method: 'getTokenAccountsByOwner', params })) as {
    result: { value: { account: { data: { parsed: { info: { tokenAmount: { amount: string } } } } } }[] };
  };
  // A wallet may hold the token in several accounts, so their amounts are added up. Amounts arrive
  // as strings and stay whole as BigInt; a wallet without an account has 0n.
  return result.value.reduce((sum, { account }) => sum + BigInt(account.data.parsed.info.tokenAmount.amount), 0n);
}

test('from a page on another host a player connects, signs in, burns, and races with what was bought', async () => {
  const { api, site } = await openSite();
  // The page's own host serves just the page: both the server and the chain are addressed at
  // `site`, so every call crosses origins.
  const page = await openPage(await hostWith({ ...api.game.settings, server: site, rpc: site }));

  await page.keyboard.press('c');
  await page.locator('#wpick-list button', { hasText: 'Test Wallet' }).click();
  const agree = (): Promise<void> => page.locator('.test-wallet button', { hasText: 'APPROVE' }).click();
  await agree();
  // The balance need not be visible, just present, hence `attached`. 5.00M is PURSE at six
  // decimals, so from here on the faucet's gift has arrived and the chain can be asked.
  await page.locator('#wbal', { hasText: '5.00M' }).waitFor({ state: 'attached' });
  const wallet = await page.evaluate(() => ZNK_GAME.wallet.address!);
  expect(await tokensOf(api, wallet)).toBe(PURSE);

  // A wallet that the server does not know takes a name first.
  await page.locator('#pf [name=nick]').fill('Burner');
  await page.keyboard.press('Enter');
  // Waiting for the wallet's wording pins down which request the next approval answers: here the
  // signature, further down the burn.
  await page.locator('.test-wallet', { hasText: 'SIGN A TEXT' }).waitFor();
  await agree();
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();
  await page.keyboard.press('Escape');

  // Each Enter leads to the next selector. Without the wait, the following key could still land on
  // the screen before it.
  for (const next of ['#modo .sel:focus', '#s-garage.on', '#s-shop.on']) {
    await page.keyboard.press('Enter');
    await page.locator(next).waitFor();
  }
  await page.getByLabel('ENGINE 3').click();
  await page.locator('nav button', { hasText: 'CONFIRM BUILD' }).click();
  await page.locator('button', { hasText: 'CONFIRM & BURN' }).click();
  await page.locator('.test-wallet', { hasText: 'Burn 750 $MUZZO' }).waitFor();
  await agree();
  await page.locator('.part.engine', { hasText: 'PAID 3' }).waitFor();
  expect(await tokensOf(api, wallet)).toBe(PURSE - PRICE);
  // The header is read in the same evaluation that starts the race. Tires at 0 show that nothing
  // came along that was not bought.
  const header = await page.evaluate(() => {
    ZNK_GAME.startRace();
    return ZNK_GAME.state.raceHeader!;
  });
  expect(header.upgrades).toMatchObject({ engine: 3, tires: 0 });
});

/**
 * A dispatched event skips the checks that `click()` makes first, such as whether the button is
 * visible, still and uncovered.
 */
const confirmBuild = (page: Page): Promise<void> => page.locator('nav button', { hasText: 'CONFIRM BUILD' }).dispatchEvent('click');

/** Up to the question whether to burn for it. Resolves to the wallet. */
async function chooseEngine(page: Page, site: string): Promise<string> {
  await page.goto(site);
  const wallet = await connect(page);
  // The shop is built by hand here instead of being reached through the menus, so the garage's
  // view has to be there before `buildShop` is called.
  await page.waitForFunction(() => globalThis.ZNK_GARAGEM_VIEW);
  await page.evaluate(() => {
    ZNK_GAME.buildShop();
    ZNK_GAME.show('s-shop');
  });
  await page.getByLabel('ENGINE 3').dispatchEvent('click');
  await confirmBuild(page);
  return wallet;
}

// Both tabs belong to one browser context and so share its storage. Each is brought up to the
// question first, one after the other, so that the two confirming clicks can go out together.
test('two tabs that buy the same at once burn once', async () => {
  const { api, site } = await openSite();
  const first = await openWithWallet();
  const tabs = [first, await first.context().newPage()];
  for (const tab of tabs) await chooseEngine(tab, site);
  await Promise.all(tabs.map((tab) => tab.locator('button', { hasText: 'CONFIRM & BURN' }).dispatchEvent('click')));
  // The balance counts once neither tab is burning any more; read earlier, it could miss a second
  // burn still on its way.
  for (const tab of tabs) await tab.waitForFunction(() => !ZNK_GAME.state.queimando);
  expect(await tokensOf(api, await first.evaluate(() => ZNK_GAME.wallet.address!))).toBe(PURSE - PRICE);
});

test('a burn that finds the way to the chain full is not sent; the page says so, and the next press burns once', async () => {
  const { api, site } = await openSite();
  const page = await openWithWallet();
  await page.clock.install();
  let refused = 0;
  // Refuses the first four attempts to send a transaction and lets everything else through, so
  // balances and other questions to the chain still get answers. After the fourth, sending works
  // again.
  await page.route(`${site}/`, (route) => {
    if (refused === 4 || !route.request().postData()?.includes('"sendTransaction"')) return route.continue();
    refused++;
    return route.fulfill({ status: 429, json: { error: { code: -32005, message: 'The chain is busy. Try again in a moment.' } } });
  });
  const wallet = await chooseEngine(page, site);
  const burn = page.locator('button', { hasText: 'CONFIRM & BURN' });
  await burn.dispatchEvent('click');
  // The page's clock is pushed on 3.5 seconds after each of the first three refusals, which brings
  // the next attempt without a real wait. The refusals themselves are polled for, since requests
  // take real time.
  for (const times of [1, 2, 3]) {
    await expect.poll(() => refused).toBeGreaterThanOrEqual(times);
    await page.clock.runFor(3500);
  }
  await page.getByText('The chain is busy. Try again in a moment.').first().waitFor();
  // A fifth attempt would have passed the route and burned, so an untouched purse also shows that
  // the page gave up after four.
  expect([refused, await tokensOf(api, wallet)]).toEqual([4, PURSE]);
  await confirmBuild(page);
  await burn.dispatchEvent('click');
  await page.locator('.part.engine', { hasText: 'PAID 3' }).waitFor();
  expect(await tokensOf(api, wallet)).toBe(PURSE - PRICE);
});

/**
 * Picks its click from what the page shows at that moment: the wallet's row if the list has it,
 * otherwise the connect button. It therefore fits a page at either point.
 */
const CONNECT: Road['steps'][number] = {
  done: () => ZNK_GAME.wallet.address !== null,
  act() {
    const rows = [...document.querySelectorAll<HTMLElement>('#wpick .w')];
    const wallet = rows.find((row) => row.textContent.includes('Test Wallet'));
    (wallet ?? document.getElementById('b-connect')!).click();
  },
};

/**
 * Works modulo the purse, so the number of gifts doesn't matter. After one gift and a burn of
 * 750_000_000 the remainder is 4_999_250_000_000, after two gifts it is the same, and both give
 * 750_000_000. With nothing burned the remainder is 0, and the outer modulo turns a whole purse
 * into 0. The burn has to be smaller than one purse.
 */
async function burnedBy(page: Page, api: Api): Promise<bigint> {
  const wallet = await page.evaluate(() => ZNK_GAME.wallet.address!);
  // A faucet that is asked twice gives twice.
  return (PURSE - ((await tokensOf(api, wallet)) % PURSE)) % PURSE;
}

test('an upgrade is burned for once, and arrives, whatever breaks on the way', { timeout: 3_600_000 }, async () => {
  await expectSafe({
    steps: [
      CONNECT,
      {
        done: () => ZNK_GAME.state.screen === 's-shop',
        // An open choice of mode comes first, because its practice button is the way on. Otherwise
        // the title screen and the stage screen each have their own button.
        act() {
          const practice = document.querySelector<HTMLElement>('#modo.on [data-mode=treino] .texto > button');
          (practice ?? document.getElementById(ZNK_GAME.state.screen === 's-title' ? 'hot-start' : 'b-to-stage')!).click();
        },
      },
      {
        done: () => globalThis.ZNK_GARAGEM?.['muzzo']?.engine === 3 && !ZNK_GAME.state.queimando,
        // Does nothing while a burn is under way or the shop isn't built. Engine 3 is clicked just
        // while the choice is below 3, so a repeated call leaves a choice already made alone. The
        // question may not be there yet, hence the optional click.
        act() {
          const { state } = ZNK_GAME;
          const third = document.querySelector<HTMLElement>('[aria-label="ENGINE 3"]');
          if (state.queimando || !third) return;
          if ((state.upgEscolha?.engine ?? 0) < 3) third.click();
          document.querySelector<HTMLElement>('#s-shop nav [data-main]')!.click();
          document.querySelector<HTMLElement>('#gx-ask .main')?.click();
        },
      },
    ],
    judge: async (page, api) => expect(await burnedBy(page, api)).toBe(PRICE),
  });
});

test('so is another nickname', { timeout: 3_600_000 }, async () => {
  await expectSafe({
    steps: [
      CONNECT,
      {
        done: () => Boolean(ZNK_PERFIL!.nick()),
        // Without the form this call just opens the profile, and filling it in is left to another
        // call. The name comes from the wallet's address, so repeating the step asks for the same
        // name.
        act() {
          const nick = document.querySelector<HTMLInputElement>('#pf [name=nick]');
          if (!nick) return ZNK_PERFIL!.abrir('perfil');
          nick.value = ZNK_GAME.wallet.address!.slice(0, 9);
          nick.form!.requestSubmit();
        },
      },
      {
        // The prefix tells the second name from the first, which is the bare start of the address.
        done: () => ZNK_PERFIL!.nick()!.startsWith('New'),
        act() {
          const nick = document.querySelector<HTMLInputElement>('#pf [name=novo]');
          if (!nick) return ZNK_PERFIL!.abrir('perfil');
          nick.value = `New${ZNK_GAME.wallet.address!.slice(0, 9)}`;
          nick.form!.requestSubmit();
          document.querySelector<HTMLElement>('#pf-burn .harm')?.click();
        },
      },
    ],
    // One million $MUZZO at six decimals, a fifth of the purse, so `burnedBy` can still tell it
    // from nothing.
    judge: async (page, api) => expect(await burnedBy(page, api)).toBe(1_000_000_000_000n),
  });
});

test.each([
  ['its server gone', '/', { server: 'http://localhost:1', rpc: 'http://localhost:1', mint: 'gone' }],
  ['a server that the store build must not know', '/?loja=1', { server: '/', rpc: '/', mint: 'unknown' }],
  ['no server at all', '/', {}],
])('the game loads and races with %s', async (_, address, settings) => {
  // Opened empty, so that the listener is in place before the game's first request.
  const page = await openPage('about:blank');
  const asked: string[] = [];
  const host = await hostWith(settings);
  page.on('request', (request) => {
    if (request.method() === 'POST' || request.url().includes('/api/')) asked.push(request.url());
  });
  await page.goto(host + address);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // With a mint in the settings the first Enter stops at the choice of mode, so it takes one press
  // more to reach the garage. The store build goes there directly despite its mint.
  if ('mint' in settings && !address.includes('loja')) {
    await page.keyboard.press('Enter');
    await page.locator('#modo .sel:focus').waitFor();
  }
  for (const screen of ['s-garage', 's-shop', 's-stage', 's-stake']) {
    await page.keyboard.press('Enter');
    expect(await page.evaluate(() => ZNK_GAME.state.screen)).toBe(screen);
  }
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => ZNK_GAME.state.race);
  // Calls to the dead server are expected in the first case. In the store build, a server of `/`
  // would be the page's own host, so any use of it would stay in this list.
  expect(asked.filter((url) => !url.startsWith('http://localhost:1/'))).toEqual([]);
});
