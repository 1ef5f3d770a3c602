// Reads the post behind a link that a player pasted. Only share networks are asked, and none can send us elsewhere.
import { beginningOf } from '../bodies.ts';

/** A network's host → where its posts are read, the link following in the query; empty: at the link itself. */
export type Networks = Record<string, string>;

/** Milliseconds, steps and bytes that one post may take. */
const PATIENCE = 8_000;
const STEPS = 3;
const LONGEST = 2_000_000;

export interface Post {
  /** The same for every way to write its link. */
  id: string;
  /** In small letters. */
  path: string;
  text: string;
}

/** Networks that number all their posts show one under every player's name. */
const idOf = (host: string, path: string): string => /\/status\/\d+/.exec(path)?.[0] ?? host + path;

/** Null for a link that is none of a network's, and for a post that can't be read. */
export async function readPost(networks: Networks, link: string): Promise<Post | null> {
  const url = URL.canParse(link) ? new URL(link) : null;
  const host = url && networkOf(networks, url);
  if (!host) return null;
  const reader = networks[host];
  const signal = AbortSignal.timeout(PATIENCE);
  // No post needs these, and some pages repeat them.
  url.search = url.hash = '';
  // There a post stands in a list, with others that have codes of their own.
  url.pathname = url.pathname.replace(/^\/s\//, '/');
  try {
    const path = decodeURIComponent(url.pathname).replace(/\/+$/, '').toLowerCase();
    const text = await read(networks, new URL(reader ? reader + encodeURIComponent(url.href) : url), signal);
    return text === null ? null : { id: idOf(host, path), path, text };
  } catch {
    return null; // no answer, or none in time
  }
}

async function read(networks: Networks, from: URL, signal: AbortSignal): Promise<string | null> {
  let at = from;
  for (let step = 0; step < STEPS; step++) {
    const reply = await fetch(at, { redirect: 'manual', signal });
    const onward = reply.status >= 300 && reply.status < 400 && reply.headers.get('location');
    if (!onward) return reply.ok && reply.body ? beginningOf(reply.body, (length) => length > LONGEST) : null;
    const next = new URL(onward, at);
    if (next.origin !== from.origin && !networkOf(networks, next)) return null;
    at = next;
  }
  return null;
}

/** The host of the settings that an address belongs to, by itself or as a part of it. */
function networkOf(networks: Networks, { protocol, hostname, port, username }: URL): string | undefined {
  if (protocol !== 'https:' || port || username) return undefined;
  return Object.keys(networks).find((host) => hostname === host || hostname.endsWith(`.${host}`));
}
