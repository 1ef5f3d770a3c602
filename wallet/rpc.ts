// Asks the chain.
import { RequestError, TOO_MANY, untilAdmitted } from '../ui/request.ts';
import { T } from '../ui/translate.ts';
import { CONFIG } from './config.ts';

/** Milliseconds. */
const PATIENCE = 15_000;

let calls = 0;

/** One JSON-RPC call. Its address may hold an access key, so no message repeats it. */
export async function rpc<Result>(method: string, params: readonly unknown[] = []): Promise<Result> {
  const headers = { 'content-type': 'application/json' };
  const body = JSON.stringify({ jsonrpc: '2.0', id: ++calls, method, params });
  // The signal is made inside the function, so each run gets its own 15 seconds; one made outside
  // would keep counting through the earlier runs.
  const ask = (): Promise<Response> => fetch(CONFIG.RPC, { method: 'POST', headers, body, signal: AbortSignal.timeout(PATIENCE) });
  const reply = await untilAdmitted(ask).catch(() => {
    throw new Error(T('The server did not answer. Try again in a moment.'));
  });
  const { result, error } = (await reply.json()) as { result: Result; error?: { code?: number; message?: string } };
  // Stands before the check of `error`, so that a 429 leaves as a RequestError with its status,
  // which code deciding whether to ask again can recognise, and not as a plain Error with the
  // node's own code.
  if (reply.status === TOO_MANY) throw new RequestError(error?.message ?? '', 'TOO_MANY', TOO_MANY);
  if (error) throw Object.assign(new Error(error.message || 'RPC error'), { code: error.code });
  return result;
}
