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
