// Who may speak for a wallet: only the page that asked, and only once its phrase is signed.
import { createHash } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { readGarage } from '../protocol/burns.ts';
import type { Sent } from '../protocol/call.ts';
import { askPhrase, checkSession, openSignIn, signOut, takeToken, verifyPhrase } from '../protocol/session.ts';
import type { Setup } from '../server/setup.ts';
import { openServer, Player } from './server-fixture.ts';

const VERIFIER = 'v'.repeat(64);
const STATE = 's'.repeat(32);
const CHALLENGE = createHash('sha256').update(VERIFIER).digest('base64url');

type Verify = Sent<typeof verifyPhrase>;
type Take = Sent<typeof takeToken>;
interface Cheat {
  verify?: (honest: Verify, other: Player) => Verify | Promise<Verify>;
  take?: (honest: Take) => Take;
  /** Milliseconds between the phrase and the signature. */
  pause?: number;
}

async function signIn(cheat: Cheat = {}) {
  const api = await openServer();
  const [player, other] = [await Player.join(api), await Player.join(api)];
  player.token = '';
  const { requestId } = await player.ask(api, openSignIn, { state: STATE, codeChallenge: CHALLENGE });
  const { message } = await player.ask(api, askPhrase, { requestId, publicKey: player.wallet });
  expect(message).toContain(player.wallet);
  const signed: Verify = { requestId, publicKey: player.wallet, message, signature: await player.sign(message) };
  if (cheat.pause) vi.spyOn(Date, 'now').mockReturnValue(Date.now() + cheat.pause);
  const { callbackUrl } = await player.ask(api, verifyPhrase, (await cheat.verify?.(signed, other)) ?? signed);
  const { code = null, state = null } = Object.fromEntries(new URL(callbackUrl).searchParams);
  const honest: Take = { requestId, code, state, codeVerifier: VERIFIER };
  const session = await player.ask(api, takeToken, cheat.take?.(honest) ?? honest);
  return { api, player, honest, session };
}

test('a session counts until it ends, and its code only once', async () => {
  const { api, player, honest, session } = await signIn();
  expect(session.wallet).toBe(player.wallet);
  player.token = session.sessionToken;
  expect(await player.ask(api, checkSession, {})).toEqual({ wallet: player.wallet });
  await expect(player.ask(api, takeToken, honest)).rejects.toThrow('not valid any more');

  await player.ask(api, signOut, {});
  for (const call of [checkSession, readGarage]) {
    await expect(player.ask(api, call, {})).rejects.toMatchObject({ code: 'SESSION_INVALID' });
  }
});

test.each<[string, Cheat]>([
  ['another wallet signed', { verify: async (honest, other) => ({ ...honest, signature: await other.sign(honest.message) }) }],
  ['the other wallet names itself', {
    verify: async (honest, other) => ({ ...honest, publicKey: other.wallet, signature: await other.sign(honest.message) }),
  }],
  ['the phrase is another', { verify: async (honest) => ({ ...honest, message: `${honest.message} ` }) }],
  ['it took too long', { pause: 11 * 60_000 }],
  ['the verifier is not known', { take: (honest) => ({ ...honest, codeVerifier: 'w'.repeat(64) }) }],
  ['the code is missing', { take: (honest) => ({ ...honest, code: null }) }],
  ['the state is another', { take: (honest) => ({ ...honest, state: 'another' }) }],
])('nobody is signed in when %s', async (_, cheat) => {
  await expect(signIn(cheat)).rejects.toMatchObject({ code: expect.stringMatching(/BAD_REQUEST|NOT_FOUND/) });
  vi.restoreAllMocks();
});

test('nobody becomes another wallet by naming it while their own signature is checked', async () => {
  const api = await openServer();
  const [player, victim] = [await Player.join(api), await Player.join(api)];
  for (let pause = 0; pause < 20; pause++) {
    const { requestId } = await player.ask(api, openSignIn, { state: STATE, codeChallenge: CHALLENGE });
    const { message } = await player.ask(api, askPhrase, { requestId, publicKey: player.wallet });
    const signature = await player.sign(message);
    const verified = player.ask(api, verifyPhrase, { requestId, publicKey: player.wallet, message, signature });
    for (let turn = 0; turn < pause; turn++) await Promise.resolve();
    await player.ask(api, askPhrase, { requestId, publicKey: victim.wallet });
    const code = await verified.then(({ callbackUrl }) => new URL(callbackUrl).searchParams.get('code'), () => null);
    await expect(player.ask(api, takeToken, { requestId, code, state: STATE, codeVerifier: VERIFIER })).rejects.toThrow();
  }
});

const GAME = 'https://game.example';
const SITES = { origins: [GAME, 'https://www.game.example'] };
test.each<[Setup, string | undefined, string]>([
  [SITES, 'https://www.game.example', 'www.game.example'],
  [SITES, 'https://evil.example', 'game.example'],
  [SITES, undefined, 'game.example'],
  [{ page: { game: `${GAME}/play/` } }, 'https://evil.example', 'game.example'],
  [{}, 'http://localhost:8787', 'localhost:8787'],
])('with %o a page of %s has wallets sign in to %s', async (setup, origin, site) => {
  const api = await openServer(setup);
  const player = await Player.join(api);
  const { requestId } = await player.ask(api, openSignIn, { state: STATE, codeChallenge: CHALLENGE });
  const headers = { 'content-type': 'application/json', ...(origin && { origin }) };
  const body = JSON.stringify({ requestId, publicKey: player.wallet });
  const reply = await api.fetch(new Request(`https://evil.example${askPhrase.path}`, { method: 'POST', headers, body }));
  expect(((await reply.json()) as { message: string }).message).toMatch(new RegExp(`^${site} wants you to sign in`));
});
