// The road from a table to its race, against the server's own robots.
import { address } from '@solana/kit';
import type { Page, WebSocketRoute } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { claimVehicle } from '../../protocol/burns.ts';
import { takeSeat } from '../../protocol/tables.ts';
import { accountOf } from '../../protocol/transactions.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import { Player } from '../player.ts';
import { expectSafe } from './broken-line.ts';
import { openPage } from './page.ts';
import { enter, main, openStakes, quickRobots } from './stakes.ts';

test('keys alone lead from the seat to the race', async () => {
  quickRobots();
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

test('GET READY stays until the race is there, or the reason why it is not', async () => {
  quickRobots();
  const { page } = await openStakes();
  const lines: WebSocketRoute[] = [];
  await page.routeWebSocket(/mesa/, (line) => void lines.push(line));
  await page.locator('#b-race').click();
  await main(page, 'GET IN THE RACE').click();
  await page.locator('#mesa button', { hasText: 'RUN AT 10k' }).click();
  await main(page, 'PAY 10k $MUZZO').click();
  await expect.poll(() => lines.length).toBe(1);
  const dialog = page.locator('#mesa');
  expect(await dialog.innerText()).toMatch(/GET READY$/);
  await lines[0]!.close({ code: 1008, reason: 'This server has no room.' });
  await dialog.locator('.told', { hasText: 'connection: This server has no room.' }).waitFor();
  // The page comes back by itself: to a room, and then to the race.
  await page.unrouteAll();
  await page.routeWebSocket(/mesa/, (line) => void (lines.push(line), line.connectToServer()));
  await page.waitForFunction(() => ZNK_GAME.state.running);
  expect(await dialog.count()).toBe(0);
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

/** Buttons of the table's dialog that lie outside a phone whose browser shows its bars. */
async function outside(page: Page): Promise<string[]> {
  const found: string[] = [];
  for (const size of [{ width: 568, height: 320 }, { width: 844, height: 280 }, { width: 844, height: 390 }]) {
    await page.setViewportSize(size);
    found.push(...(await page.locator('#mesa button:visible').evaluateAll((buttons) =>
      buttons.flatMap((button) => {
        const { left, top, right, bottom } = button.getBoundingClientRect();
        return left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight ? [] : [`${button.textContent} ${innerWidth} x ${innerHeight}`];
      }),
    )));
  }
  return found;
}

test('thumbs haggle, talk and leave; what is typed survives what others do', async () => {
  quickRobots();
  const { page, api } = await openStakes({ viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true });
  /** How often the page has asked for the whole screen. */
  const asked = (): Promise<number> => page.evaluate(() => Number(document.documentElement.dataset['full'] ?? 0));
  await page.evaluate(() => {
    Element.prototype.requestFullscreen = async function (this: HTMLElement) {
      this.dataset['full'] = String(Number(this.dataset['full'] ?? 0) + 1);
    };
  });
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
  expect(await outside(page)).toEqual([]);
  const before = await asked();
  await propose.tap();
  // The others may agree before anybody has read it.
  await page.locator('#mesa .by', { hasText: 'your proposal' }).or(main(page, 'PAY 50k $MUZZO')).first().waitFor();
  // A wallet's app takes the page out of it.
  expect(await asked()).toBe(before + 1);
  // They race for no more than they carry, which this is: everybody is in.
  await main(page, 'PAY 50k $MUZZO').waitFor();
  expect(await outside(page)).toEqual([]);
  await page.evaluate(() => sessionStorage.setItem('test-wallet.answer', 'refuse'));
  await main(page, 'PAY 50k $MUZZO').tap();
  await page.locator('#mesa .told:not(.aguardando, :empty)').waitFor();
  expect(await asked()).toBe(before + 1);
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
  const { page: ana, api, site } = await openStakes();
  const bob = await enter(site, 'Bob');
  const both = [ana, bob];
  const raceBy = (rules: number) => api.game.database.atomic((query) => query('update stake_tables set rules = $1', rules));
  /** `apart`: each at a table of their own, until one of them looks for company. */
  const sitDown = async (apart = false): Promise<void> => {
    for (const page of both) {
      await page.locator('#b-race').click();
      await main(page, 'GET IN THE RACE').click();
      if (!apart) continue;
      await page.waitForFunction(() => ZNK_MESA_TELA!.estado()!.passo === 'esperarGrade');
      await raceBy(RULES_VERSION - 1);
    }
    if (apart) await raceBy(RULES_VERSION);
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
  await ana.locator('#mesa button', { hasText: 'PROPOSE' }).click();
  await bob.locator('#mesa button', { hasText: 'I AM IN' }).waitFor();
  await bob.locator('#mesa button', { hasText: 'RUN AT 10k' }).click();
  await ana.locator('#mesa .told', { hasText: 'Not everybody agreed to the raise. You race for the base.' }).waitFor();
  await Promise.all(both.map((page) => main(page, 'PAY 10k $MUZZO').waitFor()));
  // At this one there is nothing left to agree on.
  await api.game.database.atomic((query) => query(`update stake_tables set status = 'cancelada'`));
  for (const page of both) await page.keyboard.press('Escape');

  await sitDown(true);
  await Promise.all(both.map((page) => page.locator('#mesa button', { hasText: 'RUN AT 10k' }).click()));
  await Promise.all(both.map((page) => main(page, 'PAY 10k $MUZZO').waitFor()));
  expect(await Promise.all(both.map((page) => page.locator('#mesa .told').innerText()))).toEqual(['', '']);
});

test('whoever waits alone has the screen on, learns what became of the seat, and gets no new one unasked', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.999); // without robots
  onTestFinished(() => void vi.restoreAllMocks());
  const { page, api } = await openStakes();
  await page.evaluate(() => {
    const { wakeLock } = navigator;
    const ask = wakeLock.request.bind(wakeLock);
    wakeLock.request = async () => {
      const lock = await ask('screen');
      document.body.toggleAttribute('data-awake', true);
      lock.onrelease = () => document.body.removeAttribute('data-awake');
      return lock;
    };
  });
  const awake = page.locator('body[data-awake]');
  await page.clock.install();
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  const change = (how: string) => api.game.database.atomic((query) => query(`update stake_tables set ${how}`));
  const looks = async (count: number): Promise<void> => {
    for (let look = 0; look < count; look++) {
      const answered = page.waitForResponse(/mesa\/[\w-]{36}$/);
      await page.clock.runFor(2000);
      await answered;
    }
  };
  const sitDown = async (): Promise<void> => {
    await main(page, 'GET IN THE RACE').click();
    await main(page, 'WAITING…').waitFor();
  };

  await page.locator('#b-race').click();
  await sitDown();
  await awake.waitFor();
  await looks(4);
  await change(`status = 'cancelada'`);
  await looks(1);
  await page.locator('#mesa .told', { hasText: 'The table expired.' }).waitFor();
  expect(await api.game.database.read(`select id from stake_tables where status = 'aberta'`)).toEqual([]);
  await awake.waitFor({ state: 'detached' });

  await sitDown();
  await change(`rules = ${RULES_VERSION - 1}`);
  const bob = await Player.join(api);
  await bob.ask(api, claimVehicle, { piloto: 'luna' });
  await bob.ask(api, takeSeat, { modo: 'duel', piloto: 'luna' });
  await change(`rules = ${RULES_VERSION}`);
  // The answer that names the new table gets lost.
  const moved = new Promise<void>((done) => void page.route('**/api/mesa/entrar', async (route) => {
    await route.fetch();
    await route.abort('connectionfailed');
    done();
  }));
  await looks(5);
  await moved;
  await looks(1);
  await page.locator('#mesa .type input').waitFor();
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

test('a seat is paid once and raced for, whatever breaks on the way', { timeout: 3_600_000 }, async () => {
  // Robots waste no round: their second is a minute of the players'.
  vi.spyOn(Math, 'random').mockReturnValue(0.35);
  await expectSafe({
    steps: [
      {
        done: () => ZNK_GAME.wallet.address !== null,
        act() {
          const rows = [...document.querySelectorAll<HTMLElement>('#wpick .w')];
          const wallet = rows.find((row) => row.textContent.includes('Test Wallet'));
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
