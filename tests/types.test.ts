// What stands in a list or table may be missing: the rooms that deal with players, servers and stored data must ask.
import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

const ROOMS = /^(i18n|protocol|race|screens|server|shell|ui|wallet)\//;

test('rooms that take data from outside check what they look up', () => {
  const words = ['--no-install', 'tsc', '-p', 'tsconfig.json', '--noUncheckedIndexedAccess', '--pretty', 'false'];
  const { stdout, error } = spawnSync('npx', words, { encoding: 'utf8', shell: process.platform === 'win32' });
  expect(error).toBeUndefined();
  // The other rooms know their tables by heart, and are checked without this rule.
  expect(stdout.split('\n').filter((line) => ROOMS.test(line))).toEqual([]);
});
