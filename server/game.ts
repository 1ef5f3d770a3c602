// What every family of calls works with. Nothing that matters lives in the process: several servers may share one
// database, and each of them may end at any moment.
import { randomUUID } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { SAME_ORIGIN, type Settings } from '../protocol/settings.ts';
import { openChain, type Chain } from './chain/chain.ts';
import { CHANGES } from './changes.ts';
import { openDatabase, type Database } from './database.ts';
import { FILES } from './disk.ts';
import { Refusal } from './refusal.ts';
import type { Setup } from './setup.ts';

export interface Game {
  readonly setup: Setup;
  readonly database: Database;
  readonly chain: Chain | null;
  /** Of this process alone. The database tells it to the other servers. */
  readonly key: string;
  /** From then on it takes no new races and payments: it is about to end. */
  leavesAt: number;
  /** For the pages that this server serves. */
  readonly settings: Partial<Settings>;
}

/** Address of a Postgres, or a file. */
export const databaseOf = ({ database, data }: Setup): string => database || (data ? join(data, FILES.database) : ':memory:');

export async function openGame(setup: Setup, tables: string[]): Promise<Game> {
  if (setup.data) mkdirSync(setup.data, { recursive: true });
  const [database, chain] = await Promise.all([openDatabase(databaseOf(setup), tables, CHANGES), openChain(setup)]);
  const paid = chain && { rpc: SAME_ORIGIN, mint: chain.token.mint, treasury: chain.treasury, testChain: chain.test, payouts: chain.test };
  return { setup, database, chain, key: randomUUID(), leavesAt: Infinity, settings: { server: SAME_ORIGIN, weather: setup.weather ? SAME_ORIGIN : '', ...paid, ...setup.page } };
}

export function chainOf({ chain }: Game): Chain {
  if (chain) return chain;
  throw new Refusal('CHAIN_UNAVAILABLE', 'This server has no paid modes.');
}
