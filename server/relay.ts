// Keeps the answer of a wallet's app until the game's own browser asks for it.
import { leaveReply, takeReply } from '../protocol/relay.ts';
import { answer, type Family } from './answers.ts';

const REPLIES = [
  `create table if not exists wallet_replies (
    id text primary key,
    q text not null,
    expires_at bigint not null
  )`,
  'create index if not exists wallet_replies_by_end on wallet_replies (expires_at)',
];

/** Milliseconds. */
const KEPT = 10 * 60_000;

export const relay: Family = {
  tables: REPLIES,
  answers: [
    answer(leaveReply, async ({ id, q }, { game }) => {
      const now = Date.now();
      await game.database.atomic(async (query) => {
        await query('delete from wallet_replies where expires_at <= $1', now);
        const write = 'insert into wallet_replies values ($1, $2, $3) on conflict (id) do update set q = $2, expires_at = $3';
        await query(write, id, q, now + KEPT);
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
