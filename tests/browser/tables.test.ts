// The road from a table to its race, against the server's own robots.
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { accountOf } from '../../protocol/transactions.ts';
import type { Api } from '../../server/api.ts';
import { cancel } from '../../server/tables/ends.ts';
import type { Table } from '../../server/tables/records.ts';
import { address } from '@solana/kit';
import { expectSafe } from './broken-line.ts';
import { openPage } from './page.ts';
import { connect, openSite, openWithWallet } from './server.ts';

interface Opened {
  page: Page;
  api: Api;
  site: string;
}

async function openStakes(options?: Parameters<typeof openPage>[1], laps = 1): Promise<Opened> {
  const { api, site } = await openSite({ laps });
  return { page: await enter(site, 'Driver', options), api, site };
}

/** The stake screen before a duel, for somebody who has a wallet, a name and a car. */
async function enter(site: string, nick: string, options?: Parameters<typeof openPage>[1]): Promise<Page> {
  const page = await openWithWallet(options);
  await page.goto(site);
  await connect(page);
  await page.locator('#pf [name=nick]').fill(nick);
  await page.keyboard.press('Enter');
  await page.locator('#pf', { hasText: 'Profile created.' }).waitFor();
  await page.keyboard.press('Escape');
  await toStakes(page);
  return page;
}

async function toStakes(page: Page): Promise<void> {
  await page.waitForFunction(() => ZNK_GAME.wallet.address && globalThis.ZNK_MESA_MODOS?.length);
  await page.evaluate(() => {
    ZNK_GAME.state.apostaReal = true;
    ZNK_GAME.buildGarage();
    ZNK_GAME.show('s-garage');
    document.getElementById('b-to-stage')!.click();
  });
  const claim = page.locator('#veic button', { hasText: 'CLAIM FREE VEHICLE' });
  await claim.or(page.locator('#s-stake.on')).first().waitFor();
  if (await claim.isVisible()) await claim.click();
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-stake');
}

const main = (page: Page, words: string) => page.locator('#mesa .pay .main', { hasText: words });

test('keys alone lead from the seat to the race', async () => {
  const { page } = await openStakes();
  await page.keyboard.press('Enter');
  // The main button has the focus.
  await main(page, 'GET IN THE RACE').waitFor();
  await page.keyboard.press('Enter');
  const base = page.locator('#mesa button', { hasText: 'RUN AT 10k' });
  await base.waitFor();
  await base.focus();
  await page.keyboard.press('Enter');
  await main(page, 'PAY 10k $MUZZO').waitFor();
  const ready = () => page.waitForFunction(() => document.activeElement?.textContent === 'PAY 10k $MUZZO');
  await ready();
  await page.evaluate(() => sessionStorage.setItem('test-wallet.answer', 'refuse'));
  await page.keyboard.press('Enter');
  // A refusal can be thought over.
  await page.locator('#mesa .told:not(.aguardando, :empty)').waitFor();
  await ready();
  await page.evaluate(() => sessionStorage.setItem('test-wallet.answer', 'approve'));
  await page.keyboard.press('Enter');
  await page.locator('#mesa .count', { hasText: 'GET READY' }).waitFor();
  // It is too late to leave.
  await page.keyboard.press('Escape');
  await page.waitForFunction(() => ZNK_GAME.state.running);
  expect(await page.locator('#mesa').count()).toBe(0);
});

