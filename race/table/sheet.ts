// The results of a table's race, as the server judged it.
import { DRIVERS } from '../../content/drivers.ts';
import type { TableResult, TableStanding } from '../../protocol/table-race.ts';
import { fmtTime } from '../../ui/format.ts';
import { h } from '../../ui/h.ts';
import { T } from '../../ui/translate.ts';
import { fmtRaw } from '../../wallet/amounts.ts';
import type { Racer } from '../identity.ts';
import type { ResultSheet } from '../results/result.ts';
import type { TableRace } from './table-race.ts';

export interface TableFigures {
  resultado: TableResult;
  /** Null for a player who comes back when all is over. */
  mesa: TableRace | null;
  /** The player's driver, for rows that name no seat. */
  driver: string;
  /** Where it was, or empty. */
  place: string;
}

const WON = '#39FF88';
const LOST = '#FF3B4E';

export function tableSheet(figures: TableFigures): ResultSheet {
  const { resultado, mesa, place } = figures;
  const { classificacao: rows, boloRaw, taxaRaw } = resultado;
  const own = ownRow(figures);
  const first = rows[0];
  const won = own?.posicao === 1;
  const names = namesOf(figures);
  const color = ({ piloto }: TableStanding): string => driverOf(piloto)?.color ?? '';
  return {
    title: T(won ? 'WINNER' : 'REKT'),
    color: won ? WON : LOST,
    prize: own?.premioRaw ? `+${fmtRaw(own.premioRaw)} $MUZZO` : '',
    winner: racerOf(figures, first),
    winnerColor: first ? color(first) : '',
    line: [first && !won && [h('b', { class: 'ui-tint' }, names[0]!.toUpperCase()), ` ${T('TOOK IT')}${place && ' · '}`], place],
    columns: ['#', T('DRIVER'), T('TIME'), '$MUZZO'],
    rows: rows.map((row, index) => ({
      place: row.posicao,
      me: row === own,
      name: names[index]!,
      color: color(row),
      photo: mesa?.perfis[row.slot ?? -1]?.foto ?? '',
      figures: [timeOf(row), row.premioRaw ? fmtRaw(row.premioRaw) : '—'],
    })),
    podium: rows.slice(0, 3).map((row, index) => ({
      car: racerOf(figures, row),
      me: row === own,
      name: names[index]!,
      color: color(row),
      time: timeOf(row),
      prize: row.premioRaw ? fmtRaw(row.premioRaw) : '',
    })),
    pay: [],
    championship: [],
    note: `${T('Pot')} ${fmtRaw(boloRaw)} · ${T('fee')} ${fmtRaw(taxaRaw)} · ${T('prizes are recorded and paid by the treasury signer.')}`,
  };
}

/** By seat: another player may race the same driver. */
export function ownRow({ resultado, mesa, driver }: TableFigures): TableStanding | undefined {
  return resultado.classificacao.findLast(({ slot, piloto }) => (mesa && slot !== undefined ? slot === mesa.slot : piloto === driver));
}

const driverOf = (id: string) => DRIVERS.find((driver) => driver.id === id);

/** Nicknames, else drivers; those without a nickname who race the same driver are numbered. */
function namesOf({ resultado, mesa }: TableFigures): string[] {
  const rows = resultado.classificacao;
  const seen: Record<string, number> = {};
  return rows.map(({ slot, piloto }) => {
    const nick = mesa?.perfis[slot ?? -1]?.nick;
    if (nick) return nick;
    const name = driverOf(piloto)?.name ?? piloto;
    const number = (seen[piloto] = (seen[piloto] ?? 0) + 1);
    return rows.filter((row) => row.piloto === piloto).length > 1 ? `${name} ${number}` : name;
  });
}

/** What the share card calls the winner. */
export const winnerName = (figures: TableFigures): string => namesOf(figures)[0]?.toUpperCase() ?? '';

function racerOf({ mesa, driver }: TableFigures, row: TableStanding | undefined): Racer {
  const { slot, piloto } = row ?? {};
  const id = piloto ?? driver;
  return mesa?.heroes[slot ?? -1] ?? { id, driver: driverOf(id) ?? DRIVERS[0]! };
}

function timeOf({ tempoMs, abandonou }: TableStanding): string {
  if (tempoMs) return fmtTime(tempoMs / 1000);
  return abandonou ? T('quit') : 'DNF';
}
