// The game in the desktop app, whose wallet lives in the system's browser.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { DesktopWalletStatus } from '../../wallet/desktop/bridge.ts';
import { openPage } from './page.ts';

/**
 * The panel shortens it to its first and last four characters, 7xKX…gAsU.
 */
const WALLET = '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU';
const balance = { uiAmountString: '12450382.73', slot: 312_450_998, updatedAt: 1_798_000_000_000 };

/** The app's end of the bridge: it notes what it is asked for, and tells what the test says. */
interface Shell {
  asked: string[];
  tell(status: unknown): void;
  /** The answer to the next action. */
  next: unknown;
}
/**
 * Declared with var, since let or const would not make it a property of globalThis.
 */
declare global {
  var shell: Shell;
}

async function openApp(): Promise<Page> {
  const page = await openPage('about:blank', { viewport: { width: 1280, height: 720 } });
  await page.addInitScript(() => {
    const listeners: ((status: never) => void)[] = [];
    // Takes any status, also a malformed one, and hands it to every listener as if the app had
    // sent it.
    const shell: Shell = { asked: [], next: null, tell: (status) => listeners.forEach((listener) => listener(status as never)) };
    // Each action is noted before it can fail, so a test sees the attempt even when the app is
    // busy. As next starts out null, the getStatus at the game's start fails.
    const answer = (action: string) => async () => {
      shell.asked.push(action);
      if (!shell.next) throw new Error('the app is busy');
      // The answer isn't used up: later actions get the same one until a test sets another.
      return shell.next as DesktopWalletStatus;
    };
    globalThis.shell = shell;
    globalThis.zinkoWallet = {
      onStatus: (listener) => void listeners.push(listener),
      getStatus: answer('getStatus'),
      connect: answer('connect'),
      cancel: answer('cancel'),
      refresh: answer('refresh'),
      disconnect: answer('disconnect'),
      setPanelVisible: (visible) => void shell.asked.push(visible ? 'shown' : 'hidden'),
    };
  });
  await page.goto('/');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  // A wallet without a profile would be asked for one.
  await page.addStyleTag({ content: '#pf { display: none !important; }' });
  return page;
}

const tell = (page: Page, status: unknown): Promise<void> => page.evaluate((now) => shell.tell(now), status);
/**
 * The panel's text as a list of lines without the empty ones. The footer is left out.
 */
const shown = async (page: Page): Promise<string[]> =>
  (await page.locator('#dw .ui-dialog > :not(footer)').allInnerTexts()).join('\n').split(/\n+/).filter(Boolean);

test('the panel tells how the wallet stands', async () => {
  const page = await openApp();
  await tell(page, { state: 'CONNECTED', wallet: WALLET, balance });
  // The panel isn't in the document before it is opened, yet it already knows the address and the
  // balance.
  expect(await page.evaluate(() => [document.getElementById('dw'), ZNK_WALLET_PANEL!.address(), ZNK_WALLET_PANEL!.balanceText()])).toEqual([
    null, WALLET, '12,450,382.73',
  ]);
  // What follows the app comes late.
  await expect.poll(() => page.locator('#wbal').textContent()).toBe('12,450,382.73');
  await page.evaluate(() => ZNK_WALLET_PANEL!.open());

  const NOTE = [expect.stringContaining('it moves no tokens')];
  // The time of the update is matched by its first digit alone, as the rest depends on the clock's
  // format.
  const AT = expect.stringMatching(/^Solana mainnet · slot 312450998 · updated \d/);
  // Each status with the lines expected between the title and the closing note. A missing balance
  // reads as …, markup in a message is shown as plain text, and a state the panel doesn't know
  // appears under its own name.
  const cases: [DesktopWalletStatus, unknown[]][] = [
    [{ state: 'CONNECTED', wallet: WALLET, balance }, ['WALLET CONNECTED', '7xKX…gAsU', '$MUZZO BALANCE', '12,450,382.73 $MUZZO', AT, 'REFRESH', 'DISCONNECT']],
    [
      { state: 'CONNECTED', wallet: WALLET, balance, balanceError: { message: 'no answer' } },
      ['WALLET CONNECTED', '7xKX…gAsU', '$MUZZO BALANCE', '12,450,382.73 $MUZZO', AT, 'Balance not updated: no answer', 'REFRESH', 'DISCONNECT'],
    ],
    [{ state: 'RPC_LOADING', wallet: WALLET }, ['UPDATING BALANCE', '7xKX…gAsU', '$MUZZO BALANCE', '…', 'REFRESH', 'DISCONNECT']],
    [{ state: 'ERROR', wallet: WALLET, error: { message: 'no way' } }, ['ERROR', '7xKX…gAsU', 'no way', 'CONNECT WALLET', 'REFRESH', 'DISCONNECT']],
    [{ state: 'ERROR' }, ['ERROR', 'CONNECT WALLET']],
    [{ state: 'DISCONNECTED', error: { message: '<b>gone</b>' } }, ['NOT CONNECTED', '<b>gone</b>', 'CONNECT WALLET']],
    [{ state: 'VERIFYING', wallet: WALLET }, ['VERIFYING', '7xKX…gAsU', 'Signature received. Confirming with the Zinko server…']],
    [{ state: 'BRAND_NEW', devMode: true }, ['DEVELOPMENT MODE — NOT MAINNET PRODUCTION', 'BRAND_NEW', 'CONNECT WALLET']],
  ];
  for (const [status, texts] of cases) {
    await tell(page, status);
    const [first, ...rest] = texts;
    // In development mode the first text is a banner that stands above the title: ×, the banner,
    // WALLET, BRAND_NEW, CONNECT WALLET, the note.
    const expected = status.devMode ? ['×', first, 'WALLET', ...rest, ...NOTE] : ['×', 'WALLET', ...texts, ...NOTE];
    expect(await shown(page)).toEqual(expected);
  }
  // Neither of these is a status the panel can use. It keeps the last good one, BRAND_NEW, which
  // had no wallet.
  await tell(page, { state: 7 });
  await tell(page, null);
  expect(await page.evaluate(() => [ZNK_WALLET_PANEL!.status()!.state, ZNK_WALLET_PANEL!.address()])).toEqual(['BRAND_NEW', null]);
});

