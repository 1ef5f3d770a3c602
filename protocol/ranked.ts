// Ranked races: the server issues a race, the page plays and records it, the server runs the log again and scores what it
// saw. Players with a profile race by their session, others by the lead of their sign-up.
import * as v from 'valibot';
import type { RaceLog } from '../sim/recorder.ts';
import { call } from './call.ts';
import { Driver, Id, Levels, Summed } from './fields.ts';

/** `field` is what the page would like: the server issues the field that counts. */
const Wanted = { track: Id, driver: Driver, field: v.optional(v.number()) };

export const RankedRace = v.object({
  raceId: Id,
  /** The header's fields, to be raced with as they are. */
  race: v.object({ track: Id, seed: v.number(), driver: Id, field: v.number(), laps: v.number(), upgrades: Levels }),
});
export type RankedRace = v.InferOutput<typeof RankedRace>;

/** Of a result: a log of twelve minutes, after which none goes on, on a phone's slowest line. */
export const RESULT = { longest: 120_000, patience: 60_000 };

const Finished = v.object({ raceId: Id, log: v.custom<RaceLog>((log) => typeof log === 'object' && log !== null) });

/** `bonusMuzzoRaw` is paid for a post that holds `shareCode`; 0 and no code where there is none. */
export const RankedResult = v.object({
  contabilizada: v.optional(v.boolean(), false),
  pontos: v.optional(v.number(), 0),
  place: v.optional(v.nullable(v.number()), null),
  bonusMuzzoRaw: Summed,
  shareCode: v.optional(v.string(), ''),
});
export type RankedResult = v.InferOutput<typeof RankedResult>;

const signed = { method: 'POST', session: 'required', refusal: 'detail' } as const;

export const issueRace = call({ ...signed, path: '/api/perfil/arcade/emitir', sends: v.object(Wanted), replies: RankedRace });

/**
 * The number is enough, which only the page knows that raced: by now it may have no session. The result goes to whom the
 * race was issued to, for a week. A race counts once: sent again it is refused as JA_ENVIADA, in a text that holds "ja foi
 * enviada". Whoever lost the first answer finds all of it in `readBonus`. A check can take a while when many finish at
 * once: give it a minute. After NOT_YET the log is worth keeping; every other refusal is the last word.
 */
export const sendRace = call({
  ...signed,
  session: 'optional',
  path: '/api/perfil/arcade/enviar',
  ...RESULT,
  sends: Finished,
  replies: RankedResult,
});

/** `motivo` tells why not; it holds "ja foi usado" for a post that was used for another race. */
export const sharePost = call({
  ...signed,
  path: '/api/perfil/arcade/compartilhar',
  sends: v.object({ raceId: Id, url: v.pipe(v.string(), v.trim(), v.maxLength(500)) }),
  replies: v.object({ ok: v.boolean(), ja: v.optional(v.boolean(), false), motivo: v.optional(v.string(), '') }),
});

/** `estado`: "nenhum", "aberto" or "pago". `shareCode` is empty unless a bonus is open. Here too the number is enough. */
export const readBonus = call({
  method: 'GET',
  path: '/api/perfil/arcade/bonus',
  session: 'optional',
  refusal: 'detail',
  sends: v.object({ raceId: Id }),
  replies: v.object({ ...RankedResult.entries, compartilhado: v.optional(v.boolean(), false), estado: v.optional(v.string(), '') }),
});

const open = { method: 'POST', session: 'none', refusal: 'message' } as const;

export const issueLeadRace = call({
  ...open,
  path: '/api/ranking/emitir',
  sends: v.object({ ...Wanted, leadId: Id, sessionId: v.optional(Id) }),
  replies: RankedRace,
});

export const sendLeadRace = call({ ...open, path: '/api/ranking/enviar', ...RESULT, sends: Finished, replies: RankedResult });
