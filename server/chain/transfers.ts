// Payments to the treasury. Each is a row of some table before a wallet is asked for it: so it is found by its memo when the
// page forgets it, and given back when a wallet was asked twice.
import { address, createNoopSigner } from '@solana/kit';
import type { Payment } from '../../protocol/transactions.ts';
import type { Job } from '../answers.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import type { Currency } from './chain.ts';
import { findRepeats, hasCome, heightOf, needMemory, settle, type Asked } from './payment.ts';
import { owe } from './payout.ts';
import { ignoreRefusal, seek } from './seek.ts';

export interface Transfer extends Asked {
  id: string;
  wallet: string;
  /** `open` and `over` while it is looked for, then `done`. */
  state: 'open' | 'over' | 'done' | null;
  look_at: number;
  /** Once it has come. */
  signature: string | null;
}

/** Blocks: a transaction lives for 150, and the player may need some time to sign it. */
const LIFE = 250;

/** Beyond this block a transfer that is asked for now can't come any more. */
export const lastHeight = async (game: Game): Promise<number> => Number(await heightOf(chainOf(game))) + LIFE;

/** Milliseconds between the two looks after which a second payment isn't waited for any more. */
const LOOK_AGAIN = 60 * 60_000;

interface Charge {
  /** Base units. */
  amount: bigint;
  currency?: Currency;
  memo: string;
}

interface Kind<Row extends Transfer> {
  table: string;
  /** Selects the `amount` of each payment in game tokens that has come, and may still go back or become a prize. */
  held?: string;
  /** What the wallet was asked for. */
  chargeOf(game: Game, row: Row): Charge | Promise<Charge>;
  /** Runs once, with the payment's entry. */
  arrive(game: Game, query: Query, row: Row): Promise<void>;
  /** Runs when it has not come and never will. Without it, the row is `over`. */
  miss?(game: Game, row: Row): Promise<void>;
}

/** What players have paid in, and the treasury only keeps for them. */
export const HELD: string[] = [];

export function transfers<Row extends Transfer>({ table, held, chargeOf, arrive, miss }: Kind<Row>) {
  if (held) HELD.push(held);

  async function paymentOf(game: Game, row: Row): Promise<Payment & { currency: Currency }> {
    const { tokens, treasury } = chainOf(game);
    const { currency = 'MUZZO', ...charge } = await chargeOf(game, row);
    return { ...charge, currency, token: tokens[currency], from: createNoopSigner(address(row.wallet)), to: address(treasury) };
  }

  /** Resolves once it has come; refuses as long as nobody knows, and when it never will. */
  async function finish(game: Game, row: Row, signature: string | null = null): Promise<void> {
    const take = async (query: Query, found: string): Promise<void> => {
      const [taken] = await query<Row>(`update ${table} set signature = $1, state = 'open' where id = $2 returning *`, found, row.id);
      await arrive(game, query, taken!);
    };
    const came = await settle(chainOf(game), game.database, await paymentOf(game, row), row, signature, take).catch(async (error: Refusal) => {
      // Another one may follow it, as long as the chain takes any.
      if (error.code !== 'PAGAMENTO_RECUSADO' || (await heightOf(chainOf(game))) <= row.last_height) throw error;
      return false;
    });
    if (came) return;
    if (miss) await miss(game, row);
    else await game.database.atomic((query) => query(`update ${table} set state = 'over' where id = $1 and state = 'open'`, row.id));
    throw new Refusal('PAGAMENTO_RECUSADO', 'Your payment never reached the chain; nothing was paid.');
  }

  async function giveRepeatsBack(game: Game, row: Row): Promise<void> {
    // Read first: what isn't there at this height, and too old for it, will never come.
    const height = await heightOf(chainOf(game));
    const payment = await paymentOf(game, row);
    await findRepeats(chainOf(game), game.database, payment, row, (query, signature) =>
      owe(query, `refund ${signature}`, row.wallet, payment.amount, payment.currency),
    );
    if (height <= row.last_height) return;
    await needMemory(chainOf(game).rpc, row.made_at);
    // One node of an endpoint may have lost what another one knows: nothing is written off at the first look.
    const next = `update ${table} set state = case when state = 'open' then 'over' else 'done' end, look_at = $1 where id = $2`;
    await game.database.atomic((query) => query(next, Date.now() + LOOK_AGAIN, row.id));
  }

  /** Whether it may have been on its way in that slot: also when nobody knows. */
  const mayCome = async (game: Game, row: Row, slot = 0n): Promise<boolean> =>
    hasCome(chainOf(game), await paymentOf(game, row), row, slot).catch((error: Error) => (ignoreRefusal(error), true));

  const settleRow = (game: Game, row: Row): Promise<void> => (row.signature ? giveRepeatsBack(game, row) : finish(game, row));
  const find: Job = seek(table, settleRow, 'signature is not null');
  return { finish, find, mayCome };
}
