// Draws a table's race, in the transaction that confirms its last entry: from then on nobody can change it.
import { randomInt } from 'node:crypto';
import { content } from '../../content/content.ts';
import { normaliseHeader } from '../../sim/header.ts';
import { garageOf } from '../burns/garage.ts';
import type { Query } from '../database.ts';
import { modeOf, seatsOf, type Table } from './records.ts';

export async function begin(query: Query, table: Table, laps: number | undefined): Promise<void> {
  const seats = await seatsOf(query, table);
  const track = content.TRACKS[randomInt(content.TRACKS.length)]!;
  const upgradesPorVaga = [];
  for (const { wallet, driver } of seats) upgradesPorVaga.push((await garageOf(query, wallet))[driver] ?? {});
  const header = normaliseHeader({
    track: track.id,
    seed: randomInt(2 ** 32),
    humans: seats.map(({ driver }) => driver),
    field: modeOf(table).field,
    laps: laps ?? track.laps,
    upgradesPorVaga,
  });
  const write = `update stake_tables set status = 'correndo', header = $1, alive_at = $2 where id = $3`;
  await query(write, JSON.stringify(header), Date.now(), table.id);
}
