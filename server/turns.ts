// Requests are answered in turn, one of each address: whoever asks for thousands at once keeps himself waiting, and no race.

/** Answers before the next look at all else that is due, a race's ticks above all: some 2 ms. What they write is written together. */
const AT_ONCE = 20;

/** By visitor. */
const waiting = new Map<string, (() => void)[]>();
let isAnswering = false;

export function inTurn(visitor: string, work: () => void): void {
  const queue = waiting.get(visitor);
  if (queue) queue.push(work);
  else waiting.set(visitor, [work]);
  if (!isAnswering) answerSome();
}

function answerSome(): void {
  isAnswering = waiting.size > 0;
  if (!isAnswering) return;
  // Each by itself, so that what the last one has begun goes on.
  for (let left = AT_ONCE; left > 0; left--) setImmediate(answerNext);
  setImmediate(answerSome);
}

function answerNext(): void {
  const [next] = waiting;
  if (!next) return;
  const [visitor, queue] = next;
  const work = queue.shift()!;
  waiting.delete(visitor);
  if (queue.length) waiting.set(visitor, queue);
  work();
}

/** Answers that one home has under way at a time. Postgres works on ten, and those that write get into each other's way. */
const UNDER_WAY = 20;
/** Milliseconds after which one no longer counts: it waits for somebody else than the database. */
const LONG = 250;

const homes = new Map<string, { busy: number; next: (() => void)[] }>();

/** What is more waits, and nobody else behind it: a database takes all in the order in which they come. */
export async function amongHome<Result>(home: string, work: () => Promise<Result>): Promise<Result> {
  const own = homes.get(home) ?? { busy: 0, next: [] };
  homes.set(home, own);
  if (own.busy < UNDER_WAY) own.busy++;
  else await new Promise<void>((resolve) => own.next.push(resolve));
  let counts = true;
  const makeRoom = (): void => {
    if (!counts) return;
    counts = false;
    const next = own.next.shift();
    if (next) next();
    else if (--own.busy === 0) homes.delete(home);
  };
  const late = setTimeout(makeRoom, LONG).unref();
  try {
    return await work();
  } finally {
    clearTimeout(late);
    makeRoom();
  }
}
