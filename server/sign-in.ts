// Signing in: the wallet signs a phrase of ours, and the page that asked for it gets a session. The code in between is
// worth nothing without the page's verifier.
import { randomUUID } from 'node:crypto';
import { address, getBase58Encoder, getPublicKeyFromAddress, verifySignature, type SignatureBytes } from '@solana/kit';
import { askPhrase, checkSession, openSignIn, signOut, takeToken, verifyPhrase } from '../protocol/session.ts';
import { answer, type Family } from './answers.ts';
import type { Game } from './game.ts';
import { Refusal } from './refusal.ts';
import { sitesOf } from './setup.ts';
import { digest, endSession, secret, SESSIONS, startSession } from './sessions.ts';

const SIGN_INS = [
  `create table if not exists sign_ins ( -- new columns: changes.ts
    id text primary key,
    state text not null,
    challenge text not null,
    wallet text,
    phrase text,
    code text,
    expires_at bigint not null
  )`,
  'create index if not exists sign_ins_by_end on sign_ins (expires_at)',
];

/** Milliseconds that a player has to sign. */
const PATIENCE = 10 * 60_000;

export const signIn: Family = {
  tables: [...SESSIONS, ...SIGN_INS],
  answers: [
    answer(openSignIn, async ({ state, codeChallenge }, { game }) => {
      const id = randomUUID();
      const now = Date.now();
      await game.database.atomic(async (query) => {
        await query('delete from sign_ins where expires_at < $1', now);
        const insert = 'insert into sign_ins (id, state, challenge, expires_at) values ($1, $2, $3, $4)';
        await query(insert, id, state, codeChallenge, now + PATIENCE);
      });
      return { requestId: id };
    }),

    answer(askPhrase, async ({ requestId, publicKey }, { game, origin }) => {
      // A wallet that knows this form warns its owner when another site shows the phrase. A host that only the request names
      // may be anybody's, who then waits for the session.
      const sites = sitesOf(game.setup);
      const site = sites.includes(origin) ? origin : (sites[0] ?? origin);
      const message =
        `${new URL(site).host} wants you to sign in with your Solana account:\n${publicKey}\n\n` +
        `Sign in to Zinko Virez Oviv. This moves no tokens.\n\n` +
        `Nonce: ${secret()}\nIssued At: ${new Date().toISOString()}`;
      const write = 'update sign_ins set wallet = $1, phrase = $2, code = null where id = $3 and expires_at > $4 returning state';
      await change(game, write, publicKey, message, requestId, Date.now());
      return { message };
    }),

    answer(verifyPhrase, async ({ requestId, publicKey, message, signature }, { game, origin }) => {
      if (!(await isSignedBy(publicKey, message, signature))) throw new Refusal('BAD_REQUEST', 'This wallet did not sign that.');
      const code = secret();
      // In one step with the comparison: nobody may name another wallet after the signature was checked.
      const write = 'update sign_ins set code = $1 where wallet = $2 and phrase = $3 and id = $4 and expires_at > $5 returning state';
      const state = await change(game, write, digest(code), publicKey, message, requestId, Date.now());
      return { callbackUrl: `${origin}/?code=${code}&state=${encodeURIComponent(state)}` };
    }),

    answer(takeToken, async ({ requestId, code, state, codeVerifier }, { game }) => {
      const [signedIn, session] = await game.database.atomic(async (query) => {
        const take = 'delete from sign_ins where id = $1 and code = $2 and state = $3 and challenge = $4 returning wallet';
        const [taken] = await query<{ wallet: string }>(take, requestId, digest(code ?? ''), state, digest(codeVerifier));
        if (!taken) throw new Refusal('BAD_REQUEST', 'This sign-in is not valid any more. Try again.');
        return [taken.wallet, await startSession(query, taken.wallet)] as const;
      });
      return { sessionToken: session.token, wallet: signedIn, expiresAt: new Date(session.expires).toISOString() };
    }),

    answer(checkSession, async (_, { wallet }) => ({ wallet })),

    answer(signOut, async (_, { game, token }) => {
      await endSession(game, token!);
      return {};
    }),
  ],
};

async function change({ database }: Game, write: string, ...values: (string | number)[]): Promise<string> {
  const [changed] = await database.atomic((query) => query<{ state: string }>(write, ...values));
  if (!changed) throw new Refusal('BAD_REQUEST', 'This sign-in is not valid any more. Try again.');
  return changed.state;
}

async function isSignedBy(wallet: string, text: string, signature: string): Promise<boolean> {
  try {
    const key = await getPublicKeyFromAddress(address(wallet));
    const bytes = getBase58Encoder().encode(signature) as SignatureBytes;
    return await verifySignature(key, bytes, new TextEncoder().encode(text));
  } catch {
    return false; // no key, or no signature
  }
}
