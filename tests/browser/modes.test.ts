// The three ways to race: what is open, what a press does, and how the doors fit into every window.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ModeChoice } from '../../race/neighbours.ts';
import { hostWith, openPage } from './page.ts';

declare global {
  /** Answers of the picker. */
  var answers: ModeChoice[];
}

type Options = Parameters<typeof openPage>[1];
const TOUCH = { hasTouch: true, isMobile: true };

/** Opens the picker by hand, whatever page this is. */
async function openPicker(page: Page): Promise<void> {
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  await page.evaluate(() => {
    globalThis.answers = [];
    ZNK_MODO!.abrir((choice) => answers.push(choice));
  });
  await page.locator('#modo .door.sel:focus').waitFor();
  await page.locator('.ui-calm').waitFor({ state: 'detached' });
}

/** The title of a page on which a wallet can be had, but nobody answers. */
async function openTitle(options?: Options): Promise<Page> {
  const nobody = 'http://localhost:1';
  const page = await openPage('about:blank', { reducedMotion: 'reduce', ...options });
  await page.goto(await hostWith({ server: nobody, rpc: nobody, mint: 'mint', treasury: 'treasury' }));
  await page.waitForFunction(() => globalThis.ZNK_SIGNUP?.estado().carregado);
  return page;
}

const chosen = (page: Page): Promise<string | undefined> => page.evaluate(() => document.getElementById('modo')!.dataset['sel']);
const said = (page: Page, mode: ModeChoice): Promise<string[]> => page.locator(`[data-mode=${mode}] .estado > *`).allInnerTexts();

test('the doors stand side by side where there is room, and lie in a row that scrolls elsewhere', async () => {
  const page = await openPage('/', { viewport: { width: 1280, height: 720 }, reducedMotion: 'reduce' });
  await openPicker(page);
  const classes = (one: Page): Promise<string> =>
    one.evaluate(() => ['carrossel', 'medio', 'baixo', 'mini'].filter((name) => document.getElementById('modo')!.classList.contains(name)).join(' '));
  for (const [width, height, expected] of [[1280, 720, ''], [900, 720, 'carrossel medio'], [600, 720, 'carrossel'], [1800, 1440, 'carrossel medio']] as const) {
    await page.setViewportSize({ width, height });
    await expect.poll(() => classes(page), { message: `${width}×${height}` }).toBe(expected);
  }
  for (const [width, height, upright, expected] of [[844, 390, false, 'baixo mini'], [390, 844, false, 'baixo mini'], [390, 844, true, 'carrossel']] as const) {
    const phone = await openPage('about:blank', { viewport: { width, height }, ...TOUCH, reducedMotion: 'reduce' });
    if (upright) await phone.addInitScript(() => localStorage.setItem('znk2_app_deitado', '0'));
    await phone.goto('/');
    await openPicker(phone);
    expect([width, upright, await classes(phone)]).toEqual([width, upright, expected]);
    // Every door's button can be pressed, whatever stands above it.
    const cut = await phone.evaluate(() =>
      [...document.querySelectorAll<HTMLElement>('#modo .texto')].filter((column) => column.querySelector('button')!.offsetTop + 30 > column.clientHeight).length);
    expect(cut).toBe(0);
    await phone.close();
  }
});

test('a closed door says what is missing, and the fee is the one that all tables take', async () => {
  const page = await openTitle();
  await openPicker(page);
  const told = (apostaLigada: boolean, pagamentoAoVivo: boolean, wallet: string | null, fees: number[]): Promise<void> =>
    page.evaluate((given) => {
      ZNK_GAME.wallet.address = given.wallet;
      globalThis.ZNK_MESA_ESTADO = given.apostaLigada === null ? undefined : given;
      globalThis.ZNK_MESA_INFO = given.fees.map((taxaPct) => ({ modo: 'duel', taxaPct }));
      ZNK_MODO!.abrir((choice) => answers.push(choice));
    }, { apostaLigada, pagamentoAoVivo, wallet, fees });

  await page.evaluate(() => {
    ZNK_GAME.wallet.address = 'wallet';
    ZNK_MODO!.abrir();
  });
  expect(await said(page, 'real')).toEqual(['COMING SOON', 'Betting is not switched on yet on the server', 'The prize-paying server is not live yet']);
  await told(true, false, null, [3, 5]);
  expect(await said(page, 'real')).toEqual(['COMING SOON', 'The prize-paying server is not live yet', 'Wallet not connected']);
  expect(await page.locator('[data-mode=real] .headline > b').innerText()).toBe('5% FEE');
  await told(true, true, null, [3, 3]);
  expect(await said(page, 'real')).toEqual(['WALLET REQUIRED', 'Connect your wallet to race for $MUZZO.']);
  expect(await page.locator('[data-mode=real] .headline > b').innerText()).toBe('3% FEE');
  await told(true, true, 'wallet', []);
  expect(await page.locator('[data-mode=real] .texto > button').innerText()).toBe('ENTER THE WAGER');
});

