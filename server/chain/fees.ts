// Prizes and refunds cost their sender SOL. A treasury without any would take money and give none back.
import { setTimeout as pause } from 'node:timers/promises';
import type { Game } from '../game.ts';
import type { Chain } from './chain.ts';

/** Lamports in a SOL, and those that the treasury must have: the fees of two thousand payouts. */
const SOL = 1e9;
const LEAST = 0.01 * SOL;
/** Milliseconds for which an answer holds, and for the node to give it: players wait. */
const FRESH = 10_000;
const PATIENCE = 3_000;

/** Lamports of each treasury, as the node told them last. */
const known = new WeakMap<Chain, { at: number; lamports: Promise<number> }>();

/** Whether this server may take what it may have to give back. It says so in the log when the treasury runs dry. */
export const canPay = (game: Pick<Game, 'chain'>): Promise<boolean> => hasLeft(game, LEAST);
/** Whether a gift may open its receiver's token account. Anybody can have many: they must not close the tables. */
export const canOpen = (game: Pick<Game, 'chain'>): Promise<boolean> => hasLeft(game, 2 * LEAST);

async function hasLeft({ chain }: Pick<Game, 'chain'>, least: number): Promise<boolean> {
  if (!chain?.cashier) return false;
  const last = known.get(chain);
  if (last && Date.now() - last.at < FRESH) return (await last.lamports) >= least;
  const lamports = look(chain, last?.lamports);
  known.set(chain, { at: Date.now(), lamports });
  return (await lamports) >= least;
}

async function look({ rpc, cashier }: Chain, last: Promise<number> | undefined): Promise<number> {
  const before = (await last) ?? Infinity;
  const asked = rpc.getBalance(cashier!.address, { commitment: 'confirmed' }).send().then(({ value }) => Number(value), () => null);
  const lamports = await Promise.race([asked, pause(PATIENCE, null, { ref: false })]);
  // A node that says nothing changes nothing.
  if (lamports === null) return before;
  const short = [LEAST, 2 * LEAST].find((least) => lamports < least && before >= least);
  if (short) {
    const until = short === LEAST ? 'no table opens and no board is sold' : 'bonuses wait whose receivers have no token account';
    console.error(`The treasury ${cashier!.address} has ${lamports / SOL} SOL, and needs ${short / SOL} for the fees of prizes and refunds. Until then ${until}.`);
  }
  return lamports;
}
