// The player's money as the top bar and the title show it, and the button that connects a wallet.
import { state } from '../../race/state.ts';
import { curto } from '../../ui/format.ts';
import { fill, h } from '../../ui/h.ts';
import { element, onClick } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { fmt } from '../../wallet/amounts.ts';
import { activeWager, onWalletChange, playerAddress, pressConnect, refreshWallet, wallet } from '../../wallet/connection.ts';

/** Milliseconds between two looks at the balance. Races are left alone. */
const FRESH = 20_000;

export function setUpWalletChip(): void {
  onClick('b-connect', () => {
    const buttons = ['b-connect', 'hot-connect'].map((id) => element(id));
    for (const button of buttons) button.setAttribute('aria-busy', 'true');
    void pressConnect().finally(() => buttons.forEach((button) => button.removeAttribute('aria-busy')));
  });
  onWalletChange(paint);
  setInterval(() => {
    if (state.running || document.hidden) return;
    globalThis.ZNK_WALLET_PANEL?.refresh();
    if (playerAddress()) refreshWallet();
  }, FRESH);
}

/** The last one to begin counts: a slow balance must not overwrite a newer one. */
let paints = 0;

function paint(): void {
  const address = playerAddress();
  const panel = globalThis.ZNK_WALLET_PANEL;
  const name = panel ? '' : wallet.walletName.toUpperCase();
  element('wallet').classList.toggle('live', address !== null);
  element('wdot').classList.toggle('on', address !== null);
  element('waddr').textContent = address ? `${name} ${curto(address)}`.trim() : T('NOT CONNECTED');
  element('b-connect').textContent = T(connectWords());
  tituloConn();
  void paintBalance(++paints);
}

async function paintBalance(mine: number): Promise<void> {
  const host = element('wbal');
  const panel = globalThis.ZNK_WALLET_PANEL;
  if (panel) return fill(host, panel.address() ? panel.balanceText() : '—');
  const balance = await activeWager().balance().catch(() => null);
  if (mine !== paints) return;
  if (!balance) fill(host, 'RPC ERR');
  else fill(host, fmt(balance.ui), balance.mock === true && [' ', h('span', null, T('(practice)'))]);
}

function connectWords(): string {
  if (!playerAddress()) return 'CONNECT WALLET';
  return globalThis.ZNK_WALLET_PANEL ? 'WALLET CONNECTED' : 'DISCONNECT';
}

/** What the title's connect button says now, and is read aloud as. */
export function tituloConn(): void {
  const words = T(connectWords());
  element('tu-conn-txt').textContent = words;
  element('hot-connect').setAttribute('aria-label', words);
}
