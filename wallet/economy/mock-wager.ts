// Practice credits: whole tokens that live in the browser and are worth nothing.
import { local } from '../../ui/store.ts';
import { CONFIG } from '../config.ts';
import type { ChargeReceipt, SettleRequest, SettleResult, Wager, WalletBalance } from './wager.ts';

const KEY = 'znk2_credits';
const START = 1_000_000;
const ADDRESS = `MOCK${'1'.repeat(28)}`;

/**
 * The balance lives in browser storage and not in the instance, so several instances share it.
 * Charging and crediting work without `connect`.
 */
export class MockWager implements Wager {
  readonly kind = 'mock';
  address: string | null = null;

  available(): boolean {
    return true;
  }

  async connect(): Promise<{ address: string; label: string }> {
    this.address = ADDRESS;
    return { address: ADDRESS, label: 'PRACTICE CREDITS' };
  }

  async disconnect(): Promise<void> {
    this.address = null;
  }

  async balance(): Promise<WalletBalance> {
    const credits = this.#credits();
    return { ui: credits, raw: BigInt(credits), decimals: 0, mock: true };
  }

  /**
   * A charge equal to the balance passes and leaves 0. No await separates the read from the write,
   * so two calls in one page cannot interleave.
   */
  async charge(amount: number): Promise<ChargeReceipt> {
    const credits = this.#credits();
    if (credits < amount) throw new Error('NOT ENOUGH CREDITS');
    local.set(KEY, String(credits - amount));
    return { ref: `mock-${Date.now()}`, signature: null, mock: true };
  }

  async credit(amount: number): Promise<{ ok: true }> {
    local.set(KEY, String(this.#credits() + Math.round(amount)));
    return { ok: true };
  }

  async settle(result?: SettleRequest): Promise<SettleResult> {
    if (!result?.prize) return { paid: 0 };
    // Prizes come in base units, credits are whole tokens: with 6 decimals, 2,500,000 becomes 2.5,
    // which `credit` rounds to 3. The result still reports base units.
    await this.credit(result.prize / 10 ** CONFIG.DECIMALS);
    return { paid: result.prize, mock: true };
  }

  /** Upgrades cost no practice credits. */
  async queimar(): Promise<{ signature: string; mock: true }> {
    return { signature: `mock-${Date.now()}`, mock: true };
  }

  #credits(): number {
    const stored = Number.parseInt(local.get(KEY) ?? '', 10);
    // A stored 0 is finite and stays 0, so spending everything brings no refill; only a missing or
    // unparsable entry starts afresh.
    if (Number.isFinite(stored)) return stored;
    local.set(KEY, String(START));
    return START;
  }
}
