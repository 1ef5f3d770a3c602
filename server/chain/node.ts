// The node of a real cluster: what pages may ask it through this server, and whether its token is one that the game can take.
import { setTimeout as pause } from 'node:timers/promises';
import {
  getBase64Encoder, isSolanaError, SOLANA_ERROR__RPC__TRANSPORT_HTTP_ERROR, type Address, type Rpc, type RpcTransport, type SolanaRpcApi,
} from '@solana/kit';
import { getMintDecoder } from '@solana-program/token-2022';
import { CHAIN } from '../../protocol/chain.ts';
import { beginningOf } from '../bodies.ts';
import { atMost, homeOf } from '../visitor.ts';

/** Milliseconds for each answer of a node. All payments that are looked for one after another would wait for a silent one. */
export const PATIENCE = 20_000;

const AT_ONCE = 10;

/** Answers take their time: the node gets ten questions at once, and no more. */
export async function tenAtOnce<Thing>(things: Thing[], ask: (thing: Thing) => Promise<unknown>): Promise<void> {
  for (let first = 0; first < things.length; first += AT_ONCE) await Promise.all(things.slice(first, first + AT_ONCE).map(ask));
}

/** What keeps the chain from answering, in words for the log. */
export class ChainError extends Error {
  readonly code: number | undefined;

  constructor(words: string, code?: number) {
    super(words);
    this.code = code;
    // Where in the code that was noticed helps nobody.
    delete this.stack;
  }
}

/** Milliseconds for which a node that has had too many questions is asked again, and between two tries. */
const INSIST = 2_000;
const AGAIN = 250;

/** Pages ask the same node: whoever has them ask too much keeps the server itself from no answer. */
export function insist(transport: RpcTransport): RpcTransport {
  return async <Reply>(request: Parameters<RpcTransport>[0]) => {
    for (const end = performance.now() + INSIST; ; await pause(AGAIN)) {
      try {
        return await transport<Reply>(request);
      } catch (error) {
        const busy = isSolanaError(error, SOLANA_ERROR__RPC__TRANSPORT_HTTP_ERROR) && error.context.statusCode === TOO_MANY;
        if (!busy || performance.now() > end) throw error;
      }
    }
  };
}

/** Its library keeps the words to itself in production. The node's own may name its address, with the access key. */
export function inWords(transport: RpcTransport, node = ''): RpcTransport {
  const secrets = node.split(/[^\w.-]+/).filter((part) => part.length > 5);
  const tell = (words: string, code?: number): ChainError =>
    new ChainError(secrets.reduce((told, secret) => told.replaceAll(secret, '…'), words), code);
  return async <Reply>(request: Parameters<RpcTransport>[0]) => {
    const reply = await transport<Reply>(request).catch((error: Error) => {
      throw tell(wordsOf(error));
    });
    const { error } = Object(reply) as { error?: NodeError };
    if (error) throw tell(error.message ?? 'it does not say why', Number(error.code));
    return reply;
  };
}

function wordsOf(error: Error): string {
  if (!isSolanaError(error, SOLANA_ERROR__RPC__TRANSPORT_HTTP_ERROR)) {
    return error.cause instanceof Error ? `${error.message}: ${error.cause.message}` : error.message;
  }
  const { statusCode, message } = error.context;
  const wrongKey = statusCode === 401 || statusCode === 403;
  return `${statusCode} ${message}${wrongKey ? ', as to a wrong access key in SOLANA_RPC' : ''}`;
}

const RELAYED = [
  'getBalance',
  'getBlockHeight',
  'getLatestBlockhash',
  'getSignatureStatuses',
  'getTokenAccountsByOwner',
  'requestAirdrop',
  'sendTransaction',
];

/** The same for everybody: what the node said last, for so many milliseconds. */
const SHARED = ['getBlockHeight', 'getLatestBlockhash'];
const FRESH = 1_000;
const COMMITMENTS = ['processed', 'confirmed', 'finalized'];

interface NodeError {
  code?: number;
  message?: string;
  data?: { err?: unknown };
}

type Answer = { result: unknown } | { error: NodeError };

/** Bytes. Each player may have a short answer; of longer ones, which the races of all wait for, an address has so much in ten seconds. */
const SHORT = 20_000;
const LONG_ONES = 5_000_000;

