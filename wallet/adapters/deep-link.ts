// Phantom's app on the same phone: each request opens it, and its answer comes back by a page of ours.
import type { PublicKey, WalletAdapter } from '../adapter.ts';
import { conexao, esquecer, link } from '../deep-link/connection.ts';
import { requests } from '../deep-link/load.ts';

/** The same one at every connection: whoever listens does so anew after each. */
export const deepLink: WalletAdapter = {
  id: 'dl:Phantom',
  name: 'Phantom',
  icon: null,
  source: 'deeplink',
  installed: true,
  deeplink: true,
  get publicKey() {
    return link.key;
  },
  async connect({ silent } = {}) {
    link.gone = [];
    const found = conexao() ?? (await (silent ? (await requests()).terminarPendente() : (await requests()).conectar()));
    if (!found) throw new Error('not connected');
    const publicKey: PublicKey = { toString: () => found.pk };
    link.key = publicKey;
    return { publicKey };
  },
  /** Phantom is not told: that would open its app. */
  async disconnect() {
    link.gone = [];
    esquecer();
  },
  on(event: string, callback: (key: null) => void) {
    if (event === 'disconnect' && typeof callback === 'function') link.gone.push(() => callback(null));
  },
  signMessage: async (text) => (await requests()).assinarTexto(text),
  signAndSendTransaction: async (transaction, leaves) => (await requests()).assinarEnviar(transaction, leaves),
};
