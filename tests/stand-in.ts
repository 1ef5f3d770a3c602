// Another service on this machine, in place of a real one.
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { onTestFinished } from 'vitest';

/** Answers until the test ends. Resolves to its address. */
export async function standIn(answer: RequestListener): Promise<string> {
  const service = createServer(answer).listen(0);
  onTestFinished(() => void service.close());
  await once(service, 'listening');
  return `http://localhost:${(service.address() as AddressInfo).port}`;
}
