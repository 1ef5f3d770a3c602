// Turns calls into routes: reads and checks what is sent, knows who asks, puts refusals into the call's envelope.
import type { Context } from 'hono';
import * as v from 'valibot';
import type { Call, Session } from '../protocol/call.ts';
import { refusal, type Code } from '../protocol/errors.ts';
import { bodyOf } from './bodies.ts';
import type { Game } from './game.ts';
import { refuseBeginning } from './leaving.ts';
import { Refusal, tooMany } from './refusal.ts';
import { walletOf } from './sessions.ts';
import { needShare } from './shares.ts';
import { amongHome } from './turns.ts';
import { atMost, homeOf, lineOf, originAsked, visitorOf } from './visitor.ts';

export interface Asker<Signed extends Session = 'required'> {
  game: Game;
  /** The signed-in wallet. */
  wallet: Signed extends 'required' ? string : string | null;
  token: string | null;
  /** Of the page, else of this server. */
  origin: string;
  /** This server, as it was asked. */
  address: string;
  /** Who asks, by address on the internet. */
  visitor: string;
}

export interface Answer {
  call: Pick<Call, 'method' | 'path'>;
  give(game: Game, context: Context): Promise<Response>;
}

/** Something that a server does again and again by itself. */
export interface Job {
  /** Milliseconds between two rounds. */
  pause: number;
  run(game: Game): Promise<void>;
}

/** A player's open line. */
export interface Guest {
  /** Its player is known: until then a line says little and doesn't last. */
  admit?(): void;
  send(frame: string): void;
  /** Ends it; with a reason it is a refusal, unless another code is named. */
  close(reason?: string, code?: number): void;
}

/** What the server does with it. */
export interface Listener {
  hear(frame: string): void;
  /** `code` is what the line was closed with. */
  gone(code: number): void;
}

export interface Family {
  /** `create table if not exists …`, indexes too. Once released they stay as they are: `changes.ts` says what is new. */
  tables?: string[];
  answers: Answer[];
  jobs?: Job[];
  /** By address. */
  sockets?: Record<string, (game: Game, guest: Guest) => Listener>;
  /** Resolves once players would lose nothing by this server's end. */
  rest?(game: Game): Promise<void>;
  /** Lets go of what it keeps running. */
  close?(game: Game): void;
}

/** A page makes some 25 calls while it connects, and a dozen in ten seconds at a table. */
const mayCall = atMost(200, 10_000);

const STATUS: Partial<Record<Code, 400 | 401 | 404 | 409 | 413 | 429 | 500 | 503>> = {
  PAGAMENTO_NAO_CONFIRMADO: 409,
  NOT_YET: 503,
  JA_ENVIADA: 409,
  SESSION_INVALID: 401,
  NOT_FOUND: 404,
  CHAIN_UNAVAILABLE: 503,
  COTACAO_INDISPONIVEL: 503,
  SERVER_LEAVES: 503,
  TOO_MANY: 429,
  TOO_LONG: 413,
  SERVER_ERROR: 500,
};

export function answer<Sends extends v.GenericSchema, Replies extends v.GenericSchema, Signed extends Session>(
  call: Call<Sends, Replies, Signed>,
  give: (sent: v.InferOutput<Sends>, asker: Asker<Signed>) => Promise<v.InferInput<Replies>>,
): Answer {
  return {
    call,
    async give(game, context) {
      try {
        refuseBeginning(game, call);
        const asker = await askerOf(call, game, context);
        const read = v.safeParse(call.sends, await sentBy(context, call, asker.visitor));
        if (!read.success) throw new Refusal('BAD_REQUEST', wording(read.issues[0]));
        return context.json((await amongHome(homeOf(asker.visitor), () => give(read.output, asker))) as object);
      } catch (error) {
        const known = error instanceof Refusal;
        if (!known) report(error as Error);
        const { code, message } = known ? error : new Refusal('SERVER_ERROR', 'Something broke here. Try again.');
        return context.json(refusal(call.refusal, code, message), STATUS[code] ?? 400);
      }
    },
  };
}

/** The path's fields, the query's and the body's. */
async function sentBy(context: Context, call: Call, visitor: string): Promise<unknown> {
  const { req } = context;
  const body = call.method === 'POST' ? await bodyOf(context, visitor, call) : null;
  return { ...req.query(), ...Object(body), ...req.param() };
}

async function askerOf(call: Call, game: Game, context: Context): Promise<Asker<Session>> {
  const { req } = context;
  const { session } = call;
  const line = lineOf(context);
  const visitor = visitorOf(line, game.setup.proxies);
  // Without a line it is this process itself.
  if (visitor) needShare(call, visitor);
  const token = /^Bearer (.+)$/.exec(req.header('authorization') ?? '')?.[1] ?? null;
  const wallet = token && session !== 'none' ? await amongHome(homeOf(visitor), () => walletOf(game, token)) : null;
  if (!wallet && (session === 'required' || (token && session === 'optional'))) {
    throw new Refusal('SESSION_INVALID', 'Sign in with your wallet again.');
  }
  if (wallet && !mayCall(wallet)) throw tooMany();
  const address = originAsked(req, line, game.setup.proxies);
  return { game, wallet, token, origin: originOf(game, req.header('origin')) ?? address, address, visitor };
}

/** The words of a rule that has its own. All others would repeat what was sent, however long. */
function wording(issue: v.BaseIssue<unknown>): string {
  return issue.message.startsWith('Invalid ') ? `Something is wrong with "${v.getDotPath(issue)}".` : issue.message;
}

/** Null for a page without one, such as a file, and for one that has no business here. */
function originOf({ setup }: Game, origin = ''): string | null {
  if (!/^https?:/.test(origin) || setup.origins?.includes(origin) === false) return null;
  return origin;
}

/** The text alone: an error's other fields may hold what was asked of whom, with access keys. */
export function report(error: Error): void {
  console.error(error.stack ?? error.message);
}
