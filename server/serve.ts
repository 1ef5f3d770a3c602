// The local game server: serves the pages, their scripts and the pictures and sounds.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import sirv from 'sirv';

export type Site = { address: string; close(): void };

/** Serves built pages before all else. Listens on this machine only; port 0 takes any free one. */
export function serve(port: number, built = 'dist'): Promise<Site> {
  const pages = sirv(built, { dev: true, etag: true });
  const assets = sirv('public', { dev: true, etag: true });
  const server = createServer((request, response) => {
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
