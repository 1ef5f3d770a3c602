// Deletes what is kept of a player who wants to be forgotten. Payments stay: what is owed and owned follows from them.
import type { Database, Query } from '../database.ts';
import { leadPlayer } from '../ranked/races.ts';
import { forgetNames } from './names.ts';

/**
 * By nickname, wallet or the id of a sign-up. Answers who that is, and forgets nobody unless it is one player: a wallet and a
 * sign-up may bear one name.
 */
export function forget({ atomic }: Database, called: string): Promise<string[]> {
  return atomic(async (query) => {
    const signedUp = await query<{ id: string }>('select id from leads where key = $1 or id = $2', called.toLowerCase(), called);
    const named = 'select wallet as id from names where key = $1 and held_until is null union select wallet from profiles where wallet = $2';
    const wallets = await query<{ id: string }>(named, called.toLowerCase(), called);
    const found = [...signedUp, ...wallets].map(({ id }) => id);
    if (found.length === 1) await erase(query, found[0]!);
    return found;
  });
}

async function erase(query: Query, player: string): Promise<void> {
  await query('delete from pictures where id = (select photo from profiles where wallet = $1)', player);
  await query('delete from profiles where wallet = $1', player);
  await query('update profiles set referrer = null where referrer = $1', player);
  await forgetNames(query, player);
  for (const table of ['championships', 'tallies']) await query(`delete from ${table} where player = $1`, player);
  // A race that is still to be sent would bring the player back.
  for (const table of ['ranked_races', 'verdicts']) await query(`delete from ${table} where player in ($1, $2)`, player, leadPlayer(player));
  await query('delete from leads where id = $1', player);
}
