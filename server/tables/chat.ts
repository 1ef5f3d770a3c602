// What players say to each other until the race starts.
import type { Query } from '../database.ts';
import { seatAt } from './records.ts';

export const CHAT = `create table if not exists stake_chat (
  table_id text not null,
  number bigint not null,
  slot bigint not null,
  driver text not null,
  words text not null,
  primary key (table_id, number)
)`;

/** Lines that one read brings; pages keep as many. */
const MOST = 60;

interface Line {
  number: number;
  slot: number;
  driver: string;
  words: string;
}

export async function say(query: Query, id: string, wallet: string, words: string): Promise<void> {
  const { slot, driver } = await seatAt(query, id, wallet);
  const [last] = await query<Line>('select number from stake_chat where table_id = $1 order by number desc limit 1', id);
  await query('insert into stake_chat values ($1, $2, $3, $4, $5)', id, (last?.number ?? 0) + 1, slot, driver, words);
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
