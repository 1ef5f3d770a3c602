// Who asks, by address on the internet, and how often.
import type { IncomingMessage } from 'node:http';
import { isIPv4 } from 'node:net';
import type { HttpBindings } from '@hono/node-server';
import type { Context } from 'hono';

type Line = Pick<IncomingMessage, 'headers' | 'socket'>;

/** Undefined for a request that came by no line. */
export const lineOf = ({ env }: Context): Line | undefined => (env as Partial<HttpBindings> | undefined)?.incoming;

/**
 * Each proxy adds whom it has heard, so the last entries come from our own; all before them is anybody's word. Of an IPv6
 * address the half counts that its provider has given out: the other half is anybody's choice. Empty without a line.
 */
export function visitorOf(line: Line | undefined, proxies = 0): string {
  const heard = [...listed(line, 'x-forwarded-for'), line?.socket.remoteAddress ?? ''];
  const address = heard.at(-1 - proxies) ?? heard[0]!;
  // Some name the port too.
  const inOld = address.replace(/^::ffff:/i, '').replace(/^([\d.]+):\d+$/, '$1');
  return isIPv4(inOld) ? inOld : networkOf(address.replace(/^\[(.*)\].*$/, '$1'));
}

/** The origin that a page knows this server by: a proxy that ends TLS asks with another one. */
export function originAsked({ url }: { url: string }, line: Line | undefined, proxies = 0): string {
  const { protocol, host } = new URL(url);
  const told = (name: string): string | undefined => {
    const all = proxies ? listed(line, name) : [];
    return all.at(-proxies) ?? all[0];
  };
  const asked = `${told('x-forwarded-proto') === 'https' ? 'https:' : protocol}//${told('x-forwarded-host') ?? host}`;
  return new URL(URL.canParse(asked) ? asked : url).origin;
}

function listed(line: Line | undefined, header: string): string[] {
  return String(line?.headers?.[header] ?? '').split(',').map((entry) => entry.trim()).filter(Boolean);
}

function networkOf(address: string): string {
  const [start = '', end] = address.split('::').map((groups) => groups.split(':').filter(Boolean));
  const missing = end ? 8 - start.length - end.length : 0;
  return [...start, ...Array<string>(missing).fill('0'), ...(end ?? [])].slice(0, 4).join(':');
}

/**
 * Whom all that a visitor does is counted for, and how many shares of a limit each has. A home has 256 IPv6 networks, which
 * would be a visitor each, so it has a share of its own, ten times as large.
 */
function countedFor(visitor: string): [who: string, shares: number][] {
  const [home] = /^(\w+:){3}\w*?(?=\w{1,2}$)/.exec(visitor) ?? [];
  return home ? [[visitor, 1], [`${home}/56`, 10]] : [[visitor, 1]];
}

/** The network of a home, or the one address that it has. */
export const homeOf = (visitor: string): string => countedFor(visitor).at(-1)![0];

/** Tells for each visitor whether it is still one of so many in a span of milliseconds. Every server counts by itself. */
export function atMost(most: number, span: number): (visitor: string, much?: number) => boolean {
  const counts = new Map<string, number>();
  let begun = -Infinity;
  return (visitor, much = 1) => {
    const now = Date.now();
    // A clock that was put back would leave everybody waiting for as long.
    if (Math.abs(now - begun) >= span) {
      counts.clear();
      begun = now;
    }
    return countedFor(visitor).every(([who, shares]) => {
      const count = (counts.get(who) ?? 0) + much;
      counts.set(who, count);
      return count <= most * shares;
    });
  };
}

/** Lets each visitor have so much at a time. Returns what gives it back; null for whoever would have too much. */
export function atOnce(most: number): (visitor: string, much?: number) => (() => void) | null {
  const taken = new Map<string, number>();
  return (visitor, much = 1) => {
    const counted = countedFor(visitor);
    const add = (more: number): void => {
      for (const [who] of counted) {
        const now = (taken.get(who) ?? 0) + more;
        if (now) taken.set(who, now);
        else taken.delete(who);
      }
    };
    if (counted.some(([who, shares]) => (taken.get(who) ?? 0) + much > most * shares)) return null;
    add(much);
    return () => add(-much);
  };
}
