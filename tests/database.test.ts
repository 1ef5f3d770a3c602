// A database that changes while servers of two releases work on it.
import { chmodSync, mkdtempSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { DatabaseSync } from '@photostructure/sqlite';
import { address as onChain } from '@solana/kit';
import { Client } from 'pg';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { accountOf } from '../protocol/transactions.ts';
import { readProfile } from '../protocol/profile.ts';
import { payPrizes } from '../server/chain/payout.ts';
import { openDatabase, type Database } from '../server/database.ts';
import { startPostgres, type Postgres } from './postgres.ts';
import { families } from '../server/families.ts';
import { openServer, Player } from './server-fixture.ts';

let postgres: Postgres;
beforeAll(async () => {
  postgres = await startPostgres();
});
afterAll(() => postgres.stop());

const TABLES = ['create table if not exists cats (name text primary key)'];
const ADD_LIVES = 'alter table cats add column lives bigint not null default 9';
const ONE_LESS = 'update cats set lives = lives - 1';

const newFile = (): string => join(mkdtempSync(join(tmpdir(), 'game-')), 'game.db');

test.each([
  ['SQLite', async () => newFile()],
  ['Postgres', () => postgres.database()],
])('on %s four servers that start together make each change once, in order', async (_, place) => {
  const address = await place();
  const old = await openDatabase(address, TABLES, []);
  await old.read("insert into cats (name) values ('mev')");

  const changed = await Promise.all(Array.from({ length: 4 }, () => openDatabase(address, TABLES, [ADD_LIVES, ONE_LESS])));
  await old.read("insert into cats (name) values ('luna')");
  const next = await openDatabase(address, TABLES, [ADD_LIVES, ONE_LESS, ONE_LESS]);

  expect(await next.read('select name, lives from cats order by name')).toEqual([
    { name: 'luna', lives: 8 },
    { name: 'mev', lives: 7 },
  ]);
  await Promise.all([old, next, ...changed].map((database: Database) => database.close()));
});

test('on SQLite only those who write wait for another program that writes, and what waits is written at once, but for what fails', async () => {
  const address = newFile();
  const { read, atomic, close } = await openDatabase(address, TABLES, []);
  const other = new DatabaseSync(address);
  other.exec("begin immediate; insert into cats values ('other')");
  const names = ['mev', 'luna', 'luna', 'rex'];
  const written = Promise.allSettled(names.map((name, number) => atomic(async (query) => {
    await query('insert into cats values ($1)', `kitten ${number}`);
    await query('insert into cats values ($1)', name);
    return name;
  })));
  // Until they have tried to.
  await pause(50);
  expect(await read('select name from cats')).toEqual([]);
  other.exec('commit');
  expect((await written).map((one) => (one.status === 'fulfilled' ? one.value : 'refused'))).toEqual(['mev', 'luna', 'refused', 'rex']);
  const all = ['kitten 0', 'kitten 1', 'kitten 3', 'luna', 'mev', 'other', 'rex'];
  expect((await read<{ name: string }>('select name from cats order by name')).map(({ name }) => name)).toEqual(all);
  other.close();
  await close();
});

test.skipIf(process.platform === 'win32')('no other user of the machine reads what a server keeps, also where one was killed that let them', async () => {
  const data = mkdtempSync(join(tmpdir(), 'game-'));
  const rights = () => readdirSync(data).map((file) => `${file} ${(statSync(join(data, file)).mode & 0o777).toString(8)}`);
  const all = (mode: number) => ['chain.log', 'game.db', 'game.db-shm', 'game.db-wal'].map((file) => `${file} ${mode}`);
  const { chain } = (await openServer({ data })).game;
  await chain!.answer({ method: 'getBlockHeight' });
  expect(rights()).toEqual(all(600));
  // Whoever makes the backups may be let in by their group.
  for (const [mode, then] of [[0o644, 600], [0o640, 640]] as const) {
    for (const file of readdirSync(data)) chmodSync(join(data, file), mode);
    await openServer({ data });
    expect(rights()).toEqual(all(then));
  }
});

test('on SQLite nobody is told of a success before the commit, and one that fails leaves the database at work', async () => {
  const kittens = 'create table if not exists kittens (mother text references cats deferrable initially deferred)';
  const { read, atomic, close } = await openDatabase(newFile(), [...TABLES, kittens], []);
  const write = (name: string, mother: string) => atomic(async (query) => {
    await query('insert into cats values ($1)', name);
    await query('insert into kittens values ($1)', mother);
    return { name };
  }).catch(() => 'refused');
  const told = [...(await Promise.all([write('mev', 'mev'), write('luna', 'nobody')])), await write('rex', 'rex')];
  expect(told.slice(1)).toEqual(['refused', { name: 'rex' }]);
  expect(await read('select name from cats')).toEqual(told.filter((one) => one !== 'refused'));
  await close();
});

test('a change that fails leaves the database as it was', async () => {
  const address = await postgres.database();
  await expect(openDatabase(address, TABLES, [ADD_LIVES, 'alter table dogs add column lives bigint'])).rejects.toThrow('dogs');
  const database = await openDatabase(address, TABLES, [ADD_LIVES]);
  expect(await database.read('select number from versions')).toEqual([{ number: 1 }]);
  await database.close();
});

/** As release 1.32 left it, before databases could change: a player with a name, a car, a ranked race, and a prize that is owed. */
const OLD = readFileSync('tests/database-1.32.sql', 'utf8');

async function oldPostgres(): Promise<string> {
  const address = await postgres.database();
  const client = new Client(address);
  await client.connect();
  await client.query(OLD);
  await client.end();
  return address;
}

test('an old database, brought up to date, is like a new one', async () => {
  const shapeOf = async (address: string): Promise<string[]> => {
    const { read } = (await openServer({ database: address })).game.database;
    const lines = await read<{ line: string }>(`select concat_ws(' ', table_name, column_name, data_type, is_nullable, column_default) as line
      from information_schema.columns where table_schema = 'public' union select indexdef from pg_indexes where schemaname = 'public' order by line`);
    return lines.map(({ line }) => line);
  };
  const tables = families.flatMap((family) => family.tables ?? []).flatMap((made) => /exists (\w+) \(/.exec(made)?.[1] ?? []);
  const unknown = tables.filter((table) => !OLD.includes(`CREATE TABLE ${table} (`));
  expect(unknown, 'a new table: copy it to the end of tests/database-1.32.sql, so that nobody changes it later').toEqual([]);
  expect(await shapeOf(await oldPostgres()), 'a table that exists learns new columns in server/changes.ts alone').toEqual(await shapeOf(await postgres.database()));
});

test.each([
  ['SQLite', async () => {
    const file = join(mkdtempSync(join(tmpdir(), 'game-')), 'game.db');
    const database = new DatabaseSync(file);
    database.exec(OLD);
    database.close();
    return file;
  }],
  ['Postgres', oldPostgres],
])('an old database on %s opens, and the prize that it owes is paid', async (_, place) => {
  const api = await openServer({ database: await place() });
  const { database, chain } = api.game;
  const [owed] = await database.read<{ wallet: string; amount: string }>('select wallet, amount from payouts where paid = 0');
  const purse = await accountOf(onChain(owed!.wallet), chain!.token);
  const balance = async (): Promise<bigint> => BigInt((await chain!.rpc.getTokenAccountBalance(purse).send()).value.amount);
  await chain!.answer({ method: 'requestAirdrop', params: [owed!.wallet, 0] });
  const before = await balance();
  await expect.poll(async () => {
    await payPrizes(api.game);
    return database.read('select memo from payouts where paid = 0');
  }).toEqual([]);
  expect((await balance()) - before).toBe(BigInt(owed!.amount));

  const visitor = await Player.join(api);
  expect(await visitor.ask(api, readProfile, { wallet: owed!.wallet })).toMatchObject({ nick: 'Luna', arcade: { corridas: 1, pontos: 8 } });
});
