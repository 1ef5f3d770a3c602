// What a wallet owns of upgrades, as the game server keeps it.
import { readGarage as call } from '../../protocol/burns.ts';
import { ask } from '../server.ts';
import type { GarageRecord } from './tokens.ts';

/** By driver. Reading needs no signature: the levels are no secret, and they outlive a session. */
export async function readGarage(wallet: string): Promise<Record<string, GarageRecord>> {
  const { garagem } = await ask(call, { wallet });
  const lidoEm = Date.now();
  return Object.fromEntries(Object.entries(garagem).map(([driver, record]) => [driver, { ...record, lidoEm }]));
}
