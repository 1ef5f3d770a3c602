// Signing up with an account of another site: there, back, and the result to the game's window.
import { randomUUID } from 'node:crypto';
import { readProviders, SIGN_UP_MESSAGE, startSignUp } from '../../protocol/leads.ts';
import { answer, report, type Answer, type Family } from '../answers.ts';
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';
import { digest, secret } from '../sessions.ts';
import { atMost, lineOf, originAsked } from '../visitor.ts';
import type { Lead } from './leads.ts';
import { userOf, type Provider } from './providers.ts';
import { failed, returnPage } from './return-page.ts';

const SIGN_UPS = [
  `create table if not exists sign_ups ( -- new columns: changes.ts
    state text primary key,
    provider text not null,
    verifier text not null,
    page text not null,
    expires_at bigint not null
  )`,
  'create index if not exists sign_ups_by_end on sign_ups (expires_at)',
];

/** Milliseconds that a player has for the other site. */
const PATIENCE = 15 * 60_000;
/** A school shares one address. */
const mayStart = atMost(500, 10 * 60_000);
const RETURN = '/api/leads/volta';

/** Where the other site sends the player back to. */
const finishSignUp: Answer = {
  call: { method: 'GET', path: RETURN },
  async give({ database, setup }, context) {
    const { req, text } = context;
    const take = 'delete from sign_ups where state = $1 and expires_at > $2 returning *';
    const state = req.query('state') ?? '';
    const values = [digest(state), Date.now()];
    const [begun] = await database.atomic((query) => query<{ provider: string; verifier: string; page: string }>(take, ...values));
    const provider = setup.signUp?.providers.find(({ id }) => id === begun?.provider);
    if (!begun || !provider) return text('This sign-up is over. Go back to the game and start again.', 400);
    const code = req.query('code');
    if (!code) return returnPage(failed('cancelado'), begun.page, state);
    try {
      const form = { code, code_verifier: begun.verifier, redirect_uri: returnAddress(setup.signUp?.address, originAsked(req, lineOf(context), setup.proxies)) };
      const { subject, name } = await userOf(provider, form);
      const lead = await database.atomic((query) => enterLead(query, provider, subject, name, setup.signUp!.consentVersion));
      return returnPage({ tipo: SIGN_UP_MESSAGE, estado: 'ok', leadId: lead.id, nome: lead.name, provider: provider.id }, begun.page, state);
    } catch (error) {
      report(error as Error);
      return returnPage(failed('erro'), begun.page, state);
    }
  },
};

const returnAddress = (address: string | undefined, asked: string): string => new URL(RETURN, address ?? asked).href;

async function enterLead(query: Query, provider: Provider, subject: string, name: string, consent: string): Promise<Lead> {
  const insert = `insert into leads (id, provider, subject, consent, name, made_at) values ($1, $2, $3, $4, $5, $6)
    on conflict (provider, subject) do update set consent = $4, name = $5 returning *`;
  const [lead] = await query<Lead>(insert, randomUUID(), provider.id, subject, consent, name, Date.now());
  return lead!;
}

export const signUp: Family = {
  tables: SIGN_UPS,
  answers: [
    finishSignUp,

    answer(readProviders, async ({ eu }, { game: { setup, database } }) => {
      if (!setup.signUp) return {};
      const { gate, providers, consentText, consentVersion } = setup.signUp;
      const conhecido = !eu || (await database.read('select id from leads where id = $1', eu)).length > 0;
      return { conhecido, gate, consentText, consentVersion, providers: providers.map(({ id, nome }) => ({ id, nome })) };
    }),

    answer(startSignUp, async ({ provider: wanted, retorno }, { game: { database, setup }, origin, address, visitor }) => {
      const provider = setup.signUp?.providers.find(({ id }) => id === wanted);
      if (!provider) throw new Refusal('BAD_REQUEST', 'You cannot sign up this way right now.');
      // The result stands for a session: it goes to the page that asks, and only to one of ours.
      const back = returnAddress(setup.signUp?.address, address);
      const ours = origin === new URL(back).origin || setup.origins?.includes(origin);
      if (!ours || new URL(retorno).origin !== origin) throw new Refusal('BAD_REQUEST', 'Sign up from the page of the game.');
      if (!mayStart(visitor)) throw new Refusal('BAD_REQUEST', 'Too many people are signing up from your network right now. Try again in ten minutes.');
      const [state, verifier] = [secret(), secret()];
      await database.atomic(async (query) => {
        await query('delete from sign_ups where expires_at < $1', Date.now());
        await query('insert into sign_ups values ($1, $2, $3, $4, $5)', digest(state), provider.id, verifier, retorno, Date.now() + PATIENCE);
      });
      const url = new URL(provider.authorize);
      const asked = {
        response_type: 'code', client_id: provider.client, scope: provider.scope, state,
        redirect_uri: back, code_challenge: digest(verifier), code_challenge_method: 'S256',
      };
      for (const [name, value] of Object.entries(asked)) url.searchParams.set(name, value);
      return { url: url.href };
    }),
  ],
};
