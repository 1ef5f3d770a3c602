// Wallets of every kind meet the page, as browsers, apps and players bring them.
import type { BrowserContextOptions, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { hostWith, openPage } from './page.ts';

/**
 * Also serves as a second Solana account, one that differs from `SOLANA`.
 */
const MINT = 'Muzzo11111111111111111111111111111111111111';
const SOLANA = 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB';
const ETHEREUM = '0x52908400098527886E0F7030069857D2E4169EE7';

/**
 * Plain data only, because it is handed from the test into the page. Without `accounts` the wallet
 * connects but gives none.
 */
interface Fake {
  name: string;
  accounts?: { address: string; chains: string[] }[];
  icon?: string;
}

/** A page whose server and chain stay silent. `announce` has a wallet come, now or later. */
async function openWith(options: BrowserContextOptions = {}, address = '/'): Promise<Page> {
  const page = await openPage('about:blank', options);
  const host = await hostWith({ server: 'http://localhost:1', rpc: 'http://localhost:1', mint: MINT, treasury: SOLANA });
  // An init script runs again in each new document, so `announce` is there after a reload too. The
  // wallets announced before are not, and must come again.
  await page.addInitScript(() => {
    Object.assign(globalThis, {
      announce({ name, accounts = [], icon }: Fake): object {
        const listeners: ((change: object) => void)[] = [];
        // Keeps what each connect call was given, with null for a call without options, so a test
        // can tell a silent request from an ordinary one.
        const asked: unknown[] = [];
        // Its own list of accounts stays empty: accounts reach the page only through the answer to
        // connect or through a change event.
        const wallet = {
          name,
          icon,
          accounts: [],
          features: {
            'standard:connect': { connect: async (how: unknown) => (asked.push(how ?? null), { accounts }) },
            'standard:events': { on: (_: string, listener: () => void) => (listeners.push(listener), () => {}) },
            'solana:signAndSendTransaction': {},
          },
        };
        const register = (api: { register(found: object): void }): void => api.register(wallet);
        // Wallet and page may come in either order. This serves a page that starts listening
        // later; the dispatch below serves one that already listens.
        addEventListener('wallet-standard:app-ready', (event) => register((event as CustomEvent).detail));
        dispatchEvent(new CustomEvent('wallet-standard:register-wallet', { detail: register }));
        return { asked, change: (now: object[]) => listeners.forEach((listener) => listener({ accounts: now })) };
      },
    });
  });
  await page.goto(host + address);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  return page;
}

declare global {
  function announce(wallet: Fake): { asked: unknown[]; change(accounts: object[]): void };
  // It has to be `var`, since only that makes `globalThis.fake` known to the type checker.
  var fake: ReturnType<typeof announce>;
}

/** The machine may be busy. */
const soon = <T>(look: () => Promise<T>) => expect.poll(look, { timeout: 60_000 });
const rows = (page: Page): Promise<string[]> => page.locator('#wpick-list > li').allInnerTexts();
/**
 * Rows break over several lines on screen: "P", "Phantom" and "INSTALL" become "P Phantom
 * INSTALL".
 */
const oneLine = (texts: string[]): string[] => texts.map((text) => text.replace(/\s+/g, ' ').trim());
/**
 * Sends the event directly, without Playwright's checks that the button is visible and uncovered.
 */
const connect = (page: Page): Promise<void> => page.locator('#b-connect').dispatchEvent('click');
const address = (page: Page): Promise<string | null> => page.evaluate(() => ZNK_GAME.wallet.address);
const toasts = (page: Page): Promise<string[]> => page.locator('.ui-toast').allInnerTexts();

test('a wallet that comes late takes its place, and no other row is touched', async () => {
  const page = await openWith();
  // The name is markup and must appear in its row letter by letter. `void` drops the returned
  // object, whose function could not be passed back to the test.
  await page.evaluate(() => void announce({ name: '<img src=x onerror=alert(1)>', icon: 'javascript:alert(1)' }));
  await connect(page);
  await soon(() => page.locator('#wpick-busy').innerText()).toBe('');
  // The first two characters are cut from the expected text, so "P Phantom INSTALL" is compared as
  // "Phantom INSTALL" and the letter standing in for an icon does not count.
  expect(oneLine(await rows(page))).toEqual([
    '< <img src=x onerror=alert(1)> DETECTED', 'P Phantom INSTALL', 'M MetaMask INSTALL', 'S Solflare INSTALL', 'B Backpack INSTALL',
  ].map((row) => expect.stringContaining(row.slice(2))));
  // Handles to the elements themselves, because equal text would not show whether a row had been
  // rebuilt.
  const kept = await page.locator('#wpick-list > li').elementHandles();
  await page.evaluate(() => void announce({ name: 'Phantom' }));
  expect(oneLine(await rows(page))[0]).toBe('P Phantom DETECTED');
  const stays = await Promise.all(kept.map((row) => row.evaluate((element) => element.isConnected)));
  // Only the second of the old rows, Phantom's INSTALL row, has left the page. Its DETECTED row
  // now stands first.
  expect(stays).toEqual([true, false, true, true, true]);

  await page.keyboard.press('Escape');
  expect(await page.locator('#wpick').isVisible()).toBe(false);
  // Closing the list is a choice and not a failure, so no message may appear.
  expect(await toasts(page)).toEqual([]);
});

test.each([
  ['an Ethereum account before the Solana one', [{ address: ETHEREUM, chains: ['eip155:1'] }, { address: SOLANA, chains: ['solana:mainnet'] }], 'TWOFACED CONNECTED'],
  ['an Ethereum account alone', [{ address: ETHEREUM, chains: ['eip155:1'] }], /^TWOFACED GAVE AN ETHEREUM ACCOUNT/],
  ['no account', [], 'NO SOLANA ACCOUNT IN TWOFACED'],
])('a wallet with %s', async (_, accounts, message) => {
  const page = await openWith();
  await page.evaluate((given) => void announce({ name: 'Twofaced', accounts: given }), accounts);
  await connect(page);
  await page.locator('#wpick-list button', { hasText: 'Twofaced' }).click();
  // `stringMatching` takes the plain strings as patterns too, so they may match a part of the
  // toast.
  await soon(() => toasts(page)).toEqual([expect.stringMatching(message)]);
  // The message also decides the outcome: only the first case ends with an address, and it must be
  // the Solana one although it is second in the list.
  expect(await address(page)).toBe(message === 'TWOFACED CONNECTED' ? SOLANA : null);
});

test('a connection survives a reload without a window, follows its account, and ends as it should', async () => {
  const page = await openWith();
  const account = { address: SOLANA, chains: ['solana:mainnet'] };
  // The fake is kept in a global of the page, so that later steps can read its requests and change
  // its accounts.
  const come = (): Promise<void> => page.evaluate((accounts) => void (globalThis.fake = announce({ name: 'Loyal', accounts })), [account]);
  await come();
  await connect(page);
  await page.locator('#wpick-list button', { hasText: 'Loyal' }).click();
  await soon(() => address(page)).toBe(SOLANA);

  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // The reload has cleared the page, so the wallet comes anew, and only after the game is there.
  await come();
  await soon(() => address(page)).toBe(SOLANA);
  // This list began empty after the reload. Its single entry shows that the page reconnected
  // silently, without the player being asked.
  expect(await page.evaluate(() => fake.asked)).toEqual([{ silent: true }]);

  const other = { ...account, address: MINT };
  // The Ethereum account comes first again and must be passed over for the new Solana one.
  await page.evaluate((accounts) => fake.change(accounts), [{ address: ETHEREUM, chains: ['eip155:1'] }, other]);
  expect(await address(page)).toBe(MINT);
  // Now no Solana account is left, which must end the connection.
  await page.evaluate((accounts) => fake.change(accounts), [{ address: ETHEREUM, chains: ['eip155:1'] }]);
  expect(await address(page)).toBeNull();
  // The whole list must match, so the poll also waits until any earlier toasts have gone.
  await soon(() => toasts(page)).toEqual(['Wallet disconnected. Tap CONNECT WALLET.']);
  expect(await page.locator('#wbal').innerText()).toContain('(practice)');
});

/** MetaMask's extension as a page sees it where there is no port to it. It answers with what it was asked to sign. */
function comeMetaMask(account: string): void {
  // Announces itself only on request, so the page has to ask after this has run. The function is
  // sent into the page as source text and can use nothing from this module; the account therefore
  // comes as an argument.
  addEventListener('eip6963:requestProvider', () => dispatchEvent(new CustomEvent('eip6963:announceProvider', { detail: { info: { rdns: 'io.metamask' } } })));
  const MAIN = 'solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp';
  // Accounts are written as chain and address joined by a colon, so the page has to cut the chain
  // off to get the plain address.
  const sessionScopes = { [MAIN]: { accounts: [`${MAIN}:${account}`], methods: [], notifications: [] } };
  const signed: string[] = [];
  const answers: Record<string, (params: { request: { method: string; params: { message?: string; transaction?: string } } }) => object> = {
    // No session exists at first, so the page has to create one to learn the account.
    wallet_getSession: () => ({ sessionScopes: {} }),
    wallet_createSession: () => ({ sessionScopes }),
    wallet_invokeMethod({ request: { method, params } }) {
      // Messages and transactions arrive in base64. The decoded text is noted after the method, as
      // in "signMessage sign in".
      signed.push(`${method} ${atob(params.message ?? params.transaction!)}`);
      return { signature: '2'.repeat(64), signedMessage: params.message };
    },
  };
  Object.assign(globalThis, { signed });
  addEventListener('message', ({ data: { target, data } }) => {
    // The answers below go through the same window and reach this listener too. Their target
    // differs, so they are passed over instead of being answered again.
    if (target !== 'metamask-contentscript' || data.name !== 'metamask-multichain-provider') return;
    const { id, method, params } = data.data;
    // The request's id goes back with the result, so that the caller can match the two.
    postMessage({ target: 'metamask-inpage', data: { name: data.name, data: { jsonrpc: '2.0', id, result: answers[method]!(params) } } }, location.origin);
  });
}

test("MetaMask's Solana account connects, signs and pays", async () => {
  const page = await openWith();
  await page.evaluate(comeMetaMask, SOLANA);
  await connect(page);
  await page.locator('#wpick-list li', { hasText: 'DETECTED' }).getByRole('button', { name: 'MetaMask' }).click();
  await soon(() => address(page)).toBe(SOLANA);
  // Signing happens inside the page because the provider's functions cannot be handed out to the
  // test.
  const signatures = await page.evaluate(async () => {
    const { provider } = ZNK_GAME.wallet;
    const text = await provider!.signMessage!('sign in');
    return [text, (await provider!.signAndSendTransaction(new TextEncoder().encode('pay'))) as { signature: string }];
  });
  expect(signatures).toEqual(['2'.repeat(64), { signature: '2'.repeat(64) }]);
  // Both texts came through the encoding whole, and in the order in which they were asked for.
  expect(await page.evaluate('signed')).toEqual(['signMessage sign in', 'signAndSendTransaction pay']);
});

const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.0 Mobile/15E148 Safari/604.1';
const ANDROID = 'Mozilla/5.0 (Linux; Android 15; Pixel 9) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Mobile Safari/537.36';
const WEB_VIEW = ANDROID.replace('Chrome', 'Version/4.0 Chrome');
/**
 * The rows that both Android cases begin with, in this order.
 */
const LINK = ['CONNECT WITH PHANTOM', 'OTHER OPTIONS', 'OTHER WALLET APP (MWA)', 'PLAY INSIDE PHANTOM', 'PLAY INSIDE SOLFLARE'];

test.each([
  ['an iPhone', IPHONE, ['PLAY INSIDE PHANTOM', 'PLAY INSIDE SOLFLARE', 'OTHER OPTIONS', 'MetaMask', 'Backpack']],
  ['an Android phone', ANDROID, [...LINK, 'MetaMask', 'Backpack']],
  ['a browser made of a web view', WEB_VIEW, [...LINK, 'CONTINUE IN CHROME', 'MetaMask', 'Backpack']],
])('on %s the shortest way comes first', async (_, userAgent, ways) => {
  const page = await openWith({ userAgent, hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 } });
  await connect(page);
  await soon(() => page.locator('#wpick-busy').innerText()).toBe('');
  // Compared place by place: order and number of rows are fixed, while a row may hold more text
  // than is named here.
  expect(oneLine(await rows(page))).toEqual(ways.map((way) => expect.stringContaining(way)));
  // Makes sure that the page really saw this user agent, since the rows mean little otherwise.
  expect(await page.evaluate(() => navigator.userAgent)).toBe(userAgent);
});

