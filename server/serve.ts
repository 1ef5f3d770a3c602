// The local game server: serves the pages, their scripts and the pictures and sounds.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Readable } from 'node:stream';
import sirv from 'sirv';

export type Site = { address: string; close(): void };

/** Serves the folder of built pages before all else. Listens on this machine only; port 0 takes any free one. */
export function serve(port: number, built: string): Promise<Site> {
  const pages = sirv(built, { dev: true, etag: true });
  const assets = sirv('public', { dev: true, etag: true });
  const server = createServer((request, response) => {
    dropOddRange(request);
    closeFileWithAnswer(response);
    const refuse = () => void response.writeHead(404, { 'content-type': 'text/plain' }).end('Not found');
    pages(request, response, () => assets(request, response, refuse));
  });
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, 'localhost', () => {
      const address = `http://localhost:${(server.address() as AddressInfo).port}`;
      resolve({ address, close: () => server.close() });
    });
  });
}

/** The file library ends the process over a range that runs backwards or has no bounds; without one it sends the whole file. */
function dropOddRange({ headers }: IncomingMessage): void {
  const [, from, to] = /^bytes=(\d{1,15})-(\d{0,15})$/.exec(headers.range ?? '') ?? [];
  if (from === undefined || (to && Number(to) < Number(from))) delete headers.range;
}

/** The library leaves the file of a broken-off download open, and a file that can't be read to nobody. */
function closeFileWithAnswer(response: ServerResponse): void {
  response.once('pipe', (file: Readable) => {
    file.once('error', () => response.destroy());
    response.once('close', () => file.destroy());
  });
}
