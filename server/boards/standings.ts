// The championships: points, wins and races of every player, kept in the order in which a board shows them.
import { championshipPoints } from '../../content/points.ts';
import type { Query } from '../database.ts';
import { FACE, type Face } from '../profiles/face.ts';

/** `global`: races for tokens. `arcade`: ranked races. `lead`: those of players without a wallet. */
export type Board = 'global' | 'arcade' | 'lead';

/** `rank` sorts a board, the best first, and is no other player's; empty without points. */
export const STANDINGS = [
  `create table if not exists championships ( -- new columns: changes.ts
    board text not null,
    player text not null,
    points bigint not null,
    wins bigint not null,
    podiums bigint not null,
    races bigint not null,
    won text not null,
    rank text not null,
    primary key (board, player)
  )`,
  'create index if not exists championships_in_order on championships (board, rank)',
];

export interface Standing {
  player: string;
  points: number;
  wins: number;
  podiums: number;
  races: number;
  /** Base units. */
  won: string;
  rank: string;
}

const NOTHING = { points: 0, wins: 0, podiums: 0, races: 0, won: '0', rank: '' };

/** Enters a finished race. */
export async function enterRace(
  query: Query,
  board: Board,
  player: string,
  { place, field, won = 0n }: { place: number; field: number; won?: bigint },
): Promise<void> {
  const before = await standingOf(query, board, player);
  const standing = {
    player,
    points: before.points + championshipPoints(place, field),
    wins: before.wins + Number(place === 1),
    races: before.races + 1,
  };
  const podiums = before.podiums + Number(place <= 3);
  const all = String(BigInt(before.won) + won);
  await query(
    `insert into championships values ($1, $2, $3, $4, $5, $6, $7, $8)
     on conflict (board, player) do update set points = $3, wins = $4, podiums = $5, races = $6, won = $7, rank = $8`,
    board, player, standing.points, standing.wins, podiums, standing.races, all, rankOf(standing),
  );
}

export async function standingOf(query: Query, board: Board, player: string): Promise<Standing> {
  const [found] = await query<Standing>('select * from championships where board = $1 and player = $2', board, player);
  return found ?? { ...NOTHING, player };
}

/** More points, then more wins, then fewer races, then who got there first. */
export function rankOf({ player, points, wins, races }: Pick<Standing, 'player' | 'points' | 'wins' | 'races'>): string {
  const falling = (value: number): string => digits(MOST - Math.min(value, MOST));
  return points ? falling(points) + falling(wins) + digits(Math.min(races, MOST)) + Date.now().toString(36) + player : '';
}

/** Five digits to the base 36, so that texts sort as numbers do. */
const MOST = 36 ** 5 - 1;
const digits = (value: number): string => value.toString(36).padStart(5, '0');

/** Best first, with the faces of those who have a profile. */
export function topOf(query: Query, board: Board, count: number): Promise<(Standing & Face)[]> {
  const find = `select player, points, wins, races, won, ${FACE} from championships left join profiles on wallet = player
    where board = $1 and rank > '' order by rank limit $2`;
  return query<Standing & Face>(find, board, count);
}