test('no key gets past the open panel, and its buttons ask the app', async () => {
  const page = await openApp();
  // Reads the list and empties it, so each look shows what was asked since the one before.
  const asked = (): Promise<string[]> => page.evaluate(() => shell.asked.splice(0));
  await tell(page, { state: 'DISCONNECTED' });
  expect(await asked()).toEqual(['getStatus']);
  await page.locator('#b-connect').dispatchEvent('click');
  await page.locator('#dw button', { hasText: 'CONNECT WALLET' }).waitFor();
  expect(await asked()).toEqual(['shown']);

  // The button has the keyboard: Enter presses it and goes no further, also when the button is gone.
  await page.evaluate(() => void (shell.next = { state: 'CONNECTING' }));
  await page.keyboard.press('Enter');
  await page.locator('#dw', { hasText: 'Contacting the Zinko wallet service…' }).waitFor();
  expect(await asked()).toEqual(['connect']);
  await tell(page, { state: 'WAITING_FOR_PHANTOM', authDomain: 'sign.example' });
  expect(await page.locator('#dw .note').innerText()).toContain('opens your browser at sign.example.');
  // The app is busy again, so the next connect fails; it is noted all the same, and the panel
  // stays open.
  await page.evaluate(() => void (shell.next = null));
  await page.locator('#dw button', { hasText: 'OPEN BROWSER AGAIN' }).click();
  expect(await asked()).toEqual(['connect']);
  // Keys that might steer the game or change its mode behind the panel: the title screen must stay
  // as it is.
  for (const key of ['ArrowRight', 'w', 'f', ' ']) await page.keyboard.press(key);
  expect(await page.evaluate(() => [ZNK_GAME.state.screen, document.getElementById('modo')?.className ?? ''])).toEqual(['s-title', '']);
  expect(await page.evaluate(() => ZNK_WALLET_PANEL!.isOpen())).toBe(true);
  expect(await asked()).toEqual(['connect']); // the blank pressed it again

  // An Enter more, right after signing in, lets go of nothing.
  for (const state of ['RPC_LOADING', 'CONNECTED']) {
    await tell(page, { state, wallet: WALLET, balance });
    await page.keyboard.press('Enter');
  }
  // Had Enter reached a button that asks the app, such as DISCONNECT, its action would be in the
  // list.
  expect(await asked()).toEqual([]);
  await tell(page, { state: 'DISCONNECTED' });

  await page.keyboard.press('Escape');
  // Escape closes the panel and goes no further: the game is still on its title.
  expect(await page.evaluate(() => [ZNK_WALLET_PANEL!.isOpen(), ZNK_GAME.state.screen])).toEqual([false, 's-title']);
  expect(await asked()).toEqual(['hidden']);
  await page.evaluate(async () => {
    ZNK_I18N!.definir('pt');
    ZNK_WALLET_PANEL!.refresh(); // not connected: the app is left alone
  });
  // The Portuguese words may come later than the call that chose the language.
  await page.waitForFunction(() => ZNK_I18N!.t('WALLET') === 'CARTEIRA');
  await page.evaluate(() => ZNK_WALLET_PANEL!.open());
  expect(await shown(page)).toContain('CARTEIRA');
  // The refresh from before isn't in the list; opening the panel is all the app heard of.
  expect(await asked()).toEqual(['shown']);
});

test('balances keep every digit', async () => {
  const page = await openApp();
  // Decimals are cut after two places, not rounded: 0.999 gives 0.99, and 5.009 gives 5 because
  // both digits left are zeros. The long number has more digits than a double can hold. Whatever
  // isn't a plain amount becomes a dash.
  const cases = {
    '12450382.73': '12,450,382.73', '1000': '1,000', '5.009': '5', '0.999': '0.99', '5.1': '5.1', '12.50': '12.50', '0.00': '0',
    '123456789012345678901.5': '123,456,789,012,345,678,901.5', '-5': '—', '1e9': '—', '': '—', '5.': '—',
  };
  // Keys and values come in the same order, even though JavaScript puts the integer-like key 1000
  // first in both.
  const read = await page.evaluate((texts) => texts.map((text) => ZNK_WALLET_PANEL!.fmtAmount(text)), Object.keys(cases));
  expect(read).toEqual(Object.values(cases));
});
