// Lines that stay open, beside the calls: who may have one, and how much may be said on it.
import { existsSync, readFileSync } from 'node:fs';
import { IncomingMessage, STATUS_CODES, type Server } from 'node:http';
import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { REFUSED, TABLE_SOCKET } from '../protocol/table-race.ts';
import type { Guest, Listener } from './answers.ts';
import type { Game } from './game.ts';
import { atMost, atOnce, homeOf, visitorOf } from './visitor.ts';

/** Open lines of one address: each holds a handle. A page that loads has seven, and a school shares one address. */
const LINES = 2_000;
/** Bytes of a message, and those that may wait for a player whose line stands still. No page cuts a message into parts. */
const SIZE = { maxPayload: 4096, maxFragments: 16 };
const WAITING = 1_000_000;
/** Milliseconds until a line must have said who it is, and what it may say until then. */
const STRANGER = { patience: 10_000, messages: 20 };
/** A page sends 30 to 200 a second, and after a pause of its line all of them arrive at once. */
const TALK = { messages: 5_000, span: 10_000 };

/** Names the header by which a server shows another one that it is no stranger. */
export const PEER_KEY = 'x-peer-key';

/** Codes that are never sent: a line that was closed without one, by a player who has left for good, and one that broke. */
export const CLOSED = 1005;
const BROKEN = 1006;

/** So that the other end of it learns the same. */
export function closeAs(line: Pick<WebSocket, 'close' | 'terminate'>, code: number, reason?: string): void {
  if (code === BROKEN) line.terminate();
  else if (code === CLOSED) line.close();
  else line.close(code, reason);
}

/** Who receives those that open a line. */
export interface Reception {
  game: Game;
  /** Whether its address has asked for little enough to open a line. */
  mayCall(request: IncomingMessage): boolean;
  /** A player's new line; null where there is nobody to talk to. */
  welcome(path: string, guest: Guest): Listener | null;
}

/** Only where no proxy stands in front: all come from that one. */
export function limitLines(server: Server, room = handles() / 2): void {
  const open = atOnce(LINES);
  const homes = new Map<string, Set<Socket>>();
  let all = 0;
  server.on('connection', (line) => {
    const visitor = visitorOf({ headers: {}, socket: line });
    const gone = open(visitor);
    if (!gone) return void line.destroy();
    const home = homeOf(visitor);
    const lines = homes.get(home) ?? new Set();
    homes.set(home, lines.add(line));
    line.once('close', () => {
      all--;
      gone();
      lines.delete(line);
      if (!lines.size) homes.delete(home);
    });
    if (++all <= room) return;
    // Somebody with many addresses could keep everybody out: whoever has most lines loses his last.
    const most = [...homes.values()].reduce((one, other) => (other.size > one.size ? other : one));
    const last = [...most].at(-1)!;
    most.delete(last);
    last.destroy();
  });
}

/** How many lines and files this process may have open. Where the system doesn't tell, nobody counts them. */
function handles(): number {
  const limits = '/proc/self/limits';
  const [, most] = (existsSync(limits) && /^Max open files +(\d+)/m.exec(readFileSync(limits, 'utf8'))) || [];
  return Number(most ?? Infinity);
}

/** Says no without a body, and ends the line. */
export function refuseLine(line: Duplex, status: number): void {
  line.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nconnection: close\r\n\r\n`, () => line.destroy());
}

/** Whoever offers HTTP/2 with a request wants an ordinary answer: only WebSockets are upgraded. */
export class Asked extends IncomingMessage {
  private offers: boolean | undefined;

  get upgrade(): boolean {
    return this.offers === true && (this.method === 'CONNECT' || /websocket/i.test(this.headers.upgrade ?? ''));
  }

  set upgrade(offers: boolean) {
    this.offers = offers;
  }
}

export function listen(server: Server, api: Reception): WebSocketServer {
  const sockets = new WebSocketServer({ noServer: true, ...SIZE });
  const warn = ({ url, headers }: IncomingMessage): void => {
    if (!url?.startsWith(TABLE_SOCKET) || !headers['sec-websocket-key']) return;
    server.off('request', warn);
    console.error(`A proxy passes no WebSockets on: until it does so for ${TABLE_SOCKET}, stake tables fill and no race begins.`);
  };
  server.on('request', warn);
  server.on('upgrade', (request, connection, head) => {
    const path = request.url?.split('?')[0] ?? '';
    // An error that nobody hears of ends the process.
    connection.on('error', () => undefined);
    const key = request.headers[PEER_KEY];
    // A stranger who says that he is a server, or one who looks for the server that was here before.
    if (key !== undefined && key !== api.game.key) return refuseLine(connection, 403);
    const isPeer = key !== undefined;
    if (!isPeer && !api.mayCall(request)) return refuseLine(connection, 429);
    sockets.handleUpgrade(request, connection, head, (socket) => {
      socket.on('error', () => undefined); // its close follows
      const admit = isPeer ? () => undefined : watch(socket);
      const listener = api.welcome(path, {
        admit,
        send(frame) {
          // Every tick would come far too late, and the memory be full of them.
          if (socket.bufferedAmount > WAITING) socket.terminate();
          else socket.send(frame);
        },
        close: (reason, code = reason === undefined ? CLOSED : REFUSED) => closeAs(socket, code, reason),
      });
      if (!listener) return socket.close(REFUSED, 'There is nobody here.');
      socket.on('message', (data: Buffer) => socket.readyState === socket.OPEN && listener.hear(data.toString()));
      socket.on('close', (code) => listener.gone(code));
    });
  });
  return sockets;
}

/** Cuts a line off that floods the server, or never says who it is. To be called once its player is known. */
function watch(socket: WebSocket): () => void {
  let mayTalk = atMost(STRANGER.messages, STRANGER.patience);
  const heard = (): void => {
    if (!mayTalk('')) socket.terminate();
  };
  for (const kind of ['message', 'ping', 'pong']) socket.on(kind, heard);
  const stranger = setTimeout(() => socket.terminate(), STRANGER.patience);
  socket.once('close', () => clearTimeout(stranger));
  return () => {
    clearTimeout(stranger);
    mayTalk = atMost(TALK.messages, TALK.span);
  };
}
