// Requests are answered in turn, one of each address: whoever asks for thousands at once keeps himself waiting, and no race.

/** By visitor. */
const waiting = new Map<string, (() => void)[]>();

export function inTurn(visitor: string, work: () => void): void {
  const queue = waiting.get(visitor);
  if (queue) return void queue.push(work);
  if (!waiting.size) setImmediate(answerNext);
  waiting.set(visitor, [work]);
}

/** One by one: in between a race has its ticks, and what was begun goes on. */
function answerNext(): void {
  const [[visitor, queue]] = waiting as unknown as [[string, (() => void)[]]];
  const work = queue.shift()!;
  waiting.delete(visitor);
  if (queue.length) waiting.set(visitor, queue);
  if (waiting.size) setImmediate(answerNext);
  work();
}
