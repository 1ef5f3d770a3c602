// The championships: points, wins and races of every player, kept in the order in which a board shows them.
import { championshipPoints } from '../../content/points.ts';
import type { Query } from '../database.ts';
import { FACE, type Face } from '../profiles/face.ts';

/** `global`: races for tokens. `arcade`: ranked races. `lead`: those of players without a wallet. */
export type Board = 'global' | 'arcade' | 'lead';

/** `rank` orders a board, the best first; 0 stands for nobody's place. Equals stand in the order in which they got there. */
export const STANDINGS = [
  `create table if not exists standings (
    board text not null,
    player text not null,
    points bigint not null,
    wins bigint not null,
    podiums bigint not null,
    races bigint not null,
    won text not null,
    rank bigint not null,
    since bigint not null,
    primary key (board, player)
  )`,
  'create index if not exists standings_in_order on standings (board, rank, since, player)',
];

export interface Standing {
  player: string;
  points: number;
  wins: number;
  podiums: number;
  races: number;
  /** Base units. */
  won: string;
  rank: number;
  since: number;
}

const NOTHING = { points: 0, wins: 0, podiums: 0, races: 0, won: '0', rank: 0, since: 0 };

/** Enters a finished race and returns the points it earned. */
export async function enterRace(
  query: Query,
  board: Board,
  player: string,
  { place, field, won = 0n }: { place: number; field: number; won?: bigint },
): Promise<number> {
  const before = await standingOf(query, board, player);
  const earned = championshipPoints(place, field);
  const points = before.points + earned;
  const wins = before.wins + Number(place === 1);
  const podiums = before.podiums + Number(place <= 3);
  const races = before.races + 1;
  const values = [points, wins, podiums, races, String(BigInt(before.won) + won), rankOf(points, wins, races), Date.now()];
  await query(
    `insert into standings values ($1, $2, $3, $4, $5, $6, $7, $8, $9) on conflict (board, player) do update set points = $3,
     wins = $4, podiums = $5, races = $6, won = $7, rank = $8, since = $9`,
    board, player, ...values,
  );
  return earned;
}

export async function standingOf(query: Query, board: Board, player: string): Promise<Standing> {
  const [found] = await query<Standing>('select * from standings where board = $1 and player = $2', board, player);
  return found ?? { ...NOTHING, player };
}

/** More points, then more wins, then fewer races come first: all in one number, exact up to 2^53. */
function rankOf(points: number, wins: number, races: number): number {
  const last = 2 ** 16 - 1;
  return points && -((points * 2 ** 16 + Math.min(wins, last)) * 2 ** 16 + last - Math.min(races, last));
}

/** Best first, with the faces of those who have a profile. */
export function topOf(query: Query, board: Board, count: number): Promise<(Standing & Face)[]> {
  const find = `select player, points, wins, races, won, ${FACE} from standings left join profiles on wallet = player
    where board = $1 and rank < 0 order by rank, since, player limit $2`;
  return query<Standing & Face>(find, board, count);
}
