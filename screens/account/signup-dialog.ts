// Signs a player up with an account of another site, once the player has agreed to what is kept. That site and the server
// do it in a window of their own.
import * as v from 'valibot';
import { RETURNED, SignUpMessage, startSignUp } from '../../protocol/leads.ts';
import { messageOf } from '../../ui/attempt.ts';
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { fill, h } from '../../ui/h.ts';
import { parametro } from '../../ui/parameter.ts';
import { local } from '../../ui/store.ts';
import { svg } from '../../ui/svg.ts';
import { toast } from '../../ui/toast.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { ask } from '../../wallet/server.ts';
import { settings } from '../../wallet/solana-config.ts';
import { storeLead, type Lead } from '../boards/lead.ts';
import type { SignupProvider, SignupState } from './signup.ts';
import styles from './signup.css' with { type: 'text' };

wear(styles);

const WINDOW = 'width=520,height=680';
/** The `state` of the sign-up that this browser has begun. */
const BEGUN = 'znk.cadastro.estado';
/** Milliseconds for which a new driver is greeted. */
const GREETING = 900;
/** Marks of the sites that we know, of 24 units. */
const MARKS: Record<string, string> = {
  google: 'M21.6 12.2c0-.7-.1-1.3-.2-1.9H12v3.7h5.4a4.6 4.6 0 0 1-2 3v2.5h3.2c1.9-1.7 3-4.3 3-7.3ZM12 22c2.7 0 5-.9 6.6-2.5l-3.2-2.5c-.9.6-2 1-3.4 1-2.6 0-4.8-1.8-5.6-4.1H3.1v2.6A10 10 0 0 0 12 22ZM6.4 13.9a6 6 0 0 1 0-3.8V7.5H3.1a10 10 0 0 0 0 9ZM12 6c1.5 0 2.8.5 3.8 1.5l2.9-2.8A10 10 0 0 0 3.1 7.5l3.3 2.6C7.2 7.7 9.4 6 12 6Z',
  facebook: 'M13.5 22v-8h2.7l.5-3.3h-3.2V8.6c0-.9.4-1.8 1.9-1.8h1.4V4a17 17 0 0 0-2.6-.2c-2.6 0-4.3 1.6-4.3 4.5v2.4H7V14h2.9v8Z',
  x: 'M17.5 3h3.3l-7.2 8.2L22 21h-6.6l-5.2-6.8L4.3 21H1l7.7-8.8L.7 3h6.8l4.7 6.2ZM16.3 19h1.8L6.5 4.9h-2Z',
};

let built: Dialog | null = null;
let error = h('p');
/** A start is under way. */
let pendente = false;

const frame = (): Dialog => (built ??= dialog({ id: 'znksu', title: '', label: 'CREATE YOUR DRIVER ACCOUNT', dismissable: false }));

export function abrir(estado: SignupState, passOn: () => void): void {
  const { box, body, footer, open } = frame();
  const { consentText, providers, gate } = estado;
  box.dataset['noI18n'] = '';
  error = h('p', { id: 'znksu-e', role: 'alert' });
  const buttons = providers.map(providerButton);
  const change = (event: Event): void => {
    for (const button of buttons) button.disabled = !(event.target as HTMLInputElement).checked;
  };
  const skip = (): void => {
    fechar();
    passOn();
  };
  fill(box.querySelector('header')!, T('CREATE YOUR DRIVER ACCOUNT'));
  fill(
    body,
    h('p', null, T('Saves your progress, your garage and your place in the ranking.')),
    h('label', null, h('input', { id: 'znksu-c', type: 'checkbox', on: { change } }), h('span', null, consentText)),
    buttons,
    error,
    !gate && h('button', { class: 'ui-btn bare small', on: { click: skip } }, T('not now')),
    smallPrint(providers),
  );
  fill(footer);
  open();
}

export function fechar(): void {
  built?.close();
}

