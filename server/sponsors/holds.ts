// Boards that a wallet has for itself while it brings the art and pays: ten minutes, and three times that in a row.
import { randomUUID } from 'node:crypto';
import type { InferOutput } from 'valibot';
import { tokensFor } from '../../protocol/price.ts';
import type { holdBoards } from '../../protocol/sponsors.ts';
import { heightOf } from '../chain/payment.ts';
import { needPurse } from '../chain/purse.ts';
import { LOOK_FIRST, needEarnest } from '../chain/seek.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { priceNow } from '../price.ts';
import { Refusal } from '../refusal.ts';
import { forgetArt, lastArt } from './art.ts';
import { boardOf, rawOf, rentedByOthers, type Group } from './groups.ts';
import { PRICES } from './offer.ts';

const MINUTE = 60_000;
const HOLD = 10 * MINUTE;
/** For a payment of the last moment to become final. */
const GRACE = 2 * MINUTE;
/** More blocks than the chain makes until then. */
const BLOCKS = 2500;
/** In so long a time a wallet may have held a board for two holds before it gets a third: then others have ten minutes. */
const ROUND = 3 * HOLD + GRACE;
/** Per cent by which the total may have moved since the advertiser saw it. */
const MOVED = 3n;

type Wanted = InferOutput<typeof holdBoards.sends>;
type Offer = Awaited<ReturnType<typeof offerTo>>;

/** What the boards cost now, to whoever can pay it. */
export async function offerTo(game: Game, wallet: string, wanted: Wanted) {
  const { dias: days, moeda: currency, esperadoRaw: expected } = wanted;
  const chain = chainOf(game);
  const rate = await priceNow(game);
  if (currency === 'MUZZO' && !rate) throw new Refusal('COTACAO_INDISPONIVEL', 'Nobody knows the price of the token right now.');
  const boards = [...new Set(wanted.slotIds)].map((id) => {
    const usdt = PRICES[days][boardOf(game, id).categoria];
    return { id, usdt, tokens: rate ? tokensFor(usdt, rate) : 0 };
  });
  const total = boards.reduce((sum, board) => sum + rawOf({ currency }, board), 0n);
  if (currency === 'MUZZO' && hasMoved(total, expected ?? total)) throw new Refusal('COTACAO_MUDOU', 'The price of the token moved.');
  const [height] = await Promise.all([heightOf(chain), needPurse(chain, { wallet, currency, price: total })]);
  return { boards, rate, height };
}

/** A wallet has one hold: a new one lets go of the last. */
export function hold({ database }: Game, wallet: string, { dias: days, moeda: currency }: Wanted, { boards, rate, height }: Offer): Promise<string> {
  return database.atomic(async (query) => {
    const [id, now] = [randomUUID(), Date.now()];
    await needEarnest(query, 'sponsor_groups', wallet, 'signature is not null');
    const last = `select * from sponsor_groups where wallet = $1 and state = 'open' and signature is null`;
    for (const group of await query<Group>(last, wallet)) await release(query, group);
    // In one order for everybody, or two buyers wait for each other.
    for (const board of boards.toSorted((a, b) => (a.id < b.id ? -1 : 1))) {
      await needTurn(query, board.id, wallet);
      const take = `insert into sponsor_holds values ($1, $2, $3, $4) on conflict (board) do update set group_id = $2, wallet = $3, until = $4
        where sponsor_holds.until < $5 or sponsor_holds.wallet = $3 returning board`;
      const [taken] = await query(take, board.id, id, wallet, now + HOLD + GRACE, now);
      if (!taken || (await rentedByOthers(query, board.id, wallet))) throw new Refusal('PLACA_INDISPONIVEL', 'One of the boards was just taken.');
    }
    const group = 'insert into sponsor_groups values ($1, $2, $3, $4, $5, $6, $7, null, $8, $9, $10)';
    await query(group, id, wallet, days, currency, String(rate ?? 0), now + HOLD, 'open', Number(height) + BLOCKS, now, now + LOOK_FIRST);
    for (const { id: board, usdt, tokens } of boards) {
      const order = 'insert into sponsor_orders (id, group_id, wallet, board, usdt, tokens, art, bytes) values ($1, $2, $3, $4, $5, $6, $7, $8)';
      const art = await lastArt(query, wallet, board);
      await query(order, randomUUID(), id, wallet, board, usdt, tokens, art?.art ?? null, art?.bytes ?? null);
    }
    return id;
  });
}

const hasMoved = (total: bigint, seen: bigint): boolean => (total > seen ? total - seen : seen - total) * 100n > seen * MOVED;

async function needTurn(query: Query, board: string, wallet: string): Promise<void> {
  const since = Date.now() - ROUND;
  const find = `select made_at, g.ends_at from sponsor_groups g join sponsor_orders o on o.group_id = g.id
    where board = $1 and g.wallet = $2 and signature is null and g.ends_at > $3`;
  const holds = await query<Pick<Group, 'made_at' | 'ends_at'>>(find, board, wallet, since);
  const held = holds.reduce((time, { made_at, ends_at }) => time + ends_at - Math.max(made_at, since), 0);
  if (held > 2 * HOLD) throw new Refusal('BAD_REQUEST', 'You have held these boards three times in a row. Now others have ten minutes to take them.');
}

/** The boards are free at once; a transfer that comes after all still counts. What is paid stays: another tab may not know it yet. */
export async function release(query: Query, { id }: Pick<Group, 'id'>): Promise<void> {
  const end = `update sponsor_groups set state = 'over', ends_at = case when ends_at > $1 then $1 else ends_at end
    where id = $2 and signature is null returning id`;
  if (!(await query(end, Date.now(), id)).length) return;
  await query('delete from sponsor_holds where group_id = $1', id);
  await forgetArt(query, { id });
}
