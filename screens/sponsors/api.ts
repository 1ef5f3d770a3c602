// Asks the game server on the advertiser's behalf, and tells what went wrong.
import type { Call, Reply, Sent } from '../../protocol/call.ts';
import { messageOf } from '../../ui/attempt.ts';
import { RequestError } from '../../ui/request.ts';
import { T } from '../../ui/translate.ts';
import { send } from '../../wallet/send.ts';
import { sessao } from '../../wallet/sessao.ts';
import { solana } from '../../wallet/solana-config.ts';
import { atualizar, avisar } from './state.ts';

export async function api<Of extends Call>(call: Of, sent: Sent<Of>): Promise<Reply<Of>> {
  if (!solana.SERVER) throw new Error(T('Sponsorship sales are closed right now.'));
  const token = sessao.token();
  try {
    return await send(call, sent, token);
  } catch (error) {
    if (token && codeOf(error) === 'SESSION_INVALID') {
      sessao.esquecer(token);
      atualizar();
      if (call.session !== 'required') return send(call, sent);
    }
    throw error;
  }
}

export const codeOf = (error: unknown): string => (error instanceof RequestError ? error.code : '');

export const wordsOf = (error: unknown): string =>
  codeOf(error) === 'SESSION_INVALID' ? T('Connect your wallet to continue.') : messageOf(error) || String(error);

export function erro(error: unknown): void {
  console.warn(error);
  avisar(wordsOf(error), 'ruim');
}
