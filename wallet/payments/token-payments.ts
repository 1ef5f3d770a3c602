// Balances, entries and burns of the token. Whatever is wrong with a payment is found before the wallet is asked.
import { content } from '../../content/content.ts';
import { request } from '../../ui/request.ts';
import { baseUnits, fmtRaw, LARGEST, readUnits } from '../amounts.ts';
import { CONFIG } from '../config.ts';
import type { MuzzoWager } from '../economy/muzzo-wager.ts';
import { showStage } from './progress.ts';
import { rpc } from '../rpc.ts';
import { solana } from '../solana-config.ts';
import type { BurnReceipt, ChargeMeta, ChargeReceipt, Leaves, SettleRequest, SettleResult, WalletBalance } from '../economy/wager.ts';

const LAMPORTS = 1e9;
/** Milliseconds. */
const JUDGING = 60_000;

/** The highest price that a burn can have; no answer of a server changes it. */
function ceiling(): bigint {
  const { QUEIMA, VEICULO, TROCA_NICK_RAW } = content;
  const prices = [QUEIMA.porNivel * QUEIMA.maxNivel * QUEIMA.chaves.length, VEICULO.precoRaw, TROCA_NICK_RAW];
  return BigInt(Math.max(...prices));
}

interface TokenAccounts {
  value?: {
    account: { data: { parsed: { info: { mint?: string; tokenAmount: { uiAmount?: number | null; amount?: string; decimals: number } } } } };
  }[];
}

export interface Coin {
  mint: string;
  /** The token program that owns the mint. */
  program: string;
  decimals: number;
  symbol: string;
}

const MUZZO: Coin = { mint: CONFIG.MINT, program: solana.MUZZO_TOKEN_PROGRAM, decimals: CONFIG.DECIMALS, symbol: CONFIG.SYMBOL };

export async function balanceOf(address: string, { mint: wanted, program, decimals: unit }: Coin = MUZZO): Promise<WalletBalance> {
  const accounts = async (filter: object): Promise<NonNullable<TokenAccounts['value']>> => {
    const how = { encoding: 'jsonParsed', commitment: 'confirmed' };
    return (await rpc<TokenAccounts | null>('getTokenAccountsByOwner', [address, filter, how]))?.value ?? [];
  };
  let found = await accounts({ mint: wanted });
  // Some nodes find a mint of the classic token program only.
  if (found.length === 0) found = await accounts({ programId: program });
  const balance: WalletBalance = { ui: 0, raw: 0n, decimals: unit, mock: false };
  for (const { account } of found) {
    const { mint, tokenAmount } = account.data.parsed.info;
    if (mint && mint !== wanted) continue;
    balance.ui += tokenAmount.uiAmount ?? 0;
    balance.raw += BigInt(tokenAmount.amount ?? 0);
    balance.decimals = tokenAmount.decimals;
  }
  return balance;
}

export async function solOf(address: string): Promise<number> {
  const { value } = await rpc<{ value: number }>('getBalance', [address, { commitment: 'confirmed' }]);
  return value / LAMPORTS;
}

export async function charge(wager: MuzzoWager, amount: number, meta?: ChargeMeta, leaves?: Leaves): Promise<ChargeReceipt> {
  const { destino = '', mint = '', raw } = (meta ?? {}) as { destino?: string; mint?: string; raw?: string };
  if (!CONFIG.TREASURY) {
    throw new Error('TREASURY NOT CONFIGURED — paid entry is disabled until a race treasury address is set in web3');
  }
  if (!wager.address) throw new Error('WALLET NOT CONNECTED');
  if (destino && destino !== CONFIG.TREASURY) {
    throw new Error('DESTINO DIVERGENTE — o servidor pediu outro endereço de tesouraria; nada foi enviado');
  }
  if (mint && mint !== CONFIG.MINT) throw new Error('MOEDA DIVERGENTE — o servidor pediu outro token; nada foi enviado');
  const units = raw == null ? baseUnits(amount) : readUnits(raw);
  if (units === null || units > LARGEST) throw new Error('valor de pagamento invalido');
  const memo = meta ? JSON.stringify(meta) : '';
  const opens = (): void => showStage('asking');
  try {
    const receipt = await pay(wager, { amount: units, to: CONFIG.TREASURY, memo, opens, leaves });
    showStage('done');
    return { ref: receipt.signature, ...receipt, mock: false };
  } catch (error) {
    showStage('refused');
    throw error;
  }
}

interface Moments {
  /**
   * Right before the wallet is asked; what it throws keeps the wallet closed. Beyond block `lastHeight` the chain takes the
   * transaction no more.
   */
  opens?(lastHeight: number): void;
  leaves?: Leaves | undefined;
}

export interface BurnOrder extends Moments {
  /** Base units. */
  rawAmount: string | number | bigint;
  memo: string;
  mint?: string;
}

export async function burn(wager: MuzzoWager, { rawAmount, memo, mint, ...moments }: BurnOrder): Promise<BurnReceipt> {
  if (!wager.address) throw new Error('WALLET NOT CONNECTED');
  if (mint && mint !== CONFIG.MINT) throw new Error('MOEDA DIVERGENTE — o servidor pediu outro token; nada foi queimado');
  const amount = readUnits(rawAmount);
  if (!amount) throw new Error('valor de queima invalido');
  const most = ceiling();
  if (amount > most) {
    throw new Error(`VALOR ACIMA DO TETO — esta queima nao custa mais que ${fmtRaw(most)} ${CONFIG.SYMBOL}; nada foi queimado`);
  }
  return pay(wager, { amount, memo, ...moments });
}

interface Order extends Moments {
  /** The game token unless another is named. */
  coin?: Coin;
  amount: bigint;
  /** Without a receiver the tokens are burned. */
  to?: string;
  memo: string;
}

/** The one transaction of a payment: whoever calls this has compared what is asked for with what the player saw. */
export async function pay(wager: MuzzoWager, { coin = MUZZO, amount, to, memo, opens, leaves }: Order): Promise<{ signature: string; explorer: string }> {
  const { provider } = wager;
  const from = wager.address!;
  const build = await import('./transaction.ts').catch(() => {
    throw new Error('could not load @solana/kit');
  });
  if ((await balanceOf(from, coin)).raw < amount) throw new Error(`NOT ENOUGH ${coin.symbol}`);
  const latest = await rpc<{ value: { blockhash: string; lastValidBlockHeight: number } } | undefined>('getLatestBlockhash', [{ commitment: 'finalized' }]);
  if (!latest?.value) throw new Error('RPC sem blockhash');
  const { blockhash, lastValidBlockHeight } = latest.value;
  const transaction = await build.unsigned({ coin, from, to, amount, memo, blockhash });
  opens?.(lastValidBlockHeight);
  if (!provider!.deeplink) leaves?.();
  const reply = await provider!.signAndSendTransaction(transaction, leaves);
  const signature = typeof reply === 'string' ? reply : reply.signature;
  return { signature, explorer: `${CONFIG.EXPLORER}/tx/${signature}` };
}

/** Asks the server that serves the page to pay a prize. It runs the race again first, which takes its time. */
export async function claim(address: string | null, result: SettleRequest): Promise<SettleResult> {
  return request('/api/settle', { body: { address, result }, timeout: JUDGING });
}