test('a page opened by a wallet app asks for that wallet once', async () => {
  const page = await openWith({}, '/?wc=Phantom&seed=7#here');
  // The wallet's parameter is gone from the address while the seed and the hash stay, so a reload
  // would not ask again.
  expect(new URL(page.url())).toMatchObject({ search: '?seed=7', hash: '#here' });
  await page.evaluate((accounts) => void announce({ name: 'Phantom', accounts }), [{ address: SOLANA, chains: ['solana:mainnet'] }]);
  // Nothing was clicked: the wallet's arrival alone has to lead to the connection.
  await soon(() => address(page)).toBe(SOLANA);
});

test('a reload that finds its old wallet leaves the player the choice of another', async () => {
  const page = await openWith();
  const account = (address: string) => [{ address, chains: ['solana:mainnet'] }];
  // Stands for an earlier connection. The reload comes after it, so that the page starts with this
  // name already stored.
  await page.evaluate(() => sessionStorage.setItem('znk2_wallet_name', 'Old'));
  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // The new wallet's player takes a while to agree; the old one comes into the page meanwhile.
  await page.evaluate((accounts) => {
    announce({ name: 'New' });
    // The test plays the page's part and collects the registered wallets. They are the same
    // objects the page holds, so replacing a feature here changes what the page will call.
    const wallets: { name: string; features: { 'standard:connect': object } }[] = [];
    dispatchEvent(new CustomEvent('wallet-standard:app-ready', { detail: { register: (found: never) => wallets.push(found) } }));
    // Stays open until the test calls `agree`, like a player who has not yet decided.
    const agree = new Promise((resolve) => Object.assign(globalThis, { agree: () => resolve({ accounts }) }));
    wallets.find(({ name }) => name === 'New')!.features['standard:connect'] = { connect: () => agree };
  }, account(SOLANA));
  await connect(page);
  await page.locator('#wpick-list button', { hasText: 'New' }).click();
  await page.evaluate((accounts) => void (globalThis.fake = announce({ name: 'Old', accounts })), account(MINT));
  // Leaves the page time to reconnect to the old wallet by itself, which would be wrong while the
  // new one is being asked.
  await page.waitForTimeout(1500);
  await page.evaluate(() => (globalThis as unknown as { agree(): void }).agree());
  await soon(() => address(page)).toBe(SOLANA);
  // The old wallet was not asked at all, not even silently.
  expect(await page.evaluate(() => fake.asked)).toEqual([]);
});

