// Where the game's tab and the page that Phantom opens leave things for each other, in the browser that both share.

/** A message on this channel: `id` of the request, and `q`. */
export const CHANNEL = 'znk-pdl';
/** The request that is out now. In the shared store it never holds a key. */
export const PENDING = 'znk.pdl.pend';
/** The id of the last request that has ended without a yes: one that comes now does nothing. */
export const OVER = 'znk.pdl.fim';
/** With the request's id behind it: `q`, Phantom's answer as it came, still sealed, and `t`, when. */
export const REPLY = 'znk.pdl.resp.';

export interface DeepLinkReply {
  q: string;
  /** Milliseconds since the epoch. */
  t: number;
}
