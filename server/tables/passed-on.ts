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

/** Servers of which the log says so already: pages call again every three seconds. */
const silent = new Set<string>();

export function lineTo(server: string, guest: Guest, headers = {}): Listener {
  const line = new WebSocket(server.replace(/^http/, 'ws') + TABLE_SOCKET, { headers, handshakeTimeout: PATIENCE, perMessageDeflate: false });
  const early: string[] = [];
  let isGone = false;
  line.on('open', () => {
    silent.delete(server);
    early.forEach((frame) => line.send(frame));
  });
  line.on('message', (frame) => guest.send(String(frame)));
  // Its close follows.
  line.on('error', ({ message }) => {
    if (isGone || silent.has(server)) return;
    silent.add(server);
    console.error(`A player can't reach a race: ${server}, the PEER_ADDRESS of the server that runs it, does not answer (${message}).`);
  });
  line.on('close', (code, reason) => guest.close(String(reason), code));
  return {
    hear: (frame) => (line.readyState === WebSocket.CONNECTING ? void early.push(frame) : line.send(frame)),
    gone(code) {
      isGone = true;
      closeAs(line, code);
    },
  };
}
