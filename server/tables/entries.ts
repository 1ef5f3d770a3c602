// The entries: asked for once for each seat, taken when the chain has made them final, given back when they come too late
// or twice. Whatever a page forgets, the payment is found by its memo.
import { address, createNoopSigner } from '@solana/kit';
import { stakeMeta, type TableCharge } from '../../protocol/tables.ts';
import { findRepeats, heightOf, settle } from '../chain/payment.ts';
import { owe } from '../chain/payout.ts';
import { ignoreRefusal, LOOK_FIRST, seek } from '../chain/seek.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { begin } from './begin.ts';
import { giveBack } from './ends.ts';
import { modeOf, seatAt, seatsOf, tableOf, type Seat } from './records.ts';

/** Blocks: a transaction lives for 150, and the player may need some time to sign it. */
const LIFE = 250;

const chargeOf = (game: Game, { id, amount }: Pick<Seat, 'id' | 'amount'>): TableCharge => {
  const { token, treasury } = chainOf(game);
  return { rawAmount: BigInt(amount!), memo: id, vault: treasury, mint: token.mint };
};

/** The same for a seat however often it is asked. */
export async function charge(game: Game, id: string, wallet: string): Promise<TableCharge> {
  const known = await seatAt(game.database.read, id, wallet);
  // The wallet may have paid without the page hearing of it.
  if (known.state && !known.signature) await finish(game, known).catch(ignoreRefusal);
  const lastHeight = Number(await heightOf(chainOf(game))) + LIFE;
  const seat = await game.database.atomic(async (query) => {
    const table = await tableOf(query, id);
    const { id: seatId, status } = await seatAt(query, id, wallet);
    if (status !== 'reservado') throw new Refusal('BAD_REQUEST', 'Your entry is paid.');
    if (table.status !== 'cobrando' || table.ends_at < Date.now()) throw new Refusal('BAD_REQUEST', 'This table takes no entries now.');
    const now = Date.now();
    const write = `update stake_seats set amount = $1, state = 'open', last_height = $2, made_at = $3, look_at = $4 where id = $5 returning *`;
    return (await query<Seat>(write, table.stake, lastHeight, now, now + LOOK_FIRST, seatId))[0]!;
  });
  return chargeOf(game, seat);
}

/** Resolves once the entry has come, whatever became of it. A page may ask long after its table is gone. */
export async function pay(game: Game, id: string, wallet: string, signature: string | null): Promise<void> {
  const find = 'select * from stake_seats where table_id = $1 and wallet = $2 and state is not null order by made_at desc';
  const [seat] = await game.database.read<Seat>(find, id, wallet);
  if (!seat) throw new Refusal('BAD_REQUEST', 'No entry was asked of you here.');
  if (!seat.signature) await finish(game, seat, signature);
}

/** Finds entries whose page never came back, and those that were paid twice. */
export const findEntries = seek<Seat>('stake_seats', (game, seat) => (seat.signature ? giveRepeatsBack(game, seat) : finish(game, seat)));

async function finish(game: Game, seat: Seat, signature: string | null = null): Promise<void> {
  const take = (query: Query, found: string): Promise<void> => arrive(game, query, seat.id, found);
  if (await settle(chainOf(game), game.database, paymentOf(game, seat), seat, signature, take)) return;
  const write = `update stake_seats set state = 'over' where id = $1 and state = 'open'`;
  await game.database.atomic((query) => query(write, seat.id));
  throw new Refusal('PAGAMENTO_RECUSADO', 'Your payment never reached the chain; nothing was paid.');
}

async function arrive({ setup }: Game, query: Query, id: string, signature: string): Promise<void> {
  const [seat] = await query<Seat>('update stake_seats set signature = $1 where id = $2 returning *', signature, id);
  const table = await tableOf(query, seat!.table_id);
  if (seat!.status !== 'reservado' || table.status !== 'cobrando') return giveBack(query, seat!);
  await query(`update stake_seats set status = 'pago' where id = $1`, id);
  const paid = (await seatsOf(query, table)).filter(({ status }) => status === 'pago').length;
  if (paid === modeOf(table).field) await begin(query, table, setup.laps);
}

/** A wallet that was asked again before the first payment was final has paid twice. */
async function giveRepeatsBack(game: Game, seat: Seat): Promise<void> {
  const chain = chainOf(game);
  // Read first: what isn't there at this height, and too old for it, will never come.
  const height = await heightOf(chain);
  await findRepeats(chain, game.database, paymentOf(game, seat), (query, signature) =>
    owe(query, `refund ${signature}`, seat.wallet, BigInt(seat.amount!)),
  );
  if (height <= seat.last_height) return;
  await game.database.atomic((query) => query(`update stake_seats set state = 'done' where id = $1`, seat.id));
}

function paymentOf(game: Game, seat: Seat) {
  const charged = chargeOf(game, seat);
  return {
    token: chainOf(game).token,
    from: createNoopSigner(address(seat.wallet)),
    to: address(charged.vault),
    amount: charged.rawAmount,
    memo: JSON.stringify(stakeMeta(charged)),
  };
}
