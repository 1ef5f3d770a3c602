// The boards that everybody may read.
import { readAffiliates, readArcadeBoard, readGlobalBoard, readStyleBoard } from '../../protocol/boards.ts';
import { answer, type Family } from '../answers.ts';
import type { Query } from '../database.ts';
import { faceOf } from '../profiles/face.ts';
import { affiliatesBoard, affiliatesContest } from './affiliates.ts';
import { CLOSED, closing } from './periods.ts';
import { PRIZES } from './prizes.ts';
import { STANDINGS, topOf } from './standings.ts';
import { styleBoard, styleContest } from './style.ts';
import { TALLIES } from './tallies.ts';

export const boards: Family = {
  tables: [...STANDINGS, ...TALLIES, CLOSED],
  jobs: [closing([styleContest, affiliatesContest])],
  answers: [
    answer(readGlobalBoard, ({ n }, { game }) => championship(game.database.read, 'global', n)),
    answer(readArcadeBoard, ({ n }, { game }) => championship(game.database.read, 'arcade', n)),
    answer(readStyleBoard, ({ limite }, { game }) => styleBoard(game.database.read, limite)),
    answer(readAffiliates, (_, { game }) => affiliatesBoard(game.database.read)),
  ],
};

async function championship(query: Query, board: 'global' | 'arcade', count: number) {
  const linhas = (await topOf(query, board, count)).map((row, index) => ({
    pos: index + 1,
    wallet: row.player,
    ...faceOf(row),
    pontos: row.points,
    vitorias: row.wins,
    corridas: row.races,
    premioRaw: row.won,
  }));
  return { linhas, premios: PRIZES[board] };
}
