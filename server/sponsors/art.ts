// The pictures of boards. Each belongs to the orders that show it, and goes with the last of them.
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { addPicture } from '../pictures.ts';
import { Refusal } from '../refusal.ts';
import { boardOf, groupOf, ordersOf, type Group, type Order } from './groups.ts';
import { ART } from './offer.ts';

/** As long as the group can be paid; afterwards only where a board stands empty. */
export async function replaceArt(query: Query, game: Game, wallet: string, id: string, dataUrl: string): Promise<{ url: string; bytes: number }> {
  const [order] = await query<Order>('select * from sponsor_orders where id = $1 and wallet = $2', id, wallet);
  if (!order) throw new Refusal('NOT_FOUND', 'These boards are not reserved for this wallet.');
  const { state, signature, ends_at }: Group = await groupOf(query, order.group_id, wallet);
  if (signature ? order.art : state === 'over' || ends_at < Date.now()) throw new Refusal('BAD_REQUEST', 'The hold on your boards ended. Pick them again to continue.');
  const { id: art, bytes } = await addPicture(query, dataUrl, boardOf(game, order.board).px);
  await query('update sponsor_orders set art = $1, bytes = $2 where id = $3', art, bytes, id);
  if (order.art) await dropArt(query, order.art);
  return { url: ART + art, bytes };
}

/** What a renewal begins with. */
export async function lastArt(query: Query, wallet: string, board: string): Promise<Order | undefined> {
  const find = 'select * from sponsor_orders where board = $1 and wallet = $2 and ends_at > 0 and art is not null order by ends_at desc limit 1';
  return (await query<Order>(find, board, wallet))[0];
}

/** Pictures are large, and nobody will see these. */
export async function forgetArt(query: Query, group: Pick<Group, 'id'>): Promise<void> {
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
