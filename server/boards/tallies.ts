// What players have done in a week or a month, for the boards that start anew with each.
import type { Query } from '../database.ts';
import { FACE, type Face } from '../profiles/face.ts';

/** `period`: the day on which it began, as "2026-12-07". Equals stand in the order in which they got there. */
export const TALLIES = [
  `create table if not exists tallies ( -- new columns: changes.ts
    period text not null,
    player text not null,
    what text not null,
    value bigint not null,
    since bigint not null,
    primary key (period, player, what)
  )`,
  'create index if not exists tallies_in_order on tallies (period, what, value desc, since, player)',
];

export interface Tally {
  player: string;
  value: number;
}

export async function valueOf(query: Query, period: string, player: string, what: string): Promise<number> {
  const find = 'select value from tallies where period = $1 and player = $2 and what = $3';
  return (await query<Tally>(find, period, player, what))[0]?.value ?? 0;
}

export async function setValue(query: Query, period: string, player: string, what: string, value: number): Promise<void> {
  const write = `insert into tallies values ($1, $2, $3, $4, $5)
    on conflict (period, player, what) do update set value = $4, since = $5`;
  await query(write, period, player, what, value, Date.now());
}

export async function addValue(query: Query, period: string, player: string, what: string, more: number): Promise<void> {
  if (more) await setValue(query, period, player, what, (await valueOf(query, period, player, what)) + more);
}

export function best(query: Query, period: string, what: string, count: number): Promise<(Tally & Face)[]> {
  const find = `select player, value, ${FACE} from tallies left join profiles on wallet = player
    where period = $1 and what = $2 and value > 0 order by value desc, since, player limit $3`;
  return query<Tally & Face>(find, period, what, count);
}
