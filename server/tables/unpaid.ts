// Seats that stay unpaid while others wait. Whoever can't pay any more gives theirs up; whoever takes too long may lose theirs to
// somebody who comes. An entry that arrives after that goes back.
import { setTimeout as pause } from 'node:timers/promises';
import { RULES_VERSION } from '../../sim/header.ts';
import type { Job } from '../answers.ts';
import { tenAtOnce } from '../chain/node.ts';
import type { Sure } from '../chain/payment.ts';
import { overdrawn } from '../chain/purse.ts';
import { ignoreRefusal } from '../chain/seek.ts';
import type { Game } from '../game.ts';
import { mayCome } from './entries.ts';
import { baseOf, type Seat, type Table } from './records.ts';
import { LAST_SEAT, leave, openTable } from './seats.ts';

type Unpaid = Seat & Pick<Table, 'mode' | 'stake' | 'rules'>;

const UNPAID = `select s.*, t.mode, t.stake, t.rules from stake_seats s join stake_tables t on t.id = s.table_id where s.status = 'reservado'`;

/** Those whose holders can't pay them. */
async function emptyPurses({ chain, database }: Game, tables: string, commitments?: Sure[]): Promise<(Unpaid & { price: bigint; slot: bigint })[]> {
  if (!chain) return [];
  const seats = await database.read<Unpaid>(`${UNPAID} and t.status in (${tables})`);
  // The server's own players earn only when they pay.
  const players = seats.filter(({ wallet }) => !chain.robots.has(wallet));
  const holders = players.map((seat) => ({ ...seat, price: BigInt(seat.stake ?? baseOf(seat)) }));
  return (await overdrawn(chain, holders, commitments).catch(ignoreRefusal)) ?? [];
}

export const freeSeats: Job = {
  pause: 5_000,
  async run(game) {
    // At others nobody waits.
    await tenAtOnce(await emptyPurses(game, `'negociando', 'cobrando'`), async (seat) => {
      // Whoever has just paid has an empty purse too.
      if (await mayCome(game, seat, seat.slot)) return;
      await game.database.atomic((query) => leave(query, seat.table_id, seat.wallet)).catch(ignoreRefusal);
    });
  },
};

/** Milliseconds after which the chain surely lists what has emptied a purse. */
const LISTED = 3_000;

/**
 * Nobody who comes need wait until it is final that these purses are empty: one that is passed on from wallet to wallet would sit at
 * all tables, and keep those apart who pay.
 */
export async function emptySeats(game: Game, mode: string): Promise<Seat[]> {
  const empty = await emptyPurses(game, `'aberta', 'negociando', 'cobrando'`, ['confirmed']);
  // Whoever comes pays no raised stake, and races by these rules.
  const ours = empty.filter((seat) => seat.mode === mode && seat.price === baseOf(seat) && seat.rules === RULES_VERSION);
  const unasked = ours.filter(({ state }) => state === null);
  if (unasked.length || !ours.length) return unasked;
  // Whoever finds others waiting needs nobody's seat.
  const open = await openTable(game.database.read, mode);
  if (open?.taken && !ours.some((seat) => seat.table_id === open.id)) return [];
  await pause(LISTED);
  const some = ours.slice(0, 3);
  const coming = await Promise.all(some.map((seat) => mayCome(game, seat, seat.slot)));
  return some.filter((_, index) => !coming[index]);
}

/** One that has waited long enough for its entry, at a table where somebody else has paid theirs. */
export async function lateSeat(game: Game, mode: string): Promise<Seat | null> {
  const late = `${UNPAID} and s.free_at < $1 and t.status = 'cobrando' and t.mode = $2 and t.stake = $3 and t.ends_at > $4 and t.rules = $5
    and exists (select 1 from stake_seats where table_id = t.id and status = 'pago') order by s.free_at limit 3`;
  const now = Date.now();
  const seats = await game.database.read<Unpaid>(late, now, mode, String(baseOf({ mode })), now + LAST_SEAT, RULES_VERSION);
  const coming = await Promise.all(seats.map((seat) => mayCome(game, seat)));
  return seats.find((_, index) => !coming[index]) ?? null;
}
