// The game server without its port: what it answers, and what it does by itself.
import { Hono, type Context } from 'hono';
import { cors } from 'hono/cors';
import { refusal } from '../protocol/errors.ts';
import { report, type Job } from './answers.ts';
import { bodyOf } from './bodies.ts';
import { BUSY } from './chain/node.ts';
import { payPrizes } from './chain/payout.ts';
import { families } from './families.ts';
import { openGame, type Game } from './game.ts';
import { isLeaving } from './leaving.ts';
import type { Reception } from './lines.ts';
import type { Setup } from './setup.ts';
import { beyondShare } from './shares.ts';
import { atMost, lineOf, visitorOf } from './visitor.ts';

/** Calls of one address in ten seconds: a school shares one, and so does a phone network. */
const CALLS = { most: 4_000, span: 10_000 };
/** Milliseconds for which the database needn't be asked again, however many want to know. */
const FRESH = 1_000;
/** Milliseconds after which a silent database counts as none. */
const SILENCE = 2_000;

export interface Api extends Reception {
  fetch(request: Request): Response | Promise<Response>;
  /** Takes no new races and payments, and resolves once the running races have ended and their prizes are on the way. */
  leave(): Promise<void>;
  /** Lets every answer and every round that has begun come to its end. */
  close(): Promise<void>;
}

export async function openApi(setup: Setup): Promise<Api> {
  const game = await openGame(setup, families.flatMap(({ tables = [] }) => tables));
  const stop = setup.idle ? [] : families.flatMap(({ jobs = [] }) => jobs).map((job) => repeat(job, game));
  const admits = atMost(CALLS.most, CALLS.span);
  return {
    game,
    fetch: routes(game, admits).fetch,
    mayCall: (request) => admits(visitorOf(request, setup.proxies)),
    welcome: (path, guest) => families.find(({ sockets }) => sockets?.[path])?.sockets![path]!(game, guest) ?? null,
    async leave() {
      game.leavesAt = Date.now();
      await Promise.all(families.map((family) => family.rest?.(game)));
      await payPrizes(game).catch(report);
    },
    async close() {
      await Promise.all(stop.map((end) => end()));
      for (const family of families) family.close?.(game);
      await game.database.close();
    },
  };
}

function routes(game: Game, admits: (visitor: string) => boolean): Hono {
  const app = new Hono();
  // Sessions travel in a header of their own, so that other sites gain nothing by asking.
  app.use(cors({ origin: game.setup.origins ?? '*', allowHeaders: ['authorization', 'content-type'], maxAge: 86_400 }));
  app.use('/api/*', async (context, next) => {
    await next();
    // Pictures say themselves how long they hold.
    if (!context.res.headers.has('cache-control')) context.header('cache-control', 'no-store');
  });
  const visitor = (context: Context): string => visitorOf(lineOf(context), game.setup.proxies);
  let looked = { at: -Infinity, answered: Promise.resolve(false) };
  // Whoever watches over this server asks from where a proxy does, so nobody is refused here.
  app.get('/api/health', async (context) => {
    if (Math.abs(Date.now() - looked.at) >= FRESH) looked = { at: Date.now(), answered: game.database.read('select 1').then(() => true, () => false) };
    const { answered } = looked;
    const silence = new Promise<false>((resolve) => setTimeout(resolve, SILENCE, false).unref());
    const serves = !isLeaving(game) && (await Promise.race([answered, silence]));
    return context.json({ serves }, serves ? 200 : 503);
  });
  app.use(async (context, next) => {
    if (admits(visitor(context))) return next();
    const { code, message } = beyondShare(visitor(context));
    return context.json(refusal('record', code, message), 429);
  });
  for (const { call, give } of families.flatMap(({ answers }) => answers)) {
    app.on(call.method, call.path, (context) => give(game, context));
  }
  // Nodes answer at the root too.
  app.post('/', async (context) => {
    const request = await bodyOf(context, visitor(context)).catch(() => null);
    const reply = Object(await game.chain?.answer(request, visitor(context))) as { error?: unknown };
    return context.json(reply, reply.error === BUSY ? 429 : 200);
  });
  app.notFound((context) => context.json(refusal('record', 'NOT_FOUND', 'There is no such call.'), 404));
  app.onError((error, context) => {
    report(error);
    return context.json(refusal('record', 'SERVER_ERROR', 'Something broke here. Try again.'), 500);
  });
  return app;
}

/** One round after the other, whatever becomes of each. */
function repeat({ pause, run }: Job, game: Game): () => Promise<void> {
  let timer: NodeJS.Timeout;
  let round = Promise.resolve();
  let ended = false;
  const next = (): void => {
    timer = setTimeout(() => {
      round = run(game).catch(report).then(() => {
        if (!ended) next();
      });
    }, pause).unref();
  };
  next();
  return async () => {
    ended = true;
    clearTimeout(timer);
    await round;
  };
}
