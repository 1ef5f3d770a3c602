// Whoever asks for something must be able to pay it: what only a wallet with the money can ask for, a thousand empty ones
// can't keep from everybody else.
import { setTimeout as pause } from 'node:timers/promises';
import { address } from '@solana/kit';
import { CHAIN } from '../../protocol/chain.ts';
import { accountOf } from '../../protocol/transactions.ts';
import { Refusal } from '../refusal.ts';
import type { Chain, Currency } from './chain.ts';
import type { ChainError } from './node.ts';

/** Milliseconds for the node's answer: somebody has pressed a button. */
const PATIENCE = 3_000;
/** So nodes say that there is no such account. */
const NO_ACCOUNT = -32602;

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
