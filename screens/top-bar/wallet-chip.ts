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
/** While a prize is on its way, and for how long. */
const AWAITED = { fresh: 3000, longest: 60_000 };

export function setUpWalletChip(): void {
  onClick('b-connect', () => {
    const buttons = ['b-connect', 'hot-connect'].map((id) => element(id));
    for (const button of buttons) button.setAttribute('aria-busy', 'true');
    void pressConnect().finally(() => buttons.forEach((button) => button.removeAttribute('aria-busy')));
  });
  onWalletChange(paint);
  setInterval(look, FRESH);
}

function look(): void {
  if (state.running || document.hidden) return;
  globalThis.ZNK_WALLET_PANEL?.refresh();
  if (playerAddress()) refreshWallet();
}

/** What the purse held when it was last seen, in whole tokens. */
let held = 0;

/** A prize takes a while to come: the purse is looked at until it is there. */
export function awaitPrize(): void {
  const [before, until] = [held, performance.now() + AWAITED.longest];
  const looks = setInterval(() => {
    if (held > before || performance.now() > until) clearInterval(looks);
    else look();
  }, AWAITED.fresh);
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
  if (balance) held = balance.ui;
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
