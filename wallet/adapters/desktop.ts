// The desktop app's wallet: the player signs in the system's browser, and the app passes on what comes of it.
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { bytesOf, type WalletAdapter } from '../adapter.ts';
import { refreshWallet, wallet } from '../connection.ts';

/** The page's wallet follows what the app's panel reports. */
export function followDesktop(): void {
  const sync = (): void => {
    sincronizarCarteiraDesktop();
    refreshWallet();
  };
  globalThis.ZNK_WALLET_PANEL?.onChange(sync);
  sync();
}

function sincronizarCarteiraDesktop(): void {
  const sign = globalThis.zinkoWallet?.signTransaction;
  if (!globalThis.ZNK_WALLET_PANEL || !sign) return;
  const address = globalThis.ZNK_WALLET_PANEL.address();
  const ours = wallet.provider?.source === 'desktop';
  if (address) {
    wallet.address = address;
    wallet.walletName = 'WALLET';
    if (!ours) wallet.provider = adaptadorDesktop(sign);
  } else if (ours) {
    wallet.address = null;
    wallet.provider = null;
  }
}

type Sign = (transaction: string) => Promise<{ signature: string }>;

/** `told`: what the player reads while the other window asks. */
export const adaptadorDesktop = (sign: Sign, told = 'approve the transaction in your browser'): WalletAdapter => ({
  name: 'Wallet',
  source: 'desktop',
  installed: true,
  get publicKey() {
    const { address } = wallet;
    return address === null ? null : { toString: () => address };
  },
  async connect() {
    return { publicKey: this.publicKey! };
  },
  async disconnect() {},
  on() {},
  async signAndSendTransaction(transaction) {
    const base64 = btoa(String.fromCharCode(...bytesOf(transaction)));
    toast(T(told));
    const { signature } = await sign(base64);
    return { signature };
  },
});
