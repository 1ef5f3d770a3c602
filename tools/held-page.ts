// A page whose time stands still: it moves frame by frame when told, and all that was asked for arrives in between.
import type { Page, Request } from 'playwright-core';

/** Milliseconds from one frame to the next: the longest that a race counts in full. A whole number, so that sums are exact. */
const FRAME = 50;

interface Held {
  /** Lets `ms` pass and draws one frame; resolves when nothing is on its way any more. */
  frame(ms: number): Promise<void>;
}
declare global {
  var held: Held;
}

/** How a page's time is let pass. */
export interface Clock {
  pass(ms: number): Promise<void>;
  /** Up to the race's first frame at or after a tick. */
  passToTick(tick: number): Promise<void>;
}

const raceTick = (page: Page): Promise<number> => page.evaluate(() => ZNK_GAME.state.race?.ticks ?? 0);

/** The time that passes by itself. */
export function runningClock(page: Page): Clock {
  return {
    pass: (ms) => page.waitForTimeout(ms),
    async passToTick(tick) {
      while ((await raceTick(page)) < tick) await page.waitForTimeout(100);
    },
  };
}

/** Holds a page's clock, dice and sound; call it before the page is opened. */
export async function holdClock(page: Page): Promise<Clock> {
  await page.addInitScript(hold);
  // What CSS moves has a clock of its own.
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Animation.enable');
  await devtools.send('Animation.setPlaybackRate', { playbackRate: 0 });
  const loading = new Set<Request>();
  page.on('request', (request) => loading.add(request));
  page.on('requestfinished', (request) => loading.delete(request));
  page.on('requestfailed', (request) => loading.delete(request));
  const clock: Clock = {
    async pass(ms) {
      for (let passed = 0; passed < ms; passed += FRAME) {
        while (loading.size > 0) await page.waitForTimeout(5);
        await page.evaluate((frame) => held.frame(frame), FRAME);
      }
    },
    async passToTick(tick) {
      while ((await raceTick(page)) < tick) await clock.pass(FRAME);
    },
  };
  return clock;
}

/** Runs in the page, before its own scripts. */
function hold(): void {
  const midday = Date.UTC(2026, 5, 21, 12);
  const realFrame = globalThis.requestAnimationFrame.bind(globalThis);
  const realTimeout = globalThis.setTimeout.bind(globalThis);
  let now = 0;

  performance.now = () => now;
  globalThis.Date = class extends Date {
    constructor(...given: unknown[]) {
      super(...((given.length > 0 ? given : [midday + now]) as [number]));
    }
    static override now = (): number => midday + now;
  } as DateConstructor;

  // One number for the whole frame, told by the race's tick: whoever asks first, second or not at all changes nothing.
  Math.random = () => (((globalThis.ZNK_GAME?.state.race?.ticks ?? 0) + 1) * 0.618034) % 1;

  // Without sound, no song that loads sooner or later decides what is announced.
  Object.assign(globalThis, { AudioContext: undefined, webkitAudioContext: undefined });

  let lastId = 0;
  const timers = new Map<number, { at: number; every: number; run: () => void }>();
  const setTimer = (repeats: boolean) => (run: (...words: unknown[]) => void, delay = 0, ...words: unknown[]) => {
    timers.set(++lastId, { at: now + delay, every: repeats ? Math.max(1, delay) : 0, run: () => run(...words) });
    return lastId;
  };
  const drop = (id?: number): void => void timers.delete(id!);
  let frames = new Map<number, FrameRequestCallback>();
  let idle = new Map<number, IdleRequestCallback>();
  Object.assign(globalThis, {
    setTimeout: setTimer(false),
    setInterval: setTimer(true),
    clearTimeout: drop,
    clearInterval: drop,
    requestAnimationFrame: (run: FrameRequestCallback) => (frames.set(++lastId, run), lastId),
    cancelAnimationFrame: (id: number) => void frames.delete(id),
    requestIdleCallback: (run: IdleRequestCallback) => (idle.set(++lastId, run), lastId),
    cancelIdleCallback: (id: number) => void idle.delete(id),
  });

  let awaited = 0;
  const watch = <T>(work: Promise<T>): Promise<T> => {
    const end = (): void => void awaited--;
    awaited++;
    work.then(end, end);
    return work;
  };
  const watchCalls = (owner: object, ...names: string[]): void => {
    const methods = owner as Record<string, (...words: unknown[]) => Promise<unknown>>;
    for (const name of names) {
      const real = methods[name]!;
      methods[name] = function (...words) {
        return watch(real.apply(this, words));
      };
    }
  };
  watchCalls(globalThis, 'fetch', 'createImageBitmap');
  watchCalls(Response.prototype, 'json', 'text', 'blob', 'arrayBuffer');
  watchCalls(HTMLImageElement.prototype, 'decode');
  const source = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src')!;
  Object.defineProperty(HTMLImageElement.prototype, 'src', {
    ...source,
    set(this: HTMLImageElement, address: string) {
      source.set!.call(this, address);
      if (this.complete) return;
      void watch(new Promise((end) => ['load', 'error'].forEach((name) => this.addEventListener(name, end, { once: true }))));
    },
  });

  /** Work that starts more work does so within a turn or two. */
  const quiet = async (): Promise<void> => {
    for (let turns = 0; turns < 3; turns = awaited === 0 ? turns + 1 : 0) await new Promise((turn) => realTimeout(turn));
  };
  const attempt = (run: () => void): void => {
    try {
      run();
    } catch (error) {
      reportError(error);
    }
  };

  globalThis.held = {
    async frame(ms) {
      await quiet();
      now += ms;
      const due = [...timers].filter(([, { at }]) => at <= now).toSorted(([, a], [, b]) => a.at - b.at);
      for (const [id, timer] of due) {
        if (!timers.has(id)) continue;
        if (timer.every > 0) timer.at = now + timer.every;
        else timers.delete(id);
        attempt(timer.run);
      }
      const [drawn, rested] = [frames, idle];
      [frames, idle] = [new Map(), new Map()];
      for (const run of drawn.values()) attempt(() => run(now));
      for (const run of rested.values()) attempt(() => run({ didTimeout: false, timeRemaining: () => 50 }));
      const moving = document.getAnimations().filter(({ playState }) => playState === 'running');
      for (const animation of moving) animation.currentTime = Number(animation.currentTime) + ms;
      // The browser keeps a moving thing's edges as it first painted them: it has to see each step.
      if (moving.length > 0) await new Promise(realFrame);
      await quiet();
    },
  };
}
