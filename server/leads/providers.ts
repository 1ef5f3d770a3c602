// Accounts of other sites (OAuth 2 with PKCE) that players may sign up with. We ask them for an id and a first name only.
import { readFileSync } from 'node:fs';
import * as v from 'valibot';
import { Id } from '../../protocol/fields.ts';

const Web = v.pipe(v.string(), v.url(), v.regex(/^https?:/));

const Provider = v.object({
  id: Id,
  nome: v.string(),
  /** Where the player agrees, where the code is changed for a token, and what then tells who it is. */
  authorize: Web,
  token: Web,
  user: Web,
  client: v.string(),
  secret: v.string(),
  scope: v.optional(v.string(), ''),
  /** The secret goes into the header, not into the form. */
  basic: v.optional(v.boolean(), false),
});
export type Provider = v.InferOutput<typeof Provider>;

const SignUp = v.object({
  /** Nobody races without having signed up. */
  gate: v.optional(v.boolean(), true),
  /** This server, as players reach it; without it, as it was asked. */
  address: v.optional(Web),
  consentText: v.string(),
  consentVersion: v.string(),
  providers: v.array(Provider),
});
export type SignUp = v.InferOutput<typeof SignUp>;

export function readSignUp(file: string | undefined): SignUp | undefined {
  return file ? v.parse(SignUp, JSON.parse(readFileSync(file, 'utf8'))) : undefined;
}

/** Milliseconds for each answer. */
const PATIENCE = 10_000;

/** Who agreed, by the code that came back. */
export async function userOf(provider: Provider, form: Record<string, string>): Promise<{ subject: string; name: string }> {
  const { client, secret, basic } = provider;
  const headers = { accept: 'application/json', ...(basic && { authorization: `Basic ${btoa(`${client}:${secret}`)}` }) };
  const body = new URLSearchParams({ ...form, grant_type: 'authorization_code', client_id: client, ...(!basic && { client_secret: secret }) });
  const { access_token: token } = await ask(provider.token, { method: 'POST', headers, body });
  const reply = await ask(provider.user, { headers: { accept: 'application/json', authorization: `Bearer ${String(token)}` } });
  // Each site has its own names for the same two things.
  const user = Object(reply['data'] ?? reply) as Record<string, unknown>;
  const subject = user['sub'] ?? user['id'];
  if (!subject) throw new Error(`${provider.id} does not tell who signed up.`);
  return { subject: String(subject), name: String(user['given_name'] ?? user['first_name'] ?? user['username'] ?? user['name'] ?? '') };
}

async function ask(address: string, request: RequestInit): Promise<Record<string, unknown>> {
  const reply = await fetch(address, { ...request, signal: AbortSignal.timeout(PATIENCE) });
  if (!reply.ok) throw new Error(`${new URL(address).host} answered ${reply.status}.`);
  return (await reply.json()) as Record<string, unknown>;
}
