// Signing in: the wallet signs a phrase of ours, and the page that asked for it gets a session. The code in between is
// worth nothing without the page's verifier.
import { randomUUID } from 'node:crypto';
import { address, getBase58Encoder, getPublicKeyFromAddress, verifySignature, type SignatureBytes } from '@solana/kit';
import { askPhrase, checkSession, openSignIn, signOut, takeToken, verifyPhrase } from '../protocol/session.ts';
import { answer, type Family } from './answers.ts';
import type { Game } from './game.ts';
import { Refusal } from './refusal.ts';
import { digest, endSession, secret, SESSIONS, startSession } from './sessions.ts';

const SIGN_INS = `create table if not exists sign_ins (
  id text primary key,
  state text not null,
  challenge text not null,
  wallet text,
  phrase text,
  code text,
  expires_at bigint not null
)`;

interface SignIn {
  state: string;
  challenge: string;
  wallet: string | null;
  phrase: string | null;
  code: string | null;
}

/** Milliseconds that a player has to sign. */
const PATIENCE = 10 * 60_000;

export const signIn: Family = {
  tables: [SESSIONS, SIGN_INS],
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
      // A wallet that knows this form warns its owner when another site shows the phrase.
      const message =
        `${new URL(origin).host} wants you to sign in with your Solana account:\n${publicKey}\n\n` +
        `Sign in to Zinko Virez Oviv. This moves no tokens.\n\n` +
        `Nonce: ${secret()}\nIssued At: ${new Date().toISOString()}`;
      await change(game, requestId, 'wallet = $2, phrase = $3, code = null', publicKey, message);
      return { message };
    }),

    answer(verifyPhrase, async ({ requestId, publicKey, message, signature }, { game, origin }) => {
      const { wallet, phrase, state } = await read(game, requestId);
      const genuine = wallet === publicKey && phrase === message && (await isSignedBy(publicKey, message, signature));
      if (!genuine) throw new Refusal('BAD_REQUEST', 'This wallet did not sign that.');
      const code = secret();
      await change(game, requestId, 'code = $2', digest(code));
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

async function read({ database }: Game, id: string): Promise<SignIn> {
  const find = 'select * from sign_ins where id = $1 and expires_at > $2';
  const [found] = await database.atomic((query) => query<SignIn>(find, id, Date.now()));
  if (!found) throw new Refusal('NOT_FOUND', 'This sign-in took too long. Try again.');
  return found;
}

async function change(game: Game, id: string, what: string, ...values: string[]): Promise<void> {
  await read(game, id);
  await game.database.atomic((query) => query(`update sign_ins set ${what} where id = $1`, id, ...values));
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