test('whoever connects for a mode gets into it, unless another one was looked at meanwhile', async () => {
  const page = await openPage('/', { reducedMotion: 'reduce' });
  await openPicker(page);
  const connect = (address: string | null): Promise<unknown> => page.evaluate((given) => (ZNK_GAME.wallet.address = given), address);
  await page.locator('[data-mode=arcade] .texto > button').click();
  await page.keyboard.press('1');
  await connect('wallet');
  await page.locator('[data-mode=arcade][data-estado=ok]').waitFor();
  await page.keyboard.press('2');
  await page.waitForTimeout(700);
  expect(await page.evaluate(() => answers)).toEqual([]);

  await connect(null);
  await page.locator('[data-mode=arcade][data-estado=carteira]').waitFor();
  await page.keyboard.press('Enter');
  await connect('wallet');
  await page.waitForFunction(() => answers.length > 0);
  expect(await page.evaluate(() => [answers, document.querySelector('#modo.on')])).toEqual([['arcade'], null]);
});

test('by keys: one press does one thing, and none reaches the title beneath', async () => {
  const page = await openTitle();
  const screen = (): Promise<string> => page.evaluate(() => ZNK_GAME.state.screen);
  for (let i = 0; i < 5; i++) await page.keyboard.down('Enter');
  await page.locator('#modo .door.sel:focus').waitFor();
  // As it is read aloud.
  await page.getByRole('group', { name: 'ARCADE RANKED', exact: true }).waitFor();
  for (let i = 0; i < 5; i++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  expect([await chosen(page), await screen()]).toEqual(['treino', 's-title']);
  for (const [key, mode] of [['ArrowLeft', 'treino'], ['ArrowRight', 'arcade'], ['End', 'real'], ['ArrowDown', 'real'], ['2', 'arcade'], ['Home', 'treino'], ['c', 'treino'], ['k', 'treino']] as const) {
    await page.keyboard.press(key);
    expect([key, await chosen(page)]).toEqual([key, mode]);
  }
  // The button of the next door chooses it; past the last control the first one follows.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  expect(await chosen(page)).toBe('arcade');
  await page.locator('#modo [data-voltar]').focus();
  await page.keyboard.press('Tab');
  expect(await page.evaluate(() => document.getElementById('modo')!.contains(document.activeElement))).toBe(true);
  expect(await page.locator('#wpick.on').count()).toBe(0);

  await page.keyboard.press('Escape');
  expect([await page.locator('#modo.on').count(), await screen()]).toEqual([0, 's-title']);
  await page.keyboard.press('Enter');
  await page.locator('#modo .door.sel:focus').waitFor();
  await page.keyboard.press('Enter');
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-garage');
  expect(await page.evaluate(() => [ZNK_GAME.state.arcade, ZNK_GAME.state.apostaReal])).toEqual([false, false]);
});

test('by mouse: the first click chooses a door, the second goes through; a locked one shakes its head', async () => {
  const page = await openPage('/', { reducedMotion: 'reduce' });
  await openPicker(page);
  await page.locator('[data-mode=real] .arte').click({ force: true });
  expect([await chosen(page), await page.evaluate(() => answers)]).toEqual(['real', []]);
  await page.locator('[data-mode=real] .texto > button').click({ force: true });
  expect(await page.locator('[data-mode=real] .estado.nega').count()).toBe(1);
  await page.locator('[data-mode=treino] .arte').click({ force: true });
  await page.locator('[data-mode=treino] .arte').click({ force: true });
  expect(await page.evaluate(() => answers)).toEqual(['treino']);
});

test('on a page turned by software a swipe along the game takes one step', async () => {
  const page = await openPage('/', { viewport: { width: 320, height: 500 }, ...TOUCH });
  await openPicker(page);
  const line = await page.context().newCDPSession(page);
  const swipe = async (...way: number[]): Promise<string | undefined> => {
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number): Promise<unknown> =>
      line.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 160, y }] });
    await touch('touchStart', 300);
    for (const far of way) await touch('touchMove', 300 + far);
    await touch('touchEnd');
    return chosen(page);
  };
  expect(await page.evaluate(() => document.body.classList.contains('girado'))).toBe(true);
  expect(await swipe(40)).toBe('treino');
  expect(await swipe(-30)).toBe('treino');
  expect(await swipe(-40, -120, -200)).toBe('arcade');
  expect(await swipe(40)).toBe('treino');
});

test('the store build asks nobody', async () => {
  const page = await openPage('/?loja=1');
  await page.waitForFunction(() => globalThis.ZNK_GAME);
  const told = await page.evaluate(() => {
    const heard: string[] = [];
    ZNK_MODO!.abrir((choice) => heard.push(choice));
    return [...heard, document.getElementById('modo')];
  });
  expect(told).toEqual(['treino', null]);
});
