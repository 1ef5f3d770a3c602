// Two servers behind a balancer that takes turns: every race is whole, whichever of them a line reaches, and one that is told
// to stop in the middle of them loses none.
import { once } from 'node:events';
import { mkdtempSync } from 'node:fs';
import { connect, createServer, type AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { getBase58Decoder } from '@solana/kit';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { claimVehicle } from '../protocol/burns.ts';
import { takeSeat } from '../protocol/tables.ts';
import { openKeys, sha256 } from '../server/chain/keys.ts';
import { openDatabase } from '../server/database.ts';
import { lineTo } from '../server/tables/passed-on.ts';
import { fingerprint } from '../sim/fingerprint.ts';
import { RULES_VERSION } from '../sim/header.ts';
import { paidTable } from './paid-table.ts';
import { Player } from './player.ts';
import { freePort, startPostgres, type Postgres } from './postgres.ts';
import { startServer, type RunningServer } from './running-server.ts';
import { clock, Page } from './table-fixture.ts';

let postgres: Postgres;
beforeAll(async () => void (postgres = await startPostgres()));
afterAll(() => postgres.stop());

async function start(settings: NodeJS.ProcessEnv, next = false): Promise<RunningServer> {
  const port = String(await freePort());
  const server = await startServer({ ...settings, PORT: port, PEER_ADDRESS: `http://localhost:${port}` }, next);
  onTestFinished(() => void server.process.kill('SIGKILL'));
  return server;
}

const isFit = ({ address: at }: RunningServer): Promise<boolean> => fetch(`${at}/api/health`).then(({ ok }) => ok, () => false);

/** Its address. */
async function balance(servers: RunningServer[]): Promise<string> {
  let turn = 0;
  const balancer = createServer(async (page) => {
    let server;
    do server = servers[turn++ % servers.length]!;
    while (!(await isFit(server)));
    const line = connect(Number(new URL(server.address).port), 'localhost');
    page.pipe(line).pipe(page);
    page.on('error', () => line.destroy());
    line.on('error', () => page.destroy());
  }).listen(0);
  onTestFinished(() => void balancer.close());
  await once(balancer, 'listening');
  return `http://localhost:${(balancer.address() as AddressInfo).port}`;
}

interface Table {
  id: string;
  players: Player[];
  pages: Page[];
}

const fill = async ({ api }: RunningServer): Promise<Table> => ({ ...(await paidTable(api)), pages: [] });

/** What servers that share a chain and a database are started with. */
async function share() {
  const data = mkdtempSync(join(tmpdir(), 'node-'));
  const node = await start({ DATA: data });
  const { seed, treasury } = await openKeys(join(data, 'chain.log'));
  const key = Buffer.concat([sha256(`${seed} treasury`), Buffer.from(await crypto.subtle.exportKey('raw', treasury.keyPair.publicKey))]);
  return {
    DATABASE_URL: await postgres.database(), SOLANA_RPC: node.address, TOKEN_MINT: node.api.game.chain!.token.mint,
    TREASURY_KEY: getBase58Decoder().decode(key), WAGERS: '1',
  };
}

test('tables of two pages each', async () => {
  const settings = await share();
  const [first, second] = await Promise.all([start(settings), start(settings)]);
  const { read, close } = await openDatabase(settings.DATABASE_URL, [], []);
  const hostOf = async ({ id }: Table): Promise<string> => {
    const [table] = await read<{ host: string }>('select host from stake_tables where id = $1', id);
    return table!.host.split('#')[0]!;
  };

  const balancer = await balance([first, second]);
  const come = async (table: Table, seat: number): Promise<void> => {
    const entry = { token: table.players[seat]!.token, mesaId: table.id };
    const page = (table.pages[seat] = new Page((guest) => lineTo(balancer, guest), clock, () => 0, entry));
    // Whoever comes next finds the table where this one began it.
    await new Promise((heard) => page.line.addEventListener('message', heard));
  };
  const tables = [await fill(first), await fill(second), await fill(first)];
  for (const seat of [0, 1]) await come(tables[0]!, seat);
  // Somebody else has a turn: the next table begins at the other server.
  await fetch(balancer);
  for (const seat of [0, 1]) await come(tables[1]!, seat);
  // Both at once, each at another server.
  await Promise.all([come(tables[2]!, 0), come(tables[2]!, 1)]);
  const ticksOf = (): number[] => tables.flatMap(({ pages }) => pages.map(({ race }) => race?.race.ticks ?? 0));
  await expect.poll(() => Math.min(...ticksOf())).toBeGreaterThan(600);
  expect(new Set(await Promise.all(tables.map(hostOf)))).toEqual(new Set([first.address, second.address]));

  first.process.kill('SIGTERM');
  await expect.poll(() => isFit(first)).toBe(false);
  await expect(tables[0]!.players[0]!.ask(first.api, takeSeat, { modo: 'duel', piloto: 'luna' })).rejects.toMatchObject({ code: 'SERVER_LEAVES' });
  // Loaded anew, they all reach the server that stays.
  for (const table of tables) {
    table.pages[0]!.close();
    await come(table, 0);
  }
  const next = await fill(second);
  for (const seat of [0, 1]) await come(next, seat);

  for (const { pages } of tables) {
    await expect.poll(() => pages.every(({ end }) => end?.resultado)).toBe(true);
    expect(new Set(pages.map(({ race }) => fingerprint(race!.race))).size).toBe(1);
    expect(pages.map(({ errors }) => errors)).toEqual([[], []]);
  }
  if (first.process.exitCode === null) await once(first.process, 'exit');
  expect(first.process.exitCode).toBe(0);
  expect(await hostOf(next)).toBe(second.address);
  await expect.poll(() => read('select memo from payouts where paid = 0')).toEqual([]);
  // On a slow machine the last table has ended too by now.
  const paid = await read('select amount from payouts');
  expect(paid.slice(0, tables.length)).toEqual(tables.map(() => ({ amount: '19000000000' })));
  await close();
});

test('while a release with new rules goes out, old pages race at the old server, whichever their lines reach', async () => {
  const settings = await share();
  const [old, next] = await Promise.all([start(settings), start(settings, true)]);
  const { id, players } = await paidTable(old.api);
  const pages = players.map(({ token }) => new Page((guest) => lineTo(next.address, guest), clock, () => 0, { token, mesaId: id }));
  await expect.poll(() => Math.min(...pages.map(({ race }) => race?.race.ticks ?? 0))).toBeGreaterThan(300);
  expect(pages.map(({ errors }) => errors)).toEqual([[], []]);
  const waiting = await Player.join(next.api);
  await waiting.ask(next.api, claimVehicle, { piloto: 'luna' });
  const sit = (server: RunningServer, regras: number) => waiting.ask(server.api, takeSeat, { modo: 'duel', piloto: 'luna', regras });
  await expect(sit(next, RULES_VERSION)).rejects.toThrow('Reload the page.');
  await expect(sit(old, RULES_VERSION + 1)).rejects.toMatchObject({ code: 'SERVER_LEAVES' });
  expect(await sit(next, RULES_VERSION + 1)).toMatchObject({ mesa: { regras: RULES_VERSION + 1 } });
  for (const page of pages) page.close();
});
