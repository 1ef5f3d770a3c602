// What the game asks of whatever holds the player's money, real or practice.
import type { RaceLog } from '../../sim/recorder.ts';

export interface WalletBalance {
  /** Whole tokens, for reading only. */
  ui: number;
  /** Base units; for practice credits the same as `ui`. */
  raw: bigint;
  decimals: number;
  mock?: boolean;
}

/** What a payment is for: its JSON text is the payment's memo. */
export interface EntryMeta {
  game: 'znk';
  stage: string;
  mode: string;
  /** Base units. */
  bet: number;
  /** Who brought the player. */
  ref?: string | undefined;
  /** Tells this entry from all others. */
  id?: string;
}

/** A stake at a table, as the server asks for it. Whatever it names is only compared with what the page knows. */
export interface StakeMeta {
  mesa: string;
  /** Base units, exact. */
  raw: string;
  destino?: string;
  mint?: string;
}
export type ChargeMeta = EntryMeta | StakeMeta;

/** Called when money may leave: right before a wallet is asked, or with the signature if the wallet only signs. */
export type Leaves = (signature?: string) => void;

export interface ChargeReceipt {
  ref: string;
  signature: string | null;
  /** The transaction's page in the block explorer. */
  explorer?: string;
  mock: boolean;
}

export interface BurnReceipt {
  signature: string;
  explorer?: string;
  mock?: boolean;
}

export interface SettleRequest {
  /** Base units. */
  prize: number;
  /** Receipt of the entry. */
  raceRef: string | null;
  /** The race that the server issued for it, and what the player did there. */
  raceId?: string | undefined;
  /** Whose entry it was, if this page may not have seen the payment. */
  payer?: string | undefined;
  log?: RaceLog | undefined;
}

export interface SettleResult {
  /** Base units, paid now. */
  paid?: number;
  /** Base units that wait for the server that pays. */
  pending?: number;
  reason?: string;
  mock?: boolean;
}

export interface Wager {
  readonly kind: 'muzzo' | 'mock';
  readonly address: string | null;
  balance(): Promise<WalletBalance>;
  /** Takes an entry in whole tokens. Rejects with a message for the player. */
  charge(amount: number, meta?: ChargeMeta): Promise<ChargeReceipt>;
  settle(result: SettleRequest): Promise<SettleResult>;
}
