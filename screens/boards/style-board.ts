// The week's champion of style: drift, records, takedowns and survival. It looks the same to everybody.
import { readStyleBoard } from '../../protocol/boards.ts';
import type { Reply } from '../../protocol/call.ts';
import { count, short, timeLeft } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { counted, T } from '../../ui/translate.ts';
import { ask } from '../../wallet/server.ts';
import { bones, boardHead, crown, face, fact, named, raceNow, ranks } from './pieces.ts';
import { podium } from './podium.ts';

type Board = Partial<Reply<typeof readStyleBoard>>;
type Standing = NonNullable<Board['geral']>[number];
type Row = NonNullable<Board['drift']>[number];

const PRIZE = 300_000;
const POINTS = [10, 7, 5, 3, 2, 1];
/** Rows of a category. */
const SHOWN = 5;

const seconds = (value: number): string => `${Math.round(value * 10) / 10}s`;

interface Category {
  key: 'drift' | 'volta' | 'destruidor' | 'imortal';
  title: string;
  sub: string;
  color: string;
  value(value: number): string;
}

const CATEGORIES: readonly Category[] = [
  { key: 'drift', title: 'DRIFT KING', sub: 'seconds of drift', color: 'var(--data)', value: seconds },
  { key: 'volta', title: 'FASTEST LAP', sub: 'track records', color: 'var(--you)', value: (value) => counted(value, '1 record', '{0} records') },
  { key: 'destruidor', title: 'DESTROYER', sub: 'rivals taken down', color: 'var(--harm-text)', value: (value) => counted(value, '1 takedown', '{0} takedowns') },
  { key: 'imortal', title: 'IMMORTAL', sub: 'races without REKT', color: 'var(--go)', value: (value) => counted(value, '1 race', '{0} races in a row') },
];

let estilo: Board | null = null;

/** A week that cannot be had looks like one that has yet to begin. */
export async function load(): Promise<void> {
  estilo = await ask(readStyleBoard, { limite: 10 }).catch(() => ({}));
}

export function paint(): Child {
  const premio = estilo?.premio || PRIZE;
  const rows = estilo?.geral ?? [];
  const fecha = estilo?.fecha && new Date(estilo.fecha).getTime();
  const pr = (index: number): string => [`${short(premio)} $MUZZO`, T('2nd place'), T('3rd place')][index]!;
  const head = boardHead({
    icon: 'trofeu',
    kicker: 'STYLE RANKING',
    live: 'WEEKLY',
    title: 'WEEKLY STYLE CHAMPION',
    sub: h('span', null, T('Drift, records, takedowns and survival. Every race re-simulated by the server.')),
    facts: [
      fact({ icon: 'trofeu', label: 'CHAMPION PRIZE', value: [short(premio), ' ', h('small', null, '$MUZZO')], gold: true }),
      fact({ icon: 'relogio', label: 'CLOSES IN', value: fecha ? timeLeft(fecha) : '—' }),
      fact({ icon: 'pessoas', label: 'DRIVERS', value: estilo ? count(rows.length) : '—' }),
    ],
  });
  if (!estilo) return h('div', { class: 'board' }, head, podium([], { carrega: true, pr }), bones());
  return h(
    'div',
    { class: 'board' },
    head,
    podium(rows, { pr, pts: ({ pontos }) => [h('b', null, count(pontos)), ` ${T('PTS')}`] }),
    h('div', { class: 'beside' }, scoring(estilo.pontos ?? POINTS, rows.length === 0)),
    h('div', { class: 'cats' }, CATEGORIES.map((category) => card(category, estilo?.[category.key] ?? []))),
    rows.length > 0 && table(rows),
  );
}

const scoring = (points: readonly number[], empty: boolean): HTMLElement =>
  h(
    'section',
    { class: 'ui-panel how' },
    h('h3', { class: 'ui-head' }, T('HOW IT SCORES')),
    h('ol', { class: 'pts' }, points.map((worth, index) => h('li', null, h('small', null, `${index + 1}º`), h('b', { class: 'ui-num' }, worth)))),
    h('p', null, T('Points per placing in each of the four categories. Highest total wins the prize.')),
    empty && h('p', { class: 'gold' }, T('No verified races this week yet. Be the first on the board.')),
    raceNow(),
  );

function card({ title, sub, color, value }: Category, rows: readonly Row[]): HTMLElement {
  const [leader, ...others] = rows.slice(0, SHOWN);
  const top = Math.max(1, leader?.valor ?? 0);
  const bar = ({ valor }: Row): string => `${Math.max(6, Math.round((valor / top) * 100))}%`;
  return h(
    'section',
    { class: 'ui-panel cat', style: { '--c': color } },
    h('h3', null, T(title)),
    h('p', { class: 'ui-label' }, T(sub)),
    leader
      ? h('div', { class: 'lead' }, face(leader), h('div', null, h('small', null, T('LEADER')), named(leader)), h('b', { class: 'ui-num' }, value(leader.valor)))
      : h('div', { class: 'lead vacant' }, h('b', null, T('OPEN SPOT')), h('span', null, T('waiting for a challenger'))),
    others.length > 0
      ? h('ol', null, others.map((row) => h('li', null, h('i', null, row.pos), h('span', { class: 'nome' }, named(row)), h('b', null, value(row.valor)), h('s', { style: { width: bar(row) } }))))
      : h('p', null, T('Climb here: race and the server counts it.')),
  );
}

function table(rows: readonly Standing[]): HTMLElement {
  const row = (line: Standing): HTMLElement =>
    h(
      'div',
      { class: `tr m${line.pos}`, role: 'row', tabindex: line.wallet ? 0 : null, 'data-ver': line.wallet || null },
      h('b', { class: 'ui-num' }, line.pos),
      h('span', { class: 'who' }, face(line), h('span', null, crown(line.pos), named(line))),
      h('span', null, seconds(line.drift_s)),
      [line.takedowns, line.sequencia, line.recordes].map((figure) => h('span', null, count(figure))),
      h('b', { class: 'ui-num' }, count(line.pontos)),
    );
  return ranks('seven', ['#', 'PILOT', 'DRIFT', 'TAKEDOWNS', 'STREAK', 'RECORDS', 'PTS'], rows.map(row));
}
