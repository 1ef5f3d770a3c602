// What has come to the treasury and stands in no book yet. A payment may be one too many, or too late, and its sender decides
// when anybody hears of it: until then it must not be taken for the treasury's own.
import { address, type Signature } from '@solana/kit';
import { accountOf, type Token } from '../../protocol/transactions.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import type { Chain } from './chain.ts';
import { tenAtOnce } from './node.ts';

/** Milliseconds. Payments are looked for once an hour at least: what is much older belongs to nobody else. */
const KEPT = 4 * 60 * 60_000;
/** The most that a node lists in one answer. */
const PAGE = 1000;

interface Arrivals {
  /** Up to which transaction they are known. */
  newest: Signature | undefined;
  /** Those that aren't booked, with their time and base units. */
  open: Map<Signature, { at: number; amount: bigint }>;
}

const known = new WeakMap<Chain['rpc'], Arrivals>();

/** Base units of the game token in all that had come by that slot, and may have to go back. */
export async function unbooked({ chain, database }: Game, slot: bigint): Promise<bigint> {
  const { rpc, token, treasury } = chain!;
  const account = await accountOf(address(treasury), token);
  const since = Date.now() - KEPT;
  const { newest, open } = known.get(rpc) ?? { newest: undefined, open: new Map() as Arrivals['open'] };
  // Whatever breaks off this round, the next one needn't ask again for what it has learned.
  known.set(rpc, { newest, open });
  let latest = newest;
  let before: Signature | undefined;
  do {
    const part = { commitment: 'confirmed' as const, limit: PAGE, minContextSlot: slot, ...(newest && { until: newest }), ...(before && { before }) };
    const page = await rpc.getSignaturesForAddress(account, part).send();
    if (!before) latest = page[0]?.signature ?? newest;
    const last = page.at(-1);
    before = page.length === PAGE && Number(last!.blockTime) * 1000 > since ? last!.signature : undefined;
    // What names no purpose is a present. Our own payouts name theirs.
    const named = page.flatMap(({ signature, memo, err, blockTime }) => {
      return memo && !err ? { signature, memo: memo.replace(/^\[\d+\] /, ''), at: Number(blockTime) * 1000 } : [];
    });
    const ours = await among(database.read, 'payouts', 'memo', named.map(({ memo }) => memo));
    const booked = await among(database.read, 'payments', 'signature', named.map(({ signature }) => signature));
    const fresh = named.filter(({ signature, memo }) => !ours.has(memo) && !booked.has(signature) && !open.has(signature));
    await tenAtOnce(fresh, async ({ signature, at }) => open.set(signature, { at, amount: (await movedBy(chain!, signature, token)).get(treasury) ?? 0n }));
  } while (before);
  known.set(rpc, { newest: latest, open });

  const booked = await among(database.read, 'payments', 'signature', [...open.keys()]);
  for (const [signature, { at }] of open) if (at < since || booked.has(signature)) open.delete(signature);
  return [...open.values()].reduce((sum, { amount }) => sum + amount, 0n);
}

/** Those of the values that a column holds. */
async function among(query: Query, table: string, column: string, values: string[]): Promise<Set<string>> {
  const found = new Set<string>();
  for (let first = 0; first < values.length; first += PAGE) {
    const some = values.slice(first, first + PAGE);
    const find = `select ${column} as value from ${table} where ${column} in (${some.map((_, index) => `$${index + 1}`).join()})`;
    for (const { value } of await query<{ value: string }>(find, ...some)) found.add(value);
  }
  return found;
}

/** Base units of a token that a transaction has brought to each owner, or taken. */
export async function movedBy({ rpc }: Pick<Chain, 'rpc'>, signature: Signature, { mint }: Token): Promise<Map<string, bigint>> {
  const found = await rpc.getTransaction(signature, { encoding: 'base64', maxSupportedTransactionVersion: 0 }).send();
  if (!found?.meta) throw new Error('The chain does not tell yet what this transaction has moved.');
  const moved = new Map<string, bigint>();
  const count = (balances: typeof found.meta.postTokenBalances, sign: bigint): void => {
    for (const { owner, mint: of, uiTokenAmount } of balances ?? []) {
      if (of === mint) moved.set(owner!, (moved.get(owner!) ?? 0n) + sign * BigInt(uiTokenAmount.amount));
    }
  };
  count(found.meta.postTokenBalances, 1n);
  count(found.meta.preTokenBalances, -1n);
  return moved;
}
