// Tables and seats as the database keeps them, and as players are told of them.
import { randomUUID } from 'node:crypto';
import type { InferInput } from 'valibot';
import { MODES, type ModeDef } from '../../content/modes.ts';
import { builtFrom, UNKNOWN } from '../../protocol/table-race.ts';
import type { TableState, TableStatus } from '../../protocol/tables.ts';
import type { RaceHeader } from '../../sim/header.ts';
import type { Transfer } from '../chain/transfers.ts';
import type { Query } from '../database.ts';
import { FACE, faceOf, type Face } from '../profiles/face.ts';
import { Refusal } from '../refusal.ts';

/**
 * A table: `stake` once it is agreed, `offer` and `offer_by` while somebody proposes one, `header` of its race, `host` and
 * `alive_at` of the server that runs it, `result` as the players were told it, `rules` by which it is raced.
 * A seat: its id names the payment of its entry. `amount` to `look_at` belong to that payment, and `signature` once it has
 * come, whatever became of it. From `free_at` on others may take it, unless it is paid.
 */
export const TABLES = [
  `create table if not exists stake_tables ( -- new columns: changes.ts
    id text primary key,
    mode text not null,
    status text not null,
    ends_at bigint not null,
    talk_until bigint,
    stake text,
    offer text,
    offer_by text,
    header text,
    host text,
    alive_at bigint,
    result text
  )`,
  'create index if not exists stake_tables_by_status on stake_tables (status, mode)',
  `create table if not exists stake_seats ( -- new columns: changes.ts
    id text primary key,
    table_id text not null,
    slot bigint not null,
    wallet text not null,
    driver text not null,
    status text not null,
    answer bigint,
    amount text,
    state text,
    last_height bigint,
    made_at bigint,
    look_at bigint,
    signature text
  )`,
  'create index if not exists stake_seats_of_table on stake_seats (table_id)',
  'create index if not exists stake_seats_of_wallet on stake_seats (wallet)',
  'create index if not exists stake_seats_to_look_for on stake_seats (state, look_at)',
];

export interface Table {
  id: string;
  mode: string;
  /** `encerrada`: the race is over and paid. */
  status: TableStatus | 'encerrada';
  ends_at: number;
  talk_until: number | null;
  stake: string | null;
  offer: string | null;
  offer_by: string | null;
  header: string | null;
  host: string | null;
  alive_at: number | null;
  result: string | null;
  rules: number;
}

export interface Seat extends Transfer {
  table_id: string;
  slot: number;
  driver: string;
  /** `saiu`: given up before it was paid. `abandonou`: paid, and then the race was left. */
  status: 'reservado' | 'pago' | 'saiu' | 'abandonou';
  answer: 0 | 1 | null;
  /** Base units of the entry; null before it was asked for. */
  amount: string | null;
  free_at: number | null;
}

/** A seat's id begins as its table's does: so what is paid for it, and what it wins, names the table on the chain. */
export const SHARED = 24;
export const newSeatId = (table: string): string => table.slice(0, SHARED) + randomUUID().slice(SHARED);
export const isSeatAt = (table: string, seat: string): boolean => seat.slice(0, SHARED) === table.slice(0, SHARED);

export const modeOf = ({ mode }: Pick<Table, 'mode'>): ModeDef => MODES[mode]!;
export const baseOf = (table: Pick<Table, 'mode'>): bigint => BigInt(modeOf(table).entry);

/** Its race has not begun, and may still be called off. */
export const isWaiting = ({ status }: Pick<Table, 'status'>): boolean => ['aberta', 'negociando', 'cobrando'].includes(status);

export async function tableOf(query: Query, id: string): Promise<Table> {
  const [table] = await query<Table>('select * from stake_tables where id = $1', id);
  if (!table) throw new Refusal('NOT_FOUND', UNKNOWN);
  return table;
}

/** Those that are taken, in their order. */
export function seatsOf(query: Query, { id }: Pick<Table, 'id'>): Promise<Seat[]> {
  return query<Seat>(`select * from stake_seats where table_id = $1 and status <> 'saiu' order by slot`, id);
}

/** Where a wallet sits now. */
export async function seatOf(query: Query, wallet: string): Promise<Seat | undefined> {
  const find = `select s.* from stake_seats s join stake_tables t on t.id = s.table_id
    where s.wallet = $1 and s.status in ('reservado', 'pago') and t.status in ('aberta', 'negociando', 'cobrando', 'correndo')`;
  return (await query<Seat>(find, wallet))[0];
}

/** The seat that a wallet has at this very table. */
export async function seatAt(query: Query, id: string, wallet: string): Promise<Seat> {
  const find = `select * from stake_seats where table_id = $1 and wallet = $2 and status <> 'saiu'`;
  const [seat] = await query<Seat>(find, id, wallet);
  if (!seat) throw new Refusal('BAD_REQUEST', 'You have no seat at this table.');
  return seat;
}

/** A table that never fills gives entries back, but burned tokens don't come back. */
export async function needFullGrid(query: Query, id: string, wallet: string): Promise<void> {
  const table = await tableOf(query, id);
  await seatAt(query, id, wallet);
  const full = (await seatsOf(query, table)).length === modeOf(table).field;
  if (!full || (table.status !== 'negociando' && table.status !== 'cobrando')) {
    throw new Refusal('BAD_REQUEST', 'The turbo opens once the grid is full.');
  }
}

type Shown = Seat & Face & { engine: number | null; tires: number; armor: number; nitro: number };

export async function tellTable(query: Query, id: string): Promise<InferInput<typeof TableState>> {
  const table = await tableOf(query, id);
  const find = `select s.*, ${FACE}, engine, tires, armor, nitro from stake_seats s
    left join profiles p on p.wallet = s.wallet
    left join garage g on g.wallet = s.wallet and g.driver = s.driver and g.ends_at > $2
    where table_id = $1 and status <> 'saiu' order by slot`;
  const seats = await query<Shown>(find, id, Date.now());
  const { field } = modeOf(table);
  return {
    id,
    modo: table.mode,
    status: table.status,
    regras: table.rules,
    jogadores: seats.map((seat) => ({
      slot: seat.slot,
      piloto: seat.driver,
      status: seat.status,
      ...(seat.nick && { perfil: faceOf(seat) }),
      ...(seat.engine !== null && { upg: { engine: seat.engine, tires: seat.tires, armor: seat.armor, nitro: seat.nitro } }),
      aceitou: seat.answer === null ? null : seat.answer === 1,
    })),
    capacidade: field,
    faltam: field - seats.length,
    prazoEntrada: isWaiting(table) ? table.ends_at : null,
    baseRaw: String(baseOf(table)),
    ...(table.stake && { valorRaw: table.stake }),
    ...(table.status === 'correndo' && { corrida: builtFrom(JSON.parse(table.header!) as RaceHeader) }),
    proposta:
      table.offer && table.offer_by
        ? { de: table.offer_by, slot: seats.find(({ wallet }) => wallet === table.offer_by)?.slot, valorRaw: table.offer }
        : null,
  };
}
