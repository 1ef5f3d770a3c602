// The real token, held by the player's own wallet. What needs the chain is loaded when it is first asked for.
import { local } from '../../ui/store.ts';
import type { ConnectOptions, PublicKey, WalletAdapter } from '../adapter.ts';
import { CONFIG } from '../config.ts';
import type { BurnReceipt, ChargeMeta, ChargeReceipt, Leaves, SettleRequest, SettleResult, Wager, WalletBalance } from './wager.ts';

const CLAIMS = 'znk2_claims';
/** Why a prize waits where no server pays any. */
export const OFFLINE = 'payout-server-offline';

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

/** Whatever connects and signs: an adapter of ours, or an object that a wallet put into the page. */
export type Provider = Pick<WalletAdapter, 'publicKey' | 'connect' | 'signAndSendTransaction'> &
  Partial<Pick<WalletAdapter, 'name' | 'source' | 'deeplink' | 'disconnect' | 'on' | 'signMessage'>>;

const tokens = () => import('../payments/token-payments.ts');

export class MuzzoWager implements Wager {
  readonly kind = 'muzzo';
  address: string | null = null;
  provider: Provider | null = null;
  adapter: WalletAdapter | null = null;
  walletName = '';
  /** The last one that was asked to connect. Until it has, payments go on with the one that is connected. */
  #asked: Provider | null = null;
  /** Who paid an entry, by its receipt: the prize is theirs, whatever is connected by then. */
  readonly #payers = new Map<string | null, string>();

  setAdapter(adapter: WalletAdapter | null): this {
    this.adapter = adapter;
    return this;
  }

  /** What `connect` would use. */
  detect(): Provider | null {
    const page = globalThis as Record<string, unknown>;
    const { solana } = Object(page['phantom']) as Record<string, unknown>;
    const flagged = (wallet: unknown, flag: string): unknown => (Object(wallet) as Record<string, unknown>)[flag] && wallet;
    const injected =
      flagged(solana, 'isPhantom') || flagged(page['solana'], 'isPhantom') || flagged(page['solflare'], 'isSolflare') || page['backpack'];
    return this.adapter ?? (injected as Provider | undefined) ?? null;
  }

  available(): boolean {
    return this.detect() !== null || Boolean(globalThis.ZNK_WALLETS?.list().some(({ installed }) => installed));
  }

  /** A wallet that answers after another was chosen changes nothing. Whoever chose the same one twice has its first answer. */
  async connect(options?: ConnectOptions): Promise<{ address: string; label: string }> {
    const provider = this.detect();
    if (!provider) throw new Error('NO SOLANA WALLET FOUND — install Phantom or MetaMask');
    this.#asked = provider;
    const label = provider.name || 'WALLET';
    const reply = await provider.connect(options);
    const key = reply?.publicKey ?? provider.publicKey;
    if (!key) throw new Error('WALLET NOT CONNECTED');
    const same = this.#asked === provider || (provider.name !== undefined && this.#asked.name === provider.name);
    if (!same) throw new Error('another wallet was chosen');
    this.provider = provider;
    const address = key.toString();
    this.walletName = label;
    this.address = address;
    const follow = (now: PublicKey | null): void => {
      if (this.provider === provider) this.address = now?.toString() ?? null;
    };
    provider.on?.('disconnect', () => follow(null));
    provider.on?.('accountChanged', follow);
    return { address, label };
  }

  async disconnect(): Promise<void> {
    this.address = null;
    await this.provider?.disconnect?.();
  }

  async balance(): Promise<WalletBalance> {
    const { address } = this;
    return address ? (await tokens()).balanceOf(address) : { ui: 0, raw: 0n, decimals: CONFIG.DECIMALS };
  }

  /** In SOL, which pays the chain's fees. */
  async solBalance(): Promise<number> {
    const { address } = this;
    return address ? (await tokens()).solOf(address) : 0;
  }

  /** Pays an entry of whole tokens, or the exact amount that `meta` names. */
  async charge(amount: number, meta?: ChargeMeta, leaves?: Leaves): Promise<ChargeReceipt> {
    const payer = this.address;
    const receipt = await (await tokens()).charge(this, amount, meta, leaves);
    this.#payers.set(receipt.ref, payer!);
    return receipt;
  }

  async queimar(rawAmount: string | number | bigint, memo: string, mint?: string): Promise<BurnReceipt> {
    return (await tokens()).burn(this, { rawAmount, memo, mint });
  }

  /** Writes the prize down unless a server pays it: a browser cannot pay out of the treasury. */
  async settle(result?: SettleRequest): Promise<SettleResult> {
    if (!result?.prize) return { paid: 0 };
    const address = result.payer ?? this.#payers.get(result.raceRef) ?? this.address;
    const offline: SettleResult = { paid: 0, pending: result.prize, reason: OFFLINE };
    const settled = CONFIG.PAYOUTS_LIVE ? await (await tokens()).claim(address, result) : offline;
    if (!settled.pending) return settled;
    const stored = local.getJson(CLAIMS);
    const claim: PrizeClaim = {
      at: new Date().toISOString(),
      address,
      prize: result.prize,
      race: result.raceRef,
      status: 'pending-server',
    };
    local.setJson(CLAIMS, [...(Array.isArray(stored) ? stored : []), claim]);
    return settled;
  }
}
