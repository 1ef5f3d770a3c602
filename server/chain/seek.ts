// Looks for payments whose page never came back: soon at first, then ever more rarely, for a day. A week later what nobody
// has paid is forgotten.
import { report, type Job } from '../answers.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { tenAtOnce } from './node.ts';

/** Milliseconds. */
export const LOOK_FIRST = 5_000;
const LOOK_RARELY = 60 * 60_000;
const LOOK_NO_MORE = 24 * 60 * 60_000;
/** `look_at` of what was looked for in vain for so long. */
export const NEVER = Number.MAX_SAFE_INTEGER;
const FORGET = 7 * 24 * 60 * 60_000;
/** Unpaid ones of a wallet that are looked for at a time: each question costs something. */
const MOST = 20;
/** Of each state, from either end. */
const SOME = 500;

/** How often a wallet may ask in an hour for what it then doesn't pay: each time is looked for, and kept for a week. */
const IDLE = { times: 60, span: 60 * 60_000 };

interface Sought {
  id: string;
  made_at: number;
  look_at: number;
}

/**
 * `table` has the columns of `Sought`, and a `state` that is `open` or `over` until the payment is `done`. `paid` tells, in SQL,
 * which of them have come already, and may only have come twice.
 */
export const seek = <Order extends Sought>(table: string, finish: (game: Game, order: Order) => Promise<unknown>, paid = 'false'): Job => ({
  pause: 2_000,
  async run(game) {
    if (!game.chain) return;
    const now = Date.now();
    // The newest of each wallet first: whoever has hundreds keeps nobody else's waiting. However many there are, few are read:
    // those that wait longest, and those that have just come.
    const some = ['open', 'over'].flatMap((state) =>
      ['asc', 'desc'].map((way) => `select * from (
        select * from ${table} where state = '${state}' and look_at <= $1 order by look_at ${way} limit ${SOME}) as ${state}_${way}`),
    );
    const due = `select * from (
      select *, row_number() over (partition by wallet, ${paid} order by made_at desc, id) as turn from (${some.join(' union ')}) as some_due
    ) as found where turn <= ${MOST} or ${paid} order by turn, look_at limit 50`;
    const look = async (order: Order): Promise<void> => {
      const move = `update ${table} set look_at = $1 where id = $2 and look_at = $3 returning id`;
      const lookAt = (time: number, before: number) => game.database.atomic((query) => query(move, time, order.id, before));
      // Each pause is as long as all before it, up to an hour.
      const age = now - order.made_at;
      const next = now + Math.min(Math.max(age, LOOK_FIRST), LOOK_RARELY);
      // Another server may be at it already.
      if (!(await lookAt(next, order.look_at)).length) return;
      const known = await finish(game, order).then(() => true, isAnswer);
      // However long nobody could reach the chain, money may have come meanwhile.
      if (known && age > LOOK_NO_MORE) await lookAt(NEVER, next);
    };
    // A fault with one keeps no other waiting.
    await tenAtOnce(await game.database.read<Order>(due, now), (order) => look(order).catch(report));
  },
});

/** Refuses a wallet that only asks. */
export async function needEarnest(query: Query, table: string, wallet: string, paid = 'false'): Promise<void> {
  const find = `select count(*) as times from ${table} where wallet = $1 and state in ('open', 'over') and made_at > $2 and not (${paid})`;
  const [unpaid] = await query<{ times: number }>(find, wallet, Date.now() - IDLE.span);
  if (unpaid!.times >= IDLE.times) throw new Refusal('BAD_REQUEST', 'You have asked for this too often without paying. Try again in an hour.');
}

/** Those that nobody can pay any more, and of the table `parts` what names them as its group. */
export const forget = (table: string, paid = 'false', parts?: string): Job => ({
  pause: 10 * 60_000,
  run: ({ database }) =>
    database.atomic(async (query) => {
      const old = `select id from ${table} where state in ('open', 'over') and look_at = $1 and made_at < $2 and not (${paid})`;
      const when = [NEVER, Date.now() - FORGET];
      if (parts) await query(`delete from ${parts} where group_id in (${old})`, ...when);
      await query(`delete from ${table} where id in (${old})`, ...when);
    }),
});

function isAnswer(error: Error): boolean {
  ignoreRefusal(error);
  return (error as Refusal).code !== 'PAGAMENTO_NAO_CONFIRMADO';
}

export function ignoreRefusal(error: Error): void {
  if (!(error instanceof Refusal)) throw error;
}
