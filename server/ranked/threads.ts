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
    const verdict = handOver(worker, sent)
      ? ((await once(worker, 'message', { signal: AbortSignal.timeout(PATIENCE) })) as [Verdict])[0]
      : { no: 'The log of this race is broken.' };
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

/** False for a log that is nested too deeply to be copied: no page writes one. */
function handOver(worker: Worker, sent: Case): boolean {
  try {
    worker.postMessage(sent);
    return true;
  } catch {
    return false;
  }
}