test('a page that was loaded anew leads back to the paid seat, and to the race', async () => {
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

/** What a player presses who wants back to the table: true when the dialog shows that the entry is paid. */
function goToTable(): boolean {
  const [way, open] = [document.getElementById('znk-mesa'), document.getElementById('mesa')];
  if (!open && way && !way.hidden) way.click();
  const { passo } = globalThis.ZNK_MESA_TELA?.estado() ?? {};
  if (open && passo === 'entrar') open.querySelector<HTMLElement>('.pay .main')!.click();
  return open !== null && passo === 'esperar';
}

test('odd ways at a paid table: nobody loses the seat or the entry', { timeout: 900_000 }, async () => {
  // Robots sit down at once; they pay when they are told to.
  const dice = vi.spyOn(Math, 'random').mockReturnValue(0.35);
  onTestFinished(() => void vi.restoreAllMocks());
  const { page: first, api, site } = await openStakes({}, 30);
  const lines: { cut(): void }[] = [];
  await first.context().routeWebSocket(/mesa/, (line) => {
    const server = line.connectToServer();
    lines.push({ cut: () => void Promise.all([line.close({ code: 1001 }), server.close({ code: 1001 })]) });
  });
  await first.locator('#b-race').click();
  await main(first, 'GET IN THE RACE').click();
  await first.locator('#mesa button', { hasText: 'RUN AT 10k' }).waitFor();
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
  await first.locator('#mesa-sair button', { hasText: 'RESUME' }).click();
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

test('a server that is gone is asked for a seat ever more rarely, until the player does something', async () => {
  const { page } = await openStakes();
  await page.clock.install();
  await page.addInitScript(() => {
    const answered = globalThis.fetch;
    globalThis.fetch = (address, options) => {
      if (!String(address).endsWith('/api/mesa/minha')) return answered(address, options);
      document.title += '?';
      return Promise.reject(new TypeError('gone'));
    };
  });
  await page.reload();
  await page.waitForFunction(() => ZNK_GAME.wallet.address && document.title.includes('?'));
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  const asked = async (seconds: number): Promise<number> => {
    await page.evaluate(() => (document.title = ''));
    await page.clock.runFor(seconds * 1000);
    return (await page.title()).length;
  };
  await asked(200);
  // Once a minute, at the next look.
  expect(await asked(600)).toBeOneOf([9, 10]);
  for (const act of [() => page.mouse.click(5, 300), () => page.keyboard.press('ArrowUp'), () => page.evaluate(() => dispatchEvent(new Event('online')))]) {
    await act();
    expect(await asked(30)).toBeGreaterThan(2);
  }
});

test('thumbs haggle, talk and leave; what is typed survives what others do', async () => {
  // Robots that sit down, answer and pay, but propose nothing.
  vi.spyOn(Math, 'random').mockReturnValue(0.35);
  onTestFinished(() => void vi.restoreAllMocks());
  const { page, api } = await openStakes({ viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true });
  await page.evaluate(() => (ZNK_GAME.state.mode = 'street'));
  await page.locator('#b-race').tap();
  await main(page, 'GET IN THE RACE').tap();
  const chat = page.locator('#mesa .chat input');
  await chat.fill(' <i>hello</i> ');
  await page.locator('#mesa .chat button').tap();
  await page.locator('#mesa .ui-talk .me', { hasText: 'MUZZO: <i>hello</i>' }).waitFor();
  // A word of the game's own stays as it was written.
  await chat.fill('YOU');
  await page.locator('#mesa .chat button').tap();
  const said = page.locator('#mesa .ui-talk .me', { hasText: 'MUZZO: YOU' });
  await said.waitFor();
  await page.evaluate(() => ZNK_I18N!.definir('pt'));
  await page.locator('#mesa', { hasText: 'você' }).waitFor();
  expect(await said.count()).toBe(1);
  await page.evaluate(() => ZNK_I18N!.definir('en'));
  const field = page.locator('#mesa .type input');
  const propose = page.locator('#mesa button', { hasText: 'PROPOSE' });
  await field.tap();
  await field.fill('1a2');
  expect([await field.inputValue(), await propose.isDisabled()]).toEqual(['12', true]);
  const readings = await page.evaluate(() => ZNK_MESA_TELA!.estado()!.leituras);
  await page.waitForFunction((before) => ZNK_MESA_TELA!.estado()!.leituras > before + 1, readings);
  expect(await field.evaluate((input) => [document.activeElement === input, (input as HTMLInputElement).value])).toEqual([true, '12']);
  await page.locator('#mesa button', { hasText: /^5x$/ }).tap();
  expect(await field.inputValue()).toBe('50000');
  await propose.tap();
  await page.locator('#mesa .by', { hasText: 'your proposal' }).waitFor();
  // They race for no more than they carry, which this is: everybody is in.
  await main(page, 'PAY 50k $MUZZO').waitFor();
  const id = await page.evaluate(() => ZNK_MESA_TELA!.estado()!.mesaId);
  await page.locator('#mesa button', { hasText: 'CANCEL' }).tap();
  expect(await page.locator('#mesa').count()).toBe(0);
  // Who leaves before paying frees the seat; nobody else would agree to a raised stake any more.
  const table = (): Promise<{ status: string }[]> => api.game.database.read('select status from stake_tables where id = $1', id);
  await expect.poll(table).toEqual([{ status: 'cancelada' }]);
});

test('two players see each other\'s offers, and may both take the base at once', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.999); // without robots
  onTestFinished(() => void vi.restoreAllMocks());
  const { page: ana, site } = await openStakes();
  const bob = await enter(site, 'Bob');
  const both = [ana, bob];
  const sitDown = async (): Promise<void> => {
    for (const page of both) {
      await page.locator('#b-race').click();
      await main(page, 'GET IN THE RACE').click();
    }
    await Promise.all(both.map((page) => page.locator('#mesa .type input').waitFor()));
  };

  await sitDown();
  await ana.locator('#mesa button', { hasText: 'PROPOSE' }).click();
  await bob.locator('#mesa .by', { hasText: 'proposed by the other zinko' }).waitFor();
  expect(await bob.locator('#mesa .seat').first().innerText()).toMatch(/20k \$MUZZO\s+Driver/);
  await bob.locator('#mesa button', { hasText: 'I AM IN' }).click();
  await Promise.all(both.map((page) => main(page, 'PAY 20k $MUZZO').waitFor()));
  // Bob has thought better of it.
  await bob.keyboard.press('Escape');
  await ana.locator('#mesa .told', { hasText: 'The table expired.' }).waitFor();
  await ana.keyboard.press('Escape');

  await sitDown();
  await Promise.all(both.map((page) => page.locator('#mesa button', { hasText: 'RUN AT 10k' }).click()));
  await Promise.all(both.map((page) => main(page, 'PAY 10k $MUZZO').waitFor()));
  expect(await Promise.all(both.map((page) => page.locator('#mesa .told').innerText()))).toEqual(['', '']);
});

test('a raise is answered once, by the clock if need be, and a new round forgets the old one', async () => {
  const page = await openPage();
  await page.waitForFunction(() => globalThis.ZNK_BID);
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(100_000);
  const sit = (base: number, ...others: string[]): Promise<void> =>
    page.evaluate(([entry, ids]) => {
      Math.random = () => 0;
      const pilotos = ids.map((id) => ({ id, nome: id }));
      ZNK_BID!.abrir({ base: entry, euId: 'muzzo', pilotos, audio: null, aoFechar: (value) => void (document.title += ` ${value}`) });
    }, [base, ['muzzo', ...others]] as const);
  const said = page.locator('#bid .speech');
  const press = (words: string): Promise<void> => page.locator('#bid button', { hasText: words }).evaluate((button) => {
    for (let i = 0; i < 2; i++) button.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  });

  await sit(10_000, 'luna', 'ronin');
  await page.clock.runFor(1200);
  await press('PAY 17k');
  await page.clock.runFor(1100);
  expect(await said.innerText()).toContain('ronin raises to 28.5k $MUZZO');
  await page.clock.runFor(12_000);
  expect(await said.innerText()).toBe('You pay to see: 28.5k $MUZZO');
  // Nobody is opposite this time.
  await sit(100);
  await page.clock.runFor(1100);
  expect(await said.innerText()).toContain('Base $MUZZO on the table: 100 $MUZZO');
  await page.clock.runFor(100);
  expect(await said.innerText()).toBe('Your $MUZZO: 100 $MUZZO · ×1 of the base $MUZZO');
  await page.keyboard.press('Escape');
  await press('TO THE TRACK');
  expect([await page.title(), await page.locator('#bid').count()]).toEqual(['Zinko Virez Oviv 100', 0]);
});

/** What the server says to the first confirmations of an entry. */
const ANSWERS = {
  'with an error of its own': { status: 500, json: { error: { code: 'SERVER_ERROR', message: 'Something broke here.' } } },
  'that the session is over': { status: 401, json: { error: { code: 'SESSION_INVALID', message: 'Sign in with your wallet again.' } } },
  'not at all': null,
};

test.each(Object.entries(ANSWERS))('an entry is signed once when the server answers %s, and Escape and a reload give up nothing', async (_, answer) => {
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

test('a seat is paid once and raced for, whatever breaks on the way', { timeout: 3_600_000 }, async () => {
  // Robots waste no round: their second is a minute of the players'.
  vi.spyOn(Math, 'random').mockReturnValue(0.35);
  await expectSafe({
    steps: [
      {
        done: () => ZNK_GAME.wallet.address !== null,
        act() {
          const rows = [...document.querySelectorAll<HTMLElement>('#wpick .w')];
          const wallet = rows.find((row) => row.textContent!.includes('Test Wallet'));
          (wallet ?? document.getElementById('b-connect')!).click();
        },
      },
      {
        // A race that begins takes its player along from any screen.
        done: () => ZNK_GAME.state.screen === 's-stake' || Boolean(globalThis.ZNK_MESA?.estado().mesa),
        act() {
          // A name can wait, and a wallet that was chosen twice.
          for (const other of document.querySelectorAll('#pf, #wpick')) other.remove();
          const claim = document.querySelector<HTMLElement>('#veic .main');
          if (claim) return claim.click();
          ZNK_GAME.state.apostaReal = true;
          ZNK_GAME.buildGarage();
          ZNK_GAME.show('s-garage');
          document.getElementById('b-to-stage')!.click();
        },
      },
      {
        done: () => document.title === 'racing' || Boolean(globalThis.ZNK_MESA?.estado().mesa),
        act() {
          globalThis.ZNK_ENTRAR_MESA = () => void (document.title = 'racing');
          const buttons = [...document.querySelectorAll<HTMLButtonElement>('#mesa .pay .main, #mesa .deal button')];
          const next = buttons.find((button) => button.offsetParent && !button.disabled);
          if (next) next.click();
          else if (!document.getElementById('mesa')) document.getElementById('b-race')!.click();
        },
      },
    ],
    own: /mesa\/(minha|entrar|cobranca|pagar|correr)|sendTransaction/,
    async judge(page, { game }) {
      const wallet = await page.evaluate(() => ZNK_GAME.wallet.address!);
      const { rpc, token } = game.chain!;
      const history = await rpc.getSignaturesForAddress(await accountOf(address(wallet), token)).send();
      const paid = history.filter(({ err, memo }) => !err && memo?.includes('"mesa"'));
      const find = 'select header from stake_seats s join stake_tables t on t.id = s.table_id where wallet = $1 and signature is not null';
      const seats = await game.database.read<{ header: string | null }>(find, wallet);
      // A table may have expired over a slow payment: that entry comes back, and another one led to the race.
      expect([paid.length, seats.filter(({ header }) => header !== null).length]).toEqual([seats.length, 1]);
    },
  });
});
