// What a finished race for tokens changes for a player who crossed the line: the championship, and whoever brought them.
import type { Query } from '../database.ts';
import { countReferral } from './affiliates.ts';
import { enterRace } from './standings.ts';

/** In the transaction that pays the pot. `won` is in base units. */
export async function enterTokenRace(query: Query, wallet: string, race: { place: number; field: number; won: bigint }): Promise<void> {
  await enterRace(query, 'global', wallet, race);
  await countReferral(query, wallet);
}
