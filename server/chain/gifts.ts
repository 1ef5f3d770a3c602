// What the treasury gives away: for players whom others brought, for shared races, to the best of a week or month. It gives
// only what is its own, and never what it keeps for players or owes them.
import { accountOf } from '../../protocol/transactions.ts';
import type { Family } from '../answers.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { raw } from '../boards/prizes.ts';
import { unbooked } from './arrivals.ts';
import { ACCOUNTS, mustWait, owe, receivable, send, type Owed } from './payout.ts';
import { HELD } from './transfers.ts';

/** The first ones come first. Of those with a budget, no more than that leaves in 24 hours. */
const KINDS = [
  { gift: 'style', budget: false },
  { gift: 'affiliates', budget: false },
  { gift: 'referral', budget: true },
  { gift: 'share', budget: true },
] as const;
type Kind = (typeof KINDS)[number]['gift'];

/** Whole tokens. */
const BUDGET = 200_000;
/** The largest gifts are owed in parts of so many: they are paid as the treasury earns, instead of saved up for while nobody gets anything. */
const PART = 10_000;
const DAY = 24 * 60 * 60_000;
/** Of one kind, in one round. */
const MOST = ACCOUNTS / KINDS.length;

export const gifts: Family = { answers: [], jobs: [{ pause: 10_000, run: (game) => payGifts(game).catch(mustWait) }] };

/** In the transaction that decides it. `what` names it among its kind. */
export async function give(query: Query, kind: Kind, what: string, wallet: string, amount: bigint): Promise<void> {
  const part = raw(PART);
  for (let left = amount, n = 1; left > 0n; left -= part, n++) {
    await owe(query, `${kind} ${what}${n > 1 ? ` part ${n}` : ''}`, wallet, left < part ? left : part, 'MUZZO', kind);
  }
}

/** Moves a gift that is still owed ahead of those that were hastened less often. */
export async function hasten(query: Query, kind: Kind, what: string): Promise<void> {
  await query('update payouts set weight = weight + 1 where memo = $1', `${kind} ${what}`);
}

/** Those that can be afforded now; all others stay owed. */
export async function payGifts(game: Game): Promise<void> {
  const { chain, database } = game;
  if (!chain?.cashier) return;
  const all: Owed[] = [];
  for (const { gift } of KINDS) {
    const next = `select * from payouts where paid = 0 and signature is null and gift = $1 and look_at <= $2
      order by weight desc, look_at, memo limit ${MOST}`;
    all.push(...(await database.read<Owed>(next, gift, Date.now())));
  }
  // Whoever can't receive anything keeps nobody waiting.
  const due = await receivable(game, all);
  if (!due.length) return;
  const account = await accountOf(chain.cashier.address, chain.token);
  const { context, value } = await chain.rpc.getTokenAccountBalance(account, { commitment: 'finalized' }).send();
  const purse = BigInt(value.amount);
  const wanted = await affordable(game, database.read, due, purse, context.slot);
  if (!wanted.length) return;
  const sure = purse - (await unbooked(game, context.slot));
  await send(game, wanted, (query, ready) => affordable(game, query, ready, sure, context.slot));
}

/** `purse`: what the treasury had in that slot. */
async function affordable<Gift extends Owed>({ setup, chain }: Game, query: Query, wanted: Gift[], purse: bigint, slot: bigint): Promise<Gift[]> {
  const sum = async (amounts: string, ...values: (string | number)[]): Promise<bigint> => {
    // Amounts pass what a database can add up.
    const counted = `select amount, count(*) as times from (${amounts}) as found group by amount`;
    const groups = await query<{ amount: string; times: number }>(counted, ...values);
    return groups.reduce((total, { amount, times }) => total + BigInt(amount) * BigInt(times), 0n);
  };
  // What was on its way in that slot was still in the purse.
  const owed = `select amount from payouts where currency = 'MUZZO' and (paid > $1 or (paid = 0 and (gift is null or signature is not null)))`;
  let left = purse - (await sum([owed, ...HELD].join(' union all '), Number(slot)));
  const budgets = new Map<string | null, bigint>();
  for (const { gift, budget } of KINDS) {
    const given = await sum('select amount from payouts where gift = $1 and sent_at > $2', gift, Date.now() - DAY);
    const all = BigInt(setup.bonusBudget ?? BUDGET) * 10n ** BigInt(chain!.token.decimals);
    budgets.set(gift, budget ? all - given : left);
  }
  return wanted.filter(({ gift, amount }) => {
    const [price, budget] = [BigInt(amount), budgets.get(gift)!];
    // Nothing smaller slips past a prize.
    if (price > left && !KINDS.some((kind) => kind.gift === gift && kind.budget)) left = 0n;
    if (price > left || price > budget) return false;
    left -= price;
    budgets.set(gift, budget - price);
    return true;
  });
}
