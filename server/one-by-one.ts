// Work that takes long is done one by one for each player: whoever asks for heaps of it keeps only themselves waiting.
import { Refusal } from './refusal.ts';

/** A page asks three times for one thing. What waits fills the memory. */
const MOST = 20;

/** By whom or what the work is for. */
const queues = new Map<string, { last: Promise<unknown>; waiting: number }>();

export async function oneByOne<Result>(key: string, work: () => Promise<Result>): Promise<Result> {
  const queue = queues.get(key) ?? { last: Promise.resolve(), waiting: 0 };
  if (queue.waiting === MOST) throw new Refusal('TOO_MANY', 'One at a time, please.');
  queues.set(key, queue);
  queue.waiting++;
  const turn = queue.last.then(work);
  queue.last = turn.catch(() => undefined);
  try {
    return await turn;
  } finally {
    if (--queue.waiting === 0) queues.delete(key);
  }
}
