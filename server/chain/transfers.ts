// Payments of the game token to the treasury. Each is a row of some table before a wallet is asked for it: so it is found by
// its memo when the page forgets it, and given back when a wallet was asked twice.
import { address, createNoopSigner } from '@solana/kit';
import type { Job } from '../answers.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { findRepeats, heightOf, settle, type Asked } from './payment.ts';
import { owe } from './payout.ts';
import { seek } from './seek.ts';

export interface Transfer extends Asked {
  id: string;
  wallet: string;
  /** Base units; null before it was asked for. */
  amount: string | null;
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

interface Kind<Row extends Transfer> {
  table: string;
  memoOf(game: Game, row: Row): string;
  /** Runs once, with the payment's entry. */
  arrive(game: Game, query: Query, row: Row): Promise<void>;
}

export function transfers<Row extends Transfer>({ table, memoOf, arrive }: Kind<Row>) {
  const paymentOf = (game: Game, row: Row) => {
    const { token, treasury } = chainOf(game);
    const from = createNoopSigner(address(row.wallet));
    return { token, from, to: address(treasury), amount: BigInt(row.amount!), memo: memoOf(game, row) };
  };

  /** Resolves once it has come; refuses as long as nobody knows, and when it never will. */
  async function finish(game: Game, row: Row, signature: string | null = null): Promise<void> {
    const take = async (query: Query, found: string): Promise<void> => {
      const [taken] = await query<Row>(`update ${table} set signature = $1 where id = $2 returning *`, found, row.id);
      await arrive(game, query, taken!);
    };
    if (await settle(chainOf(game), game.database, paymentOf(game, row), row, signature, take)) return;
    await game.database.atomic((query) => query(`update ${table} set state = 'over' where id = $1 and state = 'open'`, row.id));
    throw new Refusal('PAGAMENTO_RECUSADO', 'Your payment never reached the chain; nothing was paid.');
  }

  async function giveRepeatsBack(game: Game, row: Row): Promise<void> {
    // Read first: what isn't there at this height, and too old for it, will never come.
    const height = await heightOf(chainOf(game));
    await findRepeats(chainOf(game), game.database, paymentOf(game, row), (query, signature) =>
      owe(query, `refund ${signature}`, row.wallet, BigInt(row.amount!)),
    );
    if (height <= row.last_height) return;
    await game.database.atomic((query) => query(`update ${table} set state = 'done' where id = $1`, row.id));
  }

  const find: Job = seek<Row>(table, (game, row) => (row.signature ? giveRepeatsBack(game, row) : finish(game, row)));
  return { finish, find };
}
