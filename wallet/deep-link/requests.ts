// What the game asks of Phantom's app: to connect, to sign a text, to sign a transaction. The game sends the transaction
// itself, so nothing can be paid before its answer has come.
import { local } from '../../ui/store.ts';
import { T } from '../../ui/translate.ts';
import { bytesOf, type UnsignedTransaction } from '../adapter.ts';
import { b58dec, b58enc } from '../base58.ts';
import { conexao, esquecer, isWallet, keep, pendingConnect, type DeepLinkConnection } from './connection.ts';
import { forgetPending, pedir, respostaLocal, respostaServidor, type PhantomRequest } from './exchange.ts';
import { carregarNacl, sending, type Nacl } from './load.ts';
import { REPLY } from './mailbox.ts';
import { setNote } from './notice.ts';
import { cifrar, concluirConexao, decifrar, erroDaPhantom, incomplete } from './seal.ts';

/** Phantom no longer knows this site: the player has removed it there. */
const UNKNOWN = ['4100', '4900'];

export async function conectar(): Promise<DeepLinkConnection> {
  const nacl = await carregarNacl();
  const { publicKey, secretKey } = nacl.box.keyPair();
  const keys = { sec: b58enc(secretKey), pub: b58enc(publicKey) };
  const reply = await pedir({
    tipo: 'connect',
    oque: 'Connect your wallet to the game',
    keys,
    fields: (redirect_link) => ({
      app_url: location.origin,
      dapp_encryption_public_key: keys.pub,
      redirect_link,
      cluster: 'mainnet-beta',
    }),
  });
  return concluirConexao(nacl, keys, reply);
}

/** Finishes a connect that was out when the tab was loaded anew; null when there is none, or no answer yet. */
export async function terminarPendente(): Promise<DeepLinkConnection | null> {
  const pending = pendingConnect(true);
  if (!pending) return null;
  try {
    // First: the server hands the answer out once, and without the library it would be lost.
    const nacl = await carregarNacl();
    const q = respostaLocal(pending.id) ?? (await respostaServidor(pending.id));
    if (!q) return null;
    local.remove(REPLY + pending.id);
    forgetPending(pending.id);
    return concluirConexao(nacl, pending, new URLSearchParams(q));
  } catch {
    return null;
  }
}

export const assinarTexto = (text: string): Promise<string> =>
  comRenovacao(async () => {
    const message = b58enc(new TextEncoder().encode(text));
    const { signature } = await assinar('signMessage', 'Sign in to the game (free, moves nothing)', { message, display: 'utf8' });
    if (typeof signature !== 'string') throw incomplete();
    return signature;
  });

/** `leaves` is called with the signature right before the signed transaction is sent. */
export async function assinarEnviar(
  transaction: UnsignedTransaction | Uint8Array,
  leaves?: (signature: string) => void,
): Promise<{ signature: string }> {
  const asked = bytesOf(transaction);
  // First: what the player has approved must not fail for a file.
  const { submit } = await sending();
  const signed = await comRenovacao(async () => {
    const reply = await assinar('signTransaction', 'Approve the transaction', { transaction: b58enc(asked) });
    if (typeof reply['transaction'] !== 'string') throw incomplete();
    return b58dec(reply['transaction']);
  });
  return { signature: await submit(asked, signed, leaves) };
}

/** Sends a sealed request and opens its answer. */
async function assinar(tipo: PhantomRequest['tipo'], oque: string, content: object): Promise<Record<string, unknown>> {
  const connection = conexao();
  if (!connection) throw new Error('WALLET NOT CONNECTED');
  const nacl = await carregarNacl();
  const { nonce, payload } = cifrar(nacl, { ...content, session: connection.session }, connection);
  const reply = await pedir({
    tipo,
    oque,
    fields: (redirect_link) => ({ dapp_encryption_public_key: connection.pub, nonce, redirect_link, payload }),
  });
  return abrirResposta(nacl, reply, connection);
}

class Renewed extends Error {}

function abrirResposta(nacl: Nacl, reply: URLSearchParams, connection: DeepLinkConnection): Record<string, unknown> {
  const refused = erroDaPhantom(reply);
  if (refused && UNKNOWN.includes(refused.code)) {
    esquecer();
    refused.message = T('Phantom disconnected this site. Tap CONNECT WALLET again.');
  }
  if (refused) throw refused;

  const phantomPub = reply.get('phantom_encryption_public_key') || connection.phantomPub;
  const opened = decifrar(nacl, reply, phantomPub, connection.sec);
  const { session, public_key: pk } = opened;
  if (phantomPub === connection.phantomPub || typeof session !== 'string' || !session || !isWallet(pk)) return opened;
  // Phantom made a new session instead of an answer.
  if (pk !== connection.pk) {
    esquecer();
    throw new Error(T('The Phantom account changed. Tap CONNECT WALLET again.'));
  }
  keep({ ...connection, session, phantomPub, t: Date.now() });
  throw new Renewed(T('Phantom renewed the connection. Approve once more.'));
}

/** After a renewal the player is asked once more, and told why. */
async function comRenovacao<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  try {
    return await ask();
  } catch (error) {
    if (!(error instanceof Renewed)) throw error;
    setNote(error.message);
    return await ask().finally(() => setNote(''));
  }
}
