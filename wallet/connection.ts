// Whose money plays: the page's one connection to a wallet, and practice credits while there is none.
import { semErro } from '../ui/attempt.ts';
import { MockWager } from './mock-wager.ts';
import { MuzzoWager } from './muzzo-wager.ts';
import type { Wager } from './wager.ts';

export const wallet = new MuzzoWager();
export const mock = new MockWager();

/** The service that charges and settles solo races: practice credits until a wallet is connected. */
export const activeWager = (): Wager => (wallet.address ? wallet : mock);

const listeners: (() => void)[] = [];

/** Called when the wallet or its balance may have changed. */
export function onWalletChange(listener: () => void): void {
  listeners.push(listener);
}

/** Whoever moves money calls this afterwards. */
export function refreshWallet(): void {
  for (const listener of listeners) semErro(listener);
}
