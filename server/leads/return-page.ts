// The last page of a sign-up: hands the result to the game's window and closes.
import { secret } from '../sessions.ts';
import { SIGN_UP_MESSAGE, type SignUpMessage } from '../../protocol/leads.ts';

/** `to` is the game's page. Where it was sent here itself, because no window could open, it finds the result in its store. */
export function returnPage(result: SignUpMessage, to: string): Response {
  const nonce = secret();
  const json = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');
  const { tipo: _, estado, ...lead } = result;
  const script = `
    const to = new URL(${json(to)});
    if (window.opener) {
      window.opener.postMessage(${json(result)}, to.origin);
      window.close();
    } else {
      if (${json(estado)} === 'ok' && to.origin === location.origin) localStorage.setItem('znk.cadastro.v1', ${json(JSON.stringify(lead))});
      location.replace(to);
    }`;
  return new Response(`<!doctype html><meta charset="utf-8"><title>Zinko Virez Oviv</title><script nonce="${nonce}">${script}</script>`, {
    headers: {
      'content-type': 'text/html;charset=utf-8',
      'content-security-policy': `default-src 'none'; script-src 'nonce-${nonce}'`,
      'referrer-policy': 'no-referrer',
    },
  });
}

export const failed = (estado: 'cancelado' | 'erro'): SignUpMessage => ({ tipo: SIGN_UP_MESSAGE, estado });
