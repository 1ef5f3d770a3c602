// An advertiser rents boards: seen on the map, framed, paid for once, and on the track in anybody's next race.
import { readFileSync } from 'node:fs';
import { address, getBase64EncodedWireTransaction, getTransactionDecoder, signTransaction } from '@solana/kit';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { content } from '../../content/content.ts';
import { words as korean } from '../../i18n/languages/ko.ts';
import { accountOf } from '../../protocol/transactions.ts';
import type { Api } from '../../server/api.ts';
import { readSetup } from '../../server/setup.ts';
import { Player } from '../player.ts';
import { expectSafe } from './broken-line.ts';
import { holdBack, openPage } from './page.ts';
import { openSite, openWithWallet } from './server.ts';

const boards = readSetup({}).boards!;
/** What the faucet gives at a time. */
const PURSE = 5_000_000_000_000n;
const PICTURE = { name: 'art.png', mimeType: 'image/png', buffer: readFileSync('public/apple-touch-icon.png') };

async function openShop(locale = 'en-US'): Promise<{ api: Api; page: Page; site: string }> {
  const { api, site } = await openSite({ boards });
  const page = await openWithWallet({ locale });
  await page.goto(`${site}/patrocinadores?lang=en`);
  return { api, page, site };
}

async function usdtOf({ game }: Api, wallet: string): Promise<bigint> {
  const account = await accountOf(address(wallet), game.chain!.tokens.USDT);
  return BigInt((await game.chain!.rpc.getTokenAccountBalance(account).send()).value.amount);
}

/** A page that has just been loaded anew may not know it yet. */
const walletOf = async (page: Page): Promise<string> =>
  (await (await page.waitForFunction(() => globalThis.ZNK_SESSAO?.carteira())).jsonValue())!;

/** Picks these boards of a circuit and holds them. */
async function hold(page: Page, track: string, numbers: number[]): Promise<void> {
  const place = content.TRACKS.findIndex(({ id }) => id === track);
  await page.locator('.pista').nth(place).click();
  for (const number of numbers) await page.locator('#lista button', { has: page.getByText(`#${number}`, { exact: true }) }).click();
  await page.locator('#b-continuar').click();
  const wallet = page.locator('#wpick-list button', { hasText: 'Test Wallet' });
  await wallet.or(page.locator('#arte-grade article').first()).first().waitFor();
  if (await wallet.isVisible()) await wallet.click();
  await page.locator('#arte-grade article').first().waitFor();
}

async function bringArt(page: Page): Promise<void> {
  await page.locator('#arte-grade article').first().waitFor();
  await page.setInputFiles('#arquivo-todas', PICTURE);
  await page.locator('#b-para-pagar:enabled').click();
}

test('boards are picked, framed, paid for, raced past, and renewed', async () => {
  const { api, page, site } = await openShop();
  await hold(page, 'los-angeles', [3, 1]);
  await bringArt(page);
  const wallet = await walletOf(page);
  const before = await usdtOf(api, wallet);
  await page.locator('#b-pagar').click();
  await page.locator('#ativo-grade article').nth(1).waitFor();
  expect(before - (await usdtOf(api, wallet))).toBe(800_000_000n);

  // What was bought is there after a reload, and locks nothing; the boards are somebody's now.
  await page.reload();
  await page.locator('#ativo-grade article').nth(1).waitFor();
  await page.locator('#steps button').first().click();
  await page.locator('.pista').nth(content.TRACKS.findIndex(({ id }) => id === 'los-angeles')).click();
  await page.locator('#lista .ocupado').nth(1).waitFor();
  await page.locator('#lista .livre').first().click();
  expect(await page.evaluate(() => ZNK_LOJA_TESTE!.total())).toBeGreaterThan(0);

  await page.locator('#b-meus').click();
  await page.locator('.contrato', { hasText: '#3' }).getByText('Renew').click();
  // With the same art, and for one board's price.
  await page.locator('#travado', { hasText: '500 USDT' }).waitFor();
  await page.locator('#b-para-pagar:enabled').click();
  await page.locator('#b-pagar').click();
  const [first, renewed] = [page.locator('#certificado p').first(), page.locator('#ativo-grade article:visible')];
  await renewed.getByText('Starts').waitFor();
  expect(await first.innerText()).toContain('begin when the days before are over');
  // Its days follow those that run: one card is live, the other says when it starts.
  await page.locator('#b-meus').click();
  const cards = page.locator('#contratos article', { hasText: '#3' });
  await cards.nth(1).waitFor();
  const said = (await cards.allInnerTexts()).map((text) => /Starts|live/i.exec(text)?.[0].toLowerCase());
  expect(said.toSorted()).toEqual(['live', 'starts']);

  const game = await openPage('about:blank');
  // The oldest browsers that the game runs in know none of these.
  await game.addInitScript(() => {
    for (const name of ['toSorted', 'toReversed', 'toSpliced', 'with']) Reflect.deleteProperty(Array.prototype, name);
    Reflect.deleteProperty(URL, 'canParse');
  });
  await game.goto(`${site}/?stage=los-angeles`);
  await game.waitForFunction(() => globalThis.ZNK_PATRO?.estado.dados);
  await game.evaluate(() => ZNK_GAME.startRace());
  await game.waitForFunction(() => ZNK_GAME.renderer.cena?.anuncios?.some(({ patro }) => patro));
  const shown = await game.evaluate(async () => {
    const { anuncios } = ZNK_GAME.renderer.cena!;
    const picture = await (await fetch(anuncios[3]!.patro!)).blob();
    return { boards: anuncios.flatMap(({ patro }, index) => (patro ? index : [])), kind: picture.type };
  });
  expect(shown).toEqual({ boards: [1, 3], kind: 'image/webp' });
});

