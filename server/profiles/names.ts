// Who is called what. A nickname belongs to one wallet for good: links, codes and pictures with it go round long after the
// player has taken another one. A name that is being paid for is kept for whoever pays.
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';
import { digest } from '../sessions.ts';

/** `key`: the nickname in small letters, or the digest of one that a forgotten player had. `held_until` is null for the names that a wallet has, or had. */
export const NAMES = [
  `create table if not exists names ( -- new columns: changes.ts
    key text primary key,
    wallet text not null,
    held_until bigint
  )`,
  'create index if not exists names_of_wallet on names (wallet)',
];

/** Milliseconds. Longer than a burn can take to arrive. */
const HOLD = 60 * 60_000;
const LONGEST = 16;

/** For a nickname that is still to be paid; a wallet holds one at a time. */
export async function holdName(query: Query, wallet: string, nick: string): Promise<void> {
  if (!(await enter(query, wallet, nick, Date.now() + HOLD))) throw taken();
}

export async function takeName(query: Query, wallet: string, nick: string): Promise<void> {
  if (!(await enter(query, wallet, nick, null))) throw taken();
}

/** For a name that is paid: if somebody else got it while the chain was away for hours, it gets a number. */
export async function takePaidName(query: Query, wallet: string, nick: string): Promise<string> {
  let name = nick;
  for (let number = 2; !(await enter(query, wallet, name, null)); number++) {
    name = nick.slice(0, LONGEST - String(number).length) + number;
  }
  return name;
}

/** The wallet that a nickname leads to; a name that is only held has nobody. */
export async function ownerOf(query: Query, nick: string): Promise<string | null> {
  const find = 'select wallet from names where key = $1 and held_until is null';
  return (await query<{ wallet: string }>(find, nick.toLowerCase()))[0]?.wallet ?? null;
}

/** The names of a forgotten player stay taken: whoever got one would also get whom its old links bring. */
export async function forgetNames(query: Query, wallet: string): Promise<void> {
  const had = await query<{ key: string; held_until: number | null }>('delete from names where wallet = $1 returning key, held_until', wallet);
  for (const { key, held_until } of had) if (held_until === null) await query('insert into names values ($1, $2, null)', digest(key), NOBODY);
}
const NOBODY = '';

/** Answers whether the name is this wallet's now; it may have had it before. What it held until now is free. */
async function enter(query: Query, wallet: string, nick: string, until: number | null): Promise<boolean> {
  const key = nick.toLowerCase();
  await query('delete from names where held_until is not null and (wallet = $1 or (key = $2 and held_until < $3))', wallet, key, Date.now());
  if ((await query('select key from names where key = $1', digest(key))).length) return false;
  const insert = 'insert into names values ($1, $2, $3) on conflict do nothing returning key';
  return (await query(insert, key, wallet, until)).length > 0 || (await ownerOf(query, nick)) === wallet;
}

const taken = (): Refusal => new Refusal('BAD_REQUEST', 'This nickname is taken. Choose another one.');
