// What a full table agrees to race for. Everybody must want a higher stake; one who doesn't is enough for the base.
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';
import { baseOf, seatAt, seatsOf, tableOf, type Table } from './records.ts';

/** Its own words: pages know by them that another player was faster. */
const CLOSED = 'esta mesa nao esta negociando';
const TAKEN = 'ja existe uma proposta';

export async function propose(query: Query, id: string, wallet: string, stake: bigint): Promise<void> {
  const table = await talking(query, id, wallet);
  if (table.offer) throw new Refusal('BAD_REQUEST', TAKEN);
  if (stake <= baseOf(table)) throw new Refusal('BAD_REQUEST', 'A proposal must be higher than the base.');
  await query('update stake_tables set offer = $1, offer_by = $2 where id = $3', String(stake), wallet, id);
  await agree(query, table, wallet, stake);
}

export async function answerOffer(query: Query, id: string, wallet: string, accepts: boolean): Promise<void> {
  const table = await talking(query, id, wallet);
  if (!accepts) return fix(query, table, baseOf(table));
  if (!table.offer) throw new Refusal('BAD_REQUEST', 'Nobody has proposed anything.');
  await agree(query, table, wallet, BigInt(table.offer));
}

export async function takeBase(query: Query, id: string, wallet: string): Promise<void> {
  const table = await talking(query, id, wallet);
  await fix(query, table, baseOf(table));
}

/** Milliseconds in which a player can pay before anybody else may take the seat. */
const ALONE = 90_000;
export const freeAt = (): number => Date.now() + ALONE;

/** From now on everybody pays. */
export async function fix(query: Query, { id }: Table, stake: bigint): Promise<void> {
  const write = `update stake_tables set status = 'cobrando', stake = $1, offer = null, offer_by = null where id = $2`;
  await query(write, String(stake), id);
  await query('update stake_seats set free_at = $1 where table_id = $2', freeAt(), id);
}

async function agree(query: Query, table: Table, wallet: string, stake: bigint): Promise<void> {
  // Changes nothing, but nobody else changes the table meanwhile: whoever leaves it takes it before its seats.
  await query('update stake_tables set id = id where id = $1', table.id);
  await query('update stake_seats set answer = 1 where table_id = $1 and wallet = $2', table.id, wallet);
  if ((await seatsOf(query, table)).every(({ answer }) => answer === 1)) await fix(query, table, stake);
}

async function talking(query: Query, id: string, wallet: string): Promise<Table> {
  const table = await tableOf(query, id);
  await seatAt(query, id, wallet);
  if (table.status !== 'negociando') throw new Refusal('BAD_REQUEST', CLOSED);
  return table;
}
