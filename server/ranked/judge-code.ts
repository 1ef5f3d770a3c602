// The program of the threads that judge races, in one piece: a thread can't read TypeScript. `npm run build` puts the
// finished text in this file's place, since a deployment has neither sources nor a bundler.
import { build } from 'esbuild';

export async function judgeCode(): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: ['server/ranked/judge.ts'], bundle: true, platform: 'node', format: 'cjs', write: false,
  });
  return outputFiles[0]!.text;
}
