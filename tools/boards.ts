// The boards that advertisers can rent: as the scenery places them, and as the catalogue keeps them.
import { writeFileSync } from 'node:fs';
import catalogue from '../content/boards.json' with { type: 'json' };
import { circuitos } from '../content/circuitos.ts';
import { cenas, fetchAllDrawn } from '../content/circuits/drawn.ts';
import { content } from '../content/content.ts';
import { boardId, type Board } from '../protocol/board-catalogue.ts';
import { circuitBoards } from '../scenery/boards/plan.ts';
import { girarCena } from '../scenery/turn.ts';

const CATEGORY = { XL: 'premium', L: 'pro', M: 'starter' } as const;
/** Pixels of a board's art for each metre: enough for the nearest view of it. */
const FINE = 96;

export async function placedBoards(): Promise<Board[]> {
  await fetchAllDrawn();
  return content.TRACKS.flatMap((def) => {
    const scene = structuredClone(cenas[def.cena]!);
    girarCena(scene, circuitos[def.circuito]!.giro);
    const { tr, boards } = circuitBoards(def, scene, false);
    return boards.map(({ cx, cz, w, y0, y1, tipo }, indice): Board => {
      const size = [w, y1 - y0].map((metres) => Math.round(metres * 10) / 10) as [number, number];
      return {
        pista: def.id,
        indice,
        categoria: CATEGORY[tipo],
        mundo: { cx: Math.round(cx), cz: Math.round(cz) },
        larguraM: size[0],
        alturaM: size[1],
        s: Math.round(tr.project(cx, cz).s),
        px: size.map((metres) => Math.round(metres * FINE)) as [number, number],
      };
    });
  });
}

/** Only for new circuits: a board that the catalogue has may be rented, and stays as it is. */
export async function addNewBoards(): Promise<void> {
  const known = new Set(catalogue.map(boardId));
  const added = (await placedBoards()).filter((board) => !known.has(boardId(board)));
  const rows = [...catalogue, ...added].map((board) => `  ${JSON.stringify(board)}`);
  writeFileSync('content/boards.json', `[\n${rows.join(',\n')}\n]\n`);
}
