// The dialog in which a player chooses a wallet. Names and icons are the wallets' own: they are shown as text, or not at all.
import { dialog, type Dialog } from '../../ui/dialog.ts';
import { fill, h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { wear } from '../../ui/wear.ts';
import type { WalletAdapter, WalletEntry } from '../adapter.ts';
import { loadMetaMask } from '../adapters/metamask.ts';
import { loadMwa, MWA_NOME } from '../adapters/mobile.ts';
import { abrirNoApp, continuarNoChrome } from './app-links.ts';
import { CRIAR_CARTEIRA } from '../config.ts';
import { CELULAR, NAV_WEBVIEW, temInjetada } from './device.ts';
import { list } from './list.ts';
import { onGain, sweep } from './registry.ts';
import styles from './picker.css' with { type: 'text' };

wear(styles);

/**
 * Counted in characters of the address, since a data address carries the whole picture.
 */
const LONGEST_ICON = 200_000;
/** What connecting means, and what it means where a signature follows. */
const SHOWS = 'Connecting only shows your address and your $MUZZO balance. Nothing leaves your wallet and no signature is asked for.';
const SIGNS = 'The signature moves no tokens — it only proves the wallet is yours.';

/**
 * The parts that change between openings or renders; the rest of the dialog is built once and left
 * alone.
 */
interface Picker {
  frame: Dialog;
  sub: HTMLElement;
  list: HTMLElement;
  busy: HTMLElement;
  foot: HTMLElement;
}

/**
 * Null until the first `pick`, then kept for as long as the page lives.
 */
let built: Picker | null = null;
/** Whoever waits for the choice. */
let answer: ((choice: WalletAdapter | null) => void) | null = null;
/** The rows on show by what they show: a row that stays the same stays the same element, or a thumb on it would miss. */
let rows = new Map<string, HTMLElement>();

/** The chosen wallet, or null when the player closed the dialog. `signs`: a signature is asked for next. */
export function pick({ signs = false } = {}): Promise<WalletAdapter | null> {
  const picker = (built ??= build());
  // An earlier `pick` that still waits gets null here; otherwise its `answer` would be overwritten
  // below and its promise would never settle.
  close(null);
  fill(picker.foot, signs ? SIGNS : [h('b', null, 'Practice race.'), ' ', h('span', null, SHOWS)]);
  // The list is emptied along with the map, so each opening starts with new rows.
  rows = new Map();
  fill(picker.list);
  fill(picker.busy, 'looking for wallets…');
  // Shows the wallets known so far at once, without waiting for the connectors that load below.
  render();
  picker.frame.box.querySelector('.x')!.setAttribute('aria-label', T('CLOSE'));
  picker.frame.open();
  // Taken right after opening, to tell later whether the player has moved the focus since. If so,
  // it is left where it is.
  const focused = document.activeElement;
  void Promise.all([loadMetaMask(), loadMwa()]).then(() => {
    fill(picker.busy);
    // The player may have closed the dialog while the connectors loaded.
    if (!picker.frame.isOpen) return;
    render();
    // Better wallets may have come before the one that the keyboard was put on.
    if (document.activeElement === focused) picker.list.querySelector('button')?.focus();
  });
  // Wallets on the page can register during this very call. The listener from `build` renders only
  // while the dialog is open, so this comes after `open`.
  sweep();
  return new Promise((resolve) => (answer = resolve));
}

/**
 * `answer` is cleared before the frame closes, because closing can come back here through
 * `onClose` with null. That second call then finds nobody waiting, and the real choice is still
 * delivered.
 */
function close(choice: WalletAdapter | null): void {
  const settle = answer;
  answer = null;
  built?.frame.close();
  settle?.(choice);
}

function build(): Picker {
  const sub = h('p', { class: 'sub' });
  const wallets = h('ul', { id: 'wpick-list' });
  const busy = h('p', { id: 'wpick-busy', class: 'ui-wait', role: 'status' });
  const foot = h('p', { class: 'foot' });
  const frame = dialog({
    id: 'wpick',
    title: [
      h('i', { class: 'ui-gaze shut' }),
      h('h1', { id: 'wpick-ttl' }, 'CONNECT A WALLET'),
      h('button', { class: 'x', on: { click: () => close(null) } }, '×'),
    ],
    onClose: () => close(null),
  });
  frame.box.setAttribute('aria-labelledby', 'wpick-ttl');
  frame.body.append(
    sub,
    wallets,
    busy,
    h('a', { class: 'free ui-reach', href: CRIAR_CARTEIRA, target: '_blank', rel: 'noopener noreferrer' }, 'NO WALLET YET? CREATE ONE FREE', ' →'),
    foot,
  );
  // Registered here and not in `pick`, since `onGain` offers no way to leave: one listener serves
  // all openings.
  onGain(() => {
    if (frame.isOpen) render();
  });
  return { frame, sub, list: wallets, busy, foot };
}

/**
 * Safe to repeat at any time after `build`: it reads the list anew and touches only the rows that
 * changed.
 */
function render(): void {
  const { sub, list: host } = built!;
  const entries = list();
  const link = entries.some(isLink);
  const mobile = entries.some(({ name }) => name === MWA_NOME);
  const phone = CELULAR && !temInjetada();
  fill(sub, subtitle(phone, link, mobile));

  const now = new Map<string, HTMLElement>();
  // The map keeps the order of insertion, which becomes the order on screen. Rows of the last
  // render that are not kept here are gone after `place`.
  const keep = (key: string, make: () => HTMLElement): void => void now.set(key, rows.get(key) ?? make());
  // Starts as true away from phones, so no separator is ever put in there.
  let parted = !phone;
  entries.forEach((entry, index) => {
    // With a link or the phone's connector only the first row is a main one. Without either, every
    // row that opens the game inside a wallet app is. The first row that is not gets the separator
    // above it.
    const principal = phone && (link || mobile ? index === 0 : opensApp(entry));
    if (!principal && !parted) {
      parted = true;
      const words = T('OTHER OPTIONS');
      keep(`sep|${words}`, () => h('li', { class: 'sep' }, words));
    }
    const look = principal ? `w app${index === 0 ? ' prim' : ''}` : opensApp(entry) || goesToChrome(entry) ? 'w app' : entry.installed ? 'w' : 'w off';
    const [label, tag] = words(entry, link);
    const icon = safeIcon(entry.icon);
    // All that a row shows must be part of the key; anything left out could change without the old
    // element being replaced.
    const key = [entry.id ?? '', entry.name, look, label, tag, icon ?? ''].join('|');
    keep(key, () => row(entry, { look, label, tag, icon }));
  });
  place(host, [...now.values()]);
  rows = now;
  globalThis.ZNK_I18N?.aplicar(built!.frame.box);
}

/**
 * Not every kind of entry has the field, hence the `in` before it is read.
 */
const isLink = (entry: WalletEntry): boolean => 'deeplink' in entry && entry.deeplink === true;
const opensApp = (entry: WalletEntry): boolean => !entry.installed && entry.abrirNoApp === true;
const goesToChrome = (entry: WalletEntry): boolean => !entry.installed && entry.continuarChrome === true;

/**
 * The link is tested before the phone's connector, as in the sorting, so the text fits the row
 * that stands first.
 */
function subtitle(phone: boolean, link: boolean, mobile: boolean): string {
  if (!phone) return '$MUZZO lives on Solana. MetaMask connects with its Solana account.';
  if (link) return T('Phantom opens just to approve. Then come back to this browser: the game stays open right here.');
  if (!mobile) return T('On iPhone the browser cannot talk to wallet apps: the game opens inside your wallet app and connects there.');
  const there = T('Your wallet app opens just to approve, then you come right back to the game in this browser.');
  return NAV_WEBVIEW ? `${there} ${T('If the approval does not show up here, tap CONTINUE IN CHROME.')}` : there;
}

/**
 * The label is already translated here, and `row` marks it to be left alone; 'DETECTED' and
 * 'INSTALL' are handed on as they are.
 */
function words(entry: WalletEntry, link: boolean): [label: string, tag: string] {
  if (isLink(entry)) return [T('CONNECT WITH PHANTOM'), '›'];
  if (opensApp(entry)) return [`${T('PLAY INSIDE')} ${entry.name.toUpperCase()}`, '›'];
  if (goesToChrome(entry)) return [T('CONTINUE IN CHROME'), '›'];
  if (entry.name === MWA_NOME) {
    return [link ? `${T('OTHER WALLET APP (MWA)')} · Solflare / Backpack` : `${T('CONNECT WITH WALLET APP')} · Phantom / Solflare`, '›'];
  }
  return [entry.name, entry.installed ? 'DETECTED' : 'INSTALL'];
}

/** An icon address that can be nothing but a picture. */
function safeIcon(icon: string | null | undefined): string | null {
  const picture = /^(https:\/\/|data:image\/(png|jpeg|jpg|gif|webp|svg\+xml);)/i;
  return icon && icon.length <= LONGEST_ICON && picture.test(icon) ? icon : null;
}

function row(entry: WalletEntry, { look, label, tag, icon }: { look: string; label: string; tag: string; icon: string | null }): HTMLElement {
  // Spreading splits by code points, so an emoji at the start of a name is not cut in half. An
  // empty name gives '?'.
  const initial = [...entry.name][0] ?? '?';
  // A picture that fails to load gives way to the same initial.
  const onError = ({ target }: Event): void => (target as Element).replaceWith(initial);
  const mark = icon ? h('img', { src: icon, alt: '', on: { error: onError } }) : initial;
  return h(
    'li',
    null,
    h(
      'button',
      { class: look, on: { click: () => choose(entry) } },
      h('span', { class: 'mark', 'data-no-i18n': true }, mark),
      h('span', { class: 'name', 'data-no-i18n': true }, label),
      h('span', { class: 'tag' }, tag),
    ),
  );
}

/** Only an installed wallet ends the choice; everything else is a way to one. */
function choose(entry: WalletEntry): void {
  // The other branches leave the dialog open and the promise of `pick` waiting, so a wallet that
  // turns up afterwards can still be chosen.
  if (entry.installed) close(entry);
  else if (entry.abrirNoApp) abrirNoApp(entry.name);
  else if (entry.continuarChrome) continuarNoChrome();
  else open(entry.installUrl, '_blank', 'noopener');
}

/** Puts the rows in order and moves only those that stand wrong. */
function place(host: HTMLElement, ordered: HTMLElement[]): void {
  // Everything before `index` already stands right. From A, B, C to B, A, C only B is moved, in
  // front of A; A and C then match and stay untouched. Past the end, null makes `insertBefore`
  // append.
  ordered.forEach((row, index) => {
    if (host.children[index] !== row) host.insertBefore(row, host.children[index] ?? null);
  });
  // The wanted rows fill the front by now, so whatever is left over stands at the end.
  while (host.children.length > ordered.length) host.lastElementChild!.remove();
}
