// Balances, entries and burns of the token. Whatever is wrong with a payment is found before the wallet is asked.
import { content } from '../content/content.ts';
import { request } from '../ui/request.ts';
import { baseUnits, fmtRaw, LARGEST, readUnits } from './amounts.ts';
import { CONFIG } from './config.ts';
import { insist } from './insist.ts';
import type { MuzzoWager } from './muzzo-wager.ts';
import { showStage } from './progress.ts';
import { rpc } from './rpc.ts';
import { solana } from './solana-config.ts';
import type { BurnReceipt, ChargeMeta, ChargeReceipt, SettleRequest, SettleResult, WalletBalance } from './wager.ts';

const LAMPORTS = 1e9;
/** Milliseconds. */
const JUDGING = 60_000;

/** The highest price that a burn can have; no answer of a server changes it. */
function ceiling(): bigint {
  const { QUEIMA, VEICULO, TROCA_NICK_RAW } = content;
  // The first price is every level of every key bought at once: 10 a level, 5 levels and 3 keys
  // would give 150. The highest of the three prices is the limit, whichever thing is being bought.
  const prices = [QUEIMA.porNivel * QUEIMA.maxNivel * QUEIMA.chaves.length, VEICULO.precoRaw, TROCA_NICK_RAW];
  return BigInt(Math.max(...prices));
}

interface TokenAccounts {
  value?: {
    account: { data: { parsed: { info: { mint?: string; tokenAmount: { uiAmount?: number | null; amount?: string; decimals: number } } } } };
  }[];
}

/**
 * Adds up all token accounts of the owner that hold the mint: two with 300 and 200 base units give
 * a `raw` of 500n. Without an account the balance is zero with the configured decimals; a failed
 * call throws instead of reading as zero.
 */
export async function balanceOf(address: string): Promise<WalletBalance> {
  const accounts = async (filter: object): Promise<NonNullable<TokenAccounts['value']>> => {
    const how = { encoding: 'jsonParsed', commitment: 'confirmed' };
    return (await rpc<TokenAccounts | null>('getTokenAccountsByOwner', [address, filter, how]))?.value ?? [];
  };
  let found = await accounts({ mint: CONFIG.MINT });
  // Some nodes find a mint of the classic token program only.
  if (found.length === 0) found = await accounts({ programId: solana.MUZZO_TOKEN_PROGRAM });
  const balance: WalletBalance = { ui: 0, raw: 0n, decimals: CONFIG.DECIMALS, mock: false };
  for (const { account } of found) {
    const { mint, tokenAmount } = account.data.parsed.info;
    // The second query asks by program and so may bring the owner's other tokens too; without this
    // line they would be added to the balance.
    if (mint && mint !== CONFIG.MINT) continue;
    balance.ui += tokenAmount.uiAmount ?? 0;
    // `raw` is summed as bigint and stays exact, which is why `pay` compares this one; `ui` is a
    // sum of floating-point numbers.
    balance.raw += BigInt(tokenAmount.amount ?? 0);
    balance.decimals = tokenAmount.decimals;
  }
  return balance;
}

export async function solOf(address: string): Promise<number> {
  const { value } = await rpc<{ value: number }>('getBalance', [address, { commitment: 'confirmed' }]);
  return value / LAMPORTS;
}

/**
 * The receiver and mint named in `meta` are only compared with the configured ones, and a mismatch
 * throws before the wallet opens. The tokens go to `CONFIG.TREASURY` in either case.
 */
