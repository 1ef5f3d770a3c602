// The threads that repeat races, so that pages are served meanwhile. A race takes up to a second; who comes later waits.
import { once } from 'node:events';
import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';
import type { Case, Verdict } from './judge.ts';
import { judgeCode } from './judge-code.ts';

/** One core is left to the pages. */
const MOST = Math.max(1, availableParallelism() - 1);
/** Milliseconds. A log is finite: only a fault of ours takes longer. */
const PATIENCE = 60_000;

const idle: Worker[] = [];
const waiting: (() => void)[] = [];
let judging = 0;
let code: Promise<string> | undefined;

export async function judged(sent: Case): Promise<Verdict> {
  if (judging < MOST) judging++;
  else await new Promise<void>((resolve) => waiting.push(resolve));
  let worker: Worker | undefined;
  try {
    worker = idle.pop() ?? new Worker(await (code ??= judgeCode()), { eval: true });
    worker.ref();
    try {
      worker.postMessage(sent);
    } catch {
      // Nested too deep to be handed over: no page writes such a log.
      worker.unref();
      idle.push(worker);
      return { no: 'The log of this race is broken.' };
    }
    const [verdict] = (await once(worker, 'message', { signal: AbortSignal.timeout(PATIENCE) })) as [Verdict];
    // At rest it keeps no process running.
    worker.unref();
    idle.push(worker);
    return verdict;
  } catch (error) {
    // What could not be built now may be later.
    if (!worker) code = undefined;
    void worker?.terminate();
    throw error;
  } finally {
    const next = waiting.shift();
    if (next) next();
    else judging--;
  }
}