/** Answers what pages ask. Each question costs something: an address has 500 in ten seconds. A page takes five to connect, and up to one in ten seconds. */
export function relay(node: string): (request: unknown, visitor?: string) => Promise<unknown> {
  const mayAsk = atMost(500, 10_000);
  const mayRead = atMost(LONG_ONES, 10_000);
  const copies = new Map<string, { at: number; answer: Promise<Answer> }>();
  const shared = (method: string, commitment: string): Promise<Answer> => {
    const name = `${method} ${commitment}`;
    const copy = copies.get(name);
    // Also when the clock was put back: nobody can pay with an old block.
    if (copy && Math.abs(Date.now() - copy.at) < FRESH) return copy.answer;
    const answer = ask(node, { jsonrpc: '2.0', id: 1, method, params: [{ commitment }] });
    copies.set(name, { at: Date.now(), answer });
    return answer;
  };
  const askFor = async (home: string, request: unknown): Promise<Answer> => {
    if (!mayAsk(home)) return { error: BUSY };
    let isCut = false;
    const answer = await ask(node, request, (length, more) => (isCut = length > SHORT && !mayRead(home, more)));
    return isCut ? { error: BUSY } : answer;
  };
  return async (request, visitor = '') => {
    const { method = '', id = null, params } = Object(request) as { method?: string; id?: unknown; params?: [{ commitment?: string }?] };
    const { commitment = 'finalized' } = Object(params?.[0]) as { commitment?: string };
    const answer = (): Answer | Promise<Answer> => {
      if (!RELAYED.includes(method)) return { error: { code: -32601, message: 'Method not found' } };
      if (SHARED.includes(method) && COMMITMENTS.includes(commitment)) return shared(method, commitment);
      return askFor(homeOf(visitor), request);
    };
    return { jsonrpc: '2.0', ...(await answer()), id };
  };
}

/** The node's address, with its access key, stays here: also where its own words name it. */
async function ask(node: string, request: unknown, isTooMuch: Parameters<typeof beginningOf>[1] = () => false): Promise<Answer> {
  try {
    const headers = { 'content-type': 'application/json' };
    const reply = await fetch(node, { method: 'POST', headers, body: JSON.stringify(request), signal: AbortSignal.timeout(PATIENCE) });
    if (reply.status === TOO_MANY) return { error: BUSY };
    // One that was cut off is no JSON.
    const { result, error } = JSON.parse(await beginningOf(reply.body!, isTooMuch)) as { result?: unknown; error?: NodeError };
    return error ? { error: inOurWords(error) } : { result };
  } catch {
    return { error: SILENT };
  }
}

const TOO_MANY = 429;
/** Nothing was done. */
export const BUSY = { code: -32005, message: 'The chain is busy. Try again in a moment.' };
const SILENT = { code: -32603, message: 'The server did not answer. Try again in a moment.' };
/** The node has looked at a transaction, and not taken it. Pages know some of the reasons by these words. */
const NOT_TAKEN = -32002;
const REASONS: Record<string, string> = {
  AlreadyProcessed: 'Already processed.',
  BlockhashNotFound: 'Blockhash not found.',
  AccountNotFound: 'Your wallet does not have enough SOL for the fee.',
  InsufficientFundsForFee: 'Your wallet does not have enough SOL for the fee.',
};

function inOurWords({ code, message = '', data }: NodeError): NodeError {
  if (code === NOT_TAKEN) return { code, message: REASONS[String(data?.err)] ?? 'The chain did not take this payment; nothing was paid.' };
  return code === TOO_MANY || /too many|rate limit/i.test(message) ? BUSY : SILENT;
}

/** How a mint writes that there is none. */
const NOBODY = '11111111111111111111111111111111';

/** What keeps the game from taking a token for what it seems; null if nothing does. */
export async function flawOf(rpc: Rpc<SolanaRpcApi>, mint: Address): Promise<string | null> {
  const { value } = await rpc.getAccountInfo(mint, { encoding: 'base64' }).send();
  if (value?.owner !== CHAIN.TOKEN_2022) return `is no token of the program ${CHAIN.TOKEN_2022}`;
  const { decimals, extensions } = getMintDecoder().decode(getBase64Encoder().encode(value.data[0]));
  if (decimals !== CHAIN.DECIMALS) return `has ${decimals} decimals, not ${CHAIN.DECIMALS}`;
  for (const one of extensions.__option === 'Some' ? extensions.value : []) {
    if (one.__kind === 'TransferFeeConfig') {
      const fees = [one.olderTransferFee, one.newerTransferFee].some(({ transferFeeBasisPoints }) => transferFeeBasisPoints > 0);
      if (fees || one.transferFeeConfigAuthority !== NOBODY) return 'takes a fee from transfers, or may take one later';
    }
    if (one.__kind === 'TransferHook' && (one.programId !== NOBODY || one.authority !== NOBODY)) {
      return 'calls another program with every transfer, or may do so later';
    }
  }
  return null;
}
