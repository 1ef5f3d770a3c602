// The one transfer for a group of boards. Whenever it comes, it counts: for the boards that are free, or back to its sender.
import { boardId } from '../../protocol/board-catalogue.ts';
import type { Job } from '../answers.ts';
import { tenAtOnce } from '../chain/node.ts';
import { owe } from '../chain/payout.ts';
import { overdrawn } from '../chain/purse.ts';
import { forget, ignoreRefusal } from '../chain/seek.ts';
import { transfers } from '../chain/transfers.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { groupOf, ordersOf, rawOf, rentedByOthers, type Group, type Order } from './groups.ts';
import { release } from './holds.ts';

const DAY = 24 * 60 * 60_000;
/** Milliseconds after a hold for which its price in tokens stands: else whoever waits pays only when it has become cheap. */
const PRICED = 60 * 60_000;
/** Blocks by which one node of the chain may be behind another. */
const LAG = 100;

const payments = transfers<Group>({
  table: 'sponsor_groups',
  async chargeOf({ database }, group) {
    const orders = await ordersOf(database.read, group);
    return { amount: orders.reduce((sum, order) => sum + rawOf(group, order), 0n), currency: group.currency, memo: group.id };
  },
  arrive: rent,
  /** While the hold lasts, another transfer may be sent. */
  async miss({ database }, group) {
    if (group.ends_at > Date.now()) return;
    await database.atomic((query) => release(query, group));
    throw new Refusal('QUEIMA_EXPIRADA', 'Your payment never reached the chain; nothing was paid.');
  },
});
/** Finds transfers whose page never came back, and gives back what a wallet has sent twice. */
export const findTransfers = payments.find;
export const forgetGroups = forget('sponsor_groups', 'signature is not null', 'sponsor_orders');

/**
 * Whoever can no longer pay keeps no boards from others, but loses nothing before somebody else takes them. A transfer that is under
 * way empties the purse too.
 */
export const freeHolds: Job = {
  pause: 5_000,
  async run(game) {
    const { chain, database } = game;
    if (!chain) return;
    const held = `select g.id, g.wallet, g.currency, made_at, sum(usdt) as usdt, sum(tokens) as tokens from sponsor_groups g join sponsor_orders o on group_id = g.id
      where signature is null and g.id in (select group_id from sponsor_holds where until > $1) group by g.id, g.wallet, g.currency, made_at`;
    const groups = await database.read<Group & Pick<Order, 'usdt' | 'tokens'>>(held, Date.now());
    const poor = await overdrawn(chain, groups.map((group) => ({ ...group, price: rawOf(group, group) }))).catch(ignoreRefusal);
    await tenAtOnce(poor ?? [], async (group) => {
      if (await payments.mayCome(game, group, group.slot)) return;
      await database.atomic((query) => query('update sponsor_holds set until = 0 where group_id = $1', group.id));
    });
  },
};

/** `lastBlock`: where the page's one transfer ends. The group may wait for another one. */
export async function confirmGroup(game: Game, wallet: string, id: string, signature: string | null, lastBlock = Infinity): Promise<void> {
  const group = await groupOf(game.database.read, id, wallet);
  const asked = { ...group, last_height: Math.min(group.last_height, lastBlock + LAG) };
  if (!group.signature) await payments.finish(game, asked, signature);
}

/** Whoever held these boards last may have paid in time, or this wallet for its last hold, and nobody has seen it yet. */
export async function settleLastHolds(game: Game, wallet: string, boards: string[]): Promise<void> {
  const ended = `select group_id from sponsor_holds where until < $1 and board in (${boards.map((_, index) => `$${index + 3}`).join()})`;
  const find = `select * from sponsor_groups where signature is null and (id in (${ended}) or (wallet = $2 and state = 'open'))`;
  const groups = await game.database.read<Group>(find, Date.now(), wallet, ...boards);
  await Promise.all(groups.map((group) => payments.finish(game, group).catch(ignoreRefusal)));
}

async function rent(game: Game, query: Query, group: Group): Promise<void> {
  const priced = group.currency === 'USDT' || Date.now() < group.ends_at + PRICED;
  for (const order of await ordersOf(query, group)) {
    if (!order.refunded && priced && (await isFree(game, query, order))) {
      // After the days that this wallet has paid already.
      const last = 'select max(ends_at) as ends_at from sponsor_orders where board = $1 and wallet = $2';
      const [own] = await query<Order>(last, order.board, order.wallet);
      const starts = Math.max(Date.now(), own?.ends_at ?? 0);
      const write = 'update sponsor_orders set starts_at = $1, ends_at = $2 where id = $3';
      await query(write, starts, starts + group.days * DAY, order.id);
    } else {
      await query('update sponsor_orders set refunded = 1 where id = $1', order.id);
      await owe(query, refundOf(order), order.wallet, rawOf(group, order), group.currency);
    }
  }
  await query('delete from sponsor_holds where group_id = $1', group.id);
}

export const refundOf = ({ id }: Pick<Order, 'id'>): string => `refund ${id}`;

async function isFree({ setup }: Game, query: Query, { board, wallet }: Order): Promise<boolean> {
  // Another build of the game may have come without it.
  if (setup.boards?.every((one) => boardId(one) !== board)) return false;
  const find = 'select board from sponsor_holds where board = $1 and until > $2 and wallet <> $3';
  const [held] = await query(find, board, Date.now(), wallet);
  return !held && !(await rentedByOthers(query, board, wallet));
}
