// The levels that a wallet has burned for. They belong to one driver and count for a day from the last burn on.
import { custoQueima, QUEIMA } from '../../content/prices.ts';
import type { Levels } from '../../protocol/fields.ts';
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';
import type { Kind } from './kind.ts';

export const GARAGE = `create table if not exists garage ( -- new columns: changes.ts
  wallet text not null,
  driver text not null,
  engine bigint not null,
  tires bigint not null,
  armor bigint not null,
  nitro bigint not null,
  ends_at bigint not null,
  primary key (wallet, driver)
)`;

/** Milliseconds that a burn may be on its way: one that left in time builds on levels that have run out since. */
const WAY = 10 * 60_000;

const NONE: Levels = { engine: 0, tires: 0, armor: 0, nitro: 0 };

/** What counts now, by driver, with the milliseconds that are left. */
export async function garageOf(query: Query, wallet: string, now = Date.now()): Promise<Record<string, Levels & { restaMs: number }>> {
  const find = 'select * from garage where wallet = $1 and ends_at > $2';
  const rows = await query<Levels & { driver: string; ends_at: number }>(find, wallet, now);
  return Object.fromEntries(
    rows.map(({ driver, engine, tires, armor, nitro, ends_at }) => {
      return [driver, { engine, tires, armor, nitro, restaMs: ends_at - now }];
    }),
  );
}

/** Whole levels; only what doesn't count yet costs anything. */
export const upgrade: Kind<{ piloto: string; niveis: Levels }> = {
  async price(query, wallet, { piloto, niveis }) {
    const owned = (await garageOf(query, wallet))[piloto] ?? NONE;
    const added = QUEIMA.chaves.map((key) => [key, Math.max(0, niveis[key as keyof Levels] - owned[key as keyof Levels])]);
    const price = custoQueima(Object.fromEntries(added));
    if (price === 0) throw new Refusal('BAD_REQUEST', 'You already have these levels.');
    return BigInt(price);
  },

  async deliver(query, wallet, { piloto, niveis }, paid) {
    const owned = (await garageOf(query, wallet, Date.now() - WAY))[piloto] ?? NONE;
    // Whoever kept an order until what it builds on had run out gets as many levels as were paid for.
    let left = Number(paid) / QUEIMA.porNivel;
    const levels = (QUEIMA.chaves as (keyof Levels)[]).map((key) => {
      const added = Math.min(left, Math.max(0, niveis[key] - owned[key]));
      left -= added;
      return owned[key] + added;
    });
    await query('delete from garage where wallet = $1 and driver = $2', wallet, piloto);
    const insert = `insert into garage (wallet, driver, ${QUEIMA.chaves.join()}, ends_at) values ($1, $2, $3, $4, $5, $6, $7)`;
    await query(insert, wallet, piloto, ...levels, Date.now() + QUEIMA.duracaoMs);
  },

  async tell(query, wallet, { piloto }) {
    return { garagem: (await garageOf(query, wallet))[piloto], piloto };
  },
};
