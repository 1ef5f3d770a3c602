// One call to the game server, checked at both ends.
import { addressOf, readReply, type Call, type Reply, type Sent } from '../protocol/call.ts';
import { messageOf } from '../ui/attempt.ts';
import { request, RequestError } from '../ui/request.ts';
import { solana } from './solana-config.ts';

export async function send<Of extends Call>(call: Of, sent: Sent<Of>, token?: string | null): Promise<Reply<Of>> {
  if (!solana.SERVER) throw new Error('servidor nao configurado');
  const { path, body } = addressOf(call, sent);
  // `timeout` goes along only when the call names a patience; otherwise the key is left out
  // altogether.
  const reply = await request(`${solana.SERVER}${path}`, { body, token, ...(call.patience && { timeout: call.patience }) });
  try {
    return readReply(call, reply);
  } catch (cause) {
    // Status 0 puts a reply that can't be read with those that never came: `unanswered` holds for
    // it, so `insist` asks again.
    throw new RequestError(messageOf(cause), 'BAD_REPLY', 0, { cause });
  }
}
