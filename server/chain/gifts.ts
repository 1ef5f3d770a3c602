// What the treasury gives away: for players whom others brought, for shared races, to the best of a week or month. It gives
// only what is its own, and never what it keeps for players or owes them.
import { accountOf } from '../../protocol/transactions.ts';
import type { Family } from '../answers.ts';
import { raw } from '../boards/prizes.ts';
import type { Database, Query } from '../database.ts';
import type { Game } from '../game.ts';
import { unbooked } from './arrivals.ts';
import { ACCOUNTS, mustWait, owe, receivable, send, type Owed, type Ready } from './payout.ts';
import { HELD } from './transfers.ts';

/**
 * The first ones come first. Of those with a budget, no more than that leaves in 24 hours; where it is spent evenly, one leaves
 * whenever the last hour has given less than a 24th.
 */
const KINDS = [
  { gift: 'style', budget: false, even: false },
  { gift: 'affiliates', budget: false, even: false },
  { gift: 'referral', budget: true, even: false },
  { gift: 'share', budget: true, even: true },
] as const;
type Kind = (typeof KINDS)[number];

/** Whole tokens. */
const BUDGET = 200_000;
/** Prizes are paid in parts of so many, as the treasury earns: whoever saved up for a whole one would give nothing for days. */
const PART = raw(10_000);
/** Each gift counts for so much more in its receiver's turn: many small ones are no way past the others. */
const PIECE = raw(500);
const HOUR = 60 * 60_000;
const DAY = 24 * HOUR;

export const gifts: Family = { answers: [], jobs: [{ pause: 10_000, run: (game) => payGifts(game).catch(mustWait) }] };

/** In the transaction that decides it. `what` names it among its kind. */
export function give(query: Query, kind: Kind['gift'], what: string, wallet: string, amount: bigint): Promise<void> {
  return owe(query, `${kind} ${what}`, wallet, amount, 'MUZZO', kind);
}

/** Moves a gift that is still owed ahead of those that were hastened less often. */
export async function hasten(query: Query, kind: Kind['gift'], what: string): Promise<void> {
  await query('update payouts set weight = weight + 1 where memo = $1', `${kind} ${what}`);
}

/** Sends the first one that can be afforded now; all others stay owed. */
export async function payGifts(game: Game): Promise<void> {
  const { chain, database } = game;
  if (!chain?.cashier) return;
  const next: Ready[] = [];
  for (const kind of KINDS) {
    next.push(...(await nextOf(game, kind)));
    // Nothing smaller slips past a prize.
    if (next.length && !kind.budget) break;
  }
  if (!next.length) return;
  const account = await accountOf(chain.cashier.address, chain.token);
  const { context, value } = await chain.rpc.getTokenAccountBalance(account, { commitment: 'finalized' }).send();
  const purse = BigInt(value.amount);
  if (!(await affordable(game, database.read, next, purse, context.slot)).length) return;
  const sure = purse - (await unbooked(game, context.slot));
  await send(game, next, (query, ready) => affordable(game, query, ready, sure, context.slot));
}

/** Whoever was given least in 24 hours comes first, so that a hundred wallets of one player don't take it all. */
async function nextOf(game: Game, kind: Kind): Promise<Ready[]> {
  const { database } = game;
  // One hour the smallest first, so that few large ones don't take it all, the next hour the oldest, so that none waits for ever.
  const smallest = Math.floor(Date.now() / HOUR) % 2 ? '' : 'cast(amount as bigint), ';
  // Nobody who can't receive anything stands in the way with all that is owed to them.
  const next = `select payouts.* from payouts left join (
      select wallet as receiver, sum(cast(amount as bigint) + ${PIECE}) as had
      from payouts where gift = $1 and sent_at > $2 group by wallet
    ) as lately on receiver = wallet
    where gift = $1 and sent_at is null and paid = 0 and signature is null and cast(amount as bigint) <= $3
      and wallet not in (select wallet from payouts where gift = $1 and look_at > $4)
    order by weight desc, coalesce(had, 0), ${smallest}look_at, memo limit ${ACCOUNTS}`;
  const most = Number(await allowed(game, database.read, kind));
  if (most <= 0) return [];
  for (;;) {
    const due = await database.read<Owed>(next, kind.gift, Date.now() - DAY, most, Date.now());
    const whole = due.filter(({ amount }) => BigInt(amount) > PART);
    for (const one of whole) await divide(database, one);
    const ready = whole.length ? [] : await receivable(game, due);
    if (ready.length || !due.length) return ready.slice(0, 1);
  }
}

/** The whole one goes as its parts come: a server of the last release may be about to pay it. */
function divide({ atomic }: Database, { memo, wallet, gift }: Owed): Promise<void> {
  return atomic(async (query) => {
    const [whole] = await query<Owed>('delete from payouts where memo = $1 and paid = 0 and signature is null returning amount', memo);
    for (let left = BigInt(whole?.amount ?? 0), n = 1; left > 0n; left -= PART, n++) {
      await owe(query, `${memo} part ${n}`, wallet, left < PART ? left : PART, 'MUZZO', gift);
    }
  });
}

/** The most base units that a gift of a kind may have now. */
async function allowed({ setup }: Game, query: Query, { gift, budget, even }: Kind): Promise<bigint> {
  if (!budget) return NO_LIMIT;
  const all = raw(setup.bonusBudget ?? BUDGET);
  const given = (span: number): Promise<bigint> => sum(query, 'select amount from payouts where gift = $1 and sent_at > $2', gift, Date.now() - span);
  if (even && (await given(HOUR)) >= all / 24n) return 0n;
  const left = all - (await given(DAY));
  return left < NO_LIMIT ? left : NO_LIMIT;
}
const NO_LIMIT = BigInt(Number.MAX_SAFE_INTEGER);

/** The first that fits. `purse`: what the treasury had in that slot. */
async function affordable(game: Game, query: Query, next: Ready[], purse: bigint, slot: bigint): Promise<Ready[]> {
  // What was on its way in that slot was still in the purse.
  const owed = `select amount from payouts where currency = 'MUZZO' and (paid > $1 or (paid = 0 and (gift is null or signature is not null)))`;
  const left = purse - (await sum(query, [owed, ...HELD].join(' union all '), Number(slot)));
  for (const one of next) {
    const [kind, price] = [KINDS.find(({ gift }) => gift === one.gift)!, BigInt(one.amount)];
    if (price <= left && price <= (await allowed(game, query, kind))) return [one];
  }
  return [];
}

async function sum(query: Query, amounts: string, ...values: (string | number)[]): Promise<bigint> {
  // Amounts pass what a database can add up.
  const counted = `select amount, count(*) as times from (${amounts}) as found group by amount`;
  const groups = await query<{ amount: string; times: number }>(counted, ...values);
  return groups.reduce((total, { amount, times }) => total + BigInt(amount) * BigInt(times), 0n);
}
