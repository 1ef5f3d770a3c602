// Stake tables: which modes have an open one, and whether they can be played for the token.
import * as v from 'valibot';
import { call } from './call.ts';

export const TableMode = v.object({
  modo: v.string(),
  nome: v.string(),
  /** Entry in base units, as decimal text. */
  fichaRaw: v.string(),
  jogadores: v.number(),
  taxaPct: v.number(),
  esperando: v.number(),
  capacidade: v.number(),
});

export const readTableModes = call({
  method: 'GET',
  path: '/api/mesa/modos',
  session: 'none',
  refusal: 'record',
  sends: v.object({}),
  replies: v.object({ modos: v.array(TableMode), apostaLigada: v.boolean(), pagamentoAoVivo: v.boolean() }),
});
