// Signing up with another site's account, here a stand-in, and racing without a wallet.
import type { Hono } from 'hono';
import { expect, test, vi } from 'vitest';
import { readLeadBoard } from '../protocol/boards.ts';
import { nameLead, readProviders, RETURNED, startSignUp } from '../protocol/leads.ts';
import { issueLeadRace, sendLeadRace } from '../protocol/ranked.ts';
import type { Api } from '../server/api.ts';
import { drive, openServer, Player } from './server-fixture.ts';
import { signUpSite } from './sign-up-site.ts';

const PAGE = 'https://game.example/play';

async function openWithSite(): Promise<Api> {
  return openServer({ origins: ['https://game.example'], signUp: await signUpSite() });
}

async function start(api: Api, retorno = PAGE, origin = new URL(PAGE).origin): Promise<{ url: string; message: string }> {
  const body = JSON.stringify({ provider: 'site', consent: true, retorno });
  const headers = { 'content-type': 'application/json', origin };
  return (await api.fetch(new Request(`http://game.test${startSignUp.path}`, { method: 'POST', headers, body }))).json();
}

/** What the last page hands to the window that it came from, and else brings back to the game. */
async function result(api: Api, back: string): Promise<{ estado: string; leadId: string; nome: string }> {
  const page = await (await api.fetch(new Request(back))).text();
  expect(page.match(/<\/script>/g)).toHaveLength(1);
  const [postMessage, replace] = [vi.fn(), vi.fn()];
  const run = new Function('window', 'location', 'setTimeout', />([^<]+)<\/script>/.exec(page)![1]!);
  run({ opener: { postMessage }, close() {} }, null, () => undefined);
  run({}, { replace });
  const [sent, origin] = postMessage.mock.calls[0]!;
  expect(origin).toBe('https://game.example');
  const [game, brought] = (replace.mock.calls[0]![0] as string).split(RETURNED);
  expect([game, JSON.parse(decodeURIComponent(brought!))]).toEqual([PAGE, { ...sent, state: new URL(back).searchParams.get('state') }]);
  return sent;
}

test('without providers nobody has to sign up', async () => {
  const guest = await Player.join(await openServer());
  const api = await openServer();
  expect(await guest.ask(api, readProviders, {})).toMatchObject({ gate: false, providers: [] });
});

test('a player signs up, takes a name and races for the board', async () => {
  const api = await openWithSite();
  const guest = await Player.join(api);
  guest.token = '';
  expect(await guest.ask(api, readProviders, {})).toMatchObject({ gate: true, providers: [{ id: 'site', nome: 'Site' }], consentText: 'Yes' });
  expect(await start(api, 'https://elsewhere.example/')).toMatchObject({ message: 'Sign up from the page of the game.' });

  expect(await start(api, 'https://elsewhere.example/', 'https://elsewhere.example')).toMatchObject({ message: 'Sign up from the page of the game.' });
  expect(await start(api, PAGE + '/'.repeat(300))).toMatchObject({ message: 'Something is wrong with "retorno".' });

  const { url } = await start(api);
  const back = (await fetch(url, { redirect: 'manual' })).headers.get('location')!;
  const { estado, leadId, nome } = await result(api, back);
  expect([estado, nome]).toEqual(['ok', '</script>Ana']);
  expect((await api.fetch(new Request(back))).status).toBe(400);
  const refused = new URL((await start(api)).url).searchParams;
  expect((await result(api, `${refused.get('redirect_uri')}?error=access_denied&state=${refused.get('state')}`)).estado).toBe('cancelado');

  const isKnown = async (eu: string) => (await guest.ask(api, readProviders, { eu })).conhecido;
  expect([await isKnown(leadId), await isKnown('forgotten')]).toEqual([true, false]);

  const race = { leadId, sessionId: leadId, track: 'seoul', driver: 'luna', field: 4 } as const;
  await expect(guest.ask(api, issueLeadRace, race)).rejects.toThrow('Choose a nickname first.');
  await expect(guest.ask(api, nameLead, { leadId, nick: 'é' })).rejects.toThrow('3 to 16 characters');
  await guest.ask(api, nameLead, { leadId, nick: 'Ana', pais: 'AR' });
  let issued = await guest.ask(api, issueLeadRace, race);
  let driven = drive(issued);
  while (driven.place > 3) driven = drive((issued = await guest.ask(api, issueLeadRace, race)));
  const { pontos } = await guest.ask(api, sendLeadRace, { raceId: issued.raceId, log: driven.log });
  const own = { pos: 1, nick: 'Ana', pais: 'AR', pontos, corridas: 1 };
  expect(await guest.ask(api, readLeadBoard, { eu: leadId })).toMatchObject({ top: [own], eu: own });
  expect(await guest.ask(api, readLeadBoard, { eu: 'nobody' })).toMatchObject({ top: [own], eu: null });
});

test('nobody fills the database with sign-ups that were only begun', async () => {
  const api = await openWithSite();
  const asked = await Promise.all(Array.from({ length: 501 }, () => start(api)));
  expect(asked.at(-1)!.message).toContain('Try again in ten minutes.');
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 11 * 60_000);
  expect(await start(api)).toHaveProperty('url');
  clock.mockRestore();
});

test.each([
  [0, 'https', undefined],
  [1, 'https', `https://game.example/api/leads/volta`],
  [1, 'http', undefined],
])('%i believed proxies that were asked by %s: the other site sends players to %s', async (proxies, scheme, back) => {
  const api = await openServer({ proxies, signUp: await signUpSite() });
  const headers = { 'content-type': 'application/json', origin: 'https://game.example' };
  const body = JSON.stringify({ provider: 'site', consent: true, retorno: PAGE });
  const line = { incoming: { socket: {}, headers: { 'x-forwarded-proto': scheme, 'x-forwarded-host': 'game.example' } } };
  const reply = await (api.fetch as Hono['fetch'])(new Request(`http://10.0.0.5:8787${startSignUp.path}`, { method: 'POST', headers, body }), line);
  const { url } = (await reply.json()) as { url?: string };
  expect(url && new URL(url).searchParams.get('redirect_uri')).toBe(back);
});
