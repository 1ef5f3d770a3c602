// A board beside a track that advertisers can rent. The list of them comes from the scenery, see `tools/boards.ts`.
import * as v from 'valibot';
import { Id } from './fields.ts';

export const CATEGORIES = ['premium', 'pro', 'starter'] as const;
export type Category = (typeof CATEGORIES)[number];

export const Board = v.object({
  /** Track id. */
  pista: Id,
  /** The board's number in the scenery: it means one place on every road. */
  indice: v.pipe(v.number(), v.integer(), v.minValue(0)),
  categoria: v.picklist(CATEGORIES),
  /** Its middle on the ground, its size and its distance along the lap, in metres. */
  mundo: v.object({ cx: v.number(), cz: v.number() }),
  larguraM: v.number(),
  alturaM: v.number(),
  s: v.number(),
  /** Width and height of its art in pixels. */
  px: v.tuple([v.pipe(v.number(), v.integer()), v.pipe(v.number(), v.integer())]),
});
export type Board = v.InferOutput<typeof Board>;

/** As "sao-paulo-07": names the board's photo too. */
export const boardId = ({ pista, indice }: Pick<Board, 'pista' | 'indice'>): string => `${pista}-${String(indice).padStart(2, '0')}`;

export function placeOfBoard(id: string): Pick<Board, 'pista' | 'indice'> {
  const dash = id.lastIndexOf('-');
  return { pista: id.slice(0, dash), indice: Number(id.slice(dash + 1)) };
}
