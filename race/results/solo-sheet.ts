// The results of a race against the computer, in words.
import { fmtTime } from '../../ui/format.ts';
import { h, type Child } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { fmt } from '../../wallet/amounts.ts';
import type { ResultLine, ResultSheet } from './result.ts';
import type { ChampionshipRow, ResultRow, SoloFigures } from './solo-figures.ts';

const COLUMNS = ['#', 'DRIVER', 'TIME', 'BEST LAP', 'TAKEDOWNS', 'REKT'];

export function soloSheet(figures: SoloFigures, note: Child): ResultSheet {
  const { place, premio, order, pay, rpDepois, camp, pista, sub } = figures;
  const winner = order[0]!;
  const [title, color] = place === 1 ? ['WINNER', '#39FF88'] : place <= 3 ? ['PODIUM', '#FFC53D'] : ['REKT', '#FF3B4E'];
  return {
    title: T(title),
    color,
    prize: premio && `+${premio} $MUZZO`,
    winner: winner.car,
    winnerColor: winner.color,
    line: [place > 1 && [h('b', { class: 'ui-tint' }, winner.name), ` ${T('TOOK IT')} · `], `${pista} · ${sub}`],
    columns: COLUMNS.map(T),
    rows: order.map(tableRow),
    pay: [
      ...pay.rows.map(([label, points]): [string, string, string] =>
        points > 0 ? [label(), `+${fmt(points)} pts`, 'plus'] : [label(), '—', 'nil'],
      ),
      [T('STAGE BONUS'), `x${pay.mult.toFixed(2)}`],
      [T('RANK POINTS'), `+${fmt(pay.total)} pts`, 'tot'],
      [T('TOTAL RANK'), `${fmt(rpDepois)} pts`],
    ],
    championship: camp.map(championshipRow),
    note,
  };
}

const tableRow = ({ me, name, color, foto, finished, time, best, take, wipe }: ResultRow, index: number): ResultLine => ({
  place: index + 1,
  me,
  name,
  color,
  photo: foto,
  figures: [finished ? fmtTime(time) : 'DNF', best ? fmtTime(best) : '—', take, wipe],
});

const championshipRow = ({ me, name, color, pts, car }: ChampionshipRow, index: number): ResultLine => ({
  place: index + 1,
  me,
  name,
  color,
  photo: (me && 'fotoUrl' in car && car.fotoUrl) || '',
  figures: [`${pts} pts`],
});
