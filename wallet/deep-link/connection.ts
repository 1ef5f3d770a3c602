// What this tab knows of its link to Phantom's app. Secret keys stand in the tab's own store and nowhere else: they end
// with it, and no other tab reads them.
import { semErro } from '../../ui/attempt.ts';
import { local, session } from '../../ui/store.ts';
import type { PublicKey } from '../adapter.ts';
import { b58dec } from '../base58.ts';
import { PENDING, REPLY, type DeepLinkReply } from './mailbox.ts';

const KEY = 'znk.pdl.v1';
/** Milliseconds after which a request that nobody answered, and an answer that nobody took, count no more. */
const OLD = 15 * 60_000;

/** One side's keys for sealed boxes, in base58. */
export interface KeyPair {
  sec: string;
  pub: string;
}

/** The connection that the player approved. */
export interface DeepLinkConnection extends KeyPair {
  /** The player's address. */
  pk: string;
  /** Phantom's word for this connection; every request brings it back. */
  session: string;
  phantomPub: string;
  /** Milliseconds since the epoch. */
  t: number;
}

/** The request that is out at Phantom. A connect brings the keys that its answer is sealed for. */
export interface PendingDeepLinkRequest extends Partial<KeyPair> {
  id: string;
  tipo: 'connect' | 'signMessage' | 'signTransaction';
  t: number;
}

export function isWallet(address: unknown): address is string {
  try {
    return typeof address === 'string' && b58dec(address).length === 32;
  } catch {
    return false;
  }
}

export function conexao(): DeepLinkConnection | null {
  const found = session.getJson(KEY) as DeepLinkConnection | null;
  return found?.session && isWallet(found.pk) && found.sec && found.pub && found.phantomPub ? found : null;
}

export function keep(connection: DeepLinkConnection): DeepLinkConnection {
  session.setJson(KEY, connection);
  return connection;
}

interface Link {
  /** The account that the game uses. */
  key: PublicKey | null;
  /** Who wants to know when it is gone. */
  gone: (() => void)[];
  /** The one request that waits for Phantom. */
  waiting: { id: string; fail(error: Error): void } | null;
}

export const link: Link = { key: null, gone: [], waiting: null };

/** Phantom knows this connection no more, or the player has let go of it. */
export function esquecer(): void {
  session.remove(KEY);
  link.key = null;
  const listeners = link.gone;
  link.gone = [];
  for (const listener of listeners) semErro(listener);
}

/** A connect that was out when the tab was loaded anew; `young` enough to be finished. */
export function pendingConnect(young = false): (PendingDeepLinkRequest & KeyPair) | null {
  const found = session.getJson(PENDING) as (PendingDeepLinkRequest & KeyPair) | null;
  if (found?.tipo !== 'connect' || !found.sec) return null;
  return young && isOld(found) ? null : found;
}

/** Clears away what earlier visits have left. */
export function arrumarAoAbrir(active: boolean): void {
  local.remove(KEY);
  if (active && !local.get('znk.pdl.migrou')) {
    // Earlier releases connected phones in another way and remembered it for good.
    if (local.get('znk2_wallet_name') === 'Mobile Wallet Adapter') local.remove('znk2_wallet_name');
    local.remove('SolanaMobileWalletAdapterDefaultAuthorizationCache');
    local.set('znk.pdl.migrou', '1');
  }
  for (const key of local.keys()) {
    if (key.startsWith(REPLY) && isOld(local.getJson(key) as DeepLinkReply | null)) local.remove(key);
  }
  const pending = local.getJson(PENDING) as PendingDeepLinkRequest | null;
  if (pending && isOld(pending)) local.remove(PENDING);
}

const isOld = (record: { t: number } | null): boolean => !(Date.now() - Number(record?.t ?? NaN) <= OLD);
