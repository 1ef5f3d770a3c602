// Who asks, by address on the internet, and how often.
import { isIPv4 } from 'node:net';
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';

/** Of an IPv6 address the half that its provider has given out: the other half is anybody's choice. Empty without a line. */
export function visitorOf({ env }: Context): string {
  const address = (env as Partial<HttpBindings> | undefined)?.incoming?.socket.remoteAddress ?? '';
  const inOld = address.replace(/^::ffff:/i, '');
  return isIPv4(inOld) ? inOld : networkOf(address);
}

function networkOf(address: string): string {
  const [start = '', end] = address.split('::').map((groups) => groups.split(':').filter(Boolean));
  const missing = end ? 8 - start.length - end.length : 0;
  return [...start, ...Array<string>(missing).fill('0'), ...(end ?? [])].slice(0, 4).join(':');
}

/** Tells for each visitor whether it is still one of so many in a span of milliseconds. Every server counts by itself. */
export function atMost(most: number, span: number): (visitor: string) => boolean {
  const counts = new Map<string, number>();
  let ends = 0;
  return (visitor) => {
    if (Date.now() > ends) {
      counts.clear();
      ends = Date.now() + span;
    }
    const count = (counts.get(visitor) ?? 0) + 1;
    counts.set(visitor, count);
    return count <= most;
  };
}
