// Taking a seat and giving it up. A wallet has one at a time.
import { randomUUID } from 'node:crypto';
import { MODES } from '../../content/modes.ts';
import { RULES_VERSION } from '../../sim/header.ts';
import type { Query } from '../database.ts';
import { forgetChat } from './chat.ts';
import { cancel } from './ends.ts';
import { baseOf, modeOf, newSeatId, seatAt, seatOf, seatsOf, tableOf, type Seat, type Table } from './records.ts';
import { freeAt } from './stake.ts';

const MINUTE = 60_000;
/** How long a table waits for players, for an agreement (then it races at its base), and for all of that and the entries. */
export const TERMS = { fill: 10 * MINUTE, talk: 1.5 * MINUTE, pay: 5 * MINUTE };

/** Milliseconds before a table's end in which it seats nobody: an entry takes that long. */
export const LAST_SEAT = MINUTE / 2;

export async function sit(query: Query, wallet: string, mode: string, driver: string): Promise<Seat> {
  const seated = await seatOf(query, wallet);
  const outdated = seated?.status === 'reservado' && (await tableOf(query, seated.table_id)).rules !== RULES_VERSION;
  const open = await openTable(query, mode, wallet);
  // Two who wait at different tables race each other.
  if (seated && !outdated && !(open?.taken && (await isAlone(query, seated)))) return seated;
  // Whoever has loaded the page anew since could not race there.
  if (seated) await leave(query, seated.table_id, wallet);
  const table = open?.taken ? open : await newTable(query, mode, open?.id);
  const seats = await seatsOf(query, table);
  const slot = seats.findIndex((seat, index) => seat.slot !== index);
  const id = newSeatId(table.id);
  const insert = `insert into stake_seats (id, table_id, slot, wallet, driver, status, free_at) values ($1, $2, $3, $4, $5, 'reservado', $6) returning *`;
  const [seat] = await query<Seat>(insert, id, table.id, slot < 0 ? seats.length : slot, wallet, driver, table.status === 'cobrando' ? freeAt() : null);
  if (table.status === 'aberta' && seats.length + 1 === modeOf(table).field) {
    const fill = `update stake_tables set status = 'negociando', talk_until = $1, ends_at = $2 where id = $3`;
    await query(fill, Date.now() + TERMS.talk, Date.now() + TERMS.pay, table.id);
  }
  return seat!;
}

/** Nobody else has come to its table. */
export async function isAlone(query: Query, { table_id }: Seat): Promise<boolean> {
  const table = await tableOf(query, table_id);
  return table.status === 'aberta' && (await seatsOf(query, table)).length === 1;
}

/**
 * The one with a free seat where most others are than `wallet`. One that collects entries already takes whoever comes, unless its
 * stake was raised: nobody is charged more than the mode they chose.
 */
export async function openTable(query: Query, mode: string, wallet = ''): Promise<(Table & { taken: number }) | undefined> {
  const taken = `(select count(*) from stake_seats where table_id = t.id and status <> 'saiu' and wallet <> $6)`;
  const find = `select t.*, ${taken} as taken from stake_tables t
    where mode = $1 and rules = $5 and ends_at > $2 and (status = 'aberta' or (status = 'cobrando' and stake = $3)) and ${taken} < $4
    order by taken desc, ends_at, id limit 1`;
  const { field } = MODES[mode]!;
  return (await query<Table & { taken: number }>(find, mode, Date.now() + LAST_SEAT, String(baseOf({ mode })), field, RULES_VERSION, wallet))[0];
}

/** One that all have left begins anew, so that whoever comes and goes leaves no tables behind. */
async function newTable(query: Query, mode: string, left?: string): Promise<Table> {
  // To the page, words from the newcomer's seat are the newcomer's own.
  if (left) await forgetChat(query, left);
  const insert = `insert into stake_tables (id, mode, status, ends_at, rules) values ($1, $2, 'aberta', $3, $4)
    on conflict (id) do update set status = 'aberta', stake = null, ends_at = $3 returning *`;
  return (await query<Table>(insert, left ?? randomUUID(), mode, Date.now() + TERMS.fill, RULES_VERSION))[0]!;
}

/** A paid seat stays: only the race or the table's end decides about its entry. */
export async function leave(query: Query, id: string, wallet: string): Promise<void> {
  const table = await tableOf(query, id);
  const seat = await seatAt(query, id, wallet);
  if (seat.status !== 'reservado' || table.status === 'correndo') return;
  if (table.status === 'negociando') {
    // The table before its seats, as everywhere: two who took a seat each first would wait for each other, on Postgres for a second.
    const reopen = `update stake_tables set status = 'aberta', offer = null, offer_by = null, ends_at = $1 where id = $2`;
    await query(reopen, Date.now() + TERMS.fill, id);
    await query('update stake_seats set answer = null where table_id = $1', id);
  }
  // Only where money may still come, somebody must know whose it is.
  if (seat.state) await query(`update stake_seats set status = 'saiu' where id = $1`, seat.id);
  else await query('delete from stake_seats where id = $1', seat.id);
  // Nobody else would agree to a raised stake any more.
  if (table.status === 'cobrando' && table.stake !== String(baseOf(table))) await cancel(query, table);
}
