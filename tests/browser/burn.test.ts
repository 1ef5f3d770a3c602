// A player burns for an upgrade, with a real wallet, a real server and a real chain, all of them on this machine.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Api } from '../../server/api.ts';
import { expectSafe } from './broken-line.ts';

const PRICE = 750_000_000n;

async function tokensOf(api: Api, wallet: string): Promise<bigint> {
  const params = [wallet, { mint: api.game.settings.mint }, { encoding: 'jsonParsed' }];
  const { result } = (await api.game.chain!.answer({ jsonrpc: '2.0', id: 1, method: 'getTokenAccountsByOwner', params })) as {
    result: { value: { account: { data: { parsed: { info: { tokenAmount: { amount: string } } } } } }[] };
  };
  return result.value.reduce((sum, { account }) => sum + BigInt(account.data.parsed.info.tokenAmount.amount), 0n);
}

/** What the faucet gives at a time. */
const PURSE = 5_000_000_000_000n;

test('an upgrade is burned for once, and arrives, whatever breaks on the way', async () => {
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
        done: () => ZNK_GAME.state.screen === 's-shop',
        act: () => document.getElementById(ZNK_GAME.state.screen === 's-title' ? 'hot-start' : 'b-to-stage')!.click(),
      },
      {
        done: () => ZNK_GARAGEM?.['muzzo']?.engine === 3 && !ZNK_GAME.state.queimando,
        act() {
          const { state } = ZNK_GAME;
          if (state.queimando) return;
          if ((state.upgEscolha?.engine ?? 0) < 3) document.querySelector<HTMLElement>('[aria-label="ENGINE 3"]')!.click();
          document.getElementById('b-upg-pagar')!.click();
        },
      },
    ],
    async judge(page: Page, api: Api) {
      const wallet = await page.evaluate(() => ZNK_GAME.wallet.address!);
      // A faucet that is asked twice gives twice.
      const burned = (PURSE - ((await tokensOf(api, wallet)) % PURSE)) % PURSE;
      expect(burned).toBe(PRICE);
    },
  });
});
