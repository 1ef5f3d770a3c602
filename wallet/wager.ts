// What the game asks of whatever holds the player's money, real or practice.

export interface WalletBalance {
  /** Whole tokens. */
  ui: number;
  /** Base units; practice credits know none. */
  raw: number;
  decimals: number;
  mock?: boolean;
}

/** What a solo entry is for; the payment's memo carries it. */
export interface ChargeMeta {
  game: 'znk';
  stage: string;
  mode: string;
  /** Base units. */
  bet: number;
  /** Who brought the player. */
  ref?: string;
}

export interface ChargeReceipt {
  ref: string;
  signature: string | null;
  mock: boolean;
}

export interface SettleRequest {
  /** Base units. */
  prize: number;
  /** Receipt of the entry. */
  raceRef: string | null;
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
