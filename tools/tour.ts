// A walk past every screen and dialog of the game, for whoever wants to look at each of them.
import { readFileSync } from 'node:fs';
import type { BrowserContextOptions, Page } from 'playwright-core';
import type { Language } from '../i18n/languages.ts';

export type Size = readonly [width: number, height: number];
export type Look = (name: string) => Promise<void>;

/** Milliseconds of the page's time until it has taken in another size or language: the longest rest after a resize, and the frame after it. */
const FIT = [180, 20];

/** Windows lower or narrower than this are phones. */
export const isPhone = (size: Size): boolean => Math.min(...size) < 500;

export function windowOf([width, height]: Size): BrowserContextOptions {
  const thumbs = isPhone([width, height]);
  return { viewport: { width, height }, hasTouch: thumbs, isMobile: thumbs };
}

/** What is on in a page on tour, in each language and size; `see` gets an ending for its name. All sizes are phones, or none is. */
export async function inEach(page: Page, sizes: readonly Size[], languages: readonly Language[], see: Look): Promise<void> {
  const show = async (language: Language, [width, height]: Size): Promise<void> => {
    await page.setViewportSize({ width, height });
    await page.evaluate((id) => {
      // The page for sponsors has words of its own.
      const entry = document.querySelector<HTMLElement>(`#idiomas [lang="${id}"]`);
      if (!entry) return ZNK_I18N!.idioma() === id || ZNK_I18N!.definir(id);
      entry.click();
      document.querySelector('.step:not([hidden]), #s-meus:not([hidden])')?.scrollIntoView({ behavior: 'instant' });
    }, language);
  };
  const fit = async (): Promise<void> => {
    for (const rest of FIT) {
      // Observers hear of sizes when a frame is painted.
      await page.evaluate(() => new Promise((painted) => new ResizeObserver(painted).observe(document.documentElement)));
      await page.clock.fastForward(rest);
    }
  };
  for (const language of languages) {
    for (const size of sizes) {
      await show(language, size);
      await fit();
      await see(`-${size.join('x')}${language === 'en' ? '' : `-${language}`}`);
    }
  }
  // The walk goes on by English words.
  await show('en', sizes[0]!);
}

const PICTURE = { name: 'art.png', mimeType: 'image/png', buffer: readFileSync('public/apple-touch-icon.png') };
const ME = 'M'.repeat(44);

/** Boards that are full, with the player in the middle of them. */
const row = (index: number) => ({
  pos: index + 1, wallet: index === 7 ? ME : `W${index}`.padEnd(44, 'x'), nick: index === 7 ? 'Driver' : `FastestCat${index + 1}`, pais: 'JP',
  pontos: 1500 - 31 * index, vitorias: 12, corridas: 31, premioRaw: index < 3 ? '1250000000000' : '0', valor: 340 - 17 * index,
  drift_s: 12.5, takedowns: 41, sequencia: 9, recordes: 3, validadas: 18 - index, elegivel: index < 8, premiado: index < 3,
});
const rows = Array.from({ length: 20 }, (_, index) => row(index));
const BOARDS: Record<string, object> = {
  'perfil/ranking': { linhas: rows },
  // With open spots.
  'perfil/ranking-arcade': { linhas: rows.slice(0, 1) },
  'ranking/estilo': { premio: 300_000, fecha: Date.now() + 2e8, pontos: [5, 3, 1], geral: rows, drift: rows.slice(0, 5), volta: rows.slice(0, 5), destruidor: rows.slice(0, 1), imortal: [] },
  'indicacao/ranking': { mes: '2027-01', fim: Date.now() + 2e8, minimo: 10, premioPorVencedorRaw: '250000000000', linhas: rows },
};

const press = (page: Page, selector: string, text = ''): Promise<void> =>
  page.locator(selector, text ? { hasText: text } : {}).first().dispatchEvent('click');

