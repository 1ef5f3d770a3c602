// Profile and boards: one dialog over the whole page, with a tab for each.
import type { AccountProfile } from '../../protocol/profile.ts';
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { isFocusLost } from '../../ui/focus.ts';
import { h, type Child } from '../../ui/h.ts';
import { isCalm } from '../../ui/page.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import { playerAddress, pressConnect } from '../../wallet/connection.ts';
import * as affiliates from '../boards/affiliates.ts';
import * as championship from '../boards/championship.ts';
import { named, face, walletLine } from '../boards/pieces.ts';
import * as style from '../boards/style-board.ts';
import { refill, refresh } from '../refill.ts';
import { startPressed } from '../routes.ts';
import { figures } from './figures.ts';
import { carregarPerfil, heldProfile, obrigatorio, onProfile } from './held-profile.ts';
import { dizer, noticeLine } from './notice.ts';
import { paint as ownProfile, since } from './own-profile.ts';
import { profileOf } from './profile-call.ts';
import styles from './pages.css' with { type: 'text' };
import boardStyles from '../boards/boards.css' with { type: 'text' };

wear(styles, boardStyles);

interface Tab {
  /** On the tab, and over the page. */
  label: string;
  title: string;
  load(): Promise<unknown>;
  paint(): Child;
  /** The player asks for news. */
  refresh?(): void;
}

const contest = (id: championship.Championship, label: string): Tab => ({
  label,
  title: 'RANKING',
  load: () => championship.load(id),
  paint: () => championship.paint(id),
  refresh: () => championship.refresh(id),
});

const TABS: Record<string, Tab> = {
  perfil: { label: 'PROFILE', title: 'MY PROFILE', load: carregarPerfil, paint: ownProfile },
  global: contest('global', 'GLOBAL $MUZZO'),
  arcade: contest('arcade', 'ARCADE'),
  estilo: { label: 'STYLE', title: 'RANKING', ...style },
  afiliados: { label: 'AFFILIATES', title: 'TOP AFFILIATES', ...affiliates },
};

const state = {
  aba: 'perfil',
  /** Another player over the tab: an address while it is asked for, and what the server says of it. */
  vendo: null as { wallet: string; profile?: AccountProfile | null } | null,
};

let built: Dialog | null = null;
/** The page that stands in it. */
let shown = '';

export function abrir(tab = 'perfil'): void {
  const wanted = tab === 'ranking' ? 'global' : tab;
  const frame = (built ??= build());
  choose(TABS[wanted] && !obrigatorio() ? wanted : 'perfil');
  frame.open();
  if (state.aba !== 'perfil') void carregarPerfil();
}

export function ver(wallet: string): void {
  abrir('global');
  void verOutro(wallet);
}

/** `forced`: also while the player has to choose a nickname. Answers whether the dialog is closed. */
export function fechar(forced = false): boolean {
  if (!forced && !mayClose()) return false;
  built?.close();
  return true;
}

function mayClose(): boolean {
  if (!obrigatorio()) return true;
  dizer(T('Choose your nickname and country to continue.'));
  return false;
}

function build(): Dialog {
  const frame = dialog({ id: 'pf', label: 'PROFILE', title: '', dismissable: mayClose, onKey });
  // Names of players are nobody's to translate.
  frame.box.dataset['noI18n'] = '';
  frame.box.addEventListener('click', onPress);
  const onShow = (): void => void (frame.isOpen && pintar());
  onProfile(onShow);
  globalThis.ZNK_I18N?.aoTrocar(onShow);
  return frame;
}

function choose(tab: string): void {
  Object.assign(state, { aba: tab, vendo: null });
  shown = '';
  dizer();
  pintar();
  built!.body.scrollTop = 0;
  void load();
}

async function load(): Promise<void> {
  const { aba } = state;
  await TABS[aba]!.load();
  // A profile paints by itself when it comes.
  if (state.aba === aba && aba !== 'perfil' && !state.vendo) pintar();
}

