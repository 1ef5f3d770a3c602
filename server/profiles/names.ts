// Who is called what. A nickname belongs to one wallet; one that is being paid for is kept for whoever pays.
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';

/** `key`: the nickname in small letters. `held_until` is null for the name that a wallet has. */
export const NAMES = [
  `create table if not exists names (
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
  await query('delete from names where wallet = $1 and held_until is not null', wallet);
  if (!(await enter(query, wallet, nick, Date.now() + HOLD)) && (await ownerOf(query, nick)) !== wallet) throw taken();
}

/** In place of the name that the wallet had. */
export async function takeName(query: Query, wallet: string, nick: string): Promise<void> {
  await query('delete from names where wallet = $1', wallet);
  if (!(await enter(query, wallet, nick, null))) throw taken();
}

/** For a name that is paid: if somebody else got it while the chain was away for hours, it gets a number. */
export async function takePaidName(query: Query, wallet: string, nick: string): Promise<string> {
  await query('delete from names where wallet = $1', wallet);
  let name = nick;
  for (let number = 2; !(await enter(query, wallet, name, null)); number++) {
    name = nick.slice(0, LONGEST - String(number).length) + number;
  }
  return name;
}

/** The wallet that has a nickname; a name that is only held has nobody. */
export async function ownerOf(query: Query, nick: string): Promise<string | null> {
  const find = 'select wallet from names where key = $1 and held_until is null';
  return (await query<{ wallet: string }>(find, nick.toLowerCase()))[0]?.wallet ?? null;
}

async function enter(query: Query, wallet: string, nick: string, until: number | null): Promise<boolean> {
  const key = nick.toLowerCase();
  await query('delete from names where key = $1 and held_until < $2', key, Date.now());
  const insert = 'insert into names values ($1, $2, $3) on conflict do nothing returning key';
  return (await query(insert, key, wallet, until)).length > 0;
}

const taken = (): Refusal => new Refusal('BAD_REQUEST', 'This nickname is taken. Choose another one.');