/** `dice` decides what the server's robots do at tables; it needs a server with a test chain and boards to rent. */
export async function tour(page: Page, site: string, look: Look, dice: (value: number) => void): Promise<void> {
  await page.clock.install();
  await page.addInitScript(() => {
    sessionStorage.setItem('test-wallet.answer', 'approve');
    // Upright phones are looked at as they are held.
    localStorage.setItem('znk2_app_deitado', '0');
    localStorage.setItem('znk2_jogar_deitado', '1');
  });
  for (const [path, answer] of Object.entries(BOARDS)) {
    await page.route((url) => url.pathname === `/api/${path}`, (route) => route.fulfill({ json: answer }));
  }
  await page.goto(`${site}/patrocinadores?lang=en`);
  await page.locator('.pista').nth(7).waitFor();
  await look('sponsors-0-stranger');
  await page.goto(`${site}/?seed=7&clima=sol&noite=0`);
  await page.waitForFunction(() => document.getElementById('s-title')?.classList.contains('has-art') && globalThis.ZNK_MODO && globalThis.ZNK_PERFIL);
  await look('title');
  await press(page, '#b-connect');
  await page.locator('#wpick-list button', { hasText: 'Test Wallet' }).waitFor();
  await look('wallets');
  await press(page, '#wpick-list button', 'Test Wallet');
  await page.locator('#pf [name=nick]').waitFor();
  await look('new-profile');
  await page.locator('#pf [name=nick]').fill('Driver');
  await page.keyboard.press('Enter');
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();
  await look('profile');
  for (const tab of ['global', 'arcade', 'estilo', 'afiliados']) {
    await page.evaluate((id) => ZNK_PERFIL!.abrir(id), tab);
    await page.locator('#pf', { hasText: 'FastestCat' }).waitFor();
    await look(`board-${tab}`);
  }
  await page.keyboard.press('Escape');
  await look('title-connected');
  await press(page, '#b-cfg');
  await page.locator('#cfg .row').first().waitFor();
  await look('settings');
  await page.keyboard.press('Escape');
  await page.evaluate(() => ZNK_MODO!.abrir());
  await look('modes');
  await page.evaluate(() => ZNK_MODO!.fechar());

  await page.evaluate(() => {
    ZNK_GAME.buildGarage();
    ZNK_GAME.show('s-garage');
  });
  await look('drivers');
  await press(page, '#b-to-stage');
  await look('workshop');
  await press(page, '#s-shop button', 'MAX BUILD');
  await page.keyboard.press('Enter');
  await look('workshop-question');
  await page.keyboard.press('Escape');
  await press(page, '#b-shop-next');
  await page.locator('.cidade.pronta').nth(7).waitFor();
  await look('city');
  await press(page, '#b-to-stake');
  await look('stake');

  await page.evaluate(() => ZNK_GAME.startRace());
  await page.waitForFunction(() => ZNK_GAME.state.ready);
  await look('intro');
  // It gives way to no key before that.
  await page.clock.fastForward(1300);
  await page.keyboard.press('Space');
  await page.waitForTimeout(500);
  await look('start');
  await page.waitForFunction(() => ZNK_GAME.state.race!.ticks > 300);
  await look('race');
  await page.keyboard.press('Escape');
  await look('pause');
  await page.waitForFunction(() => globalThis.ZNK_RESULTADO);
  await page.keyboard.press('Escape');
  await page.evaluate(() => {
    ZNK_GAME.state.hero!.finished = true;
    ZNK_GAME.state.endBeat = 0.1;
  });
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-results');
  await page.clock.runFor(3000);
  await look('results');
  await press(page, '#b-share');
  await page.locator('#znk-share').waitFor();
  await look('share');
  await page.keyboard.press('Escape');

  await tables(page, look, dice);
  await sponsors(page, site, look);
}

async function tables(page: Page, look: Look, dice: (value: number) => void): Promise<void> {
  await page.waitForFunction(() => globalThis.ZNK_MESA_MODOS?.length);
  await page.evaluate(() => {
    ZNK_GAME.state.apostaReal = true;
    ZNK_GAME.buildGarage();
    ZNK_GAME.show('s-garage');
  });
  await press(page, '#b-to-stage');
  await page.locator('#veic button', { hasText: 'CLAIM FREE VEHICLE' }).waitFor();
  await look('vehicles');
  await press(page, '#veic button', 'CLAIM FREE VEHICLE');
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stake');
  await look('stake-real');
  await page.evaluate(() => (ZNK_GAME.state.mode = 'grandprix'));
  await page.evaluate(() => {
    const pilotos = ['muzzo', 'luna', 'ronin', 'mev', 'whale', 'paws'].map((id) => ({ id, nome: id.toUpperCase() }));
    ZNK_BID!.abrir({ base: 10_000, euId: 'muzzo', pilotos, audio: null, aoFechar: () => {} });
  });
  await page.clock.runFor(1200);
  await look('raise');
  await page.evaluate(() => document.getElementById('bid')?.remove());
  const step = (name: string) => page.waitForFunction((wanted) => ZNK_MESA_TELA!.estado()?.passo === wanted, name);
  dice(0.999);
  await press(page, '#b-race');
  await step('sentar');
  await look('table-1-seat');
  await press(page, '#mesa .pay .main');
  await step('esperarGrade');
  await look('table-2-grid');
  dice(0.35);
  await step('negociar');
  dice(0.999);
  await look('table-3-stake');
  await press(page, '#mesa button', 'RUN AT 10k');
  // They agree, and don't pay before the player.
  dice(0.45);
  await step('pagar');
  dice(0.999);
  await look('table-4-pay');
  await press(page, '#mesa .pay .main');
  await step('esperar');
  await look('table-5-wait');
  dice(0.35);
  await page.waitForFunction(() => ZNK_GAME.state.running);
  await page.waitForFunction(() => (ZNK_GAME.state.race?.ticks ?? 0) > 60);
  await look('table-race');
}

async function sponsors(page: Page, site: string, look: Look): Promise<void> {
  await page.goto(`${site}/patrocinadores?lang=en`);
  await page.locator('.pista').nth(7).waitFor();
  await look('sponsors-1-circuits');
  await page.locator('.pista').first().dispatchEvent('click');
  await page.locator('#lista button').nth(2).waitFor();
  await page.locator('#lista .livre').nth(0).dispatchEvent('click');
  await page.locator('#lista .livre').nth(2).dispatchEvent('click');
  await look('sponsors-2-boards');
  await page.locator('#b-continuar').dispatchEvent('click');
  const wallet = page.locator('#wpick-list button', { hasText: 'Test Wallet' });
  await wallet.or(page.locator('#arte-grade article').first()).first().waitFor();
  if (await wallet.isVisible()) {
    await look('sponsors-wallets');
    await wallet.dispatchEvent('click');
  }
  await page.locator('#arte-grade article').first().waitFor();
  await look('sponsors-3-art');
  await page.setInputFiles('#arquivo-todas', PICTURE);
  await page.locator('#b-para-pagar:enabled').waitFor();
  await look('sponsors-3-art-there');
  await page.locator('#b-para-pagar').dispatchEvent('click');
  await page.locator('#b-pagar').waitFor();
  await look('sponsors-4-pay');
  await page.locator('#b-pagar').dispatchEvent('click');
  await page.locator('#ativo-grade article').first().waitFor();
  await look('sponsors-5-live');
  await page.locator('#b-meus').dispatchEvent('click');
  await page.locator('#contratos article').first().waitFor();
  await look('sponsors-mine');
}
