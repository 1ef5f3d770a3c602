// A game server in a process of its own, asked over the line.
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { build } from 'esbuild';
import type { Api } from '../server/api.ts';
import { openChain } from '../server/chain/chain.ts';

export interface RunningServer {
  api: Api;
  address: string;
  process: ChildProcess;
}

/** The next tool that runs clears it away. */
const BUILT = `node_modules/.cache/tools/server-process-${process.pid}.mjs`;
let built: Promise<unknown> | undefined;

/** `settings` are the server's environment. Whoever starts it ends it; at the latest it ends with them. */
export async function startServer(settings: NodeJS.ProcessEnv): Promise<RunningServer> {
  await (built ??= build({
    entryPoints: ['tests/server-process.ts'], outfile: BUILT, bundle: true, platform: 'node', format: 'esm', packages: 'external',
  }));
  return reach(spawn(process.execPath, [BUILT], { env: { ...process.env, ...settings }, stdio: ['ignore', 'pipe', 'inherit'] }), settings['SOLANA_RPC']);
}

/** The first that it prints names its address. Without another node it has the chain itself. */
export async function reach(server: ChildProcess, node?: string): Promise<RunningServer> {
  process.once('exit', () => server.kill('SIGKILL'));
  const address = /http\S+/.exec(String(await once(server.stdout!, 'data')))![0];
  const mint = /"mint":"(\w+)"/.exec(await (await fetch(address)).text())![1]!;
  const chain = await openChain({ node: node ?? address, mint });
  const ask = (request: Request): Promise<Response> => fetch(request.url.replace('http://game.test', address), request);
  return { api: { game: { chain }, fetch: ask } as unknown as Api, address, process: server };
}
