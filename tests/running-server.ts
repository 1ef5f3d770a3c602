// A game server in a process of its own, asked over the line.
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { build, type BuildOptions, type Plugin } from 'esbuild';
import type { Api } from '../server/api.ts';
import { openChain } from '../server/chain/chain.ts';

export interface RunningServer {
  api: Api;
  address: string;
  process: ChildProcess;
}

const built = new Map<string, Promise<unknown>>();

const running = new Set<ChildProcess>();
process.once('exit', () => running.forEach((server) => server.kill('SIGKILL')));

/** Races of the next release go by rules of their own. */
const nextRules: Plugin = {
  name: 'next-rules',
  setup({ onLoad }) {
    onLoad({ filter: /sim[\\/]header\.ts$/ }, ({ path }) => ({
      contents: readFileSync(path, 'utf8').replace(/(?<=RULES_VERSION = )(\d+)/, (rules) => String(Number(rules) + 1)),
      loader: 'ts',
    }));
  },
};

/** Runs a file of this folder. Whoever starts it ends it; at the latest it ends with them. */
export async function start(name: string, environment: NodeJS.ProcessEnv, next = false): Promise<ChildProcess> {
  // The next tool that runs clears it away.
  const outfile = `node_modules/.cache/tools/${next ? 'next-' : ''}${name}-${process.pid}.mjs`;
  const options: BuildOptions = {
    entryPoints: [`tests/${name}.ts`], outfile, bundle: true, platform: 'node', format: 'esm', packages: 'external', plugins: next ? [nextRules] : [],
  };
  built.set(outfile, built.get(outfile) ?? build(options));
  await built.get(outfile);
  const child = spawn(process.execPath, [outfile], { env: { ...process.env, ...environment }, stdio: ['ignore', 'pipe', 'inherit'] });
  running.add(child);
  return child;
}

/** `settings` are the server's environment. */
export const startServer = async (settings: NodeJS.ProcessEnv, next = false): Promise<RunningServer> =>
  reach(await start('server-process', settings, next), settings['SOLANA_RPC']);

/** The first that it prints names its address. Without another node it has the chain itself. */
export async function reach(server: ChildProcess, node?: string): Promise<RunningServer> {
  running.add(server);
  const address = /http\S+/.exec(String(await once(server.stdout!, 'data')))![0];
  const mint = /"mint":"(\w+)"/.exec(await (await fetch(address)).text())![1]!;
  const chain = await openChain({ node: node ?? address, mint });
  const ask = (request: Request): Promise<Response> => fetch(request.url.replace('http://game.test', address), request);
  return { api: { game: { chain }, fetch: ask } as unknown as Api, address, process: server };
}

/** Asks as somebody at that address, of a server behind one proxy. */
export const from = (api: Api, visitor: string): Api => ({
  ...api,
  fetch(request) {
    request.headers.set('x-forwarded-for', visitor);
    return api.fetch(request);
  },
});
