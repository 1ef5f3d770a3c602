// Where the player stands: between whom, and by how many points.
import type { BoardRow } from '../../protocol/boards.ts';
import { championshipPoints } from '../../content/points.ts';
import { count } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { heldProfile } from '../account/held-profile.ts';
import type { Movement } from './movement.ts';
import { deedButton, face, named, raceNow } from './pieces.ts';

const points = (amount: number): Child => h('b', null, `${count(amount)} ${T('PTS')}`);

/** Points that a row lacks to the one above it. */
export const gapAbove = (rows: readonly BoardRow[], index: number): number => (rows[index - 1]?.pontos ?? 0) - rows[index]!.pontos;

/** Places that a player has gained or lost. */
export function seta(mov: Movement | null, wallet: string): HTMLElement {
  if (!mov) return h('span', { class: 'mv' });
  const moved = mov.por.get(wallet) ?? 0;
  const [look, sign, words] =
    moved === 'novo' ? ['novo', T('NEW'), T('new on the board')]
    : moved > 0 ? ['gained', `▲${moved}`, `${T('up')} ${moved}`]
    : moved < 0 ? ['lost', `▼${-moved}`, `${T('down')} ${-moved}`]
    : ['', '–', T('same position')];
  return h('span', { class: `mv ${look}`, title: words, 'aria-label': words }, sign);
}

/** `full`: the board may go on below its last row. */
export function rivals(rows: readonly BoardRow[], own: number, full: boolean): HTMLElement {
  const inside = own >= 0 ? neighbours(rows, own) : playerAddress() ? outside(rows, full) : [
    h('p', null, T('Connect your wallet to see your position.')),
    deedButton('connect', null, 'CONNECT WALLET'),
  ];
  return h('section', { class: 'ui-panel rivals' }, h('h3', { class: 'ui-head' }, T('YOUR RIVALS')), inside);
}

const outside = (rows: readonly BoardRow[], full: boolean): Child => [
  h('p', null, T('You are not on the board yet.')),
  h(
    'p',
    null,
    full
      ? [T('The last place on the board has'), ' ', points(rows.at(-1)!.pontos)]
      : [T('Any point puts you on the board.'), ' ', h('b', null, `${T('1st place')} = +${championshipPoints(1)} ${T('PTS')}`)],
  ),
  raceNow(''),
];

function neighbours(rows: readonly BoardRow[], own: number): Child {
  const above = rows[own - 1];
  const below = rows[own + 1];
  const lacks = gapAbove(rows, own);
  const leads = below ? rows[own]!.pontos - below.pontos : 0;
  return h(
    'ul',
    null,
    above ? [line(above), h('li', { class: 'gap' }, lacks > 0
      ? ['▲ ', T('YOU NEED'), ' ', points(lacks), ` ${T('TO TIE WITH')} #${above.pos}`]
      : `${T('TIED ON POINTS')} · ${T('tiebreak: wins, then fewer races')}`)]
    : h('li', { class: 'leader' }, T('YOU LEAD THE CHAMPIONSHIP')),
    line(rows[own]!, 'eu'),
    below && [h('li', { class: 'gap down' }, leads > 0
      ? [`▼ #${below.pos} ${T('is')} `, points(leads), ` ${T('behind you')}`]
      : `▼ #${below.pos} ${T('is tied with you on points')}`), line(below)],
  );
}

const line = (row: BoardRow, look = ''): HTMLElement =>
  h('li', null, h('button', { class: look, 'data-ver': row.wallet }, h('b', { class: 'ui-num' }, `#${row.pos}`), h('span', { class: 'nome' }, named(row)), h('span', null, h('b', null, count(row.pontos)), ` ${T('PTS')}`)));

/** The bar that stays in sight while the board scrolls. */
export function mine(rows: readonly BoardRow[], own: number, mov: Movement | null): HTMLElement {
  const profile = heldProfile()?.nick ? heldProfile() : null;
  const row = rows[own];
  const lacks = row ? gapAbove(rows, own) : 0;
  const gap = own === 0 ? h('b', null, T('LEADER')) : lacks > 0 ? [points(lacks), ` ${T('to tie with')} #${rows[own - 1]?.pos}`] : h('b', null, T('TIED ON POINTS'));
  return h(
    'div',
    { class: 'mine' },
    face(profile ?? {}),
    h('div', null, h('p', { class: 'ui-label' }, T('YOUR POSITION')), profile && named(profile)),
    row
      ? [h('b', { class: 'ui-num' }, `#${row.pos}`), h('span', null, h('b', null, count(row.pontos)), ` ${T('PTS')}`), h('span', null, gap), seta(mov, row.wallet)]
      : h('span', { class: 'mv' }, T(playerAddress() ? 'Not ranked yet: win points in a race to enter the board.' : 'Connect your wallet to see your position.')),
    row && deedButton('find', 'alvo', 'FIND ME'),
    raceNow(),
  );
}
