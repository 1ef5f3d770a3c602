// What players say to each other until the race starts.
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';
import { isWaiting, seatAt, tableOf } from './records.ts';

export const CHAT = `create table if not exists stake_chat ( -- new columns: changes.ts
  table_id text not null,
  number bigint not null,
  slot bigint not null,
  driver text not null,
  words text not null,
  primary key (table_id, number)
)`;

/** Lines that one read brings; pages keep as many. */
const MOST = 60;
/** Lines that a wallet may say in so many milliseconds. */
const BREATH = { lines: 20, time: 60_000 };

interface Line {
  number: number;
  slot: number;
  driver: string;
  words: string;
}

export async function say(query: Query, id: string, wallet: string, words: string): Promise<void> {
  const { slot, driver } = await seatAt(query, id, wallet);
  if (!isWaiting(await tableOf(query, id))) throw new Refusal('BAD_REQUEST', 'Nobody reads this any more.');
  const now = Date.now();
  const recent = 'select number from stake_chat where said_by = $1 and said_at > $2';
  if ((await query(recent, wallet, now - BREATH.time)).length >= BREATH.lines) throw new Refusal('BAD_REQUEST', 'Slowly: the others are still reading.');
  const [last] = await query<Line>('select number from stake_chat where table_id = $1 order by number desc limit 1', id);
  const insert = `insert into stake_chat (table_id, number, slot, driver, words, said_by, said_at) values ($1, $2, $3, $4, $5, $6, $7)`;
  await query(insert, id, (last?.number ?? 0) + 1, slot, driver, words, wallet, now);
}

/** The last ones after `since`, in their order. */
export async function linesSince(query: Query, id: string, since: number) {
  const find = 'select * from stake_chat where table_id = $1 and number > $2 order by number desc limit $3';
  const lines = (await query<Line>(find, id, since, MOST)).reverse();
  return {
    msgs: lines.map(({ driver, slot, words }) => ({ piloto: driver, slot, texto: words })),
    ultimo: lines.at(-1)?.number ?? since,
  };
}

export async function forgetChat(query: Query, id: string): Promise<void> {
  await query('delete from stake_chat where table_id = $1', id);
}
