// What a wallet's app answered, on its way from the browser that the app opened to the one where the game waits. It is
// sealed: only the tab that asked can read it.
import * as v from 'valibot';
import { call } from './call.ts';

/** Names one request to the app. Whoever knows it may take the answer, so it is made of random bytes. */
export const RELAY_ID = /^[1-9A-HJ-NP-Za-km-z]{16,40}$/;
/** Characters. */
export const LONGEST_REPLY = 12_000;

const id = v.pipe(v.string(), v.regex(RELAY_ID, 'no such request'));
const rules = { path: '/api/dl/:id', session: 'none', refusal: 'record' } as const;

/** `q` is the query of the address that the app opened. */
export const leaveReply = call({
  ...rules,
  method: 'POST',
  sends: v.object({ id, q: v.pipe(v.string(), v.minLength(1), v.maxLength(LONGEST_REPLY)) }),
  replies: v.object({}),
});

/** Hands it out once. Without `q` nothing has come yet. */
export const takeReply = call({
  ...rules,
  method: 'GET',
  sends: v.object({ id }),
  replies: v.object({ q: v.optional(v.string()) }),
});
