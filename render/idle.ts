// Work that may wait, done while the browser has nothing else to do.
import { clamp } from '../maths/numbers.ts';

interface Job {
  /** Idle milliseconds that one step needs. */
  needs: number;
  /** Does one step and tells whether more are left. */
  step: () => boolean;
}

const jobs: Job[] = [];
let waiting = false;
/** Milliseconds after which a slot comes even to a busy page, and what it may then take. */
const PATIENCE = 1500;
const BUSY_SHARE = 4;

/**
 * Calls `step` in idle time until it returns false. A step runs only while `needs` milliseconds of
 * idle time are left; on a page that is never idle it runs too, but not during a race. Browsers that
 * tell no idle time run it by a timer.
 */
export function whenIdle(needs: number, step: () => boolean): void {
  jobs.push({ needs, step });
  if (!waiting) nextSlot();
}

function nextSlot(): void {
  waiting = true;
  if (typeof requestIdleCallback === 'function') requestIdleCallback(work, { timeout: PATIENCE });
  else setTimeout(work, 30);
}

function work(deadline?: IdleDeadline): void {
  waiting = false;
  const began = performance.now();
  for (;;) {
    const idle = deadline !== undefined && (!deadline.didTimeout || raceRuns());
    const left = idle ? deadline.timeRemaining() : performance.now() - began < BUSY_SHARE ? Infinity : -1;
    const next = jobs.findIndex((job) => job.needs <= left);
    if (next < 0) break;
    const [job] = jobs.splice(next, 1) as [Job];
    let more = false;
    try {
      more = job.step();
    } catch (error) {
      console.warn('idle work', error);
    }
    if (more) jobs.push(job);
  }
  if (jobs.length > 0 && !waiting) nextSlot();
}

/** Whether a race runs right now, so that nothing heavy may touch the main thread. */
function raceRuns(): boolean {
  const state = globalThis.ZNK_GAME?.state;
  return state?.race?.state === 'racing' && state.running && !state.paused;
}

/** Runs `start` once, when the page has loaded and finds time: after `patience` ms at the latest, or `pause` where browsers tell no idle time. */
export function depoisDoCarregamento(start: () => void, patience = 2000, pause = 600): void {
  const schedule = () => {
    if (typeof requestIdleCallback === 'function') requestIdleCallback(() => start(), { timeout: patience });
    else setTimeout(start, pause);
  };
  if (document.readyState === 'complete') schedule();
  else addEventListener('load', schedule, { once: true });
}

/** Does all steps of a piece of work now; answers what it comes to. */
export function atOnce<T>(steps: Iterator<unknown, T>): T {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

/** Milliseconds of work after which the page may answer: twice what it took for itself the last time, within these. */
const SLICE = { least: 12, most: 80 };

/** Does all steps as fast as a page can that still answers. False when `wanted` has called it off. */
export async function inSlices(steps: Iterator<unknown>, wanted: () => boolean): Promise<boolean> {
  for (let done = false; !done; ) {
    const left = performance.now();
    await nextTurn();
    if (!wanted()) return false;
    const now = performance.now();
    const end = now + clamp(2 * (now - left), SLICE.least, SLICE.most);
    do done = steps.next().done === true;
    while (!done && performance.now() < end);
  }
  return true;
}

/** Unlike a timer it comes at once, also on a page in the background. */
export function nextTurn(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise((turn) => {
    port1.addEventListener('message', () => {
      port1.close();
      turn();
    });
    port1.start();
    port2.postMessage(null);
  });
}
