// The player's session with the game server, proved by a signature of the wallet. It ends with the tab: a token that can
// spend must not outlive it on a shared computer.
import { session as store } from '../ui/store.ts';
import type { WalletAdapter } from './adapter.ts';

const KEY = 'znk.sessao.v1';

export interface WalletSession {
  token: string;
  wallet: string;
  expiresAt: string | number | null;
}

/** Whoever signs the server's phrase, and its address. */
export interface Signer {
  adaptador: Pick<WalletAdapter, 'signMessage'> | null;
  endereco: string | null;
}

let current = stored();

function stored(): WalletSession | null {
  const found = store.getJson(KEY) as WalletSession | null;
  return typeof found?.token === 'string' && found.token ? found : null;
}

function hold(session: WalletSession | null): WalletSession | null {
  current = session;
  if (session) store.setJson(KEY, session);
  else store.remove(KEY);
  return session;
}

const signIn = () => import('./sign-in.ts');

export const sessao = {
  /** Signs in anew. */
  async entrar(signer?: Signer): Promise<WalletSession> {
    return hold(await (await signIn()).signIn(signer))!;
  },
  /** The session while the server honours it, else null. */
  async conferir(): Promise<WalletSession | null> {
    const asked = current;
    if (!asked) return null;
    const wallet = await (await signIn()).checkWallet(asked.token).catch(() => null);
    // Meanwhile the player may have signed in anew: that session is not the one that was asked about.
    if (current?.token !== asked.token) return current;
    return hold(wallet ? { ...asked, wallet } : null);
  },
  /** Takes over the session of the desktop app. */
  async adotarDesktop(): Promise<boolean> {
    const ask = globalThis.zinkoWallet?.getSession;
    if (!ask) return false;
    try {
      const found = await ask();
      hold(found?.token ? { token: found.token, wallet: found.wallet, expiresAt: found.expiresAt ?? null } : null);
      return current !== null;
    } catch {
      return false;
    }
  },
  /** The server no longer knows this session. A newer one stays. */
  esquecer(token: string): void {
    if (current?.token === token) hold(null);
  },
  sair(): void {
    const token = current?.token;
    hold(null);
    if (token) void signIn().then(({ revoke }) => revoke(token)).catch(() => {});
  },
  token: (): string | null => current?.token ?? null,
  carteira: (): string | null => current?.wallet ?? null,
  tem: (): boolean => current !== null,
};
export type Session = typeof sessao;

if (globalThis.zinkoWallet?.onStatus) {
  void sessao.adotarDesktop();
  globalThis.zinkoWallet.onStatus(() => void sessao.adotarDesktop());
}
