// Boards that a wallet rents together, with one payment: as the database keeps them, and as advertisers are told of them.
import type { InferInput } from 'valibot';
import { boardId, placeOfBoard, type Board } from '../../protocol/board-catalogue.ts';
import { CHAIN } from '../../protocol/chain.ts';
import type { SponsorHold } from '../../protocol/sponsors.ts';
import type { Chain, Currency } from '../chain/chain.ts';
import type { Transfer } from '../chain/transfers.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { ART, slotOf } from './offer.ts';

/** Dates stand in an order once its board is rented; `refunded` is 1 where somebody else had it when the money came. */
export const GROUPS = [
  `create table if not exists sponsor_groups ( -- new columns: changes.ts
    id text primary key,
    wallet text not null,
    days bigint not null,
    currency text not null,
    rate text not null,
    ends_at bigint not null,
    state text not null,
    signature text,
    last_height bigint not null,
    made_at bigint not null,
    look_at bigint not null
  )`,
  'create index if not exists sponsor_groups_to_look_for on sponsor_groups (state, look_at)',
  'create index if not exists sponsor_groups_of_wallet on sponsor_groups (wallet, state)',
  `create table if not exists sponsor_orders ( -- new columns: changes.ts
    id text primary key,
    group_id text not null,
    wallet text not null,
    board text not null,
    usdt bigint not null,
    tokens bigint not null,
    art text,
    bytes bigint,
    starts_at bigint,
    ends_at bigint,
    refunded bigint not null default 0
  )`,
  'create index if not exists sponsor_orders_of_group on sponsor_orders (group_id)',
  'create index if not exists sponsor_orders_of_board on sponsor_orders (board, ends_at)',
  'create index if not exists sponsor_orders_of_wallet on sponsor_orders (wallet, ends_at)',
  'create index if not exists sponsor_orders_by_end on sponsor_orders (ends_at)',
  `create table if not exists sponsor_holds ( -- new columns: changes.ts
    board text primary key,
    group_id text not null,
    wallet text not null,
    until bigint not null
  )`,
];

export interface Group extends Transfer {
  days: number;
  currency: Currency;
  /** USDT for a token, 0 while nobody knew. */
  rate: string;
  /** Until when it may be paid. */
  ends_at: number;
}

export interface Order {
  id: string;
  group_id: string;
  wallet: string;
  board: string;
  usdt: number;
  tokens: number;
  art: string | null;
  bytes: number | null;
  starts_at: number | null;
  ends_at: number | null;
  refunded: number;
}

/** Base units of a whole token, and of a whole USDT. */
const UNIT = 10n ** BigInt(CHAIN.DECIMALS);

export function boardOf({ setup }: Game, id: string): Board {
  const board = setup.boards?.find((one) => boardId(one) === id);
  if (!board) throw new Refusal('PLACA_INDISPONIVEL', 'There is no such board.');
  return board;
}

export async function rentedByOthers(query: Query, board: string, wallet: string): Promise<boolean> {
  const find = 'select id from sponsor_orders where board = $1 and ends_at > $2 and wallet <> $3 limit 1';
  return (await query(find, board, Date.now(), wallet)).length > 0;
}

export async function groupOf(query: Query, id: string, wallet: string): Promise<Group> {
  const [group] = await query<Group>('select * from sponsor_groups where id = $1 and wallet = $2', id, wallet);
  if (!group) throw new Refusal('NOT_FOUND', 'These boards are not reserved for this wallet.');
  return group;
}

export const ordersOf = (query: Query, { id }: Pick<Group, 'id'>): Promise<Order[]> =>
  query<Order>('select * from sponsor_orders where group_id = $1 order by board', id);

/** What an order costs in base units. */
export const rawOf = ({ currency }: Pick<Group, 'currency'>, { usdt, tokens }: Pick<Order, 'usdt' | 'tokens'>): bigint =>
  BigInt(currency === 'USDT' ? usdt : tokens) * UNIT;

export async function tellGroup(game: Game, wallet: string, id: string): Promise<InferInput<typeof SponsorHold>> {
  const group = await groupOf(game.database.read, id, wallet);
  const orders = await ordersOf(game.database.read, group);
  const sum = { usdt: orders.reduce((total, { usdt }) => total + usdt, 0), tokens: orders.reduce((total, { tokens }) => total + tokens, 0) };
  const shareOf = (share: Pick<Order, 'usdt' | 'tokens'>) => ({
    valorUsdt: share.usdt, valorToken: share.tokens, valorRaw: String(rawOf(group, share)),
  });
  const paid = group.signature !== null;
  return {
    grupoId: group.id,
    reservaAte: group.ends_at,
    status: paid ? 'pago' : group.state === 'over' || group.ends_at < Date.now() ? 'encerrado' : 'reservado',
    dias: group.days,
    pagamento: { token: group.currency, ...shareOf(sum), cotacao: Number(group.rate), ...targetOf(chainOf(game), group.currency) },
    pedidos: orders.map((order) => ({
      pedidoId: order.id,
      slot: slotOf(boardOf(game, order.board), paid && !order.refunded ? 'ocupado' : 'reservado'),
      pagamento: shareOf(order),
      ...(order.art && { arte: { url: ART + order.art, bytes: order.bytes ?? 0 } }),
      ...(order.ends_at && { contrato: contractOf(order, group) }),
      status: order.refunded ? 'credito' : '',
    })),
    assinatura: group.signature ?? '',
    aviso: orders.some(({ refunded }) => refunded),
  };
}

function targetOf({ treasury, tokens, test }: Chain, currency: Currency) {
  const { mint, program, decimals } = tokens[currency];
  return { destino: treasury, mint, programa: program, decimais: decimals, rede: test ? 'test chain' : CHAIN.NETWORK };
}

const DAY = 24 * 60 * 60_000;

export function contractOf({ board, art, starts_at, ends_at, usdt, tokens }: Order, { currency }: Pick<Group, 'currency'>) {
  const left = (ends_at ?? 0) - Date.now();
  return {
    slotId: board,
    ...placeOfBoard(board),
    arte: art ? ART + art : '',
    status: left > 0 ? 'ativo' : 'encerrado',
    restaMs: Math.max(0, left),
    comecaEm: starts_at ?? 0,
    expiraEm: ends_at ?? 0,
    aviso: left > 3 * DAY || left <= 0 ? '' : left > DAY ? '3d' : '24h',
    pagouUsdt: usdt,
    pagouMoeda: currency,
    pagouToken: currency === 'MUZZO' ? tokens : 0,
  };
}
