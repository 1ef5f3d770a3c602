// What a deployment runs: `npm run build` makes one file of it, server.mjs, for machines without sources. A command is a tool of this
// folder; what it is told follows behind its name.
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';

const COMMANDS: Record<string, () => Promise<unknown>> = {
  serve: () => import('./serve.ts'),
  suspend: () => import('./suspend.ts'),
  forget: () => import('./forget.ts'),
  reconcile: () => import('./reconcile.ts'),
};

process.chdir(dirname(fileURLToPath(import.meta.url)));
const [name = 'serve'] = process.argv.splice(2, 1);
const command = COMMANDS[name];
if (!command) {
  console.error(`There is no command ${name}; there are ${Object.keys(COMMANDS).join(', ')}.`);
  process.exit(1);
}
await command();
