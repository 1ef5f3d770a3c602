// Walks a road of the game on a broken line. It finds the road's requests by itself and spoils them one after the other:
// however a player gets through, what was paid for must be there, and nothing may be paid twice.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page, Request, Route } from 'playwright-core';
import { expect, onTestFinished, vi } from 'vitest';
import type { Api } from '../../server/api.ts';
import type { Setup } from '../../server/setup.ts';
import { openBrowser, PATIENT } from './browser.ts';
import { openSite, unseen } from './server.ts';

/** Steps in their order. After a failure or a reload the player goes on with the first that is not done. */
export interface Road {
  steps: {
    /** Asked in the page. */
    done: () => boolean;
    /** What a player does about it, once a second, in the page. */
    act: () => void;
  }[];
  /** Throws where the player was wronged. */
  judge(page: Page, api: Api): Promise<void>;
  /** Where it begins, if not at the title. */
  page?: string;
  /** The requests that no other road takes. Without EVERY_FAULT only they are spoiled. */
  own?: RegExp;
  /** The request that is spoiled in every way: the one that moves the money. */
  moves?: RegExp;
  /** What the server needs besides. */
  setup?: Setup;
  prepare?(api: Api): Promise<unknown>;
}

const FAULTS: Record<string, (route: Route, page: Page, world: World) => Promise<unknown>> = {
  'cut on the way there': (route) => route.abort('connectionfailed'),
  'cut on the way back': async (route) => {
    await route.fetch();
    await route.abort('connectionfailed');
  },
  'sent twice': async (route) => {
    await route.fetch();
    await route.continue();
  },
  '30 seconds late': async (route, _, world) => {
    await world.later(30_000);
    await route.continue();
  },
  'given up, and there 30 seconds later': async (route, page, world) => {
    const request = route.request();
    void world.later(30_000).then(() => page.context().request.fetch(request)).catch(() => {});
    await route.abort('timedout');
  },
  'answered with 500': async (route) => {
    await route.fetch();
    await route.fulfill({ status: 500, json: { error: { code: 'SERVER_ERROR', message: 'Something broke here.' } } });
  },
  'answered with a web page': (route) => route.fulfill({ contentType: 'text/html', body: '<h1>Free Wi-Fi</h1>' }),
  'forgotten by a reload': async (route, page) => {
    await route.fetch();
    await page.reload();
  },
};

const MOVES_MONEY = /^POST \/ sendTransaction$/;
/** Moved seconds after which a player gives up. */
const PATIENCE = 600;
/** Milliseconds for the server to answer what came late. */
const SETTLING = 1000;
/** Milliseconds that an answer may really take. */
const SLOWEST = 10_000;
/** Milliseconds to wait for a page that is still being loaded: else a slow machine would use up the player's patience. */
const LOADING = 100;
/** Pages at once. */
const CROWD = 4;
const SKIPPED = /\/assets\//;

/** One server, and one clock for it and all its players. */
class World {
  api!: Api;
  private site!: string;
  private moved = 0;
  private waiting: { at: number; go: () => void }[] = [];

  static async open({ setup, prepare }: Road): Promise<World> {
    const world = new World();
    const now = Date.now;
    vi.spyOn(Date, 'now').mockImplementation(() => now() + world.moved);
    onTestFinished(() => void vi.restoreAllMocks());
    ({ api: world.api, site: world.site } = await openSite(setup));
    await prepare?.(world.api);
    return world;
  }

  later(ms: number): Promise<void> {
    return new Promise((go) => this.waiting.push({ at: this.moved + ms, go }));
  }

  pass(ms: number): void {
    this.moved += ms;
    for (const { at, go } of this.waiting) if (at <= this.moved) go();
    this.waiting = this.waiting.filter(({ at }) => at > this.moved);
  }

  /** Lets everything arrive that is still on its way. */
  async settle(): Promise<void> {
    const late = this.waiting.length > 0;
    while (this.waiting.length > 0) {
      this.pass(1000);
      await sleep(10);
    }
    if (late) await sleep(SETTLING);
  }

  /** A player of their own, whose wallet agrees to everything. `answer` gets each request to the server. */
  async enter(path: string, answer: (route: Route, page: Page) => Promise<unknown>): Promise<Page> {
    const context = await (await openBrowser()).newContext({ baseURL: this.site, reducedMotion: 'reduce' });
    onTestFinished(() => context.close());
    context.setDefaultTimeout(PATIENT);
    await context.route(SKIPPED, (route) => route.abort());
    const page = await context.newPage();
    await context.route(
      /^\w+:\/\/[^/]+\/(api\/|$)/,
      // A player who gave up has left with the page.
      (route) => (route.request().isNavigationRequest() ? route.continue() : answer(route, page)).catch(() => {}),
    );
    await page.clock.install({ time: Date.now() });
    await context.addInitScript(unseen);
    await context.addInitScript(() => {
      sessionStorage.setItem('test-wallet.answer', 'approve');
      // Cars on turntables would go on turning.
      globalThis.requestAnimationFrame = globalThis.requestIdleCallback = () => 0;
    });
    await page.goto(path);
    return page;
  }
}

