// Which stake tables are open. There are none yet.
import { readTableModes } from '../protocol/tables.ts';
import { answer, type Family } from './answers.ts';

export const tableModes: Family = {
  answers: [answer(readTableModes, async () => ({ modos: [], apostaLigada: false, pagamentoAoVivo: false }))],
};
