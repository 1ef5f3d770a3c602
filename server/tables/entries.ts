// The entries: asked for once for each seat, taken when the chain has made them final, given back when they come too late.
import { stakeMeta, type TableCharge } from '../../protocol/tables.ts';
import { ignoreRefusal, LOOK_FIRST, needEarnest } from '../chain/seek.ts';
import { lastHeight, transfers } from '../chain/transfers.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { begin } from './begin.ts';
import { giveBack } from './ends.ts';
import { modeOf, seatAt, seatsOf, tableOf, type Seat } from './records.ts';
import { needRules } from './rules.ts';

const entries = transfers<Seat>({
  table: 'stake_seats',
  held: `select amount from stake_seats s join stake_tables t on t.id = table_id
    where s.status in ('pago', 'abandonou') and t.status in ('cobrando', 'correndo')`,
  chargeOf(game, seat) {
    const charged = tellCharge(game, seat);
    return { amount: charged.rawAmount, memo: JSON.stringify(stakeMeta(charged)) };
  },
  arrive,
});
/** Finds those whose page never came back. */
export const findEntries = entries.find;

/** Nobody pays for a seat before they are asked to. */
export const mayCome = async (game: Game, seat: Seat, slot?: bigint): Promise<boolean> => seat.state !== null && entries.mayCome(game, seat, slot);

function tellCharge(game: Game, { id, amount }: Seat): TableCharge {
  const { token, treasury } = chainOf(game);
  return { rawAmount: BigInt(amount!), memo: id, vault: treasury, mint: token.mint };
}

/** The same for a seat however often it is asked. */
export async function charge(game: Game, id: string, wallet: string): Promise<TableCharge> {
  const known = await seatAt(game.database.read, id, wallet);
  // The wallet may have paid without the page hearing of it.
  if (known.state && !known.signature) await entries.finish(game, known).catch(ignoreRefusal);
  const height = await lastHeight(game);
  const seat = await game.database.atomic(async (query) => {
    const table = await tableOf(query, id);
    const { id: seatId, status } = await seatAt(query, id, wallet);
    if (status !== 'reservado') throw new Refusal('BAD_REQUEST', 'Your entry is paid.');
    if (table.status !== 'cobrando' || table.ends_at < Date.now()) throw new Refusal('BAD_REQUEST', 'This table takes no entries now.');
    needRules(table.rules);
    await needEarnest(query, 'stake_seats', wallet, 'signature is not null');
    const now = Date.now();
    const write = `update stake_seats set amount = $1, state = 'open', last_height = $2, made_at = $3, look_at = $4 where id = $5 returning *`;
    return (await query<Seat>(write, table.stake, height, now, now + LOOK_FIRST, seatId))[0]!;
  });
  return tellCharge(game, seat);
}

/** Resolves once the entry has come, whatever became of it. A page may ask long after its table is gone. */
export async function pay(game: Game, id: string, wallet: string, signature: string | null): Promise<void> {
  const find = 'select * from stake_seats where table_id = $1 and wallet = $2 and state is not null order by made_at desc';
  const [seat] = await game.database.read<Seat>(find, id, wallet);
  if (!seat) throw new Refusal('BAD_REQUEST', 'You have no entry to pay here.');
  if (!seat.signature) await entries.finish(game, seat, signature);
}

async function arrive({ setup }: Game, query: Query, seat: Seat): Promise<void> {
  const table = await tableOf(query, seat.table_id);
  // The race is over that it was for: only a backup that was restored didn't know it.
  if (seat.status === 'reservado' && table.status === 'encerrada') return;
  if (seat.status !== 'reservado' || table.status !== 'cobrando') return giveBack(query, seat);
  await query(`update stake_seats set status = 'pago' where id = $1`, seat.id);
  const paid = (await seatsOf(query, table)).filter(({ status }) => status === 'pago').length;
  if (paid === modeOf(table).field) await begin(query, table, setup.laps);
}
