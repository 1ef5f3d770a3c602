// Whose money plays: the page's one connection to a wallet, and practice credits while there is none. The wallets
// themselves, and the ways to connect one, are loaded when the first is asked for.
import { messageOf, semErro } from '../ui/attempt.ts';
import { toast } from '../ui/toast.ts';
import { CONFIG } from './config.ts';
import { MockWager } from './economy/mock-wager.ts';
import { MuzzoWager } from './economy/muzzo-wager.ts';
import { forget, remembered } from './connect/remembered.ts';
import type { Wager } from './economy/wager.ts';
import { sessao } from './sessao.ts';

export const wallet = new MuzzoWager();
export const mock = new MockWager();

/** The service that charges and settles solo races: practice credits until a wallet is connected. */
export const activeWager = (): Wager => (wallet.address && !globalThis.ZNK_WALLET_PANEL ? wallet : mock);

/** There is a token here that a wallet can hold, and a chain that knows it. */
export const canConnect = (): boolean => CONFIG.MINT !== '' && CONFIG.RPC !== '';

/** The player's address, or null: the desktop app's own wallet goes first. */
export const playerAddress = (): string | null =>
  globalThis.ZNK_WALLET_PANEL ? globalThis.ZNK_WALLET_PANEL.address() : wallet.address;

const listeners: (() => void)[] = [];

/** Called when the wallet or its balance may have changed. */
export function onWalletChange(listener: () => void): void {
  listeners.push(listener);
}

/** Whoever moves money calls this afterwards. */
export function refreshWallet(): void {
  for (const listener of listeners) semErro(listener);
}

const roads = () => import('./connect/connect.ts');

/** The connect button: it connects, or lets go of what is connected. What `next` says is told where a wallet is chosen. */
export async function pressConnect(next?: { signs: boolean }): Promise<void> {
  if (globalThis.ZNK_WALLET_PANEL) return globalThis.ZNK_WALLET_PANEL.open();
  if (!canConnect()) return;
  const { connectFlow } = await roads();
  try {
    if (wallet.address) {
      forget();
      sessao.sair();
      // Its wallet may take its time, or tell the page in turn that it left.
      const left = wallet.disconnect();
      wallet.setAdapter(null);
      refreshWallet();
      await left;
    } else {
      await connectFlow(next);
    }
  } catch (error) {
    toast(messageOf(error) || 'wallet error', 'harm');
  }
}

/** Takes up the connection that this tab had, or that a wallet's app sent the player for. */
export function resumeWallet(): void {
  const page = new URL(location.href);
  const app = page.searchParams.get('wc');
  if (app !== null) {
    // A reload must not ask again.
    page.searchParams.delete('wc');
    semErro(() => history.replaceState(history.state, '', page));
  }
  if (globalThis.ZNK_WALLET_PANEL) void import('./adapters/desktop.ts').then(({ followDesktop }) => followDesktop());
  else if (canConnect() && (app ?? remembered() ?? (globalThis.ZNK_PHANTOM_DL?.ativo() || null))) {
    void roads().then(({ resume }) => resume(app));
  }
}
