// Asks the game server. Its refusals come in three envelopes; they all become one error here.
import { T } from './translate.ts';

export class RequestError extends Error {
  /** What callers steer by, such as "PAGAMENTO_NAO_CONFIRMADO". */
  readonly code: string;
  /** HTTP status; 0 when no answer came. */
  readonly status: number;

  constructor(message: string, code: string, status: number, options?: ErrorOptions) {
    super(message, options);
    this.code = code;
    this.status = status;
  }
}

/** HTTP status of what wasn't done, because too much was asked at once. */
export const TOO_MANY = 429;
/** Milliseconds until the same is asked again, and how many times: that outlasts the span in which a server counts. */
const LATER = 3_500;
const MORE = 3;

interface RequestOptions {
  method?: 'GET' | 'POST';
  body?: unknown;
  /** Token of the signed-in player. */
  token?: string | null;
  /** Milliseconds. */
  timeout?: number;
}

export type Reply = Record<string, unknown>;

/** The reply's JSON object. Without one somebody else than the server has answered: that fails too, as `NO_JSON`. */
export async function request(url: string, options: RequestOptions = {}): Promise<Reply> {
  const { body, token, timeout = 15_000, method = body === undefined ? 'GET' : 'POST' } = options;
  const headers: Record<string, string> = {};
  if (body !== undefined) headers['content-type'] = 'application/json';
  if (token) headers['authorization'] = `Bearer ${token}`;

  const ask = (): Promise<Response> =>
    fetch(url, { method, headers, ...(body !== undefined && { body: JSON.stringify(body) }), signal: AbortSignal.timeout(timeout) });
  const response = await untilAdmitted(ask).catch((cause: Error) => {
    throw new RequestError(T('The server did not answer. Try again in a moment.'), cause.name === 'TimeoutError' ? 'TIMEOUT' : 'NETWORK', 0, { cause });
  });
  const reply: unknown = await response.json().catch(() => null);
  if (typeof reply !== 'object' || reply === null) {
    throw new RequestError(`erro ${response.status}`, 'NO_JSON', response.status);
  }
  if (!response.ok) throw refusal(reply as Reply, response.status);
  return reply as Reply;
}

export async function untilAdmitted(ask: () => Promise<Response>): Promise<Response> {
  for (let left = MORE; ; left--) {
    const response = await ask();
    if (response.status !== TOO_MANY || left === 0) return response;
    await new Promise((again) => setTimeout(again, LATER));
  }
}

function refusal(reply: Reply, status: number): RequestError {
  const { error } = reply;
  const inner = asRecord(error);
  const code = text(inner['code']) || text(error);
  const message = text(inner['message']) || text(reply['detail']) || text(reply['message']) || text(error);
  return new RequestError(message || `erro ${status}`, code, status);
}

function asRecord(value: unknown): Reply {
  return typeof value === 'object' && value !== null ? (value as Reply) : {};
}

function text(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
