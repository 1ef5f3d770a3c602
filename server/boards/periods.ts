// Weeks and months of the boards, in UTC, and the prizes when one of them closes.
import type { Job } from '../answers.ts';
import type { Query } from '../database.ts';

const DAY = 24 * 60 * 60_000;
const MONDAY = 4;

export interface Period {
  /** Sorts by time. */
  id: string;
  /** Milliseconds since 1970. */
  ends: number;
}

export function weekOf(time: number): Period {
  // 1970 began on a Thursday.
  const begins = (Math.floor((Math.floor(time / DAY) - MONDAY) / 7) * 7 + MONDAY) * DAY;
  return { id: `week ${new Date(begins).toISOString().slice(0, 10)}`, ends: begins + 7 * DAY };
}

export function monthOf(time: number): Period {
  const day = new Date(time);
  return { id: `month ${day.toISOString().slice(0, 7)}`, ends: Date.UTC(day.getUTCFullYear(), day.getUTCMonth() + 1) };
}

export interface Contest {
  name: string;
  periodOf(time: number): Period;
  /** Writes down who is paid, in the transaction that closes the period. */
  award(query: Query, period: string): Promise<void>;
}

export const CLOSED = `create table if not exists closed_contests ( -- new columns: changes.ts
  name text primary key,
  period text not null
)`;

/** Other servers' clocks may be behind, and with them the races that they enter. */
const GRACE = 60_000;

/** Closes every period that is over, also those that ended while no server ran. */
export const closing = (contests: Contest[]): Job => ({
  pause: 30_000,
  async run({ database }) {
    for (const contest of contests) while (await database.atomic((query) => closeNext(query, contest)));
  },
});

async function closeNext(query: Query, { name, periodOf, award }: Contest): Promise<boolean> {
  const current = periodOf(Date.now() - GRACE).id;
  const [closed] = await query<{ period: string }>('select period from closed_contests where name = $1', name);
  const find = 'select period from tallies where period > $1 and period < $2 order by period limit 1';
  const [next] = await query<{ period: string }>(find, closed?.period ?? current.split(' ')[0]!, current);
  if (!next) return false;
  // First of all: another server that closes it too waits here, and then finds it closed.
  await query('insert into closed_contests values ($1, $2) on conflict (name) do update set period = $2', name, next.period);
  await award(query, next.period);
  return true;
}
