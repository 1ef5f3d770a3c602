// Wallets that put an object of their own into the page, as all did before there was a standard.
import type { ConnectOptions, PublicKey, UnsignedTransaction, WalletAdapter } from '../adapter.ts';
import { b58 } from '../base58.ts';

type Listener = (key: PublicKey | null) => void;

export interface Injected {
  isPhantom?: boolean;
  isSolflare?: boolean;
  publicKey: PublicKey | null;
  connect(options?: ConnectOptions): Promise<{ publicKey: PublicKey }>;
  disconnect?(): Promise<unknown>;
  on?(event: string, callback: Listener): void;
  off?(event: string, callback: Listener): void;
  signAndSendTransaction(transaction: UnsignedTransaction | Uint8Array): Promise<{ signature: string } | string>;
  signMessage?(message: Uint8Array, display: 'utf8'): Promise<{ signature: string | Uint8Array } | string | Uint8Array>;
}

/** Those that are here, by name. */
export function injectedWallets(): [name: string, wallet: Injected][] {
  const page = globalThis as { phantom?: { solana?: Injected }; solana?: Injected; solflare?: Injected; backpack?: Injected };
  // The wallet may sit in either place, and `solana` may belong to another one: only an object
  // with isPhantom set counts, and page.phantom.solana wins where both carry the flag.
  const phantom = [page.phantom?.solana, page.solana].find((wallet) => wallet?.isPhantom);
  const solflare = page.solflare?.isSolflare ? page.solflare : undefined;
  const found: [string, Injected | undefined][] = [['Phantom', phantom], ['Solflare', solflare], ['Backpack', page.backpack]];
  // Backpack needs no flag, only to be present. Absent wallets fall out here and the order stays:
  // Solflare and Backpack alone give two entries, Solflare first.
  return found.filter((entry): entry is [string, Injected] => Boolean(entry[1]));
}

export function injectedAdapter(name: string, wallet: Injected): WalletAdapter {
  /** The wallet outlives every connection. */
  let subscriptions: [event: string, callback: Listener][] = [];
  return {
    id: `inj:${name}`,
    name,
    icon: null,
    source: 'injected',
    installed: true,
    // Read from the wallet at each access, so no copy here can lag behind an account changed over
    // there.
    get publicKey() {
      return wallet.publicKey;
    },
    connect: () => wallet.connect(),
    async disconnect() {
      // Callbacks come off before the wallet is told to disconnect, so where it has `off`, an
      // event raised by that call reaches none of them.
      for (const subscription of subscriptions) wallet.off?.(...subscription);
      subscriptions = [];
      await wallet.disconnect?.();
    },
    on(event: string, callback: Listener) {
      wallet.on?.(event, callback);
      subscriptions.push([event, callback]);
    },
    signAndSendTransaction: (transaction) => wallet.signAndSendTransaction(transaction),
    async signMessage(text) {
      if (!wallet.signMessage) throw new Error(`${name} nao sabe assinar texto`);
      const reply = await wallet.signMessage(new TextEncoder().encode(text), 'utf8');
      // Text is ruled out first because `in` throws on a string. Bare bytes are an object without
      // a `signature` key and pass through whole.
      const signature = typeof reply === 'object' && 'signature' in reply ? reply.signature : reply;
      return typeof signature === 'string' ? signature : b58(signature);
    },
  };
}
