// A server as a process of its own: it serves until it is told to stop, and then lets what has begun end.
import { openApi } from './api.ts';
import { canPay } from './chain/fees.ts';
import { databaseOf, type Game } from './game.ts';
import { serve, type Place } from './serve.ts';
import type { Setup } from './setup.ts';
import { areOpen } from './tables/tables.ts';

/** Milliseconds for answers that are under way at the end. */
const LAST_ANSWERS = 10_000;
/** Milliseconds: a key press reaches the server by itself, and once more through npm. */
const ECHO = 1_000;

/** Says where it is served, and what it runs on. */
export async function run(setup: Setup, built: string, place: Place): Promise<void> {
  const api = await openApi(setup);
  const site = await serve(setup.port!, built, api, place);

  let stoppedAt = 0;
  const stop = async (): Promise<void> => {
    if (stoppedAt && Date.now() - stoppedAt > ECHO) process.exit(1);
    if (stoppedAt) return;
    stoppedAt = Date.now();
    console.log('No new races from now on. The running ones end first; a second signal breaks them off.');
    await api.leave();
    await site.close(LAST_ANSWERS);
    await api.close();
    process.exit(0);
  };
  for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, () => void stop());
  console.log(`The game is served: ${site.address}\n${await factsOf(api.game)}`);
}

/** What a misspelt setting would change without a word. No passwords. */
async function factsOf(game: Game): Promise<string> {
  const { setup, chain } = game;
  const pays = await canPay(game);
  const facts = {
    database: setup.database ? `Postgres ${placeOf(setup.database)}` : `SQLite, ${databaseOf(setup)} (DATABASE_URL is not set)`,
    chain: chain?.test ? 'a test chain whose tokens are given away (SOLANA_RPC is not set)' : chain ? `the node of SOLANA_RPC, token ${chain.token.mint}` : 'none',
    treasury: chain?.treasury ? `${chain.treasury}${pays ? '' : chain.cashier ? ' (too little SOL)' : ' (pays nothing: TREASURY_KEY is not set)'}` : 'none',
    'stake tables': (await areOpen(game)) ? 'open' : 'closed',
    proxies: setup.proxies || 'none (behind one PROXIES must be set, or all players share the limits of one address)',
    ...(setup.database && { 'other servers reach this one at': setup.peer ?? 'no address (where several share the database, each needs PEER_ADDRESS)' }),
  };
  return Object.entries(facts).map((fact) => fact.join(': ')).join('; ');
}

function placeOf(address: string): string {
  const { host, pathname } = new URL(address);
  return host + pathname;
}
