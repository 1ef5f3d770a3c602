// Whoever asks for something must be able to pay it: what only a wallet with the money can ask for, a thousand empty ones
// can't keep from everybody else.
import { setTimeout as pause } from 'node:timers/promises';
import { address, getBase64Encoder, getU64Decoder } from '@solana/kit';
import { CHAIN } from '../../protocol/chain.ts';
import { accountOf } from '../../protocol/transactions.ts';
import { Refusal } from '../refusal.ts';
import type { Chain, Currency } from './chain.ts';
import type { ChainError } from './node.ts';
import { answered, notYet, type Sure } from './payment.ts';

/** Milliseconds for the node's answer: somebody has pressed a button. */
const PATIENCE = 3_000;
/** So nodes say that there is no such account. */
const NO_ACCOUNT = -32602;
/** Accounts of which a node tells in one answer, and bytes before the amount in each of them. */
const TOGETHER = 100;
const AMOUNT = 64;

/** Somebody has a place, or wants one, that must be paid. */
export interface Holder {
  wallet: string;
  currency?: Currency;
  /** Base units. */
  price: bigint;
}

/** Base units in the account that a wallet pays from; null while the node is silent. */
export async function purseOf({ rpc, tokens }: Chain, wallet: string, currency: Currency = 'MUZZO'): Promise<bigint | null> {
  const account = await accountOf(address(wallet), tokens[currency]);
  const asked = rpc.getTokenAccountBalance(account, { commitment: 'confirmed' }).send().then(
    ({ value }) => BigInt(value.amount),
    (error: ChainError) => (error.code === NO_ACCOUNT ? 0n : null),
  );
  return Promise.race([asked, pause(PATIENCE, null, { ref: false })]);
}

/** Refuses a purse that holds less than the price. Nobody is refused for a node's silence. */
export function needPrice(purse: bigint | null, price: bigint, currency: Currency = 'MUZZO'): void {
  if (purse === null || purse >= price) return;
  const told = (amount: bigint): string =>
    `${(Number(amount) / 10 ** CHAIN.DECIMALS).toLocaleString('en-US', { maximumFractionDigits: CHAIN.DECIMALS })} ${currency === 'MUZZO' ? CHAIN.SYMBOL : currency}`;
  throw new Refusal('BAD_REQUEST', `This costs ${told(price)}, and your wallet is ${told(price - purse)} short.`);
}

/**
 * For a place that is kept until it is paid. Money that is passed on from wallet to wallet is final in one of them: only there does
 * it count, or one purse would have all places. Where the node is silent nobody could pay either.
 */
export async function needPurse(chain: Chain, wanting: Holder): Promise<void> {
  const held = (['confirmed', 'finalized'] as const).map((commitment) => heldBy(chain, [wanting], commitment));
  const purses = await Promise.race([Promise.all(held).catch(() => null), pause(PATIENCE, null, { ref: false })]);
  if (!purses) throw new Refusal('CHAIN_UNAVAILABLE', 'The chain does not answer. Nothing is lost: try again in a moment.');
  const [now, final] = purses.flatMap(({ amounts }) => amounts);
  needPrice(now!, wanting.price, wanting.currency);
  if (final! < wanting.price) throw notYet('Your money has only just arrived. It counts in a few seconds.');
}

/**
 * Those who can no longer pay for their place, with the slot in which that was so. Each commitment must say it: money may be on
 * its way to the treasury, or to the wallet. Refuses as long as nobody knows.
 */
export async function overdrawn<Of extends Holder>(
  chain: Chain,
  holders: Of[],
  commitments: Sure[] = ['finalized', 'confirmed'],
): Promise<(Of & { slot: bigint })[]> {
  const found: (Of & { slot: bigint })[] = [];
  for (let first = 0; first < holders.length; first += TOGETHER) {
    let some = holders.slice(first, first + TOGETHER).map((holder) => ({ ...holder, slot: 0n }));
    for (const commitment of commitments) {
      if (!some.length) break;
      const { slot, amounts } = await heldBy(chain, some, commitment, commitment === 'confirmed' ? newest - BEHIND : 0n);
      some = some.flatMap((holder, index) => (amounts[index]! < holder.price ? { ...holder, slot } : []));
    }
    found.push(...some);
  }
  return found;
}

/** Slots by which a node may be behind that says what somebody no longer has: it may not know yet what they have got. */
const BEHIND = 10n;
/** The newest that any node has told of. */
let newest = BEHIND;

/** Base units in the accounts from which they pay, and the slot in which they were there. */
async function heldBy({ rpc, tokens }: Chain, holders: Holder[], commitment: Sure, minContextSlot = 0n): Promise<{ slot: bigint; amounts: bigint[] }> {
  const theirs = holders.map(({ currency = 'MUZZO' }) => tokens[currency]);
  const accounts = await Promise.all(holders.map(({ wallet }, index) => accountOf(address(wallet), theirs[index]!)));
  const { context, value } = await answered(rpc.getMultipleAccounts(accounts, { commitment, encoding: 'base64', minContextSlot }).send());
  const amounts = value.map((account, index) =>
    // Before it is opened, everybody can put SOL there.
    account?.owner === theirs[index]!.program ? getU64Decoder().decode(getBase64Encoder().encode(account.data[0]), AMOUNT) : 0n,
  );
  if (context.slot > newest) newest = context.slot;
  return { slot: context.slot, amounts };
}
