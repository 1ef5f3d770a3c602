// `npm test`: types, linter and every test. Words after `--` choose test files.
import { spawn } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { findChromium } from './chromium.ts';

const words = process.argv.slice(2);
const browserTests = readdirSync('tests/browser').map((file) => `tests/browser/${file}`).filter((file) => file.endsWith('.test.ts'));
const isWanted = (file: string): boolean => words.length === 0 || words.some((word) => word.startsWith('-') || file.includes(word));

/** Why the browser's tests can't run. */
let lack = '';
try {
  if (browserTests.some(isWanted)) findChromium();
} catch (error) {
  lack = (error as Error).message;
}

const CHECKS = [
  ['tsc', '-p', 'tsconfig.json'],
  ['tsc', '-p', 'tsconfig.core.json'],
  ['oxlint', '--deny-warnings'],
  ['vitest', 'run', ...(lack ? ['--project', 'node', '--passWithNoTests'] : []), ...words],
];

for (const [program = '', ...options] of CHECKS) {
  process.exitCode = await run(program, options);
  if (process.exitCode !== 0) break;
}
if (lack) {
  console.error(`The browser's tests did not run. ${lack}`);
  process.exitCode ||= 1;
}

function run(program: string, options: string[]): Promise<number> {
  return new Promise((resolve) => {
    const check = spawn('npx', ['--no-install', program, ...options], { stdio: 'inherit', shell: process.platform === 'win32' });
    check.on('close', (code) => resolve(code ?? 1));
  });
}