test('a refusal costs nothing, and silence is not taken for one', async () => {
  const { api, page } = await openShop();
  await hold(page, 'tokyo', [0]);
  await bringArt(page);
  const [wallet, pay] = [await walletOf(page), page.locator('#b-pagar')];
  const before = await usdtOf(api, wallet);
  const answer = (given: string): Promise<void> => page.evaluate((now) => sessionStorage.setItem('test-wallet.answer', now), given);

  await answer('refuse');
  await pay.click();
  await page.locator('#aviso', { hasText: 'rejected' }).waitFor();
  // The boards are there again after a reload, and on the way back.
  await page.reload();
  await page.locator('#b-voltar-placas:enabled').click();
  await page.locator('#lista [aria-pressed=true]', { hasText: '#0' }).waitFor();
  await page.locator('#b-continuar').click();
  // The last art is still there.
  await bringArt(page);
  await answer('silent');
  await pay.click();
  await page.waitForFunction(() => ZNK_LOJA_TESTE!.S.enviada);
  // A reload finds the boards again, and asks for the transfer instead of another one.
  await page.reload();
  await page.locator('#b-pagar:disabled').waitFor();
  await page.locator('.passos .agora', { hasText: 'Confirming' }).waitFor();
  expect(await usdtOf(api, wallet)).toBe(before);
});

test('two tabs that pay for one hold at once pay once', async () => {
  const { api, page, site } = await openShop();
  await hold(page, 'tokyo', [0]);
  await bringArt(page);
  const wallet = await walletOf(page);
  const before = await usdtOf(api, wallet);
  // As a browser doubles a tab.
  const kept = await page.evaluate(() => ({ ...sessionStorage }));
  const twin = await page.context().newPage();
  await twin.addInitScript((entries) => Object.assign(sessionStorage, entries), kept);
  await twin.goto(`${site}/patrocinadores?lang=en`);
  await twin.locator('#b-para-pagar:enabled').click();
  await twin.waitForFunction(() => document.querySelector('#b-pagar'));
  await Promise.all([page, twin].map((tab) => tab.locator('#b-pagar').dispatchEvent('click')));
  for (const tab of [page, twin]) await tab.locator('#ativo-grade article').waitFor();
  expect(before - (await usdtOf(api, wallet))).toBe(100_000_000n);
});

test('in the desktop app the system signs in and pays', async () => {
  const { api, page, site } = await openShop();
  const advertiser = await Player.join(api);
  await page.exposeFunction('payOutside', async (base64: string) => {
    const signed = await signTransaction([advertiser.signer.keyPair], getTransactionDecoder().decode(Buffer.from(base64, 'base64')));
    return api.game.chain!.rpc.sendTransaction(getBase64EncodedWireTransaction(signed), { encoding: 'base64' }).send();
  });
  await page.addInitScript(([token, wallet]) => {
    let joined = false;
    globalThis.zinkoWallet = {
      async connect() {
        joined = true;
        return { state: 'CONNECTING' };
      },
      getSession: async () => (joined ? { token: token!, wallet: wallet! } : null),
      signTransaction: async (transaction) => ({ signature: await (globalThis as unknown as { payOutside(text: string): Promise<string> }).payOutside(transaction) }),
    };
  }, [advertiser.token, advertiser.wallet]);
  await page.goto(`${site}/patrocinadores?lang=en`);
  await hold(page, 'tokyo', [0]);
  await bringArt(page);
  await page.locator('#b-pagar').click();
  await page.locator('#ativo-grade article').waitFor();
  expect(await usdtOf(api, advertiser.wallet)).toBe(PURSE - 100_000_000n);
});

