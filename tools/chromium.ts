// Finds the browser that tests, pictures and measurements run in.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The path of a Chromium; installed on Debian when we may, else a clear refusal. */
export function findChromium(): string {
  const found = process.env['CHROMIUM'] ?? findProgram(NAMES);
  if (found) return found;
  if (existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.error('Installing Chromium …');
    const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
    spawnSync('apt-get', ['update', '-qq'], { env, stdio: ['ignore', 'ignore', 2] });
    spawnSync('apt-get', ['install', '-y', '-qq', 'chromium'], { env, stdio: ['ignore', 'ignore', 2] });
    const installed = findProgram(NAMES);
    if (installed) return installed;
  }
  throw new Error('There is no Chromium: install it (`sudo apt-get install chromium`), or name the program of any Chrome in CHROMIUM.');
}

/** The path of the first program on the PATH that has one of the names. */
export function findProgram(names: string[]): string | undefined {
  return (process.env['PATH'] ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find((path) => existsSync(path));
}