test('whoever chooses a slow wallet again and again has its first answer', async () => {
  const page = await openWith();
  await page.evaluate((account) => {
    const waiting: (() => void)[] = [];
    // Looks up the first request only when called, since none exists yet at this point.
    Object.assign(globalThis, { answerFirst: () => waiting[0]!() });
    announce({ name: 'Slow' });
    const wallets: { name: string; features: { 'standard:connect': object } }[] = [];
    dispatchEvent(new CustomEvent('wallet-standard:app-ready', { detail: { register: (found: never) => wallets.push(found) } }));
    // Each request waits separately, and all but the first stay unanswered for good.
    const connect = () => new Promise((resolve) => waiting.push(() => resolve({ accounts: [{ address: account, chains: ['solana:mainnet'] }] })));
    wallets.find(({ name }) => name === 'Slow')!.features['standard:connect'] = { connect };
  }, SOLANA);
  // The wallet is chosen again while earlier requests are still open. A page that heeded only its
  // latest request would wait forever, as only the first is answered.
  for (let i = 0; i < 3; i++) {
    await connect(page);
    await page.locator('#wpick-list button', { hasText: 'Slow' }).click();
  }
  await page.evaluate(() => (globalThis as unknown as { answerFirst(): void }).answerFirst());
  await soon(() => address(page)).toBe(SOLANA);
});
