// What a wallet is asked to sign: the page builds it, the server compares with it what was paid, and pays prizes with it.
// This file weighs 20 KB on the page: load it by `import()`, at the first payment.
import {
  address,
  appendTransactionMessageInstructions,
  createTransactionMessage,
  getBase58Decoder,
  getCompiledTransactionMessageDecoder,
  getInstructionsFromCompiledTransactionMessage,
  getTransactionDecoder,
  getUtf8Encoder,
  partiallySignTransactionMessageWithSigners,
  setTransactionMessageFeePayerSigner,
  setTransactionMessageLifetimeUsingBlockhash,
  type Address,
  type Blockhash,
  type Instruction,
  type Transaction,
  type TransactionSigner,
} from '@solana/kit';
import {
  findAssociatedTokenPda,
  getBurnInstruction,
  getCreateAssociatedTokenIdempotentInstruction,
  getTransferCheckedInstruction,
} from '@solana-program/token-2022';
import { CHAIN } from './chain.ts';

export const MEMO = address('MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr');

/** The game token, of the mint that the settings name. */
export function gameToken(mint: string): Token {
  return { mint: address(mint), program: address(CHAIN.TOKEN_2022), decimals: CHAIN.DECIMALS };
}

export interface Token {
  mint: Address;
  /** The program that owns the mint: the address of every token account depends on it. */
  program: Address;
  decimals: number;
}

export interface Payment {
  token: Token;
  /** With a key it signs; a signer without one, `createNoopSigner`, leaves that to a wallet. */
  from: TransactionSigner;
  /** Without a receiver the tokens are burned. */
  to?: Address;
  /** False where the receiver's token account is there, and must not be opened for them. */
  opens?: boolean;
  /** Base units. */
  amount: bigint;
  /** Ties the payment to what it is for. Empty: the transaction has none. */
  memo: string;
}

/** Characters; a transaction has to fit into one packet. */
const LONGEST_MEMO = 180;

export async function transactionOf(payment: Payment, blockhash: Blockhash): Promise<Transaction> {
  return transactionFrom(payment.from, await instructionsOf(payment), blockhash);
}

export function transactionFrom(
  payer: TransactionSigner,
  instructions: Instruction[],
  blockhash: Blockhash,
): Promise<Transaction> {
  const paid = setTransactionMessageFeePayerSigner(payer, createTransactionMessage({ version: 'legacy' }));
  const recent = setTransactionMessageLifetimeUsingBlockhash({ blockhash, lastValidBlockHeight: 0n }, paid);
  return partiallySignTransactionMessageWithSigners(appendTransactionMessageInstructions(instructions, recent));
}

export async function instructionsOf(payment: Payment): Promise<Instruction[]> {
  const move = payment.to ? await transfer(payment, payment.to) : [await burn(payment)];
  return payment.memo ? [...move, { programAddress: MEMO, data: memoOf(payment) }] : move;
}

export function memoOf({ memo }: Payment): Uint8Array {
  return Uint8Array.from(getUtf8Encoder().encode(memo.slice(0, LONGEST_MEMO)));
}

/** Opens the receiver's token account when it is missing; the payer pays its rent. */
async function transfer({ token, from, amount, opens = true }: Payment, to: Address): Promise<Instruction[]> {
  const { mint, program, decimals } = token;
  const [source, destination] = [await accountOf(from.address, token), await accountOf(to, token)];
  const account = { payer: from, ata: destination, owner: to, mint, tokenProgram: program };
  return [
    ...(opens ? [getCreateAssociatedTokenIdempotentInstruction(account)] : []),
    getTransferCheckedInstruction(
      { source, mint, destination, authority: from, amount, decimals },
      { programAddress: program },
    ),
  ];
}

async function burn({ token, from, amount }: Payment): Promise<Instruction> {
  const account = await accountOf(from.address, token);
  return getBurnInstruction({ account, mint: token.mint, authority: from, amount }, { programAddress: token.program });
}

export async function accountOf(owner: Address, { mint, program }: Token): Promise<Address> {
  const [account] = await findAssociatedTokenPda({ owner, mint, tokenProgram: program });
  return account;
}

/** Programs that move tokens or say what for. Wallets add calls of others, to set their fee. */
const WATCHED: string[] = [CHAIN.TOKEN_LEGACY, CHAIN.TOKEN_2022, MEMO];

/** Equal for transactions that move the same tokens for the same purpose. */
export function fingerprint(instructions: readonly Instruction[]): string {
  const watched = instructions.filter(({ programAddress }) => WATCHED.includes(programAddress));
  return JSON.stringify(
    watched.map(({ programAddress, accounts = [], data = new Uint8Array() }) => [
      programAddress,
      accounts.map(({ address }) => address),
      getBase58Decoder().decode(data),
    ]),
  );
}

/** Whether a wallet has signed what it was asked for; both as they go over the line. What can't be read is something else. */
export function movesSame(asked: Uint8Array, signed: Uint8Array): boolean {
  const read = (bytes: Uint8Array): string => {
    const message = getCompiledTransactionMessageDecoder().decode(getTransactionDecoder().decode(bytes).messageBytes);
    return fingerprint(getInstructionsFromCompiledTransactionMessage(message));
  };
  const wanted = read(asked);
  try {
    return read(signed) === wanted;
  } catch {
    return false;
  }
}
