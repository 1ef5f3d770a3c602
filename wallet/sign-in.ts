// Signs in: the server asks, the wallet signs, and a code that only this page can use buys the session.
import { askPhrase, checkSession, openSignIn, signOut, takeToken, verifyPhrase } from '../protocol/session.ts';
import { send } from './send.ts';
import type { Signer, WalletSession } from './sessao.ts';

const STATE_BYTES = 24;
const VERIFIER_BYTES = 48;

/**
 * Four calls in a fixed order, each needing what came before: the request id, the phrase to sign,
 * the callback with its code, then the session. Both checks of the signer come first, so a wallet
 * that can't sign opens no request.
 */
export async function signIn(signer?: Signer): Promise<WalletSession> {
  const { adaptador, endereco: publicKey } = signer ?? {};
  if (!adaptador || !publicKey) throw new Error('carteira nao conectada');
  if (!adaptador.signMessage) throw new Error('esta carteira nao sabe assinar texto');

  // Stays in the page until the last call. The first one sends only its SHA-256 hash, against
  // which the server can check the text itself when the code is traded in. 48 bytes become 64
  // characters.
  const codeVerifier = randomText(VERIFIER_BYTES);
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(codeVerifier));
  const codeChallenge = base64url(new Uint8Array(digest));
  const { requestId } = await send(openSignIn, { state: randomText(STATE_BYTES), codeChallenge });
  const { message } = await send(askPhrase, { requestId, publicKey });
  const signature = await adaptador.signMessage(message);
  const { callbackUrl } = await send(verifyPhrase, { requestId, publicKey, message, signature });
  // The URL is only read for its parameters; the page never goes there. A parameter that is absent
  // comes out as null.
  const callback = new URL(callbackUrl).searchParams;
  const [code, state] = [callback.get('code'), callback.get('state')];
  const { sessionToken, wallet, expiresAt } = await send(takeToken, { requestId, code, state, codeVerifier });
  return { token: sessionToken, wallet, expiresAt };
}

/** The wallet that the session belongs to. */
export const checkWallet = async (token: string): Promise<string> => (await send(checkSession, {}, token)).wallet;

export const revoke = (token: string): Promise<object> => send(signOut, {}, token);

const randomText = (bytes: number): string => base64url(crypto.getRandomValues(new Uint8Array(bytes)));

/** Without padding, as the exchange wants it. */
const base64url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes)).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
