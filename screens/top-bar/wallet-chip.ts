// The player's money as the top bar shows it, and the services that take and pay it.
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { fmt } from '../../wallet/amounts.ts';
import { MockWager } from '../../wallet/mock-wager.ts';
import { MuzzoWager } from '../../wallet/muzzo-wager.ts';
import type { Wager } from '../../wallet/wager.ts';
import { element } from '../../ui/page.ts';

export const wallet = new MuzzoWager();
export const mock = new MockWager();

/** The service that charges and settles solo races: practice credits until a wallet is connected. */
export const activeWager = (): Wager => (wallet.address ? wallet : mock);

export async function refreshWallet(): Promise<void> {
  element('waddr').textContent = 'NOT CONNECTED';
  const { ui } = await mock.balance();
  fill(element('wbal'), fmt(ui), ' ', h('span', null, '(practice)'));
  tituloConn();
}

/** What the title's connect button says now. */
export function tituloConn(): void {
  element('tu-conn-txt').textContent = T(wallet.address ? 'DISCONNECT' : 'CONNECT WALLET');
}