test('whoever paid for boards that were all taken first reads of the refund, and of no partnership', async () => {
  const { page } = await openShop();
  await page.route('**/confirmar-grupo', async (route) => {
    const response = await route.fetch();
    const reply = await response.json();
    if (reply.pedidos) Object.assign(reply, { aviso: true, pedidos: reply.pedidos.map((order: object) => ({ ...order, contrato: undefined, status: 'credito' })) });
    await route.fulfill({ response, json: reply });
  });
  await hold(page, 'london', [0]);
  await bringArt(page);
  await page.locator('#b-pagar').click();
  const told = page.locator('#certificado', { hasText: 'Your money is on its way back.' });
  expect(await told.innerText()).not.toMatch(/partnership|grid|boards live/i);
});

test('every text follows the language, from the first visit on', async () => {
  const { page, site } = await openShop('ko-KR');
  const words = await holdBack(page, korean.sponsors['Welcome to the grid.']!);
  await page.goto(`${site}/patrocinadores?lang=ko`);
  await page.locator('.pista').first().waitFor({ state: 'attached' });
  words.deliver();
  const names = ['Solana test chain', ...content.TRACKS.flatMap(({ name, subtitle }) => [name, subtitle])];
  /** Texts that are still English though there are Korean words for them, or sentences without any. */
  const english = async (): Promise<string[]> => {
    const texts = await page.evaluate(() => {
      const found: string[] = [];
      const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
      while (walker.nextNode()) if (!walker.currentNode.parentElement!.closest('script, #idiomas')) found.push(walker.currentNode.nodeValue!.trim());
      return found;
    });
    return texts.filter((text) => !names.includes(text) && ((korean.sponsors[text] ?? text) !== text || /[a-z]{3,} [a-z]{3,}/.test(text)));
  };
  await page.locator('html[lang=ko-KR]').waitFor();
  expect(await english()).toEqual([]);
  await hold(page, 'london', [0, 2]);
  expect(await english()).toEqual([]);
  await bringArt(page);
  await page.locator('#b-pagar').click();
  expect(await english()).toEqual([]);
  await page.locator('#ativo-grade article').first().waitFor();
  expect(await english()).toEqual([]);
});

test('a board is paid for once, and arrives, whatever breaks on the way', { timeout: 3_600_000 }, async () => {
  await expectSafe({
    page: '/patrocinadores?lang=en',
    // Everybody who walks it takes one, for a month.
    setup: { boards: [0, 1, 2, 3].flatMap((more) => boards.map((board) => ({ ...board, indice: board.indice + 30 * more }))) },
    own: /\/api\/patrocinio\/(?!manifesto)/,
    moves: /sendTransaction|confirmar-grupo/,
    steps: [
      {
        done: () => ZNK_LOJA_TESTE!.S.grupo?.status === 'pago',
        act() {
          const { S } = ZNK_LOJA_TESTE!;
          const press = (query: string): void => document.querySelector<HTMLElement>(`${query}:not([disabled])`)?.click();
          const wallet = [...document.querySelectorAll<HTMLElement>('#wpick .w')].find((row) => row.textContent.includes('Test Wallet'));
          if (wallet) return wallet.click();
          if (S.atual === 1) return document.querySelectorAll<HTMLElement>('.pista')[Math.floor(Math.random() * 8)]?.click();
          if (S.atual === 2 && S.carrinho.length === 0) {
            const free = [...document.querySelectorAll<HTMLElement>('#lista .livre')].filter((row) => row.textContent.includes('Starter'));
            return free[Math.floor(Math.random() * free.length)]?.click() ?? press('#steps button');
          }
          if (S.atual === 2) return press('#b-continuar');
          if (S.atual === 4) return press('#b-pagar');
          const files = document.querySelector<HTMLInputElement>('#arquivo-todas')!;
          const dot = Uint8Array.from(atob('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='), (c) => c.charCodeAt(0));
          const given = new DataTransfer();
          given.items.add(new File([dot], 'dot.png', { type: 'image/png' }));
          if (!document.querySelector('#b-para-pagar:not([disabled])')) files.files = given.files;
          if (files.files?.length) files.dispatchEvent(new Event('change'));
          press('#b-para-pagar');
        },
      },
    ],
    async judge(page, api) {
      const wallet = await walletOf(page);
      const bought = await api.game.database.read<{ art: string | null }>('select * from sponsor_orders where wallet = $1 and ends_at > 0', wallet);
      expect(bought).toMatchObject([{ art: expect.any(String) }]);
      // A faucet that is asked twice gives twice.
      expect((await usdtOf(api, wallet)) % PURSE).toBe(PURSE - 100_000_000n);
    },
  });
});
