// The real token. No wallet can be connected yet, so every payment is refused before anything is signed.
import { local } from '../ui/store.ts';
import { CONFIG } from './config.ts';
import type { ChargeReceipt, SettleRequest, SettleResult, Wager, WalletBalance } from './wager.ts';

const CLAIMS = 'znk2_claims';

/** A prize that waits on the device for the server that pays. */
export interface PrizeClaim {
  /** ISO 8601. */
  at: string;
  address: string | null;
  /** Base units. */
  prize: number;
  /** Receipt of the entry. */
  race: string | null;
  status: 'pending-server';
}

export class MuzzoWager implements Wager {
  readonly kind = 'muzzo';
  address: string | null = null;
  walletName = '';

  async balance(): Promise<WalletBalance> {
    return { ui: 0, raw: 0, decimals: CONFIG.DECIMALS };
  }

  async charge(): Promise<ChargeReceipt> {
    if (!CONFIG.TREASURY) {
      throw new Error('TREASURY NOT CONFIGURED — paid entry is disabled until a race treasury address is set in web3');
    }
    throw new Error('WALLET NOT CONNECTED');
  }

  async queimar(): Promise<never> {
    throw new Error('WALLET NOT CONNECTED');
  }

  /** Writes the prize down until a server pays it: a browser cannot pay out of the treasury. */
  async settle(result?: SettleRequest): Promise<SettleResult> {
    if (!result?.prize) return { paid: 0 };
    const stored = local.getJson(CLAIMS);
    const claim: PrizeClaim = {
      at: new Date().toISOString(),
      address: this.address,
      prize: result.prize,
      race: result.raceRef,
      status: 'pending-server',
    };
    local.setJson(CLAIMS, [...(Array.isArray(stored) ? stored : []), claim]);
    return { paid: 0, pending: result.prize, reason: 'payout-server-offline' };
  }
}
