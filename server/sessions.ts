// Who is signed in. The database knows only the tokens' digests, so whoever reads it can't speak for a player.
import { createHash, randomBytes } from 'node:crypto';
import type { Query } from './database.ts';
import type { Game } from './game.ts';

export const SESSIONS = [
  `create table if not exists sessions ( -- new columns: changes.ts
    digest text primary key,
    wallet text not null,
    expires_at bigint not null
  )`,
  'create index if not exists sessions_by_end on sessions (expires_at)',
];

/** A day: nobody plays longer in one tab. */
const LIFE = 24 * 60 * 60_000;

export async function startSession(query: Query, wallet: string): Promise<{ token: string; expires: number }> {
  const token = secret();
  const expires = Date.now() + LIFE;
  await query('delete from sessions where expires_at < $1', Date.now());
  await query('insert into sessions values ($1, $2, $3)', digest(token), wallet, expires);
  return { token, expires };
}

export async function walletOf({ database }: Game, token: string): Promise<string | null> {
  const find = 'select wallet from sessions where digest = $1 and expires_at > $2';
  const [found] = await database.read<{ wallet: string }>(find, digest(token), Date.now());
  return found?.wallet ?? null;
}

export async function endSession({ database }: Game, token: string): Promise<void> {
  await database.atomic((query) => query('delete from sessions where digest = $1', digest(token)));
}

export function secret(): string {
  return randomBytes(32).toString('base64url');
}

export function digest(text: string): string {
  return createHash('sha256').update(text).digest('base64url');
}
