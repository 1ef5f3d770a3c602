// Boards that a wallet holds together: ten minutes to bring the art and to pay for all of them at once.
import { randomUUID } from 'node:crypto';
import type { InferInput, InferOutput } from 'valibot';
import { boardId, placeOfBoard, type Board } from '../../protocol/board-catalogue.ts';
import { CHAIN } from '../../protocol/chain.ts';
import { tokensFor } from '../../protocol/price.ts';
import type { holdBoards, SponsorHold } from '../../protocol/sponsors.ts';
import type { Chain, Currency } from '../chain/chain.ts';
import { heightOf } from '../chain/payment.ts';
import { LOOK_FIRST } from '../chain/seek.ts';
import type { Transfer } from '../chain/transfers.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { priceNow } from '../price.ts';
import { Refusal } from '../refusal.ts';
import { ART, PRICES, slotOf } from './offer.ts';

/** Dates stand in an order once its board is rented; `refunded` is 1 where somebody else had it when the money came. */
export const GROUPS = [
  `create table if not exists sponsor_groups (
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
  `create table if not exists sponsor_orders (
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
  `create table if not exists sponsor_holds (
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

const MINUTE = 60_000;
const HOLD = 10 * MINUTE;
/** For a payment of the last moment to become final. */
const GRACE = 2 * MINUTE;
/** More blocks than the chain makes until then. */
const BLOCKS = 2500;
/** Per cent by which the total may have moved since the advertiser saw it. */
const MOVED = 3n;
const UNIT = 10n ** BigInt(CHAIN.DECIMALS);

export async function hold(game: Game, wallet: string, wanted: InferOutput<typeof holdBoards.sends>): Promise<string> {
  const { dias: days, moeda: currency, esperadoRaw: expected } = wanted;
  const chain = chainOf(game);
  const rate = await priceNow(game);
  if (currency === 'MUZZO' && !rate) throw new Refusal('COTACAO_INDISPONIVEL', 'Nobody knows the price of the token right now.');
  const boards = [...new Set(wanted.slotIds)].map((id) => {
    const usdt = PRICES[days][boardOf(game, id).categoria];
    return { id, usdt, tokens: rate ? tokensFor(usdt, rate) : 0 };
  });
  const total = BigInt(boards.reduce((sum, { tokens }) => sum + tokens, 0)) * UNIT;
  if (currency === 'MUZZO' && hasMoved(total, expected ?? total)) throw new Refusal('COTACAO_MUDOU', 'The price of the token moved.');
  const lastHeight = Number(await heightOf(chain)) + BLOCKS;

  return game.database.atomic(async (query) => {
    const [id, now] = [randomUUID(), Date.now()];
    // In one order for everybody, or two buyers wait for each other.
    for (const board of boards.toSorted((a, b) => (a.id < b.id ? -1 : 1))) {
      const take = `insert into sponsor_holds values ($1, $2, $3, $4) on conflict (board) do update set group_id = $2, wallet = $3, until = $4
        where sponsor_holds.until < $5 or sponsor_holds.wallet = $3 returning board`;
      const [taken] = await query(take, board.id, id, wallet, now + HOLD + GRACE, now);
      if (!taken || (await rentedByOthers(query, board.id, wallet))) throw new Refusal('PLACA_INDISPONIVEL', 'One of the boards was just taken.');
    }
    const group = 'insert into sponsor_groups values ($1, $2, $3, $4, $5, $6, $7, null, $8, $9, $10)';
    await query(group, id, wallet, days, currency, String(rate ?? 0), now + HOLD, 'open', lastHeight, now, now + LOOK_FIRST);
    for (const { id: board, usdt, tokens } of boards) {
      const order = 'insert into sponsor_orders (id, group_id, wallet, board, usdt, tokens, art, bytes) values ($1, $2, $3, $4, $5, $6, $7, $8)';
      const last = await lastArt(query, wallet, board);
      await query(order, randomUUID(), id, wallet, board, usdt, tokens, last?.art ?? null, last?.bytes ?? null);
    }
    return id;
  });
}

const hasMoved = (total: bigint, seen: bigint): boolean => (total > seen ? total - seen : seen - total) * 100n > seen * MOVED;

export function boardOf({ setup }: Game, id: string): Board {
  const board = setup.boards?.find((one) => boardId(one) === id);
  if (!board) throw new Refusal('PLACA_INDISPONIVEL', 'There is no such board.');
  return board;
}

/** What a renewal begins with. */
async function lastArt(query: Query, wallet: string, board: string): Promise<Order | undefined> {
  const find = 'select * from sponsor_orders where board = $1 and wallet = $2 and ends_at > 0 and art is not null order by ends_at desc limit 1';
  return (await query<Order>(find, board, wallet))[0];
}

export async function rentedByOthers(query: Query, board: string, wallet: string): Promise<boolean> {
  const find = 'select id from sponsor_orders where board = $1 and ends_at > $2 and wallet <> $3 limit 1';
  return (await query(find, board, Date.now(), wallet)).length > 0;
}

export async function release(query: Query, { id }: Pick<Group, 'id'>): Promise<void> {
  await query('delete from sponsor_holds where group_id = $1', id);
  await query(`update sponsor_groups set state = 'over' where id = $1 and state = 'open'`, id);
}

export async function groupOf(query: Query, id: string, wallet: string): Promise<Group> {
  const [group] = await query<Group>('select * from sponsor_groups where id = $1 and wallet = $2', id, wallet);
  if (!group) throw new Refusal('NOT_FOUND', 'This wallet holds no such boards.');
  return group;
}

export const ordersOf = (query: Query, { id }: Pick<Group, 'id'>): Promise<Order[]> =>
  query<Order>('select * from sponsor_orders where group_id = $1 order by board', id);

/** What an order costs in base units. */
export const rawOf = ({ currency }: Group, { usdt, tokens }: Pick<Order, 'usdt' | 'tokens'>): bigint =>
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

const DAY = 24 * 60 * MINUTE;

export function contractOf({ board, art, ends_at, usdt, tokens }: Order, { currency }: Pick<Group, 'currency'>) {
  const left = (ends_at ?? 0) - Date.now();
  return {
    slotId: board,
    ...placeOfBoard(board),
    arte: art ? ART + art : '',
    status: left > 0 ? 'ativo' : 'encerrado',
    restaMs: Math.max(0, left),
    expiraEm: ends_at ?? 0,
    aviso: left > 3 * DAY || left <= 0 ? '' : left > DAY ? '3d' : '24h',
    pagouUsdt: usdt,
    pagouMoeda: currency,
    pagouToken: currency === 'MUZZO' ? tokens : 0,
  };
}
