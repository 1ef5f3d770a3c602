// Sends what Phantom has signed, if it is still what the game asked for.
import { getBase64Decoder, getSignatureFromTransaction, getTransactionDecoder } from '@solana/kit';
import { movesSame } from '../../protocol/transactions.ts';
import { T } from '../../ui/translate.ts';
import { NothingSent } from '../adapter.ts';

/** The chain's code for a transaction that it has looked at and not taken. */
const NOT_TAKEN = -32002;

/** Resolves to the signature. What came back is sent, not what went out: Phantom may have added calls of its own. */
export async function submit(asked: Uint8Array, signed: Uint8Array, leaves?: (signature: string) => void): Promise<string> {
  const rpc = globalThis.ZNK_WAGER?.rpc;
  if (!rpc) throw new NothingSent('RPC indisponivel');
  if (!movesSame(asked, signed)) throw new NothingSent(T('Phantom signed something else; nothing was sent'));
  const signature = getSignatureFromTransaction(getTransactionDecoder().decode(signed));
  leaves?.(signature);
  const how = { encoding: 'base64', preflightCommitment: 'confirmed', maxRetries: 5 };
  return rpc<string>('sendTransaction', [getBase64Decoder().decode(signed), how]).catch((error: Error & { code?: number }) => {
    // Other failures leave open what became of it.
    if (error.code !== NOT_TAKEN) throw error;
    // The line may have brought it there twice.
    if (/already\s*(been\s*)?processed/i.test(error.message)) return signature;
    // A transaction lives for a minute.
    const late = /blockhash not found/i.test(error.message) && T('Phantom did not answer in time. Try again.');
    throw new NothingSent(late || error.message, { cause: error });
  });
}