function pintar(): void {
  if (!built) return;
  const { box, body, footer } = built;
  const must = obrigatorio();
  const tab = TABS[state.aba]!;
  const title = T(state.vendo ? 'PLAYER' : tab.title);
  box.setAttribute('aria-label', title);
  refill(
    box.querySelector('header')!,
    h('button', { class: 'ui-btn harm', hidden: must, on: { click: () => void fechar() } }, `← ${T('BACK')}`),
    h('h1', null, title),
    h('div', { class: 'ui-tabs', role: 'tablist' }, Object.entries(TABS).map(([id, { label }]) =>
      h('button', { role: 'tab', 'aria-selected': String(id === state.aba), disabled: must && id !== 'perfil', on: { click: () => choose(id) } }, T(label)),
    )),
  );
  box.querySelector('[aria-selected="true"]')!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  const page = state.vendo?.wallet ?? state.aba;
  (page === shown ? refresh : refill)(body, state.vendo ? outro(state.vendo) : tab.paint());
  shown = page;
  // The page of a player with a name scrolls, and what came of the last change stays in sight under it.
  const own = page === 'perfil' && Boolean(heldProfile()?.nick);
  if (own) footer.append(noticeLine());
  footer.hidden = !own;
  // A form that is sent off has let go of the keyboard.
  if (built.isOpen && isFocusLost()) box.querySelector<HTMLElement>(must ? '.nova .main' : 'header button')?.focus();
}

/** What stands on a page and concerns more than it. */
const DEEDS: Record<string, () => void> = {
  race: () => void (fechar() && startPressed()),
  connect() {
    fechar(true);
    void pressConnect();
  },
  disconnect: () => void pressConnect(),
  refresh() {
    TABS[state.aba]!.refresh?.();
    pintar();
    void load();
  },
  find: acharMe,
};

function onPress({ target }: Event): void {
  const pressed = (target as Element).closest<HTMLElement>('[data-do], [data-ver]');
  const { do: deed, ver: wallet } = pressed?.dataset ?? {};
  if (deed) DEEDS[deed]?.();
  else if (wallet) void verOutro(wallet);
}

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 };

/** Arrows go from tab to tab. Rows are no buttons, since there are some in them. */
function onKey(event: KeyboardEvent): void {
  const row = event.target as HTMLElement;
  const step = STEPS[event.key];
  if (step && row.matches('[role="tab"]')) {
    const tabs = [...row.parentElement!.querySelectorAll<HTMLElement>(':enabled')];
    const next = tabs.at((tabs.indexOf(row) + step) % tabs.length)!;
    next.focus();
    next.click();
  }
  if ((event.key !== 'Enter' && event.key !== ' ') || !row.matches('.tr[data-ver]')) return;
  event.preventDefault();
  if (!event.repeat) row.click();
}

/** Brings the player's own row into sight, and lights it up. */
function acharMe(): void {
  const row = built!.body.querySelector<HTMLElement>('.tr.eu');
  if (!row) return;
  row.scrollIntoView({ block: 'center', behavior: isCalm() ? 'auto' : 'smooth' });
  row.classList.remove('acha');
  void row.offsetWidth;
  row.classList.add('acha');
  row.focus({ preventScroll: true });
}

async function verOutro(wallet: string): Promise<void> {
  if (wallet === playerAddress() && heldProfile()?.nick) {
    Object.assign(state, { aba: 'perfil', vendo: null });
    return pintar();
  }
  const asked = (state.vendo = { wallet });
  pintar();
  built!.body.scrollTop = 0;
  const profile = await profileOf(wallet).catch(() => null);
  // The player may look at somebody else by now.
  if (state.vendo !== asked) return;
  state.vendo = { wallet, profile };
  pintar();
}

function outro({ profile }: NonNullable<typeof state.vendo>): Child {
  if (profile === undefined) return h('p', { class: 'ui-empty' }, '…');
  const click = (): void => {
    state.vendo = null;
    pintar();
  };
  const back = h('button', { class: 'ui-btn small voltar', on: { click } }, `← ${T('BACK')}`);
  if (!profile?.nick) return [back, h('p', { class: 'ui-empty' }, T('This player has no profile yet.'))];
  const { wallet, criadoEm } = profile;
  return [
    back,
    h(
      'div',
      { class: 'card' },
      h(
        'section',
        { class: 'ui-panel gloss licence' },
        h('div', { class: 'me' }, face(profile)),
        h('div', null, h('h2', { class: 'ui-name' }, named(profile)), h('p', null, walletLine(wallet, 'ui-btn small')), criadoEm && since(criadoEm)),
      ),
      figures(profile),
    ),
  ];
}

