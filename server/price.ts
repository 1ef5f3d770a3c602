// What a token is worth, as the price feed of the settings tells it. Without a feed, or with an old answer, nobody knows.
import { readPrice } from '../protocol/price.ts';
import { answer, type Family } from './answers.ts';
import type { Game } from './game.ts';

/** Milliseconds. */
const FRESH = 60_000;
const STALE = 10 * 60_000;
const PATIENCE = 5_000;

let known = { usdt: null as number | null, at: 0 };
/** The last question to the feed: all who come meanwhile wait for its answer. */
let asked = { at: 0, answer: Promise.resolve() };

export const price: Family = {
  answers: [answer(readPrice, async (_, { game }) => ({ usdt: await priceNow(game) }))],
};

/** USDT for a whole token. */
export async function priceNow({ setup }: Game): Promise<number | null> {
  if (setup.priceFeed && Math.abs(Date.now() - asked.at) > FRESH) {
    const answer = ask(setup.priceFeed).catch((error: Error) => console.error('No price:', error.message));
    asked = { at: Date.now(), answer };
  }
  await asked.answer;
  return Math.abs(Date.now() - known.at) < STALE ? known.usdt : null;
}

async function ask(feed: string): Promise<void> {
  const reply = await fetch(feed, { signal: AbortSignal.timeout(PATIENCE) });
  const usdt = Number(((await reply.json()) as { usdt?: unknown }).usdt);
  if (reply.ok && usdt > 0 && Number.isFinite(usdt)) known = { usdt, at: Date.now() };
}
