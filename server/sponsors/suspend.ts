// Takes boards back from whoever breaks the advertising policy.
import type { Database } from '../database.ts';
import { dropArt } from './art.ts';
import type { Order } from './groups.ts';

export type LiveBoard = Pick<Order, 'board' | 'wallet' | 'art' | 'ends_at'>;

/** What is rented now; a board whose days go on stands there once for each payment. */
export function liveBoards({ read }: Database): Promise<LiveBoard[]> {
  return read<LiveBoard>('select board, wallet, art, ends_at from sponsor_orders where ends_at > $1 order by board, ends_at', Date.now());
}

/** Ends all that is paid for it. The board is free at once, and no renewal begins with the picture. False when nobody rents it. */
export function suspend({ atomic }: Database, board: string): Promise<boolean> {
  return atomic(async (query) => {
    // Days that were still to come never begin.
    const end = `update sponsor_orders set ends_at = $1, starts_at = case when starts_at < $1 then starts_at else $1 end
      where board = $2 and ends_at > $1 returning art`;
    const ended = await query<Pick<Order, 'art'>>(end, Date.now(), board);
    for (const { art } of ended) {
      if (!art) continue;
      await query('update sponsor_orders set art = null where art = $1', art);
      await dropArt(query, art);
    }
    return ended.length > 0;
  });
}
