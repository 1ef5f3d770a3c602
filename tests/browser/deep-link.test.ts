// A player on an Android phone, whose wallet is an app beside the browser.
import { address } from '@solana/kit';
import type { BrowserContext, BrowserContextOptions, Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { accountOf } from '../../protocol/transactions.ts';
import type { Api } from '../../server/api.ts';
import { openPage } from './page.ts';
import { bytesOf, PhantomApp, refusal, type Asked } from './phantom-app.ts';
import { openSite } from './server.ts';

const ANDROID = 'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/141.0.0.0 Mobile Safari/537.36';
const PHONE: BrowserContextOptions = { userAgent: ANDROID, viewport: { width: 844, height: 390 }, hasTouch: true };
/**
 * Amounts are in the token's smallest units, with six decimals: the entry that the page calls 10k
 * is 10_000 × 1_000_000.
 */
const PURSE = 5_000_000_000_000n;
const PRICE = 750_000_000n;
const ENTRY = 10_000_000_000n;

/**
 * What one test works with. The app opens its answers in the browser that holds the game's tab, so
 * both tabs see the same localStorage.
 */
interface Phone {
  api: Api;
  page: Page;
  app: PhantomApp;
  /** The phone's own browser. */
  browser: BrowserContext;
}

async function openPhone(): Promise<Phone> {
  const { api, site } = await openSite();
  const app = await PhantomApp.install();
  // The 0 in the request is not the number of tokens given: the tests find PURSE in the player's
  // account afterwards.
  await api.game.chain!.answer({ method: 'requestAirdrop', params: [app.signer.address, 0] });
  const page = await openPage('about:blank', PHONE);
  // The app is put in place while the page is still blank, so it is there before the game's first
  // script runs.
  app.serve(page);
  await page.goto(site);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  return { api, page, app, browser: page.context() };
}

/** The machine may be busy. */
const soon = <T>(look: () => T) => expect.poll(look, { timeout: 60_000 });
/**
 * Null as long as no wallet is connected.
 */
const connected = (page: Page): Promise<string | null> => page.evaluate(() => ZNK_GAME.wallet.address);
const toasts = (page: Page): Promise<string[]> => page.locator('.ui-toast').allInnerTexts();

/**
 * Throws away everything the page holds in memory, while sessionStorage and localStorage stay. The
 * wait is needed because the helpers read ZNK_GAME straight away.
 */
async function reload(page: Page): Promise<void> {
  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_GAME);
}

/**
 * The clicks are dispatched at the elements themselves, so nothing lying over a button can catch
 * them.
 */
async function tapConnect(page: Page): Promise<void> {
  await page.locator('#b-connect').dispatchEvent('click');
  await page.locator('#wpick-list button', { hasText: 'CONNECT WITH PHANTOM' }).dispatchEvent('click');
}

/** The request as the app gets it. Where the tap is long over, the player opens the app by the notice. */
async function sent({ page, app }: Phone, method: string): Promise<Asked> {
  await page.locator('#pdl').waitFor();
  // isVisible looks once and doesn't wait, so the notice has to be there first. Without the button
  // there is nothing to press, and the request is simply awaited in the app.
  const open = page.getByRole('button', { name: 'OPEN PHANTOM', exact: true });
  if (await open.isVisible()) await open.dispatchEvent('click');
  return app.next(method);
}

/** The player approves in the app, and has the game's tab before them again. */
async function approve({ page, app, browser }: Phone, asked: Asked, reply?: URLSearchParams): Promise<void> {
  // An approval is made up only when no reply is given. The answer's tab must close by itself
  // here, so an answer whose tab stays open has to go through app.answer instead.
  const tab = await app.answer(asked, reply ?? (await app.yes(asked)), browser);
  // It closes itself.
  await soon(() => tab.isClosed()).toBe(true);
  await page.bringToFront();
}

/**
 * Goes all the way from the tap to a connected wallet. The wallet must not be connected yet, as
 * the way in is the connect button.
 */
async function connect(phone: Phone): Promise<void> {
  await tapConnect(phone.page);
  await approve(phone, await sent(phone, 'connect'));
  await soon(() => connected(phone.page)).toBe(phone.app.signer.address);
}

/**
 * Reads the balance from the chain, not from the page, so a test sees what was really paid. The
 * amount comes as a string of smallest units and becomes a bigint without rounding.
 */
