// A race against the computer that costs an entry, for practice credits and for the token.
import { address } from '@solana/kit';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { accountOf } from '../../protocol/transactions.ts';
import { expectSafe } from './broken-line.ts';
import { holdBack, openPage } from './page.ts';
import { connect, openSite, openWithWallet } from './server.ts';

/** What the faucet gives at a time. */
const PURSE = 5_000_000_000_000n;

/** Two presses must not pay twice. */
async function raceForAnEntry(page: Page): Promise<void> {
  // Takes the page from any screen to a running race in the `duel` mode: start, stay at the base
  // of 10k, go to the track.
  await page.evaluate(() => {
    // The server's own switches are off until there are tables.
    globalThis.ZNK_MESA_ESTADO = { apostaLigada: true, pagamentoAoVivo: true };
    ZNK_GAME.state.mode = 'duel';
    // Both clicks fall into the same turn of the page, before an answer to the first could have
    // disabled the button.
    for (let i = 0; i < 2; i++) document.getElementById('b-race')!.click();
  });
  // The click is sent straight to the element, without Playwright's checks that it is visible,
  // still and uncovered.
  await page.locator('#bid button', { hasText: 'STAY AT BASE 10k' }).dispatchEvent('click');
  await page.locator('#bid button', { hasText: 'TO THE TRACK' }).dispatchEvent('click');
  await page.waitForFunction(() => ZNK_GAME.state.running);
}

/** The player wins in a moment. */
async function win(page: Page): Promise<void> {
  await page.evaluate(() => {
    // The intro is closed first, then the hero is marked as finished. The running loop brings the
    // results by itself, which is why the test waits for the screen.
    ZNK_INTRO!.fechar();
    const { hero } = ZNK_GAME.state;
    Object.assign(hero!, { finished: true, finishTime: 1 });
    ZNK_GAME.state.endBeat = 0.1;
  });
  await page.waitForFunction(() => ZNK_GAME.state.screen === 's-results');
}

test('practice credits pay an entry, and take its prize', async () => {
  const page = await openPage('/?seed=7');
  await raceForAnEntry(page);
  // 1,000,000 credits less an entry of 10,000. The double press above would have left 980,000 if
  // both had paid.
  expect(await page.evaluate(() => localStorage.getItem('znk2_credits'))).toBe('990000');
  await win(page);
  await page.locator('#res-note', { hasText: 'Practice credits paid out locally.' }).waitFor();
  // The prize is 19,000: 990,000 + 19,000 = 1,009,000.
  expect(await page.evaluate(() => localStorage.getItem('znk2_credits'))).toBe('1009000');
});

test('whoever has left the results hears of a prize that is refused', async () => {
  const page = await openPage('/?seed=7');
  await raceForAnEntry(page);
  await page.evaluate(() => {
    // The answer hangs until the test sends `refuse`, so the refusal surely comes after the player
    // has left the results.
    ZNK_GAME.carteira.settle = () => new Promise((_, refuse) => addEventListener('refuse', () => refuse(new Error('no'))));
  });
  await win(page);
  await page.evaluate(() => {
    ZNK_GAME.show('s-title');
    dispatchEvent(new Event('refuse'));
  });
  await page.locator('.ui-toast', { hasText: 'A race of yours does not count: no' }).waitFor();
});

test('whoever goes elsewhere before the raise round has come is not called back to it', async () => {
  const page = await openPage('about:blank');
  const { deliver } = await holdBack(page, 'STAY AT BASE');
  await page.goto('/?seed=7');
  await page.evaluate(() => {
    ZNK_GAME.state.mode = 'duel';
    ZNK_GAME.show('s-stake');
    document.getElementById('b-race')!.click();
    // The player leaves while the code of the raise round is still held back, and `deliver` comes
    // after that.
    ZNK_GAME.show('s-garage');
  });
  deliver();
  // Wait until the round's code is there: before that, a missing `#bid` would prove nothing.
  await page.waitForFunction(() => globalThis.ZNK_BID);
  expect(await page.locator('#bid').count()).toBe(0);
});

