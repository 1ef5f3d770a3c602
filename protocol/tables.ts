// Stake tables: players take seats, agree what the race is worth, pay, and race each other (see table-race.ts).
import * as v from 'valibot';
import { MODES } from '../content/modes.ts';
import { call } from './call.ts';
import { Amount, Driver, Id, Levels, Rules, Signature } from './fields.ts';
import { Built } from './table-race.ts';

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

export const TableSeat = v.object({
  /** Names the seat: two players may race the same car. */
  slot: v.number(),
  piloto: v.string(),
  /** "reservado" until the entry is confirmed, then "pago". */
  status: v.string(),
  perfil: v.optional(v.nullable(v.object({ nick: v.string(), pais: v.string(), foto: v.string() }))),
  /** Levels that count in the race. */
  upg: v.optional(Levels),
  /** The seat's answer to the open proposal; null while it owes one. */
  aceitou: v.optional(v.nullable(v.boolean())),
});
export type TableSeat = v.InferOutput<typeof TableSeat>;

/**
 * "aberta": seats are free. "negociando": the grid is full and agrees on the stake. "cobrando": everybody pays.
 * "correndo": the race can be joined. "cancelada": it expired, and whoever had paid gets everything back.
 */
export type TableStatus = 'aberta' | 'negociando' | 'cobrando' | 'correndo' | 'cancelada';

export const TableState = v.object({
  id: Id,
  /** What its players have chosen, whatever the page was opened for. */
  modo: v.optional(v.string()),
  status: v.string(),
  /** Only a page of the same rules can show its race. */
  regras: Rules,
  jogadores: v.array(TableSeat),
  capacidade: v.number(),
  faltam: v.optional(v.number(), 0),
  /** When the table expires unless its race has started, in milliseconds since 1970. */
  prazoEntrada: v.optional(v.nullable(v.number()), null),
  baseRaw: Amount,
  /** The agreed stake. */
  valorRaw: v.optional(Amount),
  /** The race that "correndo" lets its players join. */
  corrida: v.optional(Built),
  /** `de`: the wallet that proposes, and its seat. */
  proposta: v.optional(v.nullable(v.object({ de: v.string(), slot: v.optional(v.number()), valorRaw: Amount })), null),
  /** The player who asks has lost the seat. The table then reads "cancelada". */
  semLugar: v.optional(v.boolean()),
});
export type TableState = v.InferOutput<typeof TableState>;

const asked = { method: 'GET', session: 'optional', refusal: 'record' } as const;
const done = { method: 'POST', session: 'required', refusal: 'record' } as const;
const Named = { mesaId: Id };

/** The table at which this wallet sits, if it does at any. */
export const readMyTable = call({
  ...asked,
  path: '/api/mesa/minha',
  sends: v.object({}),
  replies: v.object({
    mesa: v.optional(v.nullable(TableState), null),
    piloto: v.optional(v.string()),
    slot: v.optional(v.number()),
    pago: v.optional(v.boolean(), false),
  }),
});

/** Whoever has a seat already gets that one again, but who sits alone gets one where somebody else waits. */
export const takeSeat = call({
  ...done,
  path: '/api/mesa/entrar',
  sends: v.object({ modo: v.picklist(Object.keys(MODES)), piloto: Driver, regras: Rules, leadId: v.optional(v.pipe(v.string(), v.maxLength(100)), '') }),
  replies: v.object({ mesaId: Id, slot: v.optional(v.number()), mesa: TableState }),
});

export const readTable = call({ ...asked, path: '/api/mesa/:id', sends: v.object({ id: Id }), replies: TableState });

/** `valor` is decimal text of base units. Refused with "ja existe uma proposta" or "nao esta negociando" when others were faster. */
export const proposeStake = call({
  ...done,
  path: '/api/mesa/propor',
  sends: v.object({ ...Named, valor: Amount }),
  replies: TableState,
});

export const raceAtBase = call({ ...done, path: '/api/mesa/correr-pelo-base', sends: v.object(Named), replies: TableState });

export const answerStake = call({
  ...done,
  path: '/api/mesa/responder',
  sends: v.object({ ...Named, aceita: v.boolean() }),
  replies: TableState,
});

/** `memo` is the server's id of this payment. Asked again, a seat gets the same charge; a paid one gets none. */
export const TableCharge = v.object({ rawAmount: Amount, memo: Id, vault: v.string(), mint: v.string() });
export type TableCharge = v.InferOutput<typeof TableCharge>;

export const chargeSeat = call({ ...done, path: '/api/mesa/cobranca', sends: v.object(Named), replies: TableCharge });

/**
 * What the wallet's transfer says it is for, as JSON text: the server compares it to the letter, so the keys keep this
 * order.
 */
export const stakeMeta = ({ rawAmount, memo, vault, mint }: TableCharge) => ({
  mesa: memo, raw: String(rawAmount), destino: vault, mint,
});

/** PAGAMENTO_NAO_CONFIRMADO until the transfer is final. Without a signature the server looks for it by its memo. */
export const paySeat = call({
  ...done,
  path: '/api/mesa/pagar',
  sends: v.object({ ...Named, assinatura: v.optional(v.nullable(Signature), null) }),
  replies: v.object({ mesa: TableState }),
});

/** Frees a seat that isn't paid. */
export const leaveSeat = call({ ...done, path: '/api/mesa/sair', sends: v.object(Named), replies: v.object({}) });

export const sayAtTable = call({
  ...done,
  path: '/api/mesa/chat',
  sends: v.object({ ...Named, texto: v.pipe(v.string(), v.trim(), v.minLength(1), v.maxLength(200)) }),
  replies: v.object({}),
});

/** As it was typed: text, never markup. `slot` tells two players of one driver apart. */
export const TableChatMessage = v.object({ piloto: v.string(), slot: v.optional(v.number()), texto: v.string() });
export type TableChatMessage = v.InferOutput<typeof TableChatMessage>;

/** What was said since the `ultimo` of the last read that brought lines; 0 at first. */
export const readTableChat = call({
  ...asked,
  path: '/api/mesa/chat',
  sends: v.object({ mesa: Id, desde: v.pipe(v.union([v.string(), v.number()]), v.transform(Number), v.safeInteger(), v.minValue(0)) }),
  replies: v.object({ msgs: v.optional(v.array(TableChatMessage), []), ultimo: v.optional(v.number(), 0) }),
});
