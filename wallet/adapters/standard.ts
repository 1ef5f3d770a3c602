// Wallets that announce themselves by the Wallet Standard: extensions, and the connectors that bring apps onto the page.
import { bytesOf, type PublicKey, type WalletAdapter } from '../adapter.ts';
import { b58, isSolanaAddress } from '../base58.ts';

export const CHAIN = 'solana:mainnet';

interface Account {
  address: string;
  chains?: readonly string[];
}
type Signed = { signature: string | Uint8Array };
type Reply = Signed | readonly Signed[];

/** What is read of such a wallet. */
export interface StandardWallet {
  name: string;
  icon?: string;
  accounts?: readonly Account[];
  features: {
    'standard:connect'?: { connect(options?: { silent: true }): Promise<{ accounts?: readonly Account[] }> };
    'standard:disconnect'?: { disconnect(): Promise<void> };
    'standard:events'?: { on(event: 'change', listener: (change: { accounts?: readonly Account[] }) => void): () => void };
    'solana:signTransaction'?: object;
    'solana:signAndSendTransaction'?: {
      signAndSendTransaction(input: { account: Account; chain: string; transaction: Uint8Array }): Promise<Reply>;
    };
    'solana:signMessage'?: { signMessage(input: { account: Account; message: Uint8Array }): Promise<Reply> };
  };
}

export function standardAdapter(wallet: StandardWallet): WalletAdapter {
  const { name, icon = null, features } = wallet;
  const NAME = name.toUpperCase();
  let account: Account | null = null;
  let key: PublicKey | null = null;
  let subscriptions: (() => void)[] = [];

  // The one place that sets account and key, so that the two always name the same address. Each
  // key holds on to its own account: one handed out earlier still reads the old address after a
  // change.
  const take = (chosen: Account | null): void => {
    account = chosen;
    key = chosen && { toString: () => chosen.address };
  };
  const connected = (): Account => {
    if (!account) throw new Error('WALLET NOT CONNECTED');
    return account;
  };

  return {
    id: `std:${name}`,
    name,
    icon,
    source: 'standard',
    installed: true,
    get publicKey() {
      return key;
    },
    async connect({ silent } = {}) {
      const feature = features['standard:connect'];
      if (!feature) throw new Error(`${name} cannot connect`);
      const reply = await (silent ? feature.connect({ silent }) : feature.connect());
      // Only a missing list falls back to the wallet's own. An empty one stays empty and ends in
      // the error for no Solana account, as when a silent request finds no earlier approval.
      const accounts = reply?.accounts ?? wallet.accounts ?? [];
      const chosen = solanaAccount(accounts);
      // Looks at the first account alone, and only once no usable one was found. The pattern is 0x
      // and 40 hex digits, which base58 can never match, as it has no 0.
      if (!chosen && /^0x[\da-f]{40}$/i.test(accounts[0]?.address ?? '')) {
        throw new Error(
          `${NAME} GAVE AN ETHEREUM ACCOUNT. $MUZZO LIVES ON SOLANA — open ${name}, add a Solana account ` +
            '(Accounts → Add account → Solana), pick it, and connect again.',
        );
      }
      if (!chosen) throw new Error(`NO SOLANA ACCOUNT IN ${NAME}`);
      take(chosen);
      return { publicKey: key! };
    },
    async disconnect() {
      // Forgotten before anything is awaited: the key reads null even while the wallet is still
      // disconnecting, or if it fails to. The subscriptions go next, so the wallet's own change to
      // an empty list is not reported as a disconnect.
      take(null);
      for (const unsubscribe of subscriptions) {
        try {
          unsubscribe();
        } catch {
          // It is the wallet's own list.
        }
      }
      subscriptions = [];
      await features['standard:disconnect']?.disconnect();
    },
    on(event: 'disconnect' | 'accountChanged', callback: (key: PublicKey | null) => void) {
      // The standard has a single change event, from which both of ours are told apart. A list
      // with a Solana account calls only the accountChanged callbacks, one without calls only the
      // disconnect ones. The new account is taken before the callback runs, so without a
      // subscription for its kind a change leaves the key as it was.
      const unsubscribe = features['standard:events']?.on('change', ({ accounts }) => {
        if (!accounts) return;
        const chosen = solanaAccount(accounts);
        if (Boolean(chosen) !== (event === 'accountChanged')) return;
        take(chosen);
        callback(key);
      });
      if (unsubscribe) subscriptions.push(unsubscribe);
    },
    async signAndSendTransaction(transaction) {
      const feature = features['solana:signAndSendTransaction'];
      if (!feature) throw new Error(`${name} cannot send transactions`);
      // Throws here when no account is connected, before the wallet is asked for anything.
      const input = { account: connected(), chain: CHAIN, transaction: bytesOf(transaction) };
      return { signature: signatureOf(await feature.signAndSendTransaction(input)) };
    },
    async signMessage(text) {
      const feature = features['solana:signMessage'];
      if (!feature) throw new Error(`${name} nao sabe assinar texto`);
      return signatureOf(await feature.signMessage({ account: connected(), message: new TextEncoder().encode(text) }));
    },
  };
}

/** A wallet of many chains may name another one first. */
function solanaAccount(accounts: readonly Account[]): Account | null {
  const usable = accounts.filter(({ address }) => isSolanaAddress(address));
  // An account that lists the chain goes first; failing that, the first with a Solana-shaped
  // address, since `chains` may be left out. Of an 0x address and a Solana one without chains, the
  // second is chosen.
  return usable.find(({ chains }) => chains?.includes(CHAIN)) ?? usable[0] ?? null;
}

function signatureOf(reply: Reply): string {
  // The reply is one result or a list of them. A single transaction or text was sent, so the first
  // entry is the one.
  const { signature } = 'signature' in reply ? reply : reply[0]!;
  return typeof signature === 'string' ? signature : b58(signature);
}