function providerButton({ id, nome }: SignupProvider): HTMLButtonElement {
  const mark = MARKS[id];
  return h(
    'button',
    { class: 'ui-btn', disabled: true, on: { click: () => void entrar(id) } },
    mark && svg('svg', { viewBox: '0 0 24 24', 'aria-hidden': 'true' }, svg('path', { d: mark })),
    `${T('Sign in with')} ${nome}`,
  );
}

function smallPrint(providers: readonly SignupProvider[]): HTMLElement {
  const policy = h('a', { href: settings.privacy || null, target: '_blank', rel: 'noopener noreferrer' }, T('privacy policy'));
  return h(
    'small',
    null,
    T('We never ask for your seed phrase or private key, and we post nothing in your name.'),
    ' ',
    T('What we keep, for how long and how to delete it is in the '),
    policy,
    '.',
    providers.some(({ id }) => id === 'x') && [h('br'), h('br'), T('Through X you get your @ (X does not provide an email).')],
  );
}

async function entrar(provider: string): Promise<void> {
  if (pendente) return;
  pendente = true;
  dizer('');
  try {
    const retorno = location.origin + location.pathname;
    const wallet = playerAddress() ?? '';
    const { url } = await ask(startSignUp, { provider, consent: true, wallet, ref: parametro('ref') ?? '', retorno });
    local.set(BEGUN, new URL(url).searchParams.get('state') ?? '');
    if (!window.open(url, 'znk-cadastro', WINDOW)) location.assign(url);
  } catch (failure) {
    dizer(messageOf(failure) || 'nao deu para iniciar o cadastro');
  } finally {
    pendente = false;
  }
}

function dizer(text: string): void {
  error.textContent = text;
  if (text && !built?.isOpen) toast(text);
}

/** What the server's page says in the end. Anybody else was turned away before. */
export function hear(data: unknown, estado: SignupState, passOn: () => void): void {
  const { success, output } = v.safeParse(SignUpMessage, data);
  if (!success) return dizer(T('it did not work, try again'));
  if (output.estado !== 'ok') return dizer(T(output.estado === 'cancelado' ? 'sign-up cancelled' : 'it did not work, try again'));
  const { leadId, nome, provider } = output;
  estado.lead = { leadId, nome, provider };
  storeLead(estado.lead);
  greet(estado.lead, passOn);
}

/** The result may stand in this page's address. Only that of a sign-up begun here counts: a link could bring anybody's. */
export function comeBack(estado: SignupState, passOn: () => void): void {
  if (!location.hash.startsWith(RETURNED)) return;
  const { state, ...message } = readResult(location.hash.slice(RETURNED.length));
  history.replaceState(history.state, '', location.pathname + location.search);
  if (!state || state !== local.get(BEGUN)) return;
  local.remove(BEGUN);
  hear(message, estado, passOn);
  // Does nothing where the game itself was sent to sign up, and lets the first window go on otherwise.
  window.close();
}

function readResult(text: string): { state?: unknown } {
  try {
    return Object(JSON.parse(decodeURIComponent(text))) as { state?: unknown };
  } catch {
    return {};
  }
}

/** Another window has signed up: whoever waits here goes on. */
export function takeOver(lead: Lead, estado: SignupState, passOn: () => void): void {
  estado.lead = lead;
  if (built?.isOpen) greet(lead, passOn);
  else globalThis.ZNK_RANKING?.definirLead(lead.leadId, lead.nick, lead.pais);
}

function greet({ leadId, nome = '' }: Partial<Lead>, passOn: () => void): void {
  const greeting = [T('WELCOME'), nome && [', ', h('b', null, nome.toUpperCase())]];
  if (built) {
    fill(built.box.querySelector('header')!, greeting);
    fill(built.body, h('p', null, T('To the track.')));
  }
  setTimeout(() => {
    fechar();
    const ranking = globalThis.ZNK_RANKING;
    ranking?.definirLead(leadId!);
    if (ranking) ranking.pedirNick(passOn);
    else passOn();
  }, GREETING);
}
