// The two championships: of races for tokens, and of ranked races. Points and places are the server's.
import { championshipPoints, LEAST_FIELD } from '../../content/points.ts';
import { readArcadeBoard, readGlobalBoard, type BoardRow } from '../../protocol/boards.ts';
import { count, short } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { counted, T } from '../../ui/translate.ts';
import { wholeTokens } from '../../wallet/amounts.ts';
import { playerAddress } from '../../wallet/connection.ts';
import { ask } from '../../wallet/server.ts';
import { ico } from './icons.ts';
import { movimentos, type Movement } from './movement.ts';
import { bones, boardHead, crown, face, fact, named, panel, raceNow, ranks, walletLine } from './pieces.ts';
import { podium } from './podium.ts';
import { gapAbove, mine, rivals, seta } from './rivals.ts';

const BOARDS = {
  global: { call: readGlobalBoard, title: 'GLOBAL CHAMPIONSHIP', sub: '$MUZZO races', prize: 1_000_000, empty: 'Races of four or more give points. Be the first on the board.' },
  arcade: { call: readArcadeBoard, title: 'ARCADE CHAMPIONSHIP', sub: 'Ranked practice races', prize: 100_000, empty: 'No ranked practice races yet. Be the first on the board.' },
};
export type Championship = keyof typeof BOARDS;

/** Rows that are asked for; with as many there may be more. */
const MOST = 50;
const PRIZES = 3;

interface Cache {
  board: { linhas: BoardRow[]; premios: readonly number[]; mov: Movement | null } | null;
  failed: boolean;
  /** When the last answer came, or failed to; 0 before any. */
  at: number;
  /** The player has asked for news. */
  refreshing: boolean;
}

const none = (): Cache => ({ board: null, failed: false, at: 0, refreshing: false });
const rk: Record<Championship, Cache> = { global: none(), arcade: none() };

/** Rows that are on show stay when a later answer fails to come. */
export async function load(id: Championship): Promise<void> {
  const { call, prize } = BOARDS[id];
  const cache = rk[id];
  try {
    const { linhas, premios } = await ask(call, { n: MOST });
    cache.board = { linhas, premios: premios ?? Array<number>(PRIZES).fill(prize), mov: movimentos(id, linhas) };
    cache.failed = false;
    cache.at = Date.now();
  } catch {
    if (!cache.board?.linhas.length) Object.assign(cache, { board: null, failed: true, at: Date.now() });
  }
  cache.refreshing = false;
}

/** Before a load that the player has asked for. */
export function refresh(id: Championship): void {
  rk[id].failed = false;
  rk[id].refreshing = true;
}

export function paint(id: Championship): Child {
  const { board, failed } = rk[id];
  return h('div', { class: 'board' }, head(id), failed ? broken() : !board ? loading(id) : board.linhas.length === 0 ? empty(id) : full(board));
}

function head(id: Championship): HTMLElement {
  const { title, sub } = BOARDS[id];
  const { board, at, refreshing } = rk[id];
  const drivers = board ? `${count(board.linhas.length)}${board.linhas.length >= MOST ? '+' : ''}` : '—';
  const pool = prizesOf(id).reduce((sum, prize) => sum + prize, 0);
  const time = at ? new Date(at).toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' }) : '—';
  const points = ['1st', '2nd', '3rd'].map((place, index) => [' · ', T(place), ' ', h('b', null, `+${championshipPoints(index + 1)}`)]);
  return boardHead({
    icon: 'trofeu',
    kicker: 'COMPETITIVE RANKING',
    live: 'SEASON LIVE',
    title,
    sub: [T(sub), id === 'global' && ` · ${T('GRID')} ${LEAST_FIELD}+`, points, ' ', T('PTS')],
    facts: [
      fact({ icon: 'pessoas', label: 'DRIVERS', value: drivers }),
      fact({ icon: 'trofeu', label: 'ANNOUNCED PRIZES', value: [short(pool), ' ', h('small', null, '$MUZZO')], gold: true }),
      h('button', { class: 'fact ui-reach', title: T('Refresh'), 'data-do': 'refresh', 'aria-busy': String(refreshing) }, ico('atualiza'), h('span', null, T('Updated')), h('b', null, time)),
    ],
  });
}

