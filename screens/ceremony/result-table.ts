// The results as a plain table. Nobody sees it: it is where other modules read the order of the race.
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import type { ResultScreenData } from '../results/face.ts';
import { clock, finishTime } from './pieces.ts';

const COLUMNS = ['DRIVER', 'TIME', 'BEST LAP', 'TAKEDOWNS', 'REKT', 'DRIFT'];

export const resultTable = ({ order }: ResultScreenData): HTMLElement =>
  h(
    'table',
    { id: 'res-table', hidden: true },
    h('thead', null, h('tr', null, ['#', ...COLUMNS.map(T)].map((label) => h('th', null, label)))),
    h(
      'tbody',
      null,
      order.map((row, i) => {
        const { me, name, color, best, take, wipe, drift } = row;
        const figures = [finishTime(row), clock(best), take || 0, wipe || 0, drift > 0 ? `${drift.toFixed(1)}s` : '—'];
        return h('tr', { class: me ? 'me' : '' }, h('td', null, i + 1), h('td', { style: { color } }, name), figures.map((figure) => h('td', null, figure)));
      }),
    ),
  );
