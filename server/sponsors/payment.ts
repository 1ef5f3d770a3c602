// The one transfer for a group of boards. Whenever it comes, it counts: for the boards that are free, or back to its sender.
import { address, createNoopSigner } from '@solana/kit';
import type { Payment } from '../../protocol/transactions.ts';
import { findRepeats, heightOf, settle } from '../chain/payment.ts';
import { owe } from '../chain/payout.ts';
import { seek } from '../chain/seek.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { groupOf, ordersOf, rawOf, release, rentedByOthers, type Group, type Order } from './groups.ts';

const DAY = 24 * 60 * 60_000;
/** Blocks by which one node of the chain may be behind another. */
const LAG = 100;

/** `lastBlock`: where the page's one transfer ends. The group may wait for another one. */
export async function confirmGroup(game: Game, wallet: string, id: string, signature: string | null, lastBlock = Infinity): Promise<void> {
  const group = await groupOf(game.database.read, id, wallet);
  if (!group.signature) await finish(game, group, signature, lastBlock);
}

/** Finds transfers whose page never came back, and gives back what a wallet has sent twice. */
export const findTransfers = seek<Group>('sponsor_groups', (game, group) => (group.signature ? giveRepeatsBack(game, group) : finish(game, group)));

async function paymentOf(game: Game, group: Group): Promise<Payment> {
  const { tokens, treasury } = chainOf(game);
  const orders = await ordersOf(game.database.read, group);
  return {
    token: tokens[group.currency],
    from: createNoopSigner(address(group.wallet)),
    to: address(treasury),
    amount: orders.reduce((sum, order) => sum + rawOf(group, order), 0n),
    memo: group.id,
  };
}

async function giveRepeatsBack(game: Game, group: Group): Promise<void> {
  // Read first: what isn't there at this height, and too old for it, will never come.
  const height = await heightOf(chainOf(game));
  const payment = await paymentOf(game, group);
  await findRepeats(chainOf(game), game.database, payment, (query, signature) =>
    owe(query, `refund ${signature}`, group.wallet, payment.amount, group.currency),
  );
  if (height <= group.last_height) return;
  await game.database.atomic((query) => query(`update sponsor_groups set state = 'done' where id = $1`, group.id));
}

async function finish(game: Game, group: Group, signature: string | null = null, lastBlock = Infinity): Promise<void> {
  const [chain, payment] = [chainOf(game), await paymentOf(game, group)];
  const asked = { ...group, last_height: Math.min(group.last_height, lastBlock + LAG) };
  if (await settle(chain, game.database, payment, asked, signature, (query, found) => rent(query, group, found))) return;
  if (group.ends_at > Date.now()) throw new Refusal('PAGAMENTO_RECUSADO', 'Your payment never reached the chain; nothing was paid.');
  await game.database.atomic(async (query) => {
    await release(query, group);
    await forgetArt(query, group);
  });
  throw new Refusal('QUEIMA_EXPIRADA', 'The transfer never reached the chain; nothing was paid.');
}

async function rent(query: Query, group: Group, signature: string): Promise<void> {
  for (const order of await ordersOf(query, group)) {
    if (await isFree(query, order)) {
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
  await query('update sponsor_groups set signature = $1 where id = $2', signature, group.id);
}

export const refundOf = ({ id }: Pick<Order, 'id'>): string => `refund ${id}`;

async function isFree(query: Query, { board, wallet }: Order): Promise<boolean> {
  const find = 'select board from sponsor_holds where board = $1 and until > $2 and wallet <> $3';
  const [held] = await query(find, board, Date.now(), wallet);
  return !held && !(await rentedByOthers(query, board, wallet));
}

/** Pictures are large, and nobody will see these. */
async function forgetArt(query: Query, group: Group): Promise<void> {
  for (const { id, art } of await ordersOf(query, group)) {
    if (!art) continue;
    await query('update sponsor_orders set art = null where id = $1', id);
    await dropArt(query, art);
  }
}

/** Unless another order shows it too. */
export async function dropArt(query: Query, art: string): Promise<void> {
  await query('delete from pictures where id = $1 and not exists (select 1 from sponsor_orders where art = $1)', art);
}
