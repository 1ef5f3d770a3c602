// Races against the computer that cost an entry. The entry is written down before the wallet is asked, and stays good until
// its race has begun, so a broken line never makes a player pay twice. The server issues the race and judges its log.
import * as v from 'valibot';
import { MODES } from '../content/modes.ts';
import type { RaceLog } from '../sim/recorder.ts';
import { Asking } from './burns.ts';
import { call } from './call.ts';
import { Address, Amount, Driver, Id, Nick, Signature } from './fields.ts';
import { RankedRace, RESULT } from './ranked.ts';

const rules = { method: 'POST', session: 'required', refusal: 'record' } as const;

/** What is paid for: the JSON of all of it, `id` too, is the transfer's memo. */
const Entry = v.object({
  game: v.literal('znk'),
  stage: Id,
  mode: v.picklist(Object.keys(MODES)),
  /** Base units. */
  bet: v.pipe(v.number(), v.safeInteger(), v.minValue(1)),
  /** Who brought the player. A memo holds no more than this. */
  ref: v.optional(v.union([Address, Nick])),
});

/**
 * An entry that was paid and not raced for comes back, with `paga`, whatever is asked for now. While the last one can still
 * arrive, the answer is PAGAMENTO_NAO_CONFIRMADO: ask again. `pedido` and `recusada` are those of a burn.
 */
export const orderEntry = call({
  ...rules,
  path: '/api/entrada/pedir',
  sends: v.object({ ...Asking, ...Entry.entries }),
  replies: v.object({ ...Entry.entries, id: Id, paga: v.boolean() }),
});

/** The race that the entry is for. From now on the entry is spent; asked again within a quarter of an hour, it is the same race. */
export const startEntry = call({
  ...rules,
  path: '/api/entrada/correr',
  sends: v.object({ id: Id, piloto: Driver, assinatura: v.optional(v.nullable(Signature), null) }),
  replies: RankedRace,
});

/**
 * `prize` is what the page makes of it. Paid is what the server sees in the log of a race that it issued, to whoever paid
 * the entry; what doesn't count stays `pending`, and `reason` tells why. After NOT_YET the log is worth keeping.
 */
export const settleRace = call({
  method: 'POST',
  path: '/api/settle',
  session: 'none',
  refusal: 'record',
  ...RESULT,
  sends: v.object({
    address: v.optional(v.nullable(Address), null),
    result: v.object({
      prize: Amount,
      raceRef: v.optional(v.nullable(v.string()), null),
      raceId: v.optional(Id),
      log: v.optional(v.custom<RaceLog>((log) => typeof log === 'object' && log !== null)),
    }),
  }),
  replies: v.object({ paid: v.optional(v.number(), 0), pending: v.optional(v.number()), reason: v.optional(v.string()) }),
});
