// A player's place on a board of a million, without counting everybody ahead.
import type { Game } from '../game.ts';
import type { Board, Standing } from './standings.ts';

/** A rank of the board, and how many stood up to it. */
interface Rung {
  rank: string;
  ahead: number;
}

/** Players between two rungs, and milliseconds for which they hold. */
const STEP = 2000;
const FRESH = 60_000;

const ladders = new WeakMap<Game, Map<Board, { rungs: Promise<Rung[]>; at: number }>>();

/** Counted from 1; 0 for whoever has no points. Only the players since the last rung are counted. */
export async function placeOf(game: Game, board: Board, { rank }: Standing): Promise<number> {
  if (!rank) return 0;
  const rung = (await rungsOf(game, board)).findLast((step) => step.rank < rank)!;
  const count = 'select count(*) as players from championships where board = $1 and rank > $2 and rank <= $3';
  const [found] = await game.database.read<{ players: number }>(count, board, rung.rank, rank);
  return rung.ahead + found!.players;
}

/** Every STEP-th player of a board, looked up once a minute. */
function rungsOf(game: Game, board: Board): Promise<Rung[]> {
  if (!ladders.has(game)) ladders.set(game, new Map());
  const known = ladders.get(game)!;
  const last = known.get(board);
  if (last && Date.now() - last.at < FRESH) return last.rungs;
  const next = climb(game, board);
  // Whoever asks meanwhile is told the places of a minute ago.
  const rungs = last?.rungs ?? next;
  known.set(board, { rungs, at: Date.now() });
  next.then(
    () => known.set(board, { rungs: next, at: Date.now() }),
    () => known.delete(board),
  );
  return rungs;
}

/** In short steps: others are served in between. */
async function climb({ database }: Game, board: Board): Promise<Rung[]> {
  const next = 'select rank from championships where board = $1 and rank > $2 order by rank limit 1 offset $3';
  const rungs: Rung[] = [{ rank: '', ahead: 0 }];
  for (;;) {
    const { rank, ahead } = rungs.at(-1)!;
    const [found] = await database.read<Rung>(next, board, rank, STEP - 1);
    if (!found) return rungs;
    rungs.push({ rank: found.rank, ahead: ahead + STEP });
  }
}