async function purseOf({ api, app }: Phone): Promise<bigint> {
  const { rpc, token } = api.game.chain!;
  const account = await accountOf(address(app.signer.address), token);
  return BigInt((await rpc.getTokenAccountBalance(account).send()).value.amount);
}

async function createProfile(page: Page): Promise<void> {
  await page.locator('#pf [name=nick]').waitFor();
  // In one go: the form is painted again when the server has told of the profile.
  await page.evaluate(() => {
    const nick = document.querySelector<HTMLInputElement>('#pf [name=nick]')!;
    nick.value = 'Phoned';
    // requestSubmit fires the form's submit event, as a press of the button does; submit() would
    // pass the page's handler by.
    nick.form!.requestSubmit();
  });
}

async function buyEngine(page: Page): Promise<void> {
  await page.waitForFunction(() => globalThis.ZNK_GARAGEM_VIEW);
  await page.evaluate(() => {
    ZNK_GAME.buildShop();
    ZNK_GAME.show('s-shop');
  });
  // A second press would take the level back.
  const chosen = await page.evaluate(() => ZNK_GAME.state.upgEscolha?.engine);
  if (chosen !== 3) await page.getByLabel('ENGINE 3').dispatchEvent('click');
  await page.locator('nav button', { hasText: 'CONFIRM BUILD' }).dispatchEvent('click');
  await page.locator('button', { hasText: 'CONFIRM & BURN' }).dispatchEvent('click');
}

/**
 * Sets the table's state by hand, with stakes and live payment on. A reload wipes it, so it is set
 * again at each press.
 */
async function raceForAnEntry(page: Page): Promise<void> {
  await page.evaluate(() => {
    globalThis.ZNK_MESA_ESTADO = { apostaLigada: true, pagamentoAoVivo: true };
    ZNK_GAME.state.mode = 'duel';
    document.getElementById('b-race')!.click();
  });
  // The order counts: first the stake, which stays at the base that ENTRY stands for, then the way
  // to the track.
  for (const choice of ['STAY AT BASE 10k', 'TO THE TRACK']) await page.locator('#bid button', { hasText: choice }).dispatchEvent('click');
}

test('a player connects, signs in, burns and pays, though the phone loads the game anew each time', async () => {
  const phone = await openPhone();
  const { page, app } = phone;
  await tapConnect(page);
  const asked = await sent(phone, 'connect');
  // The page that asked is gone before the answer comes, so the new page has to finish the
  // connection from what was stored.
  await reload(page);
  await approve(phone, asked);
  await soon(() => connected(page)).toBe(app.signer.address);
  // What opens boxes stays in the tab.
  const { own, shared } = await page.evaluate(() => ({ own: JSON.stringify(sessionStorage), shared: JSON.stringify(localStorage) }));
  // Parsed twice: the outer text holds the whole storage, and each value in it is a string that is
  // JSON again.
  const { sec } = JSON.parse(JSON.parse(own)['znk.pdl.v1']) as { sec: string };
  expect(shared).not.toContain(sec);

  // What was to be signed is lost with the page: its answer comes to nobody, and the next press works at once.
  const steps: [press: (page: Page) => Promise<void>, method: string, done: () => Promise<unknown>, costs: bigint][] = [
    [createProfile, 'signMessage', () => page.locator('#pf', { hasText: 'Profile created.' }).waitFor(), 0n],
    [buyEngine, 'signTransaction', () => page.waitForFunction(() => globalThis.ZNK_GARAGEM?.['muzzo']?.engine === 3), PRICE],
    [raceForAnEntry, 'signTransaction', () => page.waitForFunction(() => ZNK_GAME.state.running), ENTRY],
  ];
  // The purse expected on the chain: 5_000_000_000_000 stays so after the profile, falls to
  // 4_999_250_000_000 with the engine and to 4_989_250_000_000 with the entry.
  let purse = PURSE;
  for (const [press, method, done, costs] of steps) {
    await press(page);
    const lost = await sent(phone, method);
    await reload(page);
    // The wallet is back after the reload without another connect request.
    await soon(() => connected(page)).toBe(app.signer.address);
    await approve(phone, lost);
    await press(page);
    const again = await sent(phone, method);
    // Read after the lost request was approved and before the second one is: the balance has not
    // moved, so the lost approval cost nothing.
    expect(await purseOf(phone)).toBe(purse);
    await approve(phone, again);
    // The page must have seen the result before the chain is read, or the balance might still be
    // the old one.
    await done();
    purse -= costs;
    expect(await purseOf(phone)).toBe(purse);
  }
});

