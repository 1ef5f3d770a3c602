// The one road of a burn: quote, burn, confirm. An order is written down before the wallet is asked, and its id is the
// burn's memo. So whatever breaks in between, the burn is found and delivered, with the page's help or without.
import { randomUUID } from 'node:crypto';
import { address, createNoopSigner } from '@solana/kit';
import { heightOf, notYet, settle } from '../chain/payment.ts';
import { needPrice, purseOf } from '../chain/purse.ts';
import { forget, ignoreRefusal, LOOK_FIRST, needEarnest, NEVER, seek } from '../chain/seek.ts';
import type { Query } from '../database.ts';
import { chainOf, type Game } from '../game.ts';
import { Refusal } from '../refusal.ts';
import { upgrade } from './garage.ts';
import type { Kind } from './kind.ts';
import { nick } from './nick.ts';
import { vehicle } from './vehicles.ts';

/** What can be had for a burn. */
const KINDS = { upgrade, vehicle, nick };
export type Kinds = typeof KINDS;
type DetailsOf<Name extends keyof Kinds> = Parameters<Kinds[Name]['price']>[2];

/** `state`: `open` may still arrive, and no new quote is given before; `over` isn't waited for any more; `done`. */
export const ORDERS = [
  `create table if not exists burns ( -- new columns: changes.ts
    id text primary key,
    wallet text not null,
    kind text not null,
    details text not null,
    amount text not null,
    asked text,
    state text not null,
    last_height bigint not null,
    made_at bigint not null,
    look_at bigint not null
  )`,
  'create index if not exists burns_of_wallet on burns (wallet, state)',
  'create index if not exists burns_to_look_for on burns (state, look_at)',
];

interface Order {
  id: string;
  wallet: string;
  kind: keyof Kinds;
  details: string;
  amount: string;
  asked: string | null;
  state: 'open' | 'over' | 'done';
  /** Once the chain is beyond this block, a burn that isn't there can't come any more. */
  last_height: number;
  made_at: number;
  look_at: number;
}

/** Blocks: a transaction lives for 150, and the page may need some time before it makes it. */
const LIFE = 250;

interface Asking {
  pedido?: string | undefined;
  recusada?: string | undefined;
}

export async function quote<Name extends keyof Kinds>(
  game: Game,
  wallet: string,
  kind: Name,
  details: DetailsOf<Name>,
  { pedido, recusada }: Asking,
): Promise<{ rawAmount: string; memo: string; mint: string; queimaId: string }> {
  const { token } = chainOf(game);
  const give = ({ id, amount }: Pick<Order, 'id' | 'amount'>) => ({ rawAmount: amount, memo: id, mint: token.mint, queimaId: id });

  const [last] = await openOrders(game.database.read, wallet);
  if (last && last.asked !== pedido && last.id !== recusada) await finish(game, last).catch(ignoreRefusal);
  const [height, purse] = await Promise.all([heightOf(chainOf(game)), purseOf(chainOf(game), wallet)]);
  const lastHeight = Number(height) + LIFE;

  return game.database.atomic(async (query) => {
    if (recusada) await close(query, { id: recusada, wallet });
    const [waiting] = await openOrders(query, wallet);
    const now = Date.now();
    const wanted = JSON.stringify(details);
    if (waiting && (waiting.asked !== pedido || waiting.details !== wanted)) {
      throw notYet('Your last burn may still arrive. One moment, so that you never burn twice.');
    }
    const price = await (KINDS[kind] as Kind<unknown>).price(query, wallet, details);
    needPrice(purse, price);
    const amount = String(price);
    if (waiting?.amount === amount) {
      await query('update burns set last_height = $1, made_at = $2 where id = $3', lastHeight, now, waiting.id);
      return give(waiting);
    }
    // What it builds on has run out, or come, since.
    if (waiting) await close(query, waiting);
    await needEarnest(query, 'burns', wallet);
    const id = randomUUID();
    const values = [id, wallet, kind, wanted, amount, pedido ?? null, 'open', lastHeight, now, now + LOOK_FIRST];
    await query(`insert into burns values (${values.map((_, index) => `$${index + 1}`).join()})`, ...values);
    return give({ id, amount });
  });
}

/** Answers what was bought. Without a signature the burn is looked for. */
export async function confirm(game: Game, wallet: string, id: string, signature: string | null): Promise<object> {
  const find = 'select * from burns where id = $1 and wallet = $2';
  const [order] = await game.database.read<Order>(find, id, wallet);
  if (!order) throw new Refusal('NOT_FOUND', 'There is no such burn.');
  if (order.state !== 'done') {
    // It was quoted long ago: by now it may cost something else.
    if (order.look_at === NEVER) throw expired();
    await finish(game, order, signature);
  }
  return kindOf(order).tell(game.database.read, wallet, JSON.parse(order.details));
}

/** Delivers what players paid for whose page never came back. */
export const findBurns = seek<Order>('burns', finish);
export const forgetBurns = forget('burns');

/** Resolves once the burn is delivered; refuses otherwise. */
async function finish(game: Game, order: Order, signature: string | null = null): Promise<void> {
  const chain = chainOf(game);
  const payment = { token: chain.token, from: createNoopSigner(address(order.wallet)), amount: BigInt(order.amount), memo: order.id };
  const deliver = async (query: Query): Promise<void> => {
    await kindOf(order).deliver(query, order.wallet, JSON.parse(order.details), payment.amount);
    await query(`update burns set state = 'done' where id = $1`, order.id);
  };
  const delivered = await settle(chain, game.database, payment, order, signature, deliver).catch(async (error) => {
    const refused = error instanceof Refusal && error.code === 'PAGAMENTO_RECUSADO';
    if (refused) await game.database.atomic((query) => close(query, order));
    throw error;
  });
  if (delivered) return;
  await game.database.atomic((query) => close(query, order));
  throw expired();
}

const expired = (): Refusal => new Refusal('QUEIMA_EXPIRADA', 'The burn never reached the chain; nothing was burned.');

/** All that a wallet has burned here. */
export async function burnedBy(query: Query, wallet: string): Promise<bigint> {
  const done = await query<Order>(`select amount from burns where wallet = $1 and state = 'done'`, wallet);
  return done.reduce((sum, { amount }) => sum + BigInt(amount), 0n);
}

/** Nobody waits for it any more. Should it arrive after all, it is delivered all the same. */
async function close(query: Query, { id, wallet }: Pick<Order, 'id' | 'wallet'>): Promise<void> {
  await query(`update burns set state = 'over' where id = $1 and wallet = $2 and state = 'open'`, id, wallet);
}

function openOrders(query: Query, wallet: string): Promise<Order[]> {
  return query<Order>(`select * from burns where wallet = $1 and state = 'open'`, wallet);
}

function kindOf({ kind }: Order): Kind<unknown> {
  return KINDS[kind];
}
