// Signing in with a wallet: four calls, and two for the session that comes of them.
import * as v from 'valibot';
import { call } from './call.ts';
import { Address, Id, Signature } from './fields.ts';

const rules = { session: 'none', refusal: 'record' } as const;
/** Base64url of random bytes or of a digest. */
const Token = v.pipe(v.string(), v.regex(/^[\w-]{32,128}$/));

export const openSignIn = call({
  ...rules,
  method: 'POST',
  path: '/api/wallet/auth/requests',
  sends: v.object({ state: Token, codeChallenge: Token }),
  replies: v.object({ requestId: Id }),
});

/** `message` is the phrase that the wallet has to sign, unchanged. */
export const askPhrase = call({
  ...rules,
  method: 'POST',
  path: '/api/wallet/auth/challenge',
  sends: v.object({ requestId: Id, publicKey: Address }),
  replies: v.object({ message: v.string() }),
});

/** `callbackUrl` is an absolute address with `code` and `state` in its query. */
export const verifyPhrase = call({
  ...rules,
  method: 'POST',
  path: '/api/wallet/auth/verify',
  sends: v.object({ requestId: Id, publicKey: Address, message: v.string(), signature: Signature }),
  replies: v.object({ callbackUrl: v.string() }),
});

export const takeToken = call({
  ...rules,
  method: 'POST',
  path: '/api/wallet/auth/token',
  sends: v.object({ requestId: Id, code: v.nullable(Id), state: v.nullable(Id), codeVerifier: Token }),
  replies: v.object({
    sessionToken: Id,
    wallet: Address,
    expiresAt: v.optional(v.nullable(v.union([v.string(), v.number()])), null),
  }),
});

export const checkSession = call({
  method: 'GET',
  path: '/api/wallet/session',
  session: 'required',
  refusal: 'record',
  sends: v.object({}),
  replies: v.object({ wallet: Address }),
});

export const signOut = call({
  method: 'POST',
  path: '/api/wallet/session/logout',
  session: 'required',
  refusal: 'record',
  sends: v.object({}),
  replies: v.object({}),
});
