// A game server without a port, for one test.
import { createSolanaRpcFromTransport, type RpcTransport } from '@solana/kit';
import { onTestFinished, vi } from 'vitest';
import { DT } from '../maths/numbers.ts';
import type { RankedRace } from '../protocol/ranked.ts';
import { openApi, type Api } from '../server/api.ts';
import { inWords } from '../server/chain/node.ts';
import type { Setup } from '../server/setup.ts';
import { drive as driveAtOnce } from './player.ts';

export { Player } from './player.ts';

const now = Date.now;
let past = 0;

/** Moves the clock of the servers in this process. */
export function pass(milliseconds: number): void {
  past += Math.ceil(milliseconds);
  vi.spyOn(Date, 'now').mockImplementation(() => now() + past);
}

/** Races an issued race, which takes its time. */
export function drive(issued: RankedRace): ReturnType<typeof driveAtOnce> {
  const driven = driveAtOnce(issued);
  pass(1000 * DT * driven.log.n);
  return driven;
}

/** Closed when the test ends. Its payments are final at once, and its jobs run when the test runs them: never in between. */
export async function openServer(setup: Setup = {}): Promise<Api> {
  const api = await openApi({ finality: 0, idle: true, ...setup });
  onTestFinished(() => api.close());
  return api;
}

/** A server that can be killed: whatever it was about to do is never done. Then the same settings open the next one. */
export async function openMortal(setup: Setup): Promise<{ api: Api; kill(): Promise<void> }> {
  const api = await openApi(setup);
  const chain = api.game.chain!;
  const { answer } = chain;
  let alive = true;
  const underWay = new Set<Promise<unknown>>();
  // What a dead server still sent, or had begun to write, would come between the lines of the next one's chain.
  const answerAlive = (request: unknown): Promise<unknown> => {
    if (!alive) return Promise.reject(new Error('killed'));
    const given = answer(request);
    underWay.add(given);
    return given.finally(() => underWay.delete(given));
  };
  const transport = (({ payload }) => answerAlive(payload)) as RpcTransport;
  Object.assign(chain, { answer: answerAlive, rpc: createSolanaRpcFromTransport(inWords(transport)) });
  return {
    api,
    async kill() {
      alive = false;
      const dead = (): Promise<never> => Promise.reject(new Error('killed'));
      Object.assign(api.game.database, { read: dead, atomic: dead });
      Object.assign(api.game, { chain: null });
      await Promise.allSettled(underWay);
    },
  };
}
