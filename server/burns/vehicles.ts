// The cars that a wallet owns. The first is free, every other one costs a burn.
import { VEICULO } from '../../content/prices.ts';
import type { Query } from '../database.ts';
import { Refusal } from '../refusal.ts';
import type { Kind } from './kind.ts';

export const VEHICLES = `create table if not exists vehicles ( -- new columns: changes.ts
  wallet text not null,
  driver text not null,
  free bigint not null,
  primary key (wallet, driver)
)`;

interface Vehicle {
  driver: string;
  free: number;
}

export async function vehiclesOf(query: Query, wallet: string): Promise<{ itens: Record<string, true>; gratisDisponivel: boolean }> {
  const owned = await query<Vehicle>('select driver, free from vehicles where wallet = $1', wallet);
  return {
    itens: Object.fromEntries(owned.map(({ driver }) => [driver, true as const])),
    gratisDisponivel: owned.filter(({ free }) => free).length < VEICULO.gratis,
  };
}

/** Claimed again, a car that is one's own already is no fault: the first answer may have been lost. */
export async function claimFree(query: Query, wallet: string, driver: string): Promise<void> {
  const { itens, gratisDisponivel } = await vehiclesOf(query, wallet);
  if (itens[driver]) return;
  if (!gratisDisponivel) throw new Refusal('BAD_REQUEST', 'You already have your free vehicle.');
  await add(query, wallet, driver, 1);
}

export const vehicle: Kind<{ piloto: string }> = {
  async price(query, wallet, { piloto }) {
    if ((await vehiclesOf(query, wallet)).itens[piloto]) throw new Refusal('BAD_REQUEST', 'This vehicle is yours already.');
    return BigInt(VEICULO.precoRaw);
  },
  deliver: (query, wallet, { piloto }) => add(query, wallet, piloto, 0),
  tell: async () => ({}),
};

/** A car that was claimed while its burn was on the way counts as bought, and the free claim is open again. */
async function add(query: Query, wallet: string, driver: string, free: number): Promise<void> {
  const insert = 'insert into vehicles values ($1, $2, $3) on conflict (wallet, driver) do update set free = excluded.free';
  await query(insert, wallet, driver, free);
}
