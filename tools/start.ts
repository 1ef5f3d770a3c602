// `npm start`: builds the game and serves it, with a test economy of its own. Pages follow their sources, and so does the server,
// which then starts anew with the same data.
import { fork, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { rmSync } from 'node:fs';
import { context, stop, type BuildOptions, type Plugin } from 'esbuild';
import { buildPages } from './site.ts';
import options from './tool-build.json' with { type: 'json' };

/** Another one may run beside it. Whoever can't clear it away leaves that to the next tool that runs. */
const FOLDER = `node_modules/.cache/tools/start-${process.pid}`;
const PROGRAM = `${FOLDER}/server.mjs`;
const PAGES = `${FOLDER}/pages`;
/** Milliseconds. */
const LOOK = 500;

process.on('exit', () => {
  // Its process stays where it waits for an answer.
  void stop();
  rmSync(FOLDER, { recursive: true, force: true });
});
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => process.exit());
// A signal to npm ends npm and its shell, and nobody else hears of it.
const parent = process.ppid;
if (process.env['npm_lifecycle_event']) setInterval(() => process.ppid !== parent && process.exit(), LOOK);

const pages = buildPages(PAGES, true);
let server: ChildProcess | undefined;
let isReady = false;

/** It ends with this process, however that ends. */
async function restart(): Promise<void> {
  if (server?.connected) {
    server.removeAllListeners('exit').disconnect();
    await once(server, 'exit');
  }
  server = fork(PROGRAM, [PAGES], { execArgv: ['--enable-source-maps'] });
  server.once('exit', (code) => {
    if (!isReady) process.exit(code ?? 1);
    console.error('The server has ended. It starts again when its sources change.');
  });
  server.once('message', async (address) => {
    await pages;
    console.log(isReady ? 'The server has started anew.' : `The game is ready: ${address}`);
    isReady = true;
  });
}

const follow: Plugin = {
  name: 'follow',
  setup({ onEnd }) {
    let turn = Promise.resolve();
    onEnd(({ errors }) => {
      if (!errors.length) turn = turn.then(restart);
    });
  },
};
const sources = await context({
  entryPoints: ['tools/start-server.ts'],
  outfile: PROGRAM,
  ...(options as BuildOptions),
  plugins: [follow],
});
await Promise.all([pages, sources.watch()]);
