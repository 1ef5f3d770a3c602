// A call to the game server, as page and server both know it: where it goes, what it sends, what comes back. The server
// checks what it gets by `sends`, the page by `replies`; amounts are decimal text on the way and `bigint` at both ends.
import * as v from 'valibot';
import type { Envelope } from './errors.ts';

/** Whether the player must be signed in; with `optional` the token is sent when there is one. */
export type Session = 'none' | 'optional' | 'required';

export interface Call<
  Sends extends v.GenericSchema = v.GenericSchema,
  Replies extends v.GenericSchema = v.GenericSchema,
  Signed extends Session = Session,
> {
  method: 'GET' | 'POST';
  /** From the server's base on; `:name` stands for a field of what is sent. */
  path: string;
  session: Signed;
  /** In which envelope a refusal comes. */
  refusal: Envelope;
  /** Most bytes of a request, where 20,000 are too few. */
  longest?: number;
  /** Milliseconds that a long one may take on a slow line. */
  patience?: number;
  /** The body, or the query of a GET. */
  sends: Sends;
  replies: Replies;
}

/** What the page hands in, and gets once the reply is checked. */
export type Sent<Of extends Call> = v.InferInput<Of['sends']>;
export type Reply<Of extends Call> = v.InferOutput<Of['replies']>;

/** Keeps the types of what is sent and replied. */
export function call<Sends extends v.GenericSchema, Replies extends v.GenericSchema, Signed extends Session>(
  definition: Call<Sends, Replies, Signed>,
): Call<Sends, Replies, Signed> {
  return definition;
}

/** Where the call goes, and its JSON body; a GET has none. */
export function addressOf<Of extends Call>(call: Of, sent: Sent<Of>): { path: string; body?: object } {
  const rest = { ...(sent as Record<string, unknown>) };
  const path = call.path.replace(/:(\w+)/g, (_, name: string) => {
    const value = encodeURIComponent(String(rest[name]));
    delete rest[name];
    return value;
  });
  if (call.method === 'POST') return { path, body: rest };
  const query = Object.entries(rest).filter(([, value]) => value !== undefined);
  const text = query.map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`).join('&');
  return { path: text ? `${path}?${text}` : path };
}

/** Checks a reply before anybody trusts it; throws when it isn't what the call promises. */
export function readReply<Of extends Call>(call: Of, reply: unknown): Reply<Of> {
  const read = v.safeParse(call.replies, reply);
  if (!read.success) throw new Error(`${call.path}: ${v.summarize(read.issues)}`);
  return read.output;
}
