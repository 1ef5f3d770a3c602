// The player's money as the top bar and the title show it.
import { fill, h } from '../../ui/h.ts';
import { element } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { fmt } from '../../wallet/amounts.ts';
import { mock, onWalletChange, wallet } from '../../wallet/connection.ts';

export function setUpWalletChip(): void {
  onWalletChange(() => void paint());
}

async function paint(): Promise<void> {
  element('waddr').textContent = 'NOT CONNECTED';
  const { ui } = await mock.balance();
  fill(element('wbal'), fmt(ui), ' ', h('span', null, '(practice)'));
  tituloConn();
}

/** What the title's connect button says now. */
export function tituloConn(): void {
  element('tu-conn-txt').textContent = T(wallet.address ? 'DISCONNECT' : 'CONNECT WALLET');
}
