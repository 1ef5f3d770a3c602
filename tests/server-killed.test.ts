// A server that is killed in the middle of a hundred payments: what was burned was delivered, and nothing else.
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { confirmBurn, quoteUpgrade, readGarage } from '../protocol/burns.ts';
import { accountOf } from '../protocol/transactions.ts';
import type { Api } from '../server/api.ts';
import { freePort, startPostgres, type Postgres } from './postgres.ts';
import { Player } from './player.ts';
import { startServer, type RunningServer } from './running-server.ts';

const PLAYERS = 20;
const BURNS = 5;
const LEVEL = 250_000_000n;

let postgres: Postgres;
beforeAll(async () => {
  postgres = await startPostgres();
});
afterAll(() => postgres.stop());

test('chain and database agree, on SQLite and on Postgres', async () => {
  const address = await postgres.database();
  await Promise.all([killAndCompare(''), killAndCompare(address)]);
});

async function killAndCompare(database: string): Promise<void> {
  const settings = { PORT: String(await freePort()), DATA: mkdtempSync(join(tmpdir(), 'game-')), DATABASE_URL: database };
  const first = await start(settings);
  const players = await Promise.all(Array.from({ length: PLAYERS }, () => Player.join(first.api)));
  const before = await Promise.all(players.map((player) => balanceOf(first.api, player)));
  let burned = 0;
  const kill = (): void => {
    if (++burned === (PLAYERS * BURNS) / 2) first.process.kill('SIGKILL');
  };
  const playing = players.map(async (player) => {
    for (let level = 1; level <= BURNS; level++) await burnFor(player, first.api, level, kill);
  });
  // Where the machine is busy, some have bought all their levels by then.
  expect((await Promise.allSettled(playing)).some(({ status }) => status === 'rejected')).toBe(true);

  const { api } = await start(settings);
  await Promise.all(
    players.map(async (player, number) => {
      const delivered = async (): Promise<number> => (await player.ask(api, readGarage, {})).garagem['luna']?.engine ?? 0;
      const levels = Number((before[number]! - (await balanceOf(api, player))) / LEVEL);
      await expect.poll(delivered, { interval: 500 }).toBe(levels);
    }),
  );
}

async function start(settings: NodeJS.ProcessEnv): Promise<RunningServer> {
  const server = await startServer(settings);
  onTestFinished(() => void server.process.kill('SIGKILL'));
  return server;
}

async function burnFor(player: Player, api: Api, engine: number, onBurned: () => void): Promise<void> {
  const quote = await player.ask(api, quoteUpgrade, { piloto: 'luna', niveis: { engine, tires: 0, armor: 0, nitro: 0 } });
  const paid = { queimaId: quote.queimaId, assinatura: await player.burn(api, quote) };
  onBurned();
  const confirm = (): Promise<unknown> =>
    player.ask(api, confirmBurn, paid).catch(async (error) => {
      if (error.code !== 'PAGAMENTO_NAO_CONFIRMADO') throw error;
      await new Promise((next) => setTimeout(next, 100));
      return confirm();
    });
  await confirm();
}

async function balanceOf({ game: { chain } }: Api, player: Player): Promise<bigint> {
  const account = await accountOf(player.signer.address, chain!.token);
  return BigInt((await chain!.rpc.getTokenAccountBalance(account).send()).value.amount);
}
