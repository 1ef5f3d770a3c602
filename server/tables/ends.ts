// How a table's money leaves it: into prizes and the fee, or back. Every entry goes one of these ways, once.
import { RAKE_PCT } from '../../content/modes.ts';
import type { SentByServer } from '../../protocol/table-race.ts';
import { enterTokenRace } from '../boards/token-race.ts';
import { owe } from '../chain/payout.ts';
import type { Query } from '../database.ts';
import { forgetChat } from './chat.ts';
import { modeOf, seatsOf, type Seat, type Table } from './records.ts';
import type { Standing } from './room.ts';

/** Every entry that has come goes back; one that comes later is sent back when it does. */
export async function cancel(query: Query, table: Pick<Table, 'id'>): Promise<void> {
  await query(`update stake_tables set status = 'cancelada' where id = $1`, table.id);
  for (const seat of await seatsOf(query, table)) if (seat.status !== 'reservado') await giveBack(query, seat);
  await forgetChat(query, table.id);
}

export async function giveBack(query: Query, { id, wallet, amount }: Seat): Promise<void> {
  await owe(query, `refund ${id}`, wallet, BigInt(amount!));
}

type Result = Extract<SentByServer, { t: 'fim' }>['resultado'];

/** Pays the race's winners. Null when nobody crossed the line: then everybody gets the entry back. */
export async function payOut(query: Query, table: Table, standings: Standing[], robots: ReadonlySet<string>): Promise<Result> {
  const seats = await seatsOf(query, table);
  const { pot, fee, prizes } = sharesOf(table, standings);
  if (!prizes.length) {
    await cancel(query, table);
    return null;
  }
  for (const { slot, place, timeMs } of standings) {
    const { id, wallet } = seats[slot]!;
    const won = prizes[place - 1] ?? 0n;
    if (won) await owe(query, `prize ${id}`, wallet, won);
    // Robots stand on no board.
    if (timeMs !== null && !robots.has(wallet)) await enterTokenRace(query, wallet, { place, field: seats.length, won });
  }
  const result = {
    classificacao: standings.map(({ slot, place, timeMs, left }) => ({
      slot, piloto: seats[slot]!.driver, posicao: place, tempoMs: timeMs, abandonou: left, premioRaw: String(prizes[place - 1] ?? 0n),
    })),
    boloRaw: String(pot),
    taxaRaw: String(fee),
  };
  await query(`update stake_tables set status = 'encerrada', result = $1 where id = $2`, JSON.stringify(result), table.id);
  await forgetChat(query, table.id);
  return result;
}

/** Of a pot, in base units. */
export const feeOf = (pot: bigint): bigint => (pot * BigInt(RAKE_PCT) + 50n) / 100n;

/**
 * Pot, fee and prizes by place, which add up to the unit. Only who crosses the line wins anything: where fewer do than the
 * mode pays places, they share all of it.
 */
export function sharesOf(table: Pick<Table, 'mode' | 'stake'>, standings: Standing[]) {
  const { field, payout } = modeOf(table);
  const pot = BigInt(table.stake!) * BigInt(field);
  const fee = feeOf(pot);
  const home = standings.filter(({ timeMs }) => timeMs !== null).length;
  const shares = (payout ?? [1]).slice(0, home).map((share) => BigInt(Math.round(share * 1000)));
  const all = shares.reduce((sum, share) => sum + share, 0n);
  const prizes = shares.map((share) => ((pot - fee) * share) / all);
  const rest = pot - fee - prizes.reduce((sum, prize) => sum + prize, 0n);
  return { pot, fee, prizes: prizes.map((prize, index) => (index ? prize : prize + rest)) };
}