// The two cases stand on either side of the age limit: after 14 minutes the answer still counts,
// after 16 it doesn't.
test.each([[14, true], [16, false]])('a connect that began %i minutes ago is finished: %s', async (minutes, finished) => {
  const phone = await openPhone();
  const { page, app, browser } = phone;
  // The clock belongs to the whole browser context, so the answer's tab lives in the same shifted
  // time as the game. The reload after it starts the game on this clock.
  await browser.clock.install({ time: Date.now() });
  await reload(page);
  await tapConnect(page);
  const asked = await sent(phone, 'connect');
  // The phone needs its memory for the app.
  const game = page.url();
  await page.goto('about:blank');
  await browser.clock.fastForward(minutes * 60_000);
  await approve(phone, asked);
  await page.goto(game);
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  if (finished) return soon(() => connected(page)).toBe(app.signer.address);
  // Five more seconds give the page its chance to take up the old answer; a null read straight
  // after loading would prove little.
  await browser.clock.runFor(5000);
  expect(await connected(page)).toBeNull();
  // The old request is cleared away too, and a fresh connect goes through.
  expect(await page.evaluate(() => localStorage.getItem('znk.pdl.pend'))).toBeNull();
  return connect(phone);
});

/** Has the wallet sign a text, as the game does to sign in. Resolves to the signature, or to what the player reads. */
const signs = (page: Page): Promise<string> =>
  page.evaluate(() => ZNK_PHANTOM_DL!.adaptador().signMessage!('Who are you?').catch((error: Error) => error.message));

test('whatever Phantom answers, the player reads what happened, and the next press works', async () => {
  const phone = await openPhone();
  const { page, app } = phone;
  // A second app with keys of its own, whose boxes the game can't open with what it agreed with
  // the first.
  const stranger = await PhantomApp.install();
  // The game's public key as it stands in the request; a reply has to be sealed for it.
  const boxFor = (asked: Asked): Uint8Array => bytesOf(asked.fields.get('dapp_encryption_public_key')!);

  await tapConnect(page);
  const refused = await sent(phone, 'connect');
  await approve(phone, refused, refusal('4001', 'User rejected the request.'));
  await soon(() => toasts(page)).toEqual(['Cancelled in Phantom.']);
  // The same request is answered a second time, now with a yes. Its tab stays open to say so,
  // which is why approve isn't used and the test closes it.
  const late = await app.answer(refused, await app.yes(refused), phone.browser);
  await late.getByText('Nothing was approved. Go back to the game.').waitFor();
  await late.close();
  await page.bringToFront();
  await connect(phone);

  const session = (): Promise<string> => page.evaluate(() => sessionStorage.getItem('znk.pdl.v1')!);
  const first = await session();
  // Answers that fail one signature but leave the session as it was. Code 4001 has fixed words;
  // for -32603 Phantom's own message is shown, or the bare code when there is none. An empty box
  // opens but lacks a signature, while the stranger's box doesn't open.
  const kept: [reply: (asked: Asked) => URLSearchParams, words: string][] = [
    [() => refusal('4001'), 'Cancelled in Phantom.'],
    [() => refusal('-32603', 'Something is odd.'), 'Something is odd.'],
    [() => refusal('-32603'), 'Phantom error -32603'],
    [() => new URLSearchParams({ data: '111' }), 'Phantom sent an incomplete answer. Try again.'],
    [(asked) => app.sealed({}, boxFor(asked)), 'Phantom sent an incomplete answer. Try again.'],
    [(asked) => stranger.sealed({ signature: 'forged' }, boxFor(asked)), 'Phantom sent an answer that does not match. Connect again.'],
  ];
  for (const [reply, words] of kept) {
    // Not awaited yet: the promise settles only after the app has answered, further down.
    const signed = signs(page);
    const asked = await sent(phone, 'signMessage');
    await approve(phone, asked, reply(asked));
    expect(await signed).toBe(words);
    expect(await session()).toBe(first);
  }

  // Phantom has made a new session: it is taken, and the player asked once more.
  const renewed = signs(page);
  const asked = await sent(phone, 'signMessage');
  app.renew();
  await approve(phone, asked, app.sealed({ public_key: app.signer.address, session: app.session }, boxFor(asked), true));
  // One call of signs leads to two requests here, the second under the new session, and resolves
  // with the second answer.
  const again = await sent(phone, 'signMessage');
  await approve(phone, again);
  expect(await renewed).toMatch(/^\w{86,88}$/);
  expect(await session()).not.toBe(first);

  // Whoever is not known any more connects anew.
  const gone: [reply: (asked: Asked) => URLSearchParams, words: string][] = [
    [(asked) => stranger.sealed({ public_key: stranger.signer.address, session: 'new' }, boxFor(asked), true), 'The Phantom account changed. Tap CONNECT WALLET again.'],
    [() => refusal('4100'), 'Phantom disconnected this site. Tap CONNECT WALLET again.'],
  ];
  // These answers end the connection, so each round has to connect again before the next one can
  // sign.
  for (const [reply, words] of gone) {
    const signed = signs(page);
    const last = await sent(phone, 'signMessage');
    await approve(phone, last, reply(last));
    expect(await signed).toBe(words);
    expect(await connected(page)).toBeNull();
    expect(await toasts(page)).toContain('Wallet disconnected. Tap CONNECT WALLET.');
    await connect(phone);
  }
});