const prizesOf = (id: Championship): readonly number[] => rk[id].board?.premios ?? Array<number>(PRIZES).fill(BOARDS[id].prize);
const onBlock = (prizes: readonly number[]) => (index: number): string => `${short(prizes[index])} $MUZZO`;

const loading = (id: Championship): Child => [podium([], { carrega: true, pr: onBlock(prizesOf(id)) }), bones(4)];

const broken = (): HTMLElement =>
  panel('info', 'Could not load the ranking right now.', 'Check your connection and try again.', h('button', { class: 'ui-btn', 'data-do': 'refresh' }, ico('atualiza'), T('TRY AGAIN')), 'erro');

const empty = (id: Championship): Child => [
  podium([], { pr: onBlock(prizesOf(id)) }),
  h('div', { class: 'beside' }, panel('bandeira', 'THE BATTLE HAS NOT STARTED', BOARDS[id].empty, raceNow())),
];

function full({ linhas, premios, mov }: NonNullable<Cache['board']>): Child {
  const own = linhas.findIndex(({ wallet }) => wallet === playerAddress());
  const pts = ({ pontos, vitorias }: BoardRow): Child => [h('b', null, count(pontos)), ` ${T('PTS')}`, h('i', null, ' · ', counted(vitorias, '1 WIN', '{0} WINS'))];
  return [
    podium(linhas, { pts, pr: onBlock(premios) }),
    h('div', { class: 'beside' }, rivals(linhas, own, linhas.length >= MOST), prizes(premios)),
    table(linhas, own, mov),
    mov && h('p', { class: 'key' }, `▲▼ = ${T('change since your previous visit')} (${moment(mov.desde)})`),
    mine(linhas, own, mov),
  ];
}

const moment = (time: number): string =>
  new Date(time).toLocaleString([], { day: '2-digit', month: '2-digit', hour: '2-digit', minute: '2-digit' });

const prizes = (premios: readonly number[]): HTMLElement =>
  h(
    'section',
    { class: 'ui-panel prizes' },
    h('h3', { class: 'ui-head' }, T('ANNOUNCED PRIZES')),
    h('ol', null, ['1st place', '2nd place', '3rd place'].map((place, index) =>
      h('li', { class: `m${index + 1}` }, h('i', null, index + 1), T(place), h('span', null, h('b', null, count(premios[index])), ' $MUZZO')),
    )),
    h('p', null, T('Values announced by the server for the season top 3. Payout follows the season rules.')),
  );

function table(rows: readonly BoardRow[], own: number, mov: Movement | null): HTMLElement {
  const row = (line: BoardRow, index: number): Child => {
    const { pos, wallet, pontos, vitorias, corridas, premioRaw } = line;
    const me = index === own;
    const gap = gapAbove(rows, index);
    return [
      h(
        'div',
        { class: `tr m${pos} ${me ? 'eu' : ''}`, role: 'row', tabindex: 0, 'data-ver': wallet, style: { '--i': Math.min(index, 14) } },
        h('b', { class: 'ui-num' }, pos),
        seta(mov, wallet),
        h(
          'span',
          { class: 'who' },
          face(line),
          h('span', null, crown(pos), named(line), me && [' ', h('em', { class: 'ra-you' }, T('YOU'))], h('small', null, walletLine(wallet))),
        ),
        h('b', { class: 'ui-num' }, count(pontos)),
        h('span', null, index === 0 ? h('em', null, T('LEADER')) : gap === 0 ? '=' : `−${count(gap)}`),
        h('span', null, count(vitorias)),
        h('span', null, count(corridas)),
        h('span', { class: 'won' }, wholeTokens(premioRaw)),
      ),
      pos === PRIZES && rows.length > PRIZES && h('p', { class: 'cut', role: 'presentation' }, T('PRIZE LINE')),
    ];
  };
  return ranks('', ['#', mov ? '±' : '', 'PILOT', 'PTS', 'GAP', 'WINS', 'RACES', '$MUZZO WON'], rows.map(row));
}
