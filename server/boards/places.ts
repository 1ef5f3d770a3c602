// A player's place on a board of a million, without counting everybody ahead.
import type { Game } from '../game.ts';
import type { Board, Standing } from './standings.ts';

/** A player's position on a board, and how many stood before it. */
type Rung = Pick<Standing, 'rank' | 'since' | 'player'> & { ahead: number };

/** Players between two rungs, and milliseconds for which they hold. */
const STEP = 2000;
const FRESH = 60_000;
const BOTTOM: Rung = { rank: Number.MIN_SAFE_INTEGER, since: 0, player: '', ahead: 0 };

const ladders = new WeakMap<Game, Map<Board, { rungs: Promise<Rung[]>; at: number }>>();

/** Counted from 1; 0 for whoever has no points. Only the players since the last rung are counted. */
export async function placeOf(game: Game, board: Board, { rank, since, player }: Standing): Promise<number> {
  if (!rank) return 0;
  const rungs = await rungsOf(game, board);
  const rung = rungs.findLast((step) => step.rank < rank || (step.rank === rank && step.since < since)) ?? BOTTOM;
  const count = `select count(*) as players from standings
    where board = $1 and (rank, since, player) >= ($2, $3, $4) and (rank, since, player) < ($5, $6, $7)`;
  const values = [board, rung.rank, rung.since, rung.player, rank, since, player];
  const [found] = await game.database.atomic((query) => query<{ players: number }>(count, ...values));
  return rung.ahead + found!.players + 1;
}

/** Every STEP-th player of a board, looked up once a minute. */
function rungsOf(game: Game, board: Board): Promise<Rung[]> {
  if (!ladders.has(game)) ladders.set(game, new Map());
  const known = ladders.get(game)!;
  const last = known.get(board);
  if (last && Date.now() - last.at < FRESH) return last.rungs;
  const rungs = climb(game, board);
  known.set(board, { rungs, at: Date.now() });
  rungs.catch(() => known.delete(board));
  return rungs;
}

/** In short steps: others are served in between. */
async function climb({ database }: Game, board: Board): Promise<Rung[]> {
  const next = `select rank, since, player from standings where board = $1 and (rank, since, player) >= ($2, $3, $4) and rank < 0
    order by rank, since, player limit 1 offset $5`;
  const rungs = [BOTTOM];
  for (;;) {
    const { rank, since, player, ahead } = rungs.at(-1)!;
    const [found] = await database.atomic((query) => query<Rung>(next, board, rank, since, player, STEP));
    if (!found) return rungs;
    rungs.push({ ...found, ahead: ahead + STEP });
  }
}
