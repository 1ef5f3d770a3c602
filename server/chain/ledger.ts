// A Solana ledger inside this process: the real runtime with the real token programs, and test money.
// It is kept as a log of its transactions, and runs them again when it opens.
import {
  appendFileSync, closeSync, createReadStream, fstatSync, ftruncateSync, openSync, readSync, statSync, truncateSync,
} from 'node:fs';
import { dirname } from 'node:path';
import { createInterface } from 'node:readline';
import { setImmediate } from 'node:timers/promises';
import {
  getBase58Decoder,
  getBase64Decoder,
  getBase64Encoder,
  getCompiledTransactionMessageDecoder,
  getSignatureFromTransaction,
  getTransactionDecoder,
  getTransactionEncoder,
  lamports,
  type Address,
  type Blockhash,
  type Instruction,
  type Signature,
  type Transaction,
  type TransactionError,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import {
  getCreateAssociatedTokenIdempotentInstruction,
  getMintEncoder,
  getMintToInstruction,
} from '@solana-program/token-2022';
import { accountOf, transactionFrom, type Token } from '../../protocol/transactions.ts';
import { explained } from '../disk.ts';
import { sha256, type TestKeys } from './keys.ts';
import { balancesOf, errorOf, memosOf, metaOf, type Entry, type Message } from './records.ts';
import { FailedTransactionMetadata, LiteSVM } from './runtime.ts';

/** Milliseconds. */
const SLOT = 400;
/** Slots for which a blockhash can be used. */
export const BLOCKHASH_LIFE = 150;
const SOL = 1_000_000_000n;
/** Transactions that are run again at a stretch: a few milliseconds. */
const BREATH = 10;
/** Bytes of the file's end that are looked at together. */
const PIECE = 65_536;
const NEW_LINE = 10;

interface Options {
  keys: TestKeys;
  tokens: Token[];
  /** Where the ledger is kept; without a file it is forgotten at the end. */
  file?: string;
  /** Slots until a transaction is final: on a real cluster 32, about 13 seconds. */
  finality?: number;
}

export interface Refusal {
  err: TransactionError;
  logs: string[];
}

export class Ledger {
  readonly entries = new Map<Signature, Entry>();
  readonly finality: number;
  readonly svm = new LiteSVM().withBlockhashCheck(false).withTransactionHistory(0n);
  /** Bytes that the file should have: another size tells of another writer. */
  #size = 0;
  readonly #unwritten: Entry[] = [];
  /** Token account → whose it is. */
  readonly #owners = new Map<Address, Address>();

  private readonly options: Options;

  private constructor(options: Options) {
    this.options = options;
    const { faucet, treasury } = options.keys;
    this.finality = options.finality ?? 32;
    this.svm.airdrop(faucet.address, lamports(100_000n * SOL));
    this.svm.airdrop(treasury.address, lamports(10n * SOL));
    for (const token of options.tokens) this.#createMint(token);
  }

  static async open(options: Options): Promise<Ledger> {
    const { file } = options;
    const ledger = new Ledger(options);
    ledger.svm.withSigverify(false);
    // The first line is the seed of the keys.
    let lines = 0;
    for await (const line of file ? linesOf(file) : []) {
      if (lines++) ledger.#repeat(JSON.parse(line) as Entry);
      // Pages are served in the meantime.
      if (lines % BREATH === 0) await setImmediate();
    }
    ledger.svm.withSigverify(true);
    if (file) ledger.#size = statSync(file).size;
    // Prizes can be won before anybody has paid an entry.
    if (lines < 2) await ledger.fund(options.keys.treasury.address);
    return ledger;
  }

  get slot(): number {
    return Math.floor(Date.now() / SLOT);
  }

  /** Follows from the slot alone, so a transaction signed before a restart is still good after it. */
  blockhash(slot = this.slot): Blockhash {
    return getBase58Decoder().decode(sha256(`${this.options.keys.seed} block ${slot}`)) as Blockhash;
  }

  isGift = ({ keys }: Entry): boolean => keys[0] === this.options.keys.faucet.address;

  tokenAccountsOf(owner: Address): Address[] {
    return [...this.#owners].flatMap(([account, whose]) => (whose === owner ? account : []));
  }

  /** What keeps a transaction from succeeding now, if anything does. */
  check(transaction: Transaction): Refusal | null {
    const err = this.#unfit(transaction);
    if (err) return { err, logs: [] };
    const outcome = this.svm.simulateTransaction(transaction);
    if (!(outcome instanceof FailedTransactionMetadata)) return null;
    return { err: errorOf(outcome)!, logs: outcome.meta().logs() };
  }

  /** Runs a transaction for good. One that fails on its way is entered too and pays its fee, as on any cluster. */
  run(transaction: Transaction): void {
    this.#write();
    if (this.#unfit(transaction)) return;
    const message = messageOf(transaction);
    const before = balancesOf(this.svm, message);
    const outcome = this.svm.sendTransaction(transaction);
    // A plain word says that it never got to run.
    if (typeof errorOf(outcome) === 'string') return;
    const entry: Entry = {
      signature: getSignatureFromTransaction(transaction),
      slot: this.slot,
      blockTime: Math.floor(Date.now() / 1000),
      version: message.version,
      keys: message.staticAccounts,
      memo: memosOf(message),
      transaction: [getBase64Decoder().decode(getTransactionEncoder().encode(transaction)), 'base64'],
      meta: metaOf(outcome, before, balancesOf(this.svm, message)),
    };
    this.#unwritten.push(entry);
    this.#write();
  }

  /** Nobody hears of a transaction before it is written down; on a full disk it waits, and nothing else is run. */
  #write(): void {
    const { file } = this.options;
    if (file && statSync(file).size !== this.#size) {
      throw new Error(`${file} is in use by another process: stop one of the two.`);
    }
    for (let entry; (entry = this.#unwritten[0]); this.#unwritten.shift()) {
      if (file) this.#append(file, `${JSON.stringify(entry)}\n`);
      this.#enter(entry);
    }
  }

  #append(file: string, line: string): void {
    try {
      appendFileSync(file, line);
    } catch (error) {
      // A part of it may have found room.
      truncateSync(file, this.#size);
      const reason = explained(error, dirname(file)) as Error;
      console.error(reason.message);
      throw reason;
    }
    this.#size = statSync(file).size;
  }

  /** Gives a wallet SOL for the fees of a thousand payments, and millions of every test token. */
  async fund(owner: Address): Promise<Signature> {
    const { faucet } = this.options.keys;
    const gift: Instruction[] = [getTransferSolInstruction({ source: faucet, destination: owner, amount: SOL / 100n })];
    for (const token of this.options.tokens) {
      const { mint, program, decimals } = token;
      const ata = await accountOf(owner, token);
      const amount = 5_000_000n * 10n ** BigInt(decimals);
      gift.push(
        getCreateAssociatedTokenIdempotentInstruction({ payer: faucet, ata, owner, mint, tokenProgram: program }),
        getMintToInstruction({ mint, token: ata, mintAuthority: faucet, amount }, { programAddress: program }),
      );
    }
    const transaction = await transactionFrom(faucet, gift, this.blockhash());
    this.run(transaction);
    return getSignatureFromTransaction(transaction);
  }

  #unfit(transaction: Transaction): TransactionError | null {
    if (this.entries.has(getSignatureFromTransaction(transaction))) return 'AlreadyProcessed';
    const { lifetimeToken } = messageOf(transaction);
    for (let age = 0; age <= BLOCKHASH_LIFE; age++) {
      if (this.blockhash(this.slot - age) === lifetimeToken) return null;
    }
    return 'BlockhashNotFound';
  }

  #repeat(entry: Entry): void {
    const wire = getBase64Encoder().encode(entry.transaction[0]);
    const outcome = this.svm.sendTransaction(getTransactionDecoder().decode(wire));
    if (Boolean(errorOf(outcome)) !== Boolean(entry.meta.err)) {
      throw new Error(`${this.options.file} was written under other rules. Delete it to start a new economy.`);
    }
    this.#enter(entry);
  }

  #enter(entry: Entry): void {
    this.entries.set(entry.signature, entry);
    for (const { accountIndex, owner } of entry.meta.postTokenBalances) {
      this.#owners.set(entry.keys[accountIndex]!, owner);
    }
  }

  #createMint({ mint, program, decimals }: Token): void {
    const data = Uint8Array.from(
      getMintEncoder().encode({
        mintAuthority: this.options.keys.faucet.address,
        supply: 0n,
        decimals,
        isInitialized: true,
        freezeAuthority: null,
        extensions: null,
      }),
    );
    const space = BigInt(data.length);
    const rent = lamports(this.svm.minimumBalanceForRentExemption(space));
    this.svm.setAccount({ address: mint, data, space, programAddress: program, lamports: rent, executable: false });
  }
}

/** One after the other: all of them together can be longer than a text may be. */
function linesOf(file: string): AsyncIterable<string> {
  cutHalfLine(file);
  return createInterface({ input: createReadStream(file) });
}

/** A process that was killed can leave one at the end. */
function cutHalfLine(file: string): void {
  const opened = openSync(file, 'r+');
  const bytes = Buffer.alloc(PIECE);
  let end = fstatSync(opened).size;
  for (let found = -1; end > 0 && found < 0; ) {
    const start = Math.max(0, end - PIECE);
    found = bytes.subarray(0, readSync(opened, bytes, 0, end - start, start)).lastIndexOf(NEW_LINE);
    end = start + found + 1;
  }
  ftruncateSync(opened, end);
  closeSync(opened);
}

function messageOf(transaction: Transaction): Message {
  return getCompiledTransactionMessageDecoder().decode(transaction.messageBytes);
}
