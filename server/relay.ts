// Keeps the answer of a wallet's app until the game's own browser asks for it.
import { leaveReply, takeReply } from '../protocol/relay.ts';
import { answer, type Family } from './answers.ts';
import { tooMany } from './refusal.ts';
import { atMost, homeOf } from './visitor.ts';

const REPLIES = [
  `create table if not exists wallet_replies ( -- new columns: changes.ts
    id text primary key,
    q text not null,
    expires_at bigint not null
  )`,
  'create index if not exists wallet_replies_by_end on wallet_replies (expires_at)',
];

/** Milliseconds. */
const KEPT = 10 * 60_000;
/** Of one address in that time: no flood may wash away what an honest phone has just left. */
const mayLeave = atMost(500, KEPT);
/** Bytes of all answers. The oldest make room. */
const ROOM = 100_000_000;

export const relay: Family = {
  tables: REPLIES,
  answers: [
    answer(leaveReply, async ({ id, q }, { game, visitor }) => {
      if (!mayLeave(homeOf(visitor))) throw tooMany();
      const now = Date.now();
      await game.database.atomic(async (query) => {
        await query('delete from wallet_replies where expires_at <= $1', now);
        const [last] = await query<{ last_byte: number }>('select last_byte from wallet_replies order by last_byte desc limit 1');
        const end = (last?.last_byte ?? 0) + Buffer.byteLength(q);
        await query('delete from wallet_replies where last_byte <= $1', end - ROOM);
        const write = `insert into wallet_replies (id, q, expires_at, last_byte) values ($1, $2, $3, $4)
          on conflict (id) do update set q = $2, expires_at = $3, last_byte = $4`;
        await query(write, id, q, now + KEPT, end);
      });
      return {};
    }),
    answer(takeReply, async ({ id }, { game }) => {
      const take = 'delete from wallet_replies where id = $1 returning q, expires_at';
      const [kept] = await game.database.atomic((query) => query<{ q: string; expires_at: number }>(take, id));
      return kept && kept.expires_at > Date.now() ? { q: kept.q } : {};
    }),
  ],
};
