// Builds what a wallet signs. This brings the chain's library along: load it by `import()`.
import { address, createNoopSigner, getTransactionEncoder, type Blockhash } from '@solana/kit';
import { transactionOf } from '../../protocol/transactions.ts';
import type { UnsignedTransaction } from '../adapter.ts';
import type { Coin } from './token-payments.ts';

interface Order {
  coin: Coin;
  from: string;
  /** Without a receiver the tokens are burned. */
  to?: string;
  /** Base units. */
  amount: bigint;
  memo: string;
  blockhash: string;
}

export async function unsigned({ coin, from, to, amount, memo, blockhash }: Order): Promise<UnsignedTransaction> {
  const token = { mint: address(coin.mint), program: address(coin.program), decimals: coin.decimals };
  const payment = { token, from: createNoopSigner(address(from)), amount, memo };
  const transaction = await transactionOf(to ? { ...payment, to: address(to) } : payment, blockhash as Blockhash);
  return {
    serialize: () => Uint8Array.from(getTransactionEncoder().encode(transaction)),
    serializeMessage: () => Uint8Array.from(transaction.messageBytes),
  };
}
