// The last page of a sign-up: hands the result to the game's window and closes. Some sites cut the tie to that window, and some
// browsers open none: then it goes back to the game and takes the result along.
import { secret } from '../sessions.ts';
import { RETURNED, SIGN_UP_MESSAGE, type SignUpMessage } from '../../protocol/leads.ts';

/** Milliseconds: a window that is still there then is the game's own. */
const CLOSED = 1000;

/** `to` is the game's page, `state` tells it which sign-up this was. */
export function returnPage(result: SignUpMessage, to: string, state: string): Response {
  const nonce = secret();
  const json = (value: unknown): string => JSON.stringify(value).replaceAll('<', '\\u003c');
  const back = new URL(RETURNED + encodeURIComponent(JSON.stringify({ ...result, state })), to);
  const script = `
    const goBack = () => location.replace(${json(back)});
    if (window.opener) {
      window.opener.postMessage(${json(result)}, ${json(back.origin)});
      window.close();
      setTimeout(goBack, ${CLOSED});
    } else goBack();`;
  return new Response(`<!doctype html><meta charset="utf-8"><title>Zinko Virez Oviv</title><script nonce="${nonce}">${script}</script>`, {
    headers: {
      'content-type': 'text/html;charset=utf-8',
      'content-security-policy': `default-src 'none'; script-src 'nonce-${nonce}'; frame-ancestors 'none'`,
      'referrer-policy': 'no-referrer',
    },
  });
}

export const failed = (estado: 'cancelado' | 'erro'): SignUpMessage => ({ tipo: SIGN_UP_MESSAGE, estado });
