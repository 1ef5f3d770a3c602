// `npm test`: types, linter and every test. Words after `--` choose test files.
import { spawn } from 'node:child_process';

const CHECKS = [
  ['tsc', '-p', 'tsconfig.json'],
  ['tsc', '-p', 'tsconfig.core.json'],
  ['oxlint', '--deny-warnings'],
  ['vitest', 'run', ...process.argv.slice(2)],
];

for (const [program = '', ...words] of CHECKS) {
  const status = await run(program, words);
  if (status !== 0) process.exit(status);
}

function run(program: string, words: string[]): Promise<number> {
  return new Promise((resolve) => {
    const check = spawn('npx', ['--no-install', program, ...words], { stdio: 'inherit', shell: process.platform === 'win32' });
    check.on('close', (code) => resolve(code ?? 1));
  });
}
