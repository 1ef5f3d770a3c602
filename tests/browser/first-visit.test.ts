// A new player's way from the title to a ranked race, with a wallet, a name and a car to be had on the way.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openPage } from './page.ts';
import { openSite } from './server.ts';

/** What the wallet says to the next question. */
const answer = (page: Page, word: 'approve' | 'refuse'): Promise<void> =>
  page.evaluate((given) => sessionStorage.setItem('test-wallet.answer', given), word);

/** The screen behind the dialog changes under the thumb, and while the wallet is asked: then it leaves the keyboard on the dialog's frame. */
const changeBehind = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const changeScreen = (): void => ['s-title', 's-garage'].forEach((id) => ZNK_GAME.show(id as 's-title'));
    addEventListener('pointerdown', changeScreen, { once: true, capture: true });
    const create = document.querySelector<HTMLButtonElement>('#pf .nova .main')!;
    const change = (): void => void (create.disabled && create.closest<HTMLElement>('[role="dialog"]')!.focus());
    new MutationObserver(change).observe(create, { attributeFilter: ['disabled'] });
  });

/** Presses a button, or writes into a field. */
type Hands = Record<'press' | 'write', (page: Page, at: string, text?: string) => Promise<void>>;

/** Enter, and Tab from one field to the next: the keyboard stands on what goes on already, or nobody finds it. */
const onIt = (page: Page, at: string): Promise<void> => page.locator(`${at}:focus`).waitFor({ timeout: 30_000 });
const keys: Hands = {
  async press(page, at) {
    await onIt(page, at);
    await page.keyboard.press('Enter');
  },
  async write(page, at, text = '') {
    await onIt(page, at);
    await page.keyboard.type(text);
    await page.keyboard.press('Tab');
  },
};
const thumbs: Hands = {
  press: (page, at) => page.locator(at).tap(),
  async write(page, at, text = '') {
    await page.locator(at).tap();
    await page.keyboard.type(text);
  },
};

const PHONE = { hasTouch: true, isMobile: true, viewport: { width: 844, height: 390 } };

test.each([
  ['keys', keys, {}],
  ['thumbs', thumbs, PHONE],
])('by %s alone, with a signature refused on the way', { timeout: 300_000 }, async (means, { press, write }, device) => {
  const page = await openPage((await openSite()).site, device);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await answer(page, 'approve');
  if (means === 'keys') {
    await page.keyboard.press('Enter');
    await page.locator('#modo .sel:focus').waitFor();
    await page.keyboard.press('2');
    await press(page, '.door[data-mode="arcade"]');
  } else {
    await press(page, '#hot-start');
    await press(page, '.door[data-mode="arcade"] button');
  }
  // The truth about what comes next.
  await page.locator('#wpick', { hasText: 'The signature moves no tokens' }).waitFor();
  await press(page, '#wpick-list button:has-text("Test Wallet")');

  await write(page, '#pf [name="nick"]', 'Newcomer');
  if (means === 'keys') await page.keyboard.press('Tab');
  await answer(page, 'refuse');
  const create = '#pf button:has-text("CREATE PROFILE")';
  await changeBehind(page);
  await press(page, create);
  await page.locator('#pf .aviso', { hasText: 'rejected' }).waitFor();
  await answer(page, 'approve');
  await press(page, create);
  await press(page, '#pf header button:has-text("BACK")');

  await press(page, '#b-to-stage');
  await press(page, '#veic button:has-text("CLAIM FREE VEHICLE")');
  await press(page, '#b-to-stake');
  await page.waitForFunction(() => ZNK_GAME.state.running && !ZNK_GAME.state.kind!.treino);
});

test('whoever can make no profile lets go of the wallet, and plays on; the server forgets the session, too', async () => {
  const page = await openPage((await openSite()).site);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await answer(page, 'approve');
  await page.route('**/api/perfil/criar', (route) => route.fulfill({ status: 500, body: '{}' }));
  // Whoever has no wallet yet reads where to make one, before any was chosen.
  await page.evaluate(() => ZNK_PERFIL!.abrir());
  await page.locator('#pf', { hasText: 'NO WALLET YET? CREATE ONE FREE' }).waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('c');
  await page.locator('#wpick-list button', { hasText: 'Test Wallet' }).click();
  const dialog = page.locator('#pf');
  await dialog.locator('[name="nick"]').fill('Newcomer');
  await dialog.getByText('CREATE PROFILE').click();
  await page.waitForFunction(() => ZNK_SESSAO!.tem());
  const session = await page.evaluate(() => ZNK_SESSAO!.token());
  await page.keyboard.press('Escape');
  await dialog.getByText('DISCONNECT').click();
  await dialog.waitFor({ state: 'detached' });
  const known = (): Promise<number> =>
    page.evaluate(async (token) => (await fetch('/api/wallet/session', { headers: { authorization: `Bearer ${token}` } })).status, session);
  await expect.poll(known).toBe(401);
  expect(await page.evaluate(() => sessionStorage.getItem('znk.sessao.v1'))).toBeNull();
  await page.keyboard.press('Enter');
  await page.locator('#modo .sel:focus').waitFor();
});
