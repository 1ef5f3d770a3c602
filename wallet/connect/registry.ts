// Where wallets announce themselves: the page asks those that are there, and hears those that come later.
import { semErro } from '../../ui/attempt.ts';
import type { StandardWallet } from '../adapters/standard.ts';

/** By name, in the order in which the names were first heard. */
const known = new Map<string, StandardWallet>();
const listeners: (() => void)[] = [];

/** Handed to the wallets. */
const api = {
  register(...wallets: (StandardWallet | undefined)[]): () => void {
    const before = known.size;
    for (const wallet of wallets) {
      // A wallet for other chains alone would be a dead button here.
      const { features } = wallet ?? {};
      if (!wallet?.name || !(features?.['solana:signAndSendTransaction'] ?? features?.['solana:signTransaction'])) continue;
      known.set(wallet.name, wallet);
    }
    if (known.size > before) for (const listener of listeners) semErro(listener);
    return () => {};
  },
  get: () => registeredWallets(),
  on: () => () => {},
};

export const registeredWallets = (): StandardWallet[] => [...known.values()];

/** Called whenever a wallet with a new name comes, which may be in the middle of a sweep. */
export function onGain(listener: () => void): void {
  listeners.push(listener);
}

/** Asks the wallets that are on the page already. */
export function sweep(): void {
  semErro(() => void dispatchEvent(new CustomEvent('wallet-standard:app-ready', { detail: api })));
}

addEventListener('wallet-standard:register-wallet', (event) => {
  semErro(() => (event as CustomEvent<(registry: typeof api) => void>).detail(api));
});
