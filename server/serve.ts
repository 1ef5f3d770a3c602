// The game server on its one port: pages with their settings, pictures and sounds, and all that the API answers.
import { existsSync, readFileSync, type ReadStream } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { join } from 'node:path';
import { Transform } from 'node:stream';
import { getRequestListener } from '@hono/node-server';
import sirv from 'sirv';
import { writeSettings } from '../protocol/settings.ts';
import { FORECAST } from '../protocol/weather.ts';
import { report } from './answers.ts';
import type { Api } from './api.ts';
import { WrongSetting } from './environment.ts';
import { keeper } from './kept.ts';
import { Asked, limitLines, listen, refuseLine } from './lines.ts';
import { pageHeaders } from './page-headers.ts';
import { inTurn } from './turns.ts';
import { homeOf, originAsked, visitorOf } from './visitor.ts';

export interface Site {
  address: string;
  /** Takes nobody new, and gives what is under way so many milliseconds. Resolves when nobody is left. */
  close(patience?: number): Promise<void>;
}

/** What the API answers to whoever only reads. */
const CALL = new RegExp(`^(/api/|${FORECAST})`);
const PAGE = /^[^.?]*(\.html)?(\?|$)/;
/** Every address under it is one page. */
const RETURN_PAGE = /^\/volta([/?.]|$)/;
const ASSET_LINKS = '/.well-known/assetlinks.json';
/** Bytes of a song that are sent at once, and then each second. Some browsers play from the third piece of 64 kB on. */
const MUSIC = { ahead: 200e3, pace: 20e3 };

/** Milliseconds for which a proxy's idle line stays open. Most keep theirs for a minute, and who asks while it closes gets no answer. */
const IDLE = 75_000;

/** Milliseconds until what the API answers must have been taken, the slowest upload included. Until then it fills the memory. */
const TAKEN = 240_000;

export interface Place {
  /** Null listens on every address of this machine. */
  host?: string | null;
  /** The folder holds pictures and sounds too; else they come from the sources. */
  whole?: boolean;
  /** Milliseconds in which an answer of the API must be taken. */
  taken?: number;
}

/** Serves the folder of built pages before all else. Port 0 takes any free one. Without an API the pages have no server. */
export function serve(port: number, built: string, api?: Api, place: Place = {}): Promise<Site> {
  const { host = 'localhost', whole = false, taken = TAKEN } = place;
  const folders = (whole ? [built] : [built, 'public']).map((folder) => sirv(folder, { dev: true, etag: true, brotli: true, gzip: true }));
  const mayKeep = keeper(built);
  // Health checks often name no host.
  const answer = api && getRequestListener(api.fetch, { hostname: 'localhost' });
  const handle = (request: IncomingMessage, response: ServerResponse): void => {
    // A player's picture, or an advertiser's, is never taken for a page.
    response.setHeader('x-content-type-options', 'nosniff');
    if (answer && (request.method === 'POST' || request.method === 'OPTIONS' || CALL.test(request.url ?? ''))) {
      const late = setTimeout(() => request.socket.destroy(), taken).unref();
      response.once('close', () => clearTimeout(late));
      void answer(request, response);
      return;
    }
    const returned = RETURN_PAGE.test(request.url ?? '');
    if (returned || PAGE.test(request.url ?? '')) {
      const url = `http://${request.headers.host ?? ''}`;
      const origin = originAsked({ url: URL.canParse(url) ? url : 'http://localhost' }, request, api?.game.setup.proxies);
      response.setHeaders(new Map(Object.entries(pageHeaders(origin))));
    }
    const page = (api || returned) && pageWithSettings(built, returned ? '/volta' : request.url, api);
    if (page) {
      // Its address may carry a wallet's answer.
      response.writeHead(200, { 'content-type': 'text/html;charset=utf-8', 'cache-control': returned ? 'no-store' : 'no-cache' }).end(page);
      return;
    }
    dropOddRange(request);
    closeFileWithLine(response, request.socket);
    if (request.url?.startsWith('/assets/tracks/')) paceMusic(response);
    if (mayKeep(request.url ?? '')) response.setHeader('cache-control', 'public, max-age=31536000, immutable');
    if (/^\/(version\.json|\.well-known\/)/.test(request.url ?? '')) {
      // Apps ask from an origin of their own.
      response.setHeader('cache-control', 'no-store').setHeader('access-control-allow-origin', '*');
    }
    if (api && request.url === ASSET_LINKS) {
      response.setHeader('content-type', 'application/json').end(JSON.stringify(api.game.setup.assetLinks ?? []));
      return;
    }
    const refuse = () => void response.writeHead(404, { 'content-type': 'text/plain', 'cache-control': 'no-cache' }).end('Not found');
    const find = ([folder, ...others]: typeof folders): void => (folder ? folder(request, response, () => find(others)) : refuse());
    find(folders);
  };
  /** Lines with an answer that waits for its turn. */
  const early = new WeakSet<Socket>();
  const server = createServer({ IncomingMessage: Asked, requireHostHeader: false }, (request, response) => {
    // Whoever has the last byte of an answer may ask again before we know. No browser or proxy asks for more than that.
    if (!response.socket) {
      if (early.has(request.socket)) return void request.destroy();
      early.add(request.socket);
      response.once('socket', () => early.delete(request.socket));
    }
    inTurn(homeOf(visitorOf(request, api?.game.setup.proxies)), () => {
      // A file would wait for a close that has been.
      if (request.socket.destroyed) return;
      try {
        handle(request, response);
      } catch (error) {
        response.writeHead(statusOf(error), { 'cache-control': 'no-store' }).end();
      }
    });
  });
  // The second is for lines that were opened before anybody asks.
  if (api?.game.setup.proxies) server.keepAliveTimeout = server.headersTimeout = IDLE;
  else limitLines(server);
  const sockets = api && listen(server, api);
  return new Promise((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => reject(LISTENING[error.code!]?.(port, host) ?? error));
    server.listen(port, host ?? undefined, () => {
      const address = `http://${host ?? 'localhost'}:${(server.address() as AddressInfo).port}`;
      const close = async (patience = 0): Promise<void> => {
        // Idle lines are closed at once, and the others after their next answer: a proxy's are never idle for long.
        server.keepAliveTimeout = 1;
        server.prependListener('request', (_, response) => void response.setHeader('connection', 'close'));
        const closed = new Promise((resolve) => server.close(resolve));
        const end = (): void => {
          for (const socket of sockets?.clients ?? []) socket.terminate();
          server.closeAllConnections();
        };
        const timer = setTimeout(end, patience);
        if (!patience) end();
        await closed;
        clearTimeout(timer);
      };
      resolve({ address, close });
    });
  });
}

