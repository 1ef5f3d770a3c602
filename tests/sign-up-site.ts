// A site whose accounts players sign up with, in place of the real ones.
import { createHash } from 'node:crypto';
import type { SignUp } from '../server/leads/providers.ts';
import { standIn } from './stand-in.ts';

/** Agrees for whoever comes, and answers a code only to who can prove to have asked for it. `alone`: it cuts the tie to who opened it. */
export async function signUpSite(alone = false): Promise<SignUp> {
  let challenge = '';
  const address = await standIn(async (request, response) => {
    const { pathname, searchParams } = new URL(request.url!, 'http://site');
    let body = '';
    for await (const chunk of request) body += chunk;
    const form = new URLSearchParams(body);
    const proves = createHash('sha256').update(form.get('code_verifier') ?? '').digest('base64url') === challenge;
    if (pathname === '/agree') {
      challenge = searchParams.get('code_challenge')!;
      const back = `${searchParams.get('redirect_uri')}?code=c1&state=${searchParams.get('state')}`;
      if (alone) response.writeHead(200, { 'content-type': 'text/html', 'cross-origin-opener-policy': 'same-origin' }).end(`<script>location = '${back}'</script>`);
      else response.writeHead(302, { location: back }).end();
    } else if (pathname === '/token') {
      response.statusCode = proves && form.get('code') === 'c1' && form.get('client_secret') === 's' ? 200 : 400;
      response.end('{"access_token":"t1"}');
    } else response.end(request.headers.authorization === 'Bearer t1' ? '{"id":7,"first_name":"</script>Ana"}' : '{}');
  });
  const provider = { id: 'site', nome: 'Site', authorize: `${address}/agree`, token: `${address}/token`, user: `${address}/me`, client: 'c', secret: 's', scope: '', basic: false };
  return { gate: true, consentText: 'Yes', consentVersion: '1', providers: [provider] };
}
