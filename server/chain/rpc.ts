// Answers for the ledger as a Solana node does. What speaks to this speaks to a real cluster too.
import {
  getBase58Encoder,
  getBase64Decoder,
  getBase64Encoder,
  getSignatureFromTransaction,
  getSolanaErrorFromTransactionError,
  getTransactionDecoder,
  isFullySignedTransaction,
  isSolanaError,
  type Address,
  type Signature,
  type Transaction,
  type TransactionError,
} from '@solana/kit';
import { BLOCKHASH_LIFE, type Ledger, type Refusal } from './ledger.ts';
import { TOKEN_PROGRAMS, tokenAccount, type Entry } from './records.ts';

type Commitment = 'processed' | 'confirmed' | 'finalized';
type Config = {
  commitment?: Commitment;
  encoding?: string;
  skipPreflight?: boolean;
  limit?: number;
  until?: Signature;
  before?: Signature;
};
type Method = (ledger: Ledger, ...params: never[]) => unknown;

const COMMITMENTS: Commitment[] = ['processed', 'confirmed', 'finalized'];
const INVALID_PARAMS = -32602;
const UNSIGNED = 'Transaction signature verification failure';
/** Bytes that fit into one packet. */
const LARGEST = 1232;

class RpcError extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly data?: unknown,
  ) {
    super(message);
  }
}

/** One request, read from its JSON, to one answer. */
export async function answer(ledger: Ledger, request: unknown): Promise<object> {
  const {
    id = null,
    method = '',
    params = [],
  } = (request ?? {}) as { id?: unknown; method?: string; params?: never[] };
  try {
    if (!Object.hasOwn(METHODS, method)) throw new RpcError(-32601, 'Method not found');
    return { jsonrpc: '2.0', result: await METHODS[method]!(ledger, ...params), id };
  } catch (error) {
    const { message, data } = error as RpcError;
    const code = error instanceof RpcError ? error.code : isSolanaError(error) ? INVALID_PARAMS : -32603;
    return { jsonrpc: '2.0', error: { code, message, data }, id };
  }
}

const METHODS: Record<string, Method> = {
  getGenesisHash: (ledger) => ledger.blockhash(0),

  getBlockHeight: (ledger, { commitment = 'finalized' }: Config = {}) => heightAt(ledger, commitment),

  /** Every slot has its block. */
  getEpochInfo(ledger, { commitment = 'finalized' }: Config = {}) {
    const height = heightAt(ledger, commitment);
    return { absoluteSlot: height, blockHeight: height, epoch: 0, slotIndex: height, slotsInEpoch: 2 ** 40, transactionCount: null };
  },

  getLatestBlockhash(ledger, { commitment = 'finalized' }: Config = {}) {
    const height = heightAt(ledger, commitment);
    return inContext(ledger, { blockhash: ledger.blockhash(height), lastValidBlockHeight: height + BLOCKHASH_LIFE });
  },

  /** It forgets nothing. */
  getFirstAvailableBlock: () => 0,

  getBalance: (ledger, owner: Address) => inContext(ledger, Number(ledger.svm.getBalance(owner) ?? 0)),

  getTokenAccountBalance(ledger, address: Address) {
    const account = tokenAccount(ledger.svm, address);
    if (!account) throw new RpcError(INVALID_PARAMS, 'Invalid param: could not find account');
    return inContext(ledger, account.amount);
  },

  /** Whole accounts come as base64, whatever was asked. */
  getAccountInfo: (ledger, address: Address) => inContext(ledger, wholeAccount(ledger, address)),
  getMultipleAccounts(ledger, addresses: Address[], { commitment = 'finalized' }: Config = {}) {
    const young = [...ledger.entries.values()].filter((entry) => !hasReached(ledger, entry, commitment)).reverse();
    return inContext(ledger, addresses.map((address) => wholeAccount(ledger, address, young)));
  },

  /** Accounts come as jsonParsed, whatever was asked. */
  getTokenAccountsByOwner(ledger, owner: Address, { mint, programId }: { mint?: Address; programId?: Address }) {
    if (mint && !ledger.svm.getAccount(mint).exists)
      throw new RpcError(INVALID_PARAMS, 'Invalid param: could not find mint');
    const accounts = ledger.tokenAccountsOf(owner).flatMap((address) => parsedAccount(ledger, address) ?? []);
    const wanted = accounts.filter(({ account }) => {
      return mint ? account.data.parsed.info.mint === mint : account.owner === programId;
    });
    return inContext(ledger, wanted);
  },

  /** Brings test tokens too, whatever the amount of SOL. */
  requestAirdrop: (ledger, owner: Address) => ledger.fund(owner),

  sendTransaction(ledger, wire: string, { encoding = 'base58', skipPreflight = false }: Config = {}) {
    const transaction = decode(wire, encoding);
    if (!isFullySignedTransaction(transaction)) throw new RpcError(-32003, UNSIGNED);
    const refusal = skipPreflight ? null : ledger.check(transaction);
    if (refusal) throw preflightFailure(refusal);
    ledger.run(transaction);
    return getSignatureFromTransaction(transaction);
  },

  getSignatureStatuses(ledger, signatures: Signature[]) {
    const statuses = signatures.map((signature) => {
      const entry = ledger.entries.get(signature);
      if (!entry) return null;
      const { slot, meta } = entry;
      const confirmationStatus = statusOf(ledger, entry);
      const confirmations = confirmationStatus === 'finalized' ? null : ledger.slot - slot;
      return { slot, confirmations, confirmationStatus, err: meta.err, status: meta.status };
    });
    return inContext(ledger, statuses);
  },

  /** The transaction comes as base64, whatever was asked. */
  getTransaction(ledger, wanted: Signature, { commitment = 'finalized' }: Config = {}) {
    const entry = ledger.entries.get(wanted);
    if (!entry || !hasReached(ledger, entry, commitment)) return null;
    const { slot, blockTime, version, transaction, meta } = entry;
    return { slot, blockTime, version, transaction, meta };
  },

  getSignaturesForAddress(ledger, address: Address, { commitment = 'finalized', limit = 1000, until, before }: Config = {}) {
    const newestFirst = [...ledger.entries.values()].reverse();
    const end = newestFirst.findIndex(({ signature }) => signature === until);
    const start = newestFirst.findIndex(({ signature }) => signature === before) + 1;
    return newestFirst
      .slice(start, end < 0 ? undefined : end)
      .filter((entry) => entry.keys.includes(address) && hasReached(ledger, entry, commitment))
      .slice(0, limit)
      .map((entry) => {
        const { signature, slot, blockTime, memo, meta } = entry;
        return { signature, slot, blockTime, memo, err: meta.err, confirmationStatus: statusOf(ledger, entry) };
      });
  },
};

