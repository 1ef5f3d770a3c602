// `npm start`, as developers have it open all day.
import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync, utimesSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { freePort } from './postgres.ts';

/**
 * Runs `npm start` with a port and a data folder of its own, so that several can run side by side,
 * and resolves once it reports that the game is ready.
 */
async function start() {
  const data = mkdtempSync(join(tmpdir(), 'started-'));
  const port = await freePort();
  const npm = spawn('npm', ['start'], { env: { ...process.env, PORT: String(port), DATA: data }, stdio: ['ignore', 'pipe', 'inherit'] });
  let said = '';
  npm.stdout.on('data', (text) => (said += String(text)));
  onTestFinished(async () => {
    npm.kill();
    // The folder may go when the server no longer answers; until then it may still be in use.
    await expect.poll(answers).toBe(false);
    rmSync(data, { recursive: true });
  });
  const page = async (): Promise<string> => (await fetch(`http://localhost:${port}/`)).text();
  const answers = (): Promise<boolean> => page().then(() => true, () => false);
  await expect.poll(() => said).toContain('The game is ready');
  return { npm, page, answers, said: () => said };
}

test.skipIf(process.platform === 'win32')('two in one folder follow their sources, and end with their npm', async () => {
  const [one, other] = await Promise.all([start(), start()]);
  // Read before the restart, to be compared after it: a server that starts anew must keep its
  // mint.
  const mint = /"mint":"\w+"/.exec(await one.page())![0];
  const now = new Date();
  // Just the file's times change, not its contents; both servers watch the same sources, so both
  // must restart.
  utimesSync('tools/start-server.ts', now, now);
  for (const { said } of [one, other]) await expect.poll(said).toContain('The server has started anew.');
  expect(await one.page()).toContain(mint);
  // Its shell and all below it hear nothing of that.
  one.npm.kill();
  await expect.poll(one.answers).toBe(false);
  expect(await other.page()).toContain('game.js');
});
