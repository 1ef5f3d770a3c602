// Pieces that the boards and the profile share.
import { photoUrl } from '../../race/identity.ts';
import { copyText } from '../../ui/clipboard.ts';
import { curto } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { bandeira } from './countries.ts';
import { ico, type Icon } from './icons.ts';

/** Milliseconds for which a button says that it has copied. */
const COPIED = 1400;

/** What a press does beyond its own page; the dialog knows how. */
export type Deed = 'race' | 'connect' | 'disconnect' | 'refresh' | 'find';

interface Known {
  nick?: string | null;
  pais?: string | null;
  foto?: string | null;
}

/** A player's photo, or the first letter of the name; without a name nobody's. */
export function face({ nick, foto }: Known): HTMLElement {
  const letter = h('b', { 'aria-hidden': 'true' }, [...(nick ?? '')][0]?.toUpperCase() ?? '?');
  const error = ({ target }: Event): void => (target as Element).replaceWith(letter);
  return h('span', { class: 'ui-face' }, foto ? h('img', { loading: 'lazy', decoding: 'async', alt: '', src: photoUrl(foto), on: { error } }) : letter);
}

/** Flag and nickname. */
export const named = ({ nick, pais }: Known): Child => [pais && [bandeira(pais), ' '], h('b', null, nick)];

export const crown = (place: number): Child => {
  const src = place <= 3 && globalThis.ZNK_ICONES_ARTE?.[`crown${place > 1 ? place : ''}`];
  return src && h('img', { class: 'crown', src, alt: '' });
};

export function copyButton(text: string, look = ''): HTMLElement {
  const click = async (event: Event): Promise<void> => {
    // A row around it opens the player.
    event.stopPropagation();
    if (!(await copyText(text))) return;
    button.textContent = T('COPIED');
    button.classList.add('ok');
    setTimeout(() => {
      button.textContent = T('COPY');
      button.classList.remove('ok');
    }, COPIED);
  };
  const button = h('button', { type: 'button', class: `cp ${look}`, on: { click } }, T('COPY'));
  return button;
}

/** The ends of an address, and a button for the whole. */
export const walletLine = (wallet: string, look?: string): Child => [curto(wallet), ' ', copyButton(wallet, look)];

export const deedButton = (deed: Deed, icon: Icon | null, words: string, look = ''): HTMLElement =>
  h('button', { type: 'button', class: `ui-btn ${look}`, 'data-do': deed }, icon && ico(icon), T(words));

export const raceNow = (look = 'main'): HTMLElement => deedButton('race', 'bandeira', 'RACE NOW', look);

interface Fact {
  icon: Icon;
  label: string;
  value: Child;
  gold?: boolean;
}

/** The head of a board: what it is, and three figures about it. */
export function boardHead(head: { icon: Icon; kicker: string; live: string; title: string; sub?: Child; facts?: Child }): HTMLElement {
  const { icon, kicker, live, title, sub, facts } = head;
  return h(
    'header',
    null,
    h(
      'div',
      null,
      h('p', { class: 'ui-head' }, ico(icon), h('span', { class: 'k' }, T(kicker)), h('span', { class: 'live' }, T(live))),
      h('h2', null, T(title)),
      sub && h('p', { class: 'sub' }, sub),
    ),
    facts && h('div', { class: 'facts' }, facts),
  );
}

export const fact = ({ icon, label, value, gold = false }: Fact): HTMLElement =>
  h('div', { class: `fact ${gold ? 'gold' : ''}` }, ico(icon), h('span', null, T(label)), h('b', null, value));

/** What stands in a board's place when there is nothing to show: why, and what to do about it. */
export const panel = (icon: Icon, title: string, text: string | null, button: Child, look = ''): HTMLElement =>
  h('section', { class: `ui-panel vazio ${look}` }, ico(icon), h('h3', null, T(title)), text && h('p', null, T(text)), button);

/** A board on its way. */
export const bones = (rows = 0): Child => [
  h('div', { class: 'beside' }, h('div', { class: 'ui-panel ui-bone' }), h('div', { class: 'ui-panel ui-bone' })),
  rows > 0 && h('div', { class: 'ranks' }, Array.from({ length: rows }, () => h('div', { class: 'ui-bone' }))),
];

/** Everybody on a board. What stands in a row is read as the cells of a table. */
export function ranks(look: string, heads: readonly string[], rows: Child): HTMLElement {
  const head = h('div', { class: 'th', role: 'row' }, heads.map((word) => h('span', { role: 'columnheader' }, word && T(word))));
  const table = h('div', { class: `ranks ${look}`, role: 'table' }, head, rows);
  for (const cell of table.querySelectorAll('.tr > *')) cell.setAttribute('role', 'cell');
  return table;
}
