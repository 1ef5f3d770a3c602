// What a request brings along, and what others answer. Until its end has come it fills the memory, so it must be short, and quick.
import type { Context } from 'hono';
import type { Call } from '../protocol/call.ts';
import { Refusal, tooMany } from './refusal.ts';
import { atOnce, homeOf } from './visitor.ts';

/** Bytes of all requests of one address that are on their way. */
const takeRoom = atOnce(50_000_000);

const tooLong = (): Refusal => new Refusal('TOO_LONG', 'That is too much.');

/** Objects, lists and what stands in them: no page sends more than some hundreds, and each takes as long to read as a hundred letters. */
const MOST_PARTS = 2_000;
const [OBJECT, LIST, NEXT] = Buffer.from('{[,');

/** The text of an answer up to where it is too much; the rest never comes. `more` of its bytes have just come. */
export async function beginningOf(body: ReadableStream<Uint8Array>, isTooMuch: (length: number, more: number) => boolean): Promise<string> {
  const chunks: Uint8Array[] = [];
  let length = 0;
  for await (const chunk of body as unknown as AsyncIterable<Uint8Array>) {
    chunks.push(chunk);
    length += chunk.length;
    if (isTooMuch(length, chunk.length)) break;
  }
  return Buffer.concat(chunks).toString();
}

/** The request's JSON; null for what is none. */
export async function bodyOf(context: Context, visitor: string, { longest = 20_000, patience = 30_000 }: Partial<Call> = {}): Promise<unknown> {
  const giveBack = takeRoom(homeOf(visitor), longest);
  if (!giveBack) throw tooMany();
  const reader = context.req.raw.body?.getReader();
  let isLate = false;
  const late = setTimeout(() => {
    isLate = true;
    void reader?.cancel();
  }, patience);
  try {
    const bytes = Buffer.allocUnsafe(longest);
    let length = 0;
    for (let next = await reader?.read(); next?.value; next = await reader?.read()) {
      if (length + next.value.length > longest) {
        // The rest of it is never read, so nothing else can come on this connection.
        context.header('connection', 'close');
        throw tooLong();
      }
      bytes.set(next.value, length);
      length += next.value.length;
    }
    // A phone that slept meanwhile sends it again, and nothing is lost.
    if (isLate) throw new Refusal('NOT_YET', 'The server did not answer. Try again in a moment.');
    for (let at = 0, parts = 0; at < length; at++) {
      const letter = bytes[at];
      if ((letter === OBJECT || letter === LIST || letter === NEXT) && ++parts > MOST_PARTS) throw tooLong();
    }
    return JSON.parse(bytes.toString('utf8', 0, length));
  } catch (error) {
    if (error instanceof Refusal) throw error;
    return null;
  } finally {
    clearTimeout(late);
    giveBack();
  }
}
