// Signing up with an account of another site, where the server has providers for it. The result comes to the game's window
// as a message from the server's page, or, where that has no window to tell, with the way back to the game.
import * as v from 'valibot';
import { call } from './call.ts';
import { PAISES } from './countries.ts';
import { Id, Nick } from './fields.ts';

const rules = { session: 'none', refusal: 'message' } as const;

export const readProviders = call({
  ...rules,
  method: 'GET',
  path: '/api/leads/providers',
  /** The account that the page remembers. */
  sends: v.object({ eu: v.optional(Id) }),
  replies: v.object({
    /** It is still there. */
    conhecido: v.optional(v.boolean(), true),
    /** Nobody races without having signed up. */
    gate: v.optional(v.boolean(), false),
    providers: v.optional(v.array(v.object({ id: Id, nome: v.string() })), []),
    consentText: v.optional(v.string(), ''),
    consentVersion: v.optional(v.string(), ''),
  }),
});

/** `retorno`: the game's page, without its query. The sign-up goes on at `url`, which is http or https. */
export const startSignUp = call({
  ...rules,
  method: 'POST',
  path: '/api/leads/start',
  sends: v.object({
    provider: Id,
    consent: v.literal(true, 'Without your consent there is no account.'),
    wallet: v.optional(v.string(), ''),
    ref: v.optional(v.string(), ''),
    retorno: v.pipe(v.string(), v.url(), v.maxLength(300)),
  }),
  replies: v.object({ url: v.pipe(v.string(), v.url(), v.regex(/^https?:/i)) }),
});

export const SIGN_UP_MESSAGE = 'znk-cadastro';

/** What the server's page posts. Any other `estado` is a failure. */
export const SignUpMessage = v.variant('estado', [
  v.object({ tipo: v.literal(SIGN_UP_MESSAGE), estado: v.literal('ok'), leadId: Id, nome: v.string(), provider: v.string() }),
  v.object({ tipo: v.literal(SIGN_UP_MESSAGE), estado: v.picklist(['cancelado', 'erro']) }),
]);
export type SignUpMessage = v.InferOutput<typeof SignUpMessage>;

/**
 * Behind it in the page's address stands such a message as JSON, with the `state` of the sign-up's `url`: a page takes only
 * the one that it has begun, or a link would sign its visitor in as whoever made it.
 */
export const RETURNED = `#${SIGN_UP_MESSAGE}=`;

/** Nickname and country of a lead; they can be changed at any time. */
export const nameLead = call({
  ...rules,
  method: 'POST',
  path: '/api/ranking/nick',
  sends: v.object({ leadId: Id, nick: Nick, pais: v.optional(v.picklist(['', ...PAISES]), '') }),
  replies: v.object({ nick: v.string(), pais: v.optional(v.nullable(v.string()), '') }),
});