test('a connected wallet pays the treasury, and hears why a prize does not come', async () => {
  const { site } = await openSite({ finality: 0 });
  const page = await openWithWallet();
  await page.goto(`${site}/?seed=7`);
  const payer = await connect(page);
  await page.locator('#wbal', { hasText: '5.00M' }).waitFor({ state: 'attached' });

  await raceForAnEntry(page);
  // Before the green light a reload costs nothing: the same race comes again.
  const seed = () => page.evaluate(() => ZNK_GAME.state.seed);
  const first = await seed();
  await page.reload();
  await page.waitForFunction(() => globalThis.ZNK_GAME?.wallet.address);
  await raceForAnEntry(page);
  expect(await seed()).toBe(first);
  const { raw } = await page.evaluate(async () => ({ raw: String((await ZNK_GAME.wallet.balance()).raw) }));
  // Raw units, a million to the token: 5,000,000,000,000 less 10,000,000,000 for one entry. The
  // helper ran twice, before and after the reload, but one payment has left the wallet.
  expect(raw).toBe('4990000000000');
  // Whoever lets go of the wallet meanwhile is still owed the prize by it.
  await page.evaluate(() => document.getElementById('b-connect')!.click());
  await win(page);
  await page.locator('#res-note', { hasText: 'A race of yours does not count: Your car did not cross the line.' }).waitFor();
  // The win was set in the page alone, and the prize is refused. The claim stays stored under the
  // address that paid: 19,000 tokens, or 19,000,000,000 raw.
  const claims = await page.evaluate(() => JSON.parse(localStorage.getItem('znk2_claims')!));
  expect(claims).toMatchObject([{ address: payer, prize: 19_000_000_000, race: expect.stringMatching(/^\w{64,}$/) }]);
  // Practice credits stay at their full 1,000,000, since this entry went through the wallet.
  expect(await page.evaluate(() => localStorage.getItem('znk2_credits'))).toBe('1000000');
});

test('an entry is paid once and raced for, whatever breaks on the way', { timeout: 3_600_000 }, async () => {
  await expectSafe({
    steps: [
      {
        // A step tells by `done` whether it is reached, and `act` makes one press towards it. Both
        // look at the page afresh, so they hold after a reload as well.
        done: () => ZNK_GAME.wallet.address !== null,
        act() {
          const rows = [...document.querySelectorAll<HTMLElement>('#wpick .w')];
          const wallet = rows.find((row) => row.textContent.includes('Test Wallet'));
          // With the list of wallets open it picks the test wallet, otherwise it presses the
          // button that opens the list.
          (wallet ?? document.getElementById('b-connect')!).click();
        },
      },
      {
        done: () => ZNK_GAME.state.running,
        act() {
          // It may have begun since it was asked.
          if (ZNK_GAME.state.running) return;
          globalThis.ZNK_MESA_ESTADO = { apostaLigada: true, pagamentoAoVivo: true };
          ZNK_GAME.state.mode = 'duel';
          // The others raise: this player stays at the base, and then goes to the track.
          const raised = [...document.querySelectorAll<HTMLElement>('#bid footer button:not(:disabled)')].at(-1);
          // With no enabled button in the round's footer, the race button begins the way again.
          (raised ?? document.getElementById('b-race')!).click();
        },
      },
    ],
    own: /entrada|sendTransaction/,
    async judge(page, api) {
      const { rpc, token } = api.game.chain!;
      const account = await accountOf(address(await page.evaluate(() => ZNK_GAME.wallet.address!)), token);
      const purse = BigInt((await rpc.getTokenAccountBalance(account).send()).value.amount);
      // A faucet that is asked twice gives twice.
      expect((PURSE - (purse % PURSE)) % PURSE).toBe(10_000_000_000n);
    },
  });
});