function inContext(ledger: Ledger, value: unknown) {
  return { context: { apiVersion: '4.0.0', slot: ledger.slot }, value };
}

function heightAt(ledger: Ledger, commitment: Commitment): number {
  return ledger.slot - (commitment === 'finalized' ? ledger.finality : 0);
}

function statusOf(ledger: Ledger, { slot }: Entry): Commitment {
  const age = ledger.slot - slot;
  if (age >= ledger.finality) return 'finalized';
  return age > 0 ? 'confirmed' : 'processed';
}

function hasReached(ledger: Ledger, entry: Entry, wanted: Commitment): boolean {
  return COMMITMENTS.indexOf(statusOf(ledger, entry)) >= COMMITMENTS.indexOf(wanted);
}

/** Of a token account it tells how much it held before the newest entries. */
function wholeAccount(ledger: Ledger, address: Address, young: Entry[] = []) {
  const account = ledger.svm.getAccount(address);
  if (!account.exists) return null;
  const held = heldBefore(ledger, address, young);
  if (held !== null) new DataView(account.data.buffer, account.data.byteOffset).setBigUint64(64, held, true);
  const data = [getBase64Decoder().decode(account.data), 'base64'];
  const { programAddress: owner, executable, lamports, space } = account;
  return { data, executable, lamports: Number(lamports), owner, rentEpoch: 2 ** 64, space: Number(space) };
}

/** Null when none of the entries, newest first, has touched the account. */
function heldBefore(ledger: Ledger, address: Address, young: Entry[]): bigint | null {
  let held: bigint | null = null;
  for (const entry of young) {
    const index = entry.keys.indexOf(address);
    if (index < 0) continue;
    // Nobody waits for a gift.
    if (ledger.isGift(entry)) break;
    const before = entry.meta.preTokenBalances.find(({ accountIndex }) => accountIndex === index);
    held = BigInt(before?.uiTokenAmount.amount ?? 0);
  }
  return held;
}

function parsedAccount(ledger: Ledger, address: Address) {
  const found = tokenAccount(ledger.svm, address);
  // It was closed since.
  if (!found) return null;
  const { program, mint, owner, amount, lamports, space } = found;
  const info = { isNative: false, mint, owner, state: 'initialized', tokenAmount: amount };
  const data = { parsed: { info, type: 'account' }, program: TOKEN_PROGRAMS[program], space };
  return { pubkey: address, account: { data, executable: false, lamports, owner: program, rentEpoch: 2 ** 64, space } };
}

function decode(wire: string, encoding: string): Transaction {
  const bytes = (encoding === 'base64' ? getBase64Encoder() : getBase58Encoder()).encode(wire);
  if (bytes.length <= LARGEST) return getTransactionDecoder().decode(bytes);
  throw new RpcError(INVALID_PARAMS, `VersionedTransaction too large: ${bytes.length} bytes (max: ${LARGEST} bytes)`);
}

function preflightFailure({ err, logs }: Refusal): RpcError {
  if (err === 'SignatureFailure') return new RpcError(-32003, UNSIGNED);
  const data = { accounts: null, err, innerInstructions: null, logs, returnData: null, unitsConsumed: 0 };
  return new RpcError(-32002, `Transaction simulation failed: ${wording(err)}`, data);
}

function wording(err: TransactionError): string {
  if (typeof err === 'string' || !('InstructionError' in err)) return getSolanaErrorFromTransactionError(err).message;
  const [index, cause] = err.InstructionError;
  const reason = typeof cause === 'object' ? `custom program error: 0x${cause.Custom.toString(16)}` : cause;
  return `Error processing Instruction ${index}: ${reason}`;
}
