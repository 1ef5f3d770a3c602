// Boxes that only the game's tab and Phantom can open.
import { T } from '../../ui/translate.ts';
import { b58dec, b58enc } from '../base58.ts';
import { isWallet, keep, type DeepLinkConnection, type KeyPair } from './connection.ts';
import type { Nacl } from './load.ts';

/**
 * A function, so that each failure has its own stack and is worded in the language of that moment.
 */
export const incomplete = (): Error => new Error(T('Phantom sent an incomplete answer. Try again.'));

/** The fields of a request that carry what it asks. */
export function cifrar(nacl: Nacl, payload: object, { phantomPub, sec }: DeepLinkConnection): { nonce: string; payload: string } {
  // New for each box: a nonce used twice under the same shared key would give away what is sealed.
  // It travels in the clear, since Phantom needs it to open the box.
  const nonce = nacl.randomBytes(nacl.box.nonceLength);
  const text = new TextEncoder().encode(JSON.stringify(payload));
  // `before` makes the shared key from Phantom's public key and the tab's secret one; Phantom
  // reaches the same key from the opposite halves.
  const sealed = nacl.box.after(text, nonce, nacl.box.before(b58dec(phantomPub), b58dec(sec)));
  return { nonce: b58enc(nonce), payload: b58enc(sealed) };
}

export function decifrar(nacl: Nacl, reply: URLSearchParams, theirs: string, own: string): Record<string, unknown> {
  const [data, nonce] = [reply.get('data'), reply.get('nonce')];
  if (!data || !nonce) throw incomplete();
  const [sealed, once, their, mine] = [data, nonce, theirs, own].map(b58dec) as [Uint8Array, Uint8Array, Uint8Array, Uint8Array];
  // tweetnacl throws errors of its own on wrong lengths. Checked here, they end in the same
  // message to the player as a box that doesn't open.
  const fits = once.length === nacl.box.nonceLength && their.length === nacl.box.publicKeyLength;
  // Null when the box was altered or sealed for other keys.
  const opened = fits && nacl.box.open.after(sealed, once, nacl.box.before(their, mine));
  if (!opened) throw new Error(T('Phantom sent an answer that does not match. Connect again.'));
  // `Object` turns a JSON null into {}, so callers can take fields from it and find them missing.
  return Object(JSON.parse(new TextDecoder().decode(opened))) as Record<string, unknown>;
}

/** Null for an answer that is no refusal. */
export function erroDaPhantom(reply: URLSearchParams): (Error & { code: string }) | null {
  const code = reply.get('errorCode');
  if (!code) return null;
  // Without a message from Phantom, code 4100 reads "Phantom error 4100".
  const said = code === '4001' ? T('Cancelled in Phantom.') : reply.get('errorMessage');
  return Object.assign(new Error(said || `Phantom error ${code}`), { code });
}

/** Opens the answer to a connect, and keeps the connection. */
export function concluirConexao(nacl: Nacl, { sec, pub }: KeyPair, reply: URLSearchParams): DeepLinkConnection {
  // Before the fields are looked at: a refusal without them would otherwise be reported as an
  // incomplete answer.
  const refused = erroDaPhantom(reply);
  if (refused) throw refused;
  const phantomPub = reply.get('phantom_encryption_public_key');
  if (!phantomPub) throw incomplete();
  const { public_key: pk, session } = decifrar(nacl, reply, phantomPub, sec);
  // Nothing is kept until both have been checked, so a bad answer leaves the stored connection as
  // it was.
  if (typeof session !== 'string' || !session || !isWallet(pk)) throw incomplete();
  return keep({ pk, session, sec, pub, phantomPub, t: Date.now() });
}
