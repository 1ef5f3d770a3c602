// Calls to the game server on the player's behalf. There is one rule for sessions: only that of the paying wallet counts.
import type { Call, Reply, Sent } from '../protocol/call.ts';
import { RequestError } from '../ui/request.ts';
import { toast } from '../ui/toast.ts';
import { T } from '../ui/translate.ts';
import { wallet } from './connection.ts';
import { send } from './send.ts';
import { sessao } from './sessao.ts';

/** Where a screen tells the player how things go. */
export type Say = (text: string) => void;

/** Signs in where the call needs it, and once more when the server no longer knows the session. */
export async function ask<Of extends Call>(call: Of, sent: Sent<Of>, say: Say = toast): Promise<Reply<Of>> {
  if (call.session === 'none') return send(call, sent);
  if (call.session === 'required') await garantirSessao(say);
  const token = sessao.carteira() === wallet.address ? sessao.token() : null;
  try {
    return await send(call, sent, token);
  } catch (error) {
    if (!token || !ended(error)) throw error;
    sessao.esquecer(token);
    if (call.session === 'required') await garantirSessao(say);
    return send(call, sent, sessao.token());
  }
}

const ended = (error: unknown): boolean =>
  error instanceof RequestError && (error.status === 401 || error.code === 'SESSION_INVALID');

/** One signature of a wallet at a time, however many calls wait for it. Another wallet doesn't wait for it. */
let signing: { address: string; done: Promise<unknown> } | null = null;

/** Resolves once there is a session of the wallet that pays. */
export async function garantirSessao(say: Say = toast): Promise<void> {
  if (globalThis.zinkoWallet) {
    if (await sessao.adotarDesktop()) return;
    throw new Error(T('connect your wallet first'));
  }
  const { address, provider } = wallet;
  if (!address) throw new Error(T('connect your wallet first'));
  if (sessao.carteira() === address) return;
  if (signing?.address !== address) {
    say(T('sign in with your wallet — the signature moves no tokens'));
    const asked = { address, done: sessao.entrar({ adaptador: provider, endereco: address }) };
    signing = asked;
    await asked.done.finally(() => signing === asked && (signing = null));
  } else await signing.done;
  // It was the signature of a wallet that is no longer the one that pays.
  if (sessao.carteira() !== wallet.address) throw new Error(T('connect your wallet first'));
}
