// What advertisers can rent, for how much, and what of it is free.
import { content } from '../../content/content.ts';
import { boardId, CATEGORIES, type Board, type Category } from '../../protocol/board-catalogue.ts';
import type { Query } from '../database.ts';
import type { Game } from '../game.ts';
import { priceNow } from '../price.ts';
import { Track } from '../../sim/track.ts';

/** Where the art is served, under the server's base. */
export const ART = '/api/patrocinio/arte/';

/** Whole USDT by days. */
export const PRICES: Record<1 | 7 | 30, Record<Category, number>> = {
  1: { premium: 30, pro: 18, starter: 6 },
  7: { premium: 150, pro: 90, starter: 30 },
  30: { premium: 500, pro: 300, starter: 100 },
};

/** USDT for a whole token, as pages read it. */
export async function quoteNow(game: Game): Promise<{ usdtPorMuzzo: number } | null> {
  const usdtPorMuzzo = await priceNow(game);
  return usdtPorMuzzo ? { usdtPorMuzzo } : null;
}

type State = 'livre' | 'reservado' | 'ocupado';

/** Of the boards that aren't free for this wallet, by id. */
async function statesOf(query: Query, wallet: string | null = null): Promise<Map<string, State>> {
  const now = Date.now();
  const held = await query<{ board: string }>('select board from sponsor_holds where until > $1 and wallet <> $2', now, wallet ?? '');
  const rented = await query<{ board: string }>('select board from sponsor_orders where ends_at > $1', now);
  return new Map([...held.map(({ board }) => [board, 'reservado'] as const), ...rented.map(({ board }) => [board, 'ocupado'] as const)]);
}

export const slotOf = (board: Board, estado: string) => ({ ...board, id: boardId(board), estado });

export async function boardsOf({ setup, database }: Game, track: string, wallet: string | null) {
  const states = await statesOf(database.read, wallet);
  const boards = (setup.boards ?? []).filter(({ pista }) => pista === track);
  return boards.map((board) => slotOf(board, states.get(boardId(board)) ?? 'livre'));
}

export async function tracksOf({ setup, database }: Game) {
  const states = await statesOf(database.read);
  return content.TRACKS.flatMap((def) => {
    const boards = (setup.boards ?? []).filter(({ pista }) => pista === def.id);
    if (!boards.length) return [];
    const count = (some: Board[]) => ({ total: some.length, livres: some.filter((board) => !states.has(boardId(board))).length });
    const categorias = Object.fromEntries(CATEGORIES.map((name) => [name, count(boards.filter(({ categoria }) => categoria === name))]));
    return { pista: def.id, nome: def.name, subtitulo: def.subtitle, comprimentoM: lengthOf(def), ...count(boards), categorias };
  });
}

const lengths = new Map<string, number>();

function lengthOf(def: (typeof content.TRACKS)[number]): number {
  if (!lengths.has(def.id)) lengths.set(def.id, Math.round(new Track(def).length));
  return lengths.get(def.id)!;
}
