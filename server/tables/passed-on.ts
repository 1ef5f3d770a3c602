// A player's line that reached another server than the one that runs the race: each frame goes on to that one and back, and
// so does the code with which either end closes. The database names the server, with a key that strangers don't have.
import { WebSocket } from 'ws';
import { TABLE_SOCKET } from '../../protocol/table-race.ts';
import type { Guest, Listener } from '../answers.ts';
import { closeAs, PEER_KEY } from '../lines.ts';

/** How the table's row names a server: where the others reach it, if they can, and the key that opens its door to them. */
export const hostName = (address: string | undefined, key: string): string => (address ? `${address}#${key}` : key);

export const isReachable = (host: string): boolean => host.includes('#');

/** Milliseconds. */
const PATIENCE = 5_000;

/** `first` is what the player has said already. */
export function passOn(host: string, first: string, guest: Guest): Listener {
  const [address = '', key] = host.split('#');
  const line = lineTo(address, guest, { [PEER_KEY]: key });
  line.hear(first);
  return line;
}

export function lineTo(server: string, guest: Guest, headers = {}): Listener {
  const line = new WebSocket(server.replace(/^http/, 'ws') + TABLE_SOCKET, { headers, handshakeTimeout: PATIENCE, perMessageDeflate: false });
  const early: string[] = [];
  line.on('open', () => early.forEach((frame) => line.send(frame)));
  line.on('message', (frame) => guest.send(String(frame)));
  line.on('error', () => undefined); // its close follows
  line.on('close', (code, reason) => guest.close(String(reason), code));
  return {
    hear: (frame) => (line.readyState === WebSocket.CONNECTING ? void early.push(frame) : line.send(frame)),
    gone: (code) => closeAs(line, code),
  };
}