test('an answer that never comes is given up after ten minutes, a newer request sooner', async () => {
  const phone = await openPhone();
  const { page, browser } = phone;
  await browser.clock.install({ time: Date.now() });
  await reload(page);
  await connect(phone);
  // The second signature is asked for once the first request has reached the app. The newer one
  // then ends the older, which reads as a cancellation.
  const [older, newer] = [signs(page), sent(phone, 'signMessage').then(() => signs(page))];
  expect(await older).toBe('Cancelled in Phantom.');
  await sent(phone, 'signMessage');
  // After 9 minutes the notice still stands; 1.1 more make 10.1, just past the limit of ten.
  await browser.clock.runFor(9 * 60_000);
  expect(await page.locator('#pdl').isVisible()).toBe(true);
  await browser.clock.runFor(1.1 * 60_000);
  expect(await newer).toBe('Phantom did not answer in time. Try again.');
  expect(await page.locator('#pdl').isVisible()).toBe(false);
  // Nothing of the expired request is left in either storage.
  expect(await page.evaluate(() => [sessionStorage.getItem('znk.pdl.pend'), localStorage.getItem('znk.pdl.pend')])).toEqual([null, null]);
  const signed = signs(page);
  await approve(phone, await sent(phone, 'signMessage'));
  expect(await signed).toMatch(/^\w{86,88}$/);
});

test('a transaction that Phantom has changed, or brings too late, is not paid, and the next one is', async () => {
  const phone = await openPhone();
  const { page, app } = phone;
  await connect(phone);
  await createProfile(page);
  await approve(phone, await sent(phone, 'signMessage'));
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();

  await buyEngine(page);
  // The app signs two burns and the memo where the game had asked for one burn and the memo.
  app.instead = ([burn, memo]) => [burn!, burn!, memo!];
  await approve(phone, await sent(phone, 'signTransaction'));
  await soon(() => toasts(page)).toContain('Phantom signed something else; nothing was sent');
  app.instead = null;

  await buyEngine(page);
  const late = await sent(phone, 'signTransaction');
  // The real function is kept aside, or the mock would call itself without end. It moves the clock
  // of the test's own process by 70 seconds; the page's clock is untouched.
  const now = Date.now;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 70_000);
  // Put back when the test ends, even if it fails. Until then the shift stays, so the last
  // purchase is asked for and answered under the same shifted clock.
  onTestFinished(() => void vi.restoreAllMocks());
  await approve(phone, late);
  await soon(() => toasts(page)).toContain('Phantom did not answer in time. Try again.');
  // Neither the changed nor the late transaction has taken anything.
  expect(await purseOf(phone)).toBe(PURSE);

  await buyEngine(page);
  await approve(phone, await sent(phone, 'signTransaction'));
  await page.waitForFunction(() => globalThis.ZNK_GARAGEM?.['muzzo']?.engine === 3);
  expect(await purseOf(phone)).toBe(PURSE - PRICE);
});

