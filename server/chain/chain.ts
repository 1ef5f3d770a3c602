// Where the game's money moves: a cluster behind the address of a node, or a test chain of our own in this process. The
// rest of the server knows JSON-RPC answers only and can't tell the two apart.
import { join } from 'node:path';
import {
  address,
  createDefaultRpcTransport,
  createKeyPairSignerFromBytes,
  createSolanaRpcFromTransport,
  getBase58Encoder,
  type Address,
  type KeyPairSigner,
  type Rpc,
  type RpcTransport,
  type SolanaRpcApi,
} from '@solana/kit';
import { CHAIN } from '../../protocol/chain.ts';
import { gameToken, type Token } from '../../protocol/transactions.ts';
import { FILES } from '../disk.ts';
import { WrongSetting } from '../environment.ts';
import type { Setup } from '../setup.ts';
import { openKeys } from './keys.ts';
import { flawOf, insist, inWords, PATIENCE, relay } from './node.ts';

export type Currency = 'MUZZO' | 'USDT';

export interface Chain {
  rpc: Rpc<SolanaRpcApi>;
  /** The game's. */
  token: Token;
  tokens: Record<Currency, Token>;
  /** Takes what players pay; empty when nobody can. */
  treasury: Address | '';
  /** Signs the prizes. Without it this server pays none. */
  cashier: KeyPairSigner | undefined;
  /** Answers the page's JSON-RPC requests. The visitor is who asks, by address on the internet. */
  answer(request: unknown, visitor?: string): Promise<unknown>;
  /** Its money is worth nothing, and given away. */
  test: boolean;
  /** Wallets of players whom the server plays itself, by address. None where money is real. */
  robots: ReadonlyMap<string, KeyPairSigner>;
}

const USDT: Token = {
  mint: address(CHAIN.USDT_MINT),
  program: address(CHAIN.TOKEN_LEGACY),
  decimals: CHAIN.USDT_DECIMALS,
};

/** The test chain's past, a file. */
export const pastOf = ({ data }: Setup): string | undefined => data && join(data, FILES.chain);

/** Null where there is neither a node nor a runtime for the test chain: the game then has no paid modes. */
export async function openChain(setup: Setup): Promise<Chain | null> {
  return setup.node ? openCluster(setup, setup.node) : openTestChain(setup);
}

async function openCluster({ mint, treasury = '', treasuryKey }: Setup, node: string): Promise<Chain> {
  const token = gameToken(mint!);
  const transport = inWords(insist(createDefaultRpcTransport({ url: node })), node);
  const patient = ((request) => transport({ ...request, signal: AbortSignal.timeout(PATIENCE) })) as RpcTransport;
  const unproven = createSolanaRpcFromTransport(patient);
  let proof: Promise<void> | null = null;
  // Before the token is known for what it is, nothing is sold and nothing paid.
  const proven = (): Promise<void> =>
    (proof ??= prove(unproven, token).catch((error) => {
      proof = null;
      throw error;
    }));
  await proven().catch((error: Error) => {
    if (error instanceof WrongSetting) throw error;
    console.error('The node does not answer:', error.message);
  });
  const cashier = treasuryKey ? await createKeyPairSignerFromBytes(getBase58Encoder().encode(treasuryKey)) : undefined;
  return {
    rpc: createSolanaRpcFromTransport(async (request) => proven().then(() => patient(request))),
    token,
    tokens: { MUZZO: token, USDT },
    treasury: cashier?.address ?? (treasury && address(treasury)),
    cashier,
    test: false,
    robots: new Map(),
    answer: relay(node),
  };
}

async function prove(rpc: Chain['rpc'], { mint }: Token): Promise<void> {
  const flaw = await flawOf(rpc, mint);
  if (flaw) throw new WrongSetting('TOKEN_MINT', `names a token that the game can't take: it ${flaw}`);
  if ((await rpc.getGenesisHash().send()) !== CHAIN.GENESIS_HASH) console.warn('This is not the main chain: its tokens are worth nothing.');
}

/** The chain's keys are known at once; its past is run again while the page already loads. */
async function openTestChain(setup: Setup): Promise<Chain | null> {
  const runtime = await import('./runtime.ts').catch((error: Error) => error);
  if (runtime instanceof Error) {
    console.error('No test chain on this machine, so there are no paid modes:', runtime.message);
    return null;
  }
  const file = pastOf(setup);
  const keys = await openKeys(file);
  const token = gameToken(keys.mint.address);
  const ready = Promise.all([import('./ledger.ts'), import('./rpc.ts')]).then(async ([{ Ledger }, { answer }]) => {
    const ledger = await Ledger.open({ keys, tokens: [token, USDT], file, finality: setup.finality });
    return (request: unknown) => answer(ledger, request);
  });
  ready.catch((error: Error) => console.error('The test chain does not open:', error.message));
  const answer = async (request: unknown): Promise<object> => (await ready)(request);
  const transport = (async ({ payload }) => answer(payload)) as RpcTransport;
  return {
    rpc: createSolanaRpcFromTransport(inWords(transport)),
    token,
    tokens: { MUZZO: token, USDT },
    treasury: keys.treasury.address,
    cashier: keys.treasury,
    answer,
    test: true,
    robots: new Map(keys.robots.map((robot) => [robot.address, robot])),
  };
}
