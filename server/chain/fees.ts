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

const known = new WeakMap<Chain, { at: number; enough: Promise<boolean> }>();

/** Whether this server may take what it may have to give back. It says so in the log when the treasury runs dry. */
export async function canPay({ chain }: Pick<Game, 'chain'>): Promise<boolean> {
  if (!chain?.cashier) return false;
  const last = known.get(chain);
  if (last && Date.now() - last.at < FRESH) return last.enough;
  const enough = look(chain, last?.enough);
  known.set(chain, { at: Date.now(), enough });
  return enough;
}

async function look({ rpc, cashier }: Chain, last: Promise<boolean> | undefined): Promise<boolean> {
  const before = (await last) ?? true;
  const asked = rpc.getBalance(cashier!.address, { commitment: 'confirmed' }).send().then(({ value }) => Number(value), () => null);
  const lamports = await Promise.race([asked, pause(PATIENCE, null, { ref: false })]);
  // A node that says nothing changes nothing.
  if (lamports === null) return before;
  if (lamports < LEAST && before) {
    console.error(`The treasury ${cashier!.address} has ${lamports / SOL} SOL, and needs ${LEAST / SOL} for the fees of prizes and refunds. Until then no table opens and no board is sold.`);
  }
  return lamports >= LEAST;
}
