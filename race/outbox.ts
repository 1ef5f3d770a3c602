// Results that count beyond this page. Each is written down before it is sent, and stays until the server has had its last
// word: a page may be closed at the flag, and a phone be without a line for days.
import type { RaceLog } from '../sim/recorder.ts';
import { messageOf, semErro } from '../ui/attempt.ts';
import { RequestError } from '../ui/request.ts';
import { local } from '../ui/store.ts';
import { toast } from '../ui/toast.ts';
import { T } from '../ui/translate.ts';
import { notYet } from '../wallet/payments/insist.ts';
import { solana } from '../wallet/solana-config.ts';

export interface Result {
  /** The race's number: only the page that raced it knows it, so it is all that the server asks for. */
  raceId: string;
  log: RaceLog;
}

interface Way<Kind extends Result, Answer> {
  send(result: Kind): Promise<Answer>;
  /** For a result whose own page is gone: says what it has earned. */
  tell(result: Kind, answer: Answer): void;
}

interface Written extends Result {
  way: string;
  /** Milliseconds since 1970: they go in the order in which they were raced. */
  at: number;
}

const KEY = 'znk.resultado.';
/** Milliseconds in which a result is left to the page that raced it. */
const FRESH = 10_000;
/** Milliseconds between two rounds: each pause is twice the last, up to a minute. */
const PAUSE = 2_000;
const LONGEST = 60_000;
/** Rounds in vain after which the player hears of it. */
const PATIENCE = 3;

const ways = new Map<string, Way<Result, unknown>>();
/** What a full store didn't take lives as long as the page. */
const unwritten = new Map<string, Written>();
/** Who waits for an answer on this page. */
const awaited = new Map<string, { resolve(answer: unknown): void; reject(error: unknown): void }>();

export function outbox<Kind extends Result, Answer>(way: string, how: Way<Kind, Answer>) {
  ways.set(way, how);
  /** For a race whose flag has fallen, and whose page may be gone before it can hand it in. */
  const keep = (result: Kind): void => {
    const written = { ...result, way, at: Date.now() };
    if (local.setJson(KEY + result.raceId, written)) unwritten.delete(result.raceId);
    else unwritten.set(result.raceId, written);
    // Its player may leave while the car rolls on.
    sendLater(2 * FRESH);
  };
  /** Resolves to the server's answer, however late it comes; rejects with its refusal. */
  const handIn = (result: Kind): Promise<Answer> => {
    keep(result);
    const answer = new Promise((resolve, reject) => awaited.set(result.raceId, { resolve, reject }));
    rounds = 0;
    void sendAll();
    return answer as Promise<Answer>;
  };
  return { keep, handIn };
}

/** Whatever other pages have left goes now, and when a line comes back. */
export function startSending(): void {
  addEventListener('online', () => void sendAll());
  void sendAll();
}

/** Nobody may think of that race any more. */
export const refused = (reason: string): string => `${T('A race of yours does not count:')} ${T(reason)}`;

function waiting(): Written[] {
  const stored = local.keys().filter((key) => key.startsWith(KEY)).map((key) => local.getJson(key) as Written | null);
  const all = new Map(stored.flatMap((result) => (result?.log ? [[result.raceId, result]] : [])));
  for (const [raceId, result] of unwritten) all.set(raceId, result);
  return [...all.values()].sort((a, b) => a.at - b.at);
}

let sending = false;
/** In a row, with something left each time. */
let rounds = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

function sendLater(pause: number): void {
  clearTimeout(timer);
  timer = setTimeout(() => void sendAll(), pause);
}

async function sendAll(): Promise<void> {
  if (sending || !solana.SERVER) return;
  sending = true;
  // Tabs see each other's store a moment late: of several that open at once one sends what is left, or all would tell of it.
  const { locks } = globalThis.navigator ?? {};
  const alone = (free: Lock | null): Promise<void> => sendRound(free !== null);
  // Browsers that keep no store for the page refuse the lock too.
  await (locks ? locks.request(KEY, { ifAvailable: true }, alone).catch(() => sendRound(true)) : sendRound(true));
  sending = false;
  if (waiting().length === 0) return;
  sendLater(Math.min(PAUSE * 2 ** rounds, LONGEST));
  if (++rounds === PATIENCE && awaited.size > 0) toast(T('No answer yet. Your result is kept here and will be sent again.'), 'harm');
}

/** One after the other, and each once: what is handed in meanwhile goes with them. */
async function sendRound(leftToo: boolean): Promise<void> {
  const tried = new Set<string>();
  const mine = ({ raceId, at }: Written): boolean => awaited.has(raceId) || (leftToo && Math.abs(Date.now() - at) > FRESH);
  for (;;) {
    const next = waiting().find((result) => !tried.has(result.raceId) && mine(result));
    if (!next) return;
    tried.add(next.raceId);
    await send(next);
  }
}

async function send(result: Written): Promise<void> {
  const { raceId, way } = result;
  const own = awaited.get(raceId);
  /** False if another tab was faster: then it has told the player. */
  const drop = (): boolean => {
    const first = unwritten.delete(raceId) || local.get(KEY + raceId) !== null;
    local.remove(KEY + raceId);
    awaited.delete(raceId);
    return first;
  };
  try {
    const answer = await ways.get(way)!.send(result);
    const first = drop();
    if (own) own.resolve(answer);
    else if (first) semErro(() => ways.get(way)!.tell(result, answer));
  } catch (error) {
    // A part of the game that can't be loaded is no word of the server, nor is a session that has ended.
    if (!(error instanceof RequestError) || error.status === 401 || notYet(error)) return;
    const first = drop();
    if (own) own.reject(error);
    else if (first) toast(refused(messageOf(error)), 'harm');
  }
}