/** Why a server can't listen, by the system's code. */
const LISTENING: Record<string, (port: number, host: string | null) => WrongSetting> = {
  EADDRINUSE: (port) => new WrongSetting('PORT', `must be another one: ${port} is taken`),
  EACCES: (port) => new WrongSetting('PORT', `must be another one: this user may not listen on ${port}`),
  EADDRNOTAVAIL: (_, host) => new WrongSetting('HOST', `must be an address of this machine: ${host} is none`),
  ENOTFOUND: (_, host) => new WrongSetting('HOST', `must be an address of this machine: ${host} is none`),
};

function pageWithSettings(built: string, url = '', api?: Api): string | undefined {
  const name = /^\/([\w-]*)(?:\.html)?(?:\?|$)/.exec(url)?.[1];
  const file = name !== undefined && join(built, `${name || 'index'}.html`);
  if (!file || !existsSync(file)) return undefined;
  const page = readFileSync(file, 'utf8');
  return api ? writeSettings(page, api.game.settings) : page;
}

/** Sends music a little faster than it plays: at full speed it would keep the line from the pictures. */
function paceMusic(response: ServerResponse): void {
  response.once('pipe', (file: ReadStream) => {
    const begun = performance.now();
    let sent = 0;
    const pace = new Transform({
      transform(chunk: Buffer, _, next) {
        sent += chunk.length;
        const early = begun + ((sent - MUSIC.ahead) / MUSIC.pace) * 1000 - performance.now();
        setTimeout(next, Math.max(0, early), null, chunk);
      },
    });
    file.unpipe(response);
    file.pipe(pace).pipe(response);
  });
}

/** The file library ends the process over a range that runs backwards or has no bounds; without one it sends the whole file. */
function dropOddRange({ headers }: IncomingMessage): void {
  const [, from, to] = /^bytes=(\d{1,15})-(\d{0,15})$/.exec(headers.range ?? '') ?? [];
  if (from === undefined || (to && Number(to) < Number(from))) delete headers.range;
}

/** A file that went away in this moment, as when a release moves in, is no fault; that no handle is left to open it is one. */
function statusOf(error: unknown): 404 | 503 {
  if ((error as NodeJS.ErrnoException).code === 'ENOENT') return 404;
  report(error as Error);
  return 503;
}

/**
 * The library leaves the file of a broken-off download open, and a file that can't be read to nobody. An answer that still waits
 * for its turn never hears that the line is gone: the line itself does.
 */
function closeFileWithLine(response: ServerResponse, line: Socket): void {
  response.once('pipe', (file: ReadStream) => {
    const close = (): void => void file.destroy();
    file.once('error', (error) => {
      // Its head says already that all is well, but it leaves with the first byte.
      if (response.socket && !file.bytesRead) refuseLine(line, statusOf(error));
      else response.destroy();
    });
    line.once('close', close);
    file.once('close', () => line.off('close', close));
  });
}