/** A request by what it asks for; the first, second … of its kind. */
type Ask = { name: string; nth: number };

function nameOf(request: Request): string {
  const { pathname } = new URL(request.url());
  const method = pathname === '/' ? (request.postDataJSON() as { method?: string }).method : '';
  return `${request.method()} ${pathname} ${method ?? ''}`.trim();
}

interface Walk {
  road: Road;
  world: World;
  spoil?: { ask: Ask; fault: string };
}

/** Resolves to the requests that the road took. */
async function walk({ road, world, spoil }: Walk): Promise<{ page: Page; asks: Ask[]; step(): Promise<boolean> }> {
  const counts = new Map<string, number>();
  const asks: Ask[] = [];
  const underWay = new Set<Promise<unknown>>();
  let spoiling = false;
  const page = await world.enter(road.page ?? '/', async (route, from) => {
    const name = nameOf(route.request());
    const nth = (counts.get(name) ?? 0) + 1;
    counts.set(name, nth);
    asks.push({ name, nth });
    if (spoil?.ask.name === name && spoil.ask.nth === nth) {
      spoiling = true;
      return FAULTS[spoil.fault]!(route, from, world).finally(() => (spoiling = false));
    }
    const answer = route.continue().then(() => route.request().response()).catch(() => {});
    underWay.add(answer);
    await answer;
    return underWay.delete(answer);
  });
  const step = async (): Promise<boolean> => {
    await page.clock.runFor(1000).catch(() => {});
    // On a busy machine the clock would run away from the server: pages would give up what is about to be answered.
    await Promise.race([Promise.all(underWay), sleep(SLOWEST)]);
    for (const { done, act } of road.steps) {
      // The page may be on its way to another one.
      const arrived = await page.evaluate(done).catch(() => null);
      if (arrived) continue;
      if (arrived === false) await page.evaluate(act).catch(() => {});
      else await sleep(LOADING);
      return false;
    }
    // Who seems to have arrived may be about to lose it all.
    return !spoiling;
  };
  return { page, asks, step };
}

async function walkTogether(walks: Walk[]): Promise<{ asks: Ask[]; wronged: string | null }[]> {
  const { world, road } = walks[0]!;
  const players = await Promise.all(walks.map(walk));
  const left = new Set(players);
  for (let second = 0; second < PATIENCE && left.size > 0; second++) {
    world.pass(1000);
    await Promise.all([...left].map(async (player) => (await player.step()) && left.delete(player)));
  }
  await world.settle();
  return Promise.all(
    players.map(async (player) => {
      // What was spoiled last may have sent them back.
      for (let second = 0; second < PATIENCE && !left.has(player) && !(await player.step()); second++);
      const judged = left.has(player) ? Promise.reject(new Error('never arrived')) : road.judge(player.page, world.api);
      const wronged = await judged.then(() => null, (error: Error) => error.message);
      await player.page.context().close();
      return { asks: player.asks, wronged };
    }),
  );
}

/**
 * Spoils each request of the road in each way. Unless EVERY_FAULT is set, only the one that moves money gets them all; the
 * others get one each, and each another one than its neighbour.
 */
export async function expectSafe(road: Road): Promise<void> {
  const world = await World.open(road);
  const [calm] = await walkTogether([{ road, world }]);
  expect(calm!.wronged).toBeNull();

  const faults = Object.keys(FAULTS);
  const asks = calm!.asks.filter(({ name }) => process.env['EVERY_FAULT'] || !road.own || road.own.test(name));
  const spoils = asks.flatMap((ask, index) => {
    const all = process.env['EVERY_FAULT'] || (road.moves ?? MOVES_MONEY).test(ask.name);
    const ways = all ? faults : [faults[index % faults.length]!];
    return ways.map((fault) => ({ ask, fault }));
  });
  const wronged: string[] = [];
  for (let i = 0; i < spoils.length; i += CROWD) {
    const crowd = spoils.slice(i, i + CROWD);
    const ends = await walkTogether(crowd.map((spoil) => ({ road, world, spoil })));
    for (const [index, { wronged: how }] of ends.entries()) {
      const { ask, fault } = crowd[index]!;
      if (how) wronged.push(`${ask.name}, number ${ask.nth}, ${fault}: ${how}`);
    }
  }
  expect(wronged, wronged.join('\n')).toEqual([]);
}
