// The boards, each best first. Places, points and prizes are the server's; the page shows them and works out who moved.
import * as v from 'valibot';
import { call } from './call.ts';
import { Counted, Few, Id, Summed } from './fields.ts';

const rules = { method: 'GET', session: 'none', refusal: 'detail' } as const;
const Text = v.optional(v.nullable(v.string()), '');
/** `foto`: empty, a path under the server's base, or a full address. */
const Face = { nick: Text, pais: Text, foto: Text };

export const BoardRow = v.object({
  pos: v.number(), wallet: v.string(), ...Face, pontos: Counted, vitorias: Counted, corridas: Counted, premioRaw: Summed,
});
export type BoardRow = v.InferOutput<typeof BoardRow>;

/** `premios`: whole tokens for the first three. */
const Board = v.object({ linhas: v.optional(v.array(BoardRow), []), premios: v.optional(v.array(v.number())) });

/** Races for tokens. */
export const readGlobalBoard = call({ ...rules, path: '/api/perfil/ranking', sends: v.object({ n: Few(50) }), replies: Board });
/** Ranked races. */
export const readArcadeBoard = call({ ...rules, path: '/api/perfil/ranking-arcade', sends: v.object({ n: Few(50) }), replies: Board });

const StyleRow = v.object({ pos: v.number(), ...Face, valor: Counted });
const Category = v.optional(v.array(StyleRow), []);

/** The week's ranked races, in four categories: seconds of drift, track records, takedowns, races in a row without a wreck. */
export const readStyleBoard = call({
  ...rules,
  path: '/api/ranking/estilo',
  sends: v.object({ limite: Few(10) }),
  replies: v.object({
    /** Whole tokens for the champion. */
    premio: v.optional(v.number()),
    /** When the week closes, in milliseconds since 1970. */
    fecha: v.optional(v.union([v.number(), v.string()])),
    /** For each place of a category. */
    pontos: v.optional(v.array(v.number())),
    geral: v.optional(
      v.array(
        v.object({
          pos: v.number(), wallet: Text, ...Face, pontos: Counted, drift_s: Counted, takedowns: Counted, sequencia: Counted, recordes: Counted,
        }),
      ),
      [],
    ),
    drift: Category,
    volta: Category,
    destruidor: Category,
    imortal: Category,
  }),
});

/** Who brought the most players this month. To win takes a place among the first three and more than `minimo` of them. */
export const readAffiliates = call({
  ...rules,
  path: '/api/indicacao/ranking',
  sends: v.object({}),
  replies: v.object({
    /** As "2026-12". */
    mes: Text,
    fim: Counted,
    minimo: Counted,
    premioTotalRaw: Summed,
    premioPorVencedorRaw: Summed,
    bonusRaw: Summed,
    linhas: v.optional(
      v.array(
        v.object({
          pos: v.number(), wallet: v.string(), ...Face, validadas: Counted,
          elegivel: v.optional(v.boolean(), false), premiado: v.optional(v.boolean(), false),
        }),
      ),
      [],
    ),
  }),
});

const LeadRow = v.object({ pos: v.number(), nick: Text, pais: Text, pontos: Counted, vitorias: Counted, corridas: Counted });

/** Ranked races of players who signed up without a wallet; `eu` names one's own lead and gets its row. */
export const readLeadBoard = call({
  ...rules,
  path: '/api/ranking',
  refusal: 'message',
  sends: v.object({ limite: Few(25), eu: v.optional(Id) }),
  replies: v.object({ top: v.optional(v.array(LeadRow), []), eu: v.optional(v.nullable(LeadRow), null) }),
});