const LANGUAGES: [locale: string, approved: string, stays: string, elsewhere: string, refused: string][] = [
  ['en-GB', 'Approved ✓', 'Open your browser tabs and go back to the game tab.', 'BACK TO SAMSUNG INTERNET', 'Nothing was approved. Go back to the game.'],
  ['pt-BR', 'Aprovado ✓', 'Abra as abas do navegador e volte para a aba do jogo.', 'VOLTAR PARA O SAMSUNG INTERNET', 'Nada foi aprovado. Volte para o jogo.'],
  ['es-MX', 'Aprobado ✓', 'Abre las pestañas del navegador y vuelve a la del juego.', 'VOLVER A SAMSUNG INTERNET', 'No se aprobó nada. Vuelve al juego.'],
  ['ru-RU', 'Подтверждено ✓', 'Откройте вкладки браузера и вернитесь на вкладку игры.', 'НАЗАД В SAMSUNG INTERNET', 'Ничего не подтверждено. Вернитесь в игру.'],
  ['zh-CN', '已批准 ✓', '请打开浏览器标签页，回到游戏标签页。', '返回 SAMSUNG INTERNET', '没有批准任何内容。请回到游戏。'],
  ['ko-KR', '승인됨 ✓', '브라우저 탭을 열어 게임 탭으로 돌아가세요.', 'SAMSUNG INTERNET(으)로 돌아가기', '승인된 것이 없습니다. 게임으로 돌아가세요.'],
];
/**
 * 22 characters long. Cut to 15, as one case below does, it gets the same page as no id at all.
 */
const ID = '7xKXtg2CW87d97TXJSDpbD';

test.each(LANGUAGES)('the return page in %s says where the game is', async (locale, approved, stays, elsewhere, refused) => {
  const page = await openPage('about:blank', { ...PHONE, viewport: { width: 390, height: 780 }, locale });
  await page.clock.install();
  const read = async (address: string): Promise<string[]> => {
    await page.goto(address);
    return (await page.locator('body').innerText()).split(/\n+/).filter(Boolean);
  };
  expect(await read(`/volta/${ID}?data=1`)).toEqual([approved, expect.any(String)]);
  // The page has replaced its own address, so neither the id nor the answer remains in it.
  expect(new URL(page.url()).pathname + new URL(page.url()).search).toBe('/volta/ok');
  expect(await read('/volta/ok')).toEqual([approved, stays]);
  expect(await read(`/volta/${ID.slice(0, 15)}?data=1`)).toEqual([approved, stays]);
  // A refusal shows no tick and has its own second line.
  expect(await read(`/volta/${ID}/x?errorCode=4001`)).toEqual([expect.not.stringContaining('✓'), refused]);
  expect(await read(`/volta/${ID}/s?data=1&dv=1`)).toEqual([approved, expect.stringContaining('Samsung Internet'), elsewhere]);
  const way = await page.locator('#b').getAttribute('href');
  // An intent link names the Android app that is to open the address. The real scheme stands after
  // the hash, since intent has taken its place in front.
  expect(way).toBe(`intent://${new URL(page.url()).host}/volta/${ID}/s?data=1&dv=1#Intent;scheme=http;package=com.sec.android.app.sbrowser;end`);
  // The game waits here, but this tab can't be closed: it has a history.
  await page.evaluate((id) => localStorage.setItem('znk.pdl.pend', JSON.stringify({ id })), ID);
  await read(`/volta/${ID}?data=2`);
  // Lets the page give up on closing itself; then it tells the player where to go.
  await page.clock.runFor(1600);
  await page.locator('#m', { hasText: stays }).waitFor();
  // The answer lies in localStorage under the request's id, where the waiting game can find it.
  expect(await page.evaluate((id) => JSON.parse(localStorage.getItem(`znk.pdl.resp.${id}`)!), ID)).toMatchObject({ q: 'data=2' });
});

test('an answer that opens in another browser reaches the game by the server', async () => {
  const phone = await openPhone();
  const { page, app } = phone;
  // The page now passes for Google Chrome, and the way back carries a c after the id.
  await page.evaluate(() => Object.defineProperty(navigator, 'userAgentData', { value: { brands: [{ brand: 'Google Chrome' }] } }));
  await tapConnect(page);
  const asked = await sent(phone, 'connect');
  const other = await openPage('about:blank', PHONE);
  // Listened for before the page is opened, because the jump may come at once. For the same reason
  // goto waits no longer than the commit.
  const bounced = other.waitForRequest(/^intent:/);
  await other.goto(`${asked.fields.get('redirect_link')}?${await app.yes(asked)}`, { waitUntil: 'commit' });
  expect((await bounced).url()).toMatch(/\/volta\/\w+\/c\?.*&dv=1$/);
  // No tab of the phone's own browser ever had this answer, and still the game connects.
  await soon(() => connected(page)).toBe(app.signer.address);
});
