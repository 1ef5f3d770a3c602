// The boards of a circuit on the road of a race. They are planned on the road of the track table; a full field gets a wider one.
// Each keeps its number and, as nearly as it can, its place.

import type { Track } from '../../sim/track.ts';
import { boardAt, BoardRoom, type BoardPlace, type BoardSite } from './plan.ts';

/** Metres along the lap and beyond the wall where a board may find room again. */
const ALONG = Array.from({ length: 31 }, (_, k) => 4 * (k - 15));
const OUT = [1.5, 2.5, 3.5, 4.5, 6, 8, 10, 12, 14, 16, 18];

/** Metres between two boards when there is little room. */
const CLOSE = 1;

/** What `moveOut` says of a board: without room it isn't shown, and still counts. */
export type StandingBoard = BoardPlace & { _ok: boolean };

export function moveOut(plan: readonly BoardPlace[], planned: Track, { tr, d }: Pick<BoardSite, 'tr' | 'd'>): StandingBoard[] {
  if (tr.halfWidth === planned.halfWidth) return plan.map((board) => ({ ...board, _ok: true }));
  const room = new BoardRoom(tr, d);
  const moved = plan.map((board): StandingBoard => {
    const { u, tan } = planned.project(board.cx, board.cz);
    const by = Math.sign(u) * (tr.halfWidth - planned.halfWidth);
    return { ...board, cx: board.cx - tan.z * by, cz: board.cz + tan.x * by, _ok: false };
  });
  // First those that fit as they are, then the others between them.
  for (const board of moved) board._ok = room.takes(board, standing(moved));
  for (const board of moved) {
    const place = board._ok ? undefined : nearestRoom(board, tr, room, standing(moved));
    if (place) Object.assign(board, place, { _ok: true });
  }
  return moved;
}

const standing = (boards: readonly StandingBoard[]): StandingBoard[] => boards.filter(({ _ok }) => _ok);

function nearestRoom(board: BoardPlace, tr: Track, room: BoardRoom, others: readonly BoardPlace[]): BoardPlace | undefined {
  const { s } = tr.project(board.cx, board.cz);
  const far = ({ cx, cz }: BoardPlace): number => Math.hypot(cx - board.cx, cz - board.cz);
  return [-1, 1]
    .flatMap((side) => ALONG.flatMap((along) => OUT.map((out) => boardAt(tr, s + along, side, out, board.tipo, board.m))))
    .sort((a, b) => far(a) - far(b))
    .find((place) => room.takes(place, others, { gap: CLOSE }));
}
