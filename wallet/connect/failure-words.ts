// What a player reads when a wallet did not connect.
import { T } from '../../ui/translate.ts';
import { MWA_NOME } from '../adapters/mobile.ts';
import { NAV_WEBVIEW } from './device.ts';

/**
 * Anything can be thrown, so no field is taken on trust; the code may sit on the object itself or
 * one level down in `error`.
 */
interface Failure {
  code?: unknown;
  message?: unknown;
  error?: { code?: unknown };
}

/**
 * Passing `false` drops a sentence, which lets a caller write its condition inline with `&&`.
 */
const say = (...sentences: (string | false)[]): string =>
  sentences.filter((sentence) => sentence !== false).map(T).join(' ');

/** Wallets speak to players themselves, except for the phone's connector. */
export function mensagemErro(error: unknown, adapter?: { name: string } | null): string {
  const { code, message = '', error: inner } = (error ?? {}) as Failure;
  // Other wallets' own message passes through untranslated, and so does an error without an
  // adapter; an empty message becomes 'wallet error'.
  if (adapter?.name !== MWA_NOME) return String(message) || 'wallet error';

  // Code and message share one string, so each pattern below tests both. The first match wins:
  // "rejected, not found" counts as cancelled.
  const told = `${code ?? inner?.code ?? ''} ${message}`;
  if (/CANCEL|declin|reject/i.test(told)) return say('Connection cancelled.');
  if (/LOOPBACK|Local Network/i.test(told)) {
    return say('Allow "local network access" for this site in the browser settings, then try again.');
  }
  if (/WALLET_NOT_FOUND|no installed wallet|not found/i.test(told)) {
    return say('No wallet app found on this phone. Install Phantom and try again.', NAV_WEBVIEW && 'Tap CONTINUE IN CHROME.');
  }
  return say('The wallet app did not answer.', NAV_WEBVIEW ? 'Tap CONTINUE IN CHROME.' : 'Try again, or tap PLAY INSIDE PHANTOM.');
}
