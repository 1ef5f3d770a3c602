// What the ledger keeps of its accounts and transactions, in the form in which nodes tell it.
import {
  getBase58Decoder,
  getInstructionsFromCompiledTransactionMessage,
  type Address,
  type CompiledTransactionMessage,
  type CompiledTransactionMessageWithLifetime,
  type Signature,
  type TransactionError,
} from '@solana/kit';
import { CHAIN } from '../../protocol/chain.ts';
import { MEMO } from '../../protocol/transactions.ts';
import { FailedTransactionMetadata, type LiteSVM, type TransactionMetadata } from './runtime.ts';

/** Program → its name in a node's answers. */
export const TOKEN_PROGRAMS: Record<string, string> = {
  [CHAIN.TOKEN_LEGACY]: 'spl-token',
  [CHAIN.TOKEN_2022]: 'spl-token-2022',
};

export type Message = CompiledTransactionMessage & CompiledTransactionMessageWithLifetime;
export type Outcome = TransactionMetadata | FailedTransactionMetadata;

/** A transaction as it went. */
export interface Entry {
  signature: Signature;
  slot: number;
  /** Seconds since 1970. */
  blockTime: number;
  version: 'legacy' | 0 | 1;
  keys: readonly Address[];
  memo: string | null;
  transaction: [wire: string, encoding: 'base64'];
  meta: ReturnType<typeof metaOf>;
}

export interface TokenAccount {
  program: Address;
  mint: Address;
  owner: Address;
  lamports: number;
  space: number;
  amount: { amount: string; decimals: number; uiAmount: number; uiAmountString: string };
}

/** A token account has at least so many bytes; in a longer one, the next byte tells it from a mint. */
const TOKEN_ACCOUNT = 165;
const MINT_DECIMALS = 44;

export function tokenAccount(svm: LiteSVM, address: Address): TokenAccount | null {
  const account = svm.getAccount(address);
  if (!account.exists || !(account.programAddress in TOKEN_PROGRAMS)) return null;
  const { data, programAddress: program } = account;
  if (data.length < TOKEN_ACCOUNT || (data.length > TOKEN_ACCOUNT && data[TOKEN_ACCOUNT] !== 2)) return null;
  const mint = base58(data.subarray(0, 32)) as Address;
  const raw = new DataView(data.buffer, data.byteOffset).getBigUint64(64, true);
  const token = svm.getAccount(mint);
  const decimals = (token.exists && token.data[MINT_DECIMALS]) || 0;
  const uiAmount = Number(raw) / 10 ** decimals;
  const amount = { amount: String(raw), decimals, uiAmount, uiAmountString: String(uiAmount) };
  const owner = base58(data.subarray(32, 64)) as Address;
  return { program, mint, owner, lamports: Number(account.lamports), space: data.length, amount };
}

/** Of each account of a transaction, in its order. */
export function balancesOf(svm: LiteSVM, message: Message) {
  const { staticAccounts } = message;
  // Their code is large, and reading an account copies it.
  const programs = new Set(
    getInstructionsFromCompiledTransactionMessage(message).map(({ programAddress }) => programAddress),
  );
  const tokens = staticAccounts.flatMap((address, accountIndex) => {
    const account = programs.has(address) ? null : tokenAccount(svm, address);
    if (!account) return [];
    const { mint, owner, program, amount } = account;
    return { accountIndex, mint, owner, programId: program, uiTokenAmount: amount };
  });
  return { lamports: staticAccounts.map((address) => Number(svm.getBalance(address) ?? 0)), tokens };
}
type Balances = ReturnType<typeof balancesOf>;

export function metaOf(outcome: Outcome, before: Balances, after: Balances) {
  const result = outcome instanceof FailedTransactionMetadata ? outcome.meta() : outcome;
  const err = errorOf(outcome);
  return {
    err,
    status: err ? { Err: err } : { Ok: null },
    fee: Number(/ fee: (\d+)/.exec(outcome.toString())?.[1]),
    computeUnitsConsumed: Number(result.computeUnitsConsumed()),
    innerInstructions: innerInstructions(result),
    loadedAddresses: { readonly: [], writable: [] },
    logMessages: result.logs(),
    preBalances: before.lamports,
    postBalances: after.lamports,
    preTokenBalances: before.tokens,
    postTokenBalances: after.tokens,
    rewards: [],
  };
}

function innerInstructions(result: TransactionMetadata) {
  return result.innerInstructions().flatMap((list, index) => {
    const instructions = list.map((inner) => {
      const called = inner.instruction();
      return {
        programIdIndex: called.programIdIndex(),
        accounts: [...called.accounts()],
        data: base58(called.data()),
        stackHeight: inner.stackHeight(),
      };
    });
    return instructions.length ? { index, instructions } : [];
  });
}

/** The runtime prints InstructionError(0, Custom(1)) where nodes answer {"InstructionError":[0,{"Custom":1}]}. */
export function errorOf(outcome: unknown): TransactionError | null {
  if (!(outcome instanceof FailedTransactionMetadata)) return null;
  const printed = /err: (.*?), meta: /.exec(outcome.toString())?.[1] ?? '';
  const json = printed
    .replace(/[a-z_]\w*/gi, '"$&"')
    .replace(/("\w+")\((\d+)\)/, '{$1:$2}')
    .replace(/^("\w+")\((.+)\)$/, '{$1:[$2]}')
    .replace(/^("\w+") (\{.+\})$/, '{$1:$2}');
  return JSON.parse(json) as TransactionError;
}

/** As nodes list them: the length in brackets, then the text. */
export function memosOf(message: Message): string | null {
  const memos = getInstructionsFromCompiledTransactionMessage(message).filter(
    ({ programAddress }) => programAddress === MEMO,
  );
  const texts = memos.map(
    ({ data = new Uint8Array() }) => `[${data.length}] ${new TextDecoder().decode(Uint8Array.from(data))}`,
  );
  return texts.join('; ') || null;
}

function base58(bytes: Uint8Array): string {
  return getBase58Decoder().decode(bytes);
}
