// The same race on every machine: Node, Chromium, Firefox and WebKit must agree to the last bit.
import { spawn, type ChildProcess } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { findProgram } from '../../tools/chromium.ts';
import { bundle } from '../../tools/site.ts';
import { loadSource, openPage } from './page.ts';
import { raceFingerprints } from './races.ts';

/**
 * Worked out once in Node when the module loads; both tests compare with this one result.
 */
const here = raceFingerprints();

test('Chromium runs the races that Node runs', async () => {
  const page = await openPage('/');
  await loadSource(page, 'tests/browser/races.ts');
  // Passed as a string because `unit` exists in the page alone: it is the global under which the
  // loaded source offers its exports.
  const there = await page.evaluate('unit.raceFingerprints()');
  expect(there).toEqual(here);
});

const firefox = findProgram(['firefox-esr', 'firefox']);
/** The engine of every iPhone. Debian's webkit2gtk-driver brings a browser for it, which needs a screen. */
const webkit = ['x86_64', 'aarch64'].map((machine) => `/usr/lib/${machine}-linux-gnu/webkit2gtk-4.1/MiniBrowser`).find((file) => existsSync(file));
const screen = findProgram(['xvfb-run']);

const others = [
  { name: 'Firefox', command: firefox && ((profile: string) => [firefox, '--headless', '--no-remote', '--profile', profile]) },
  { name: 'WebKit', command: webkit && screen && (() => [screen, '-a', webkit]) },
];

test.each(others)('$name runs the races that Node runs', async ({ name, command }) => {
  if (!command) {
    console.log(`${name} is not installed`);
    return;
  }
  const script = await bundle('tests/browser/races.ts');
  const profile = mkdtempSync(join(tmpdir(), 'races-'));
  const there = await new Promise((resolve) => {
    // These browsers are started, not remote-controlled, so the page reports by itself: GET
    // delivers the script, which runs the races and posts the fingerprints back to the same
    // address.
    const server = createServer((request, response) => {
      if (request.method === 'GET') {
        const post = "fetch('/', { method: 'POST', body: JSON.stringify(unit.raceFingerprints()) })";
        response.setHeader('content-type', 'text/html');
        response.end(`<!doctype html><meta charset="utf-8"><script>${script};${post}</script>`);
        return;
      }
      let body = '';
      request.on('data', (part) => (body += part));
      request.on('end', () => {
        response.end();
        // A negative pid means the whole process group, which exists because the browser was
        // started detached. Killing the parent alone could leave its helpers running.
        process.kill(-browser.pid!);
        server.close();
        resolve(JSON.parse(body));
      });
    });
    // Set further down, after the server listens. The handler can read it because requests come
    // from the browser, which has been started by then.
    let browser: ChildProcess;
    // Port 0 lets the system choose a free one. It is known once the server listens, so the
    // browser is started in here.
    server.listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo;
      const [program, ...options] = command(profile);
      // A group of its own ends with its helpers.
      browser = spawn(program!, [...options, `http://127.0.0.1:${port}`], { detached: true, stdio: 'ignore' });
    });
  });
  // The helpers may still be writing while they die, so the removal is tried again a few times.
  rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
  expect(there).toEqual(here);
});