export async function charge(wager: MuzzoWager, amount: number, meta?: ChargeMeta, onOpen?: () => void): Promise<ChargeReceipt> {
  const { destino = '', mint = '', raw } = (meta ?? {}) as { destino?: string; mint?: string; raw?: string };
  if (!CONFIG.TREASURY) {
    throw new Error('TREASURY NOT CONFIGURED — paid entry is disabled until a race treasury address is set in web3');
  }
  if (!wager.address) throw new Error('WALLET NOT CONNECTED');
  if (destino && destino !== CONFIG.TREASURY) {
    throw new Error('DESTINO DIVERGENTE — o servidor pediu outro endereço de tesouraria; nada foi enviado');
  }
  if (mint && mint !== CONFIG.MINT) throw new Error('MOEDA DIVERGENTE — o servidor pediu outro token; nada foi enviado');
  // A `raw` in `meta` wins over `amount`, which then goes unread. It is already in base units, so
  // it must not be scaled again.
  const units = raw == null ? baseUnits(amount) : readUnits(raw);
  if (units === null || units > LARGEST) throw new Error('valor de pagamento invalido');
  const memo = meta ? JSON.stringify(meta) : '';
  // Runs inside `pay`, right before the wallet is asked. `onOpen` goes first: if it throws,
  // 'asking' is never shown, the wallet stays closed and the catch below shows 'refused'.
  const opens = (): void => {
    onOpen?.();
    showStage('asking');
  };
  try {
    const receipt = await pay(wager, { amount: units, to: CONFIG.TREASURY, memo, opens });
    showStage('done');
    return { ref: receipt.signature, ...receipt, mock: false };
  } catch (error) {
    showStage('refused');
    throw error;
  }
}

export interface BurnOrder {
  /** Base units. */
  rawAmount: string | number | bigint;
  memo: string;
  mint?: string;
  /** Called right before the wallet opens; what it throws keeps the wallet closed. */
  opens?(): void;
}

export async function burn(wager: MuzzoWager, { rawAmount, memo, mint, opens }: BurnOrder): Promise<BurnReceipt> {
  if (!wager.address) throw new Error('WALLET NOT CONNECTED');
  if (mint && mint !== CONFIG.MINT) throw new Error('MOEDA DIVERGENTE — o servidor pediu outro token; nada foi queimado');
  const amount = readUnits(rawAmount);
  // Catches null, for what can't be read as units, and 0n alike. An amount equal to the ceiling
  // still passes the next check.
  if (!amount) throw new Error('valor de queima invalido');
  const most = ceiling();
  if (amount > most) {
    throw new Error(`VALOR ACIMA DO TETO — esta queima nao custa mais que ${fmtRaw(most)} ${CONFIG.SYMBOL}; nada foi queimado`);
  }
  // No `to` is given, and that alone makes this a burn and not a transfer.
  return pay(wager, { amount, memo, opens });
}

interface Order {
  amount: bigint;
  /** Without a receiver the tokens are burned. */
  to?: string;
  memo: string;
  opens?(): void;
}

/**
 * Everything that can fail without the wallet comes first: loading the builder, the balance, the
 * blockhash, the building. Only then does `opens` run, so an error before it means that the wallet
 * was not asked.
 */
async function pay(wager: MuzzoWager, { amount, to, memo, opens }: Order): Promise<{ signature: string; explorer: string }> {
  const { provider } = wager;
  const from = wager.address!;
  const build = await import('./transaction.ts').catch(() => {
    throw new Error('could not load @solana/kit');
  });
  if ((await balanceOf(from)).raw < amount) throw new Error(`NOT ENOUGH ${CONFIG.SYMBOL}`);
  // Fetched after the slower checks, because a transaction is only accepted for a short time after
  // its blockhash.
  const { value } = await rpc<{ value: { blockhash: string } }>('getLatestBlockhash', [{ commitment: 'finalized' }]);
  const transaction = await build.unsigned({ from, to, amount, memo, blockhash: value.blockhash });
  opens?.();
  const reply = await provider!.signAndSendTransaction(transaction);
  // The provider may answer with the bare signature or with an object that holds it.
  const signature = typeof reply === 'string' ? reply : reply.signature;
  return { signature, explorer: `${CONFIG.EXPLORER}/tx/${signature}` };
}

/** Asks the server that serves the page to pay a prize. It runs the race again first, which takes its time. */
export async function claim(address: string | null, result: SettleRequest): Promise<SettleResult> {
  // The request is made inside the function, so each further ask gets a full minute of its own.
  return insist(() => request('/api/settle', { body: { address, result }, timeout: JUDGING }));
}
