// A database that changes while servers of two releases work on it.
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openDatabase, type Database } from '../server/database.ts';
import { startPostgres, type Postgres } from './postgres.ts';

let postgres: Postgres;
beforeAll(async () => {
  postgres = await startPostgres();
});
afterAll(() => postgres.stop());

const TABLES = ['create table if not exists cats (name text primary key)'];
const ADD_LIVES = 'alter table cats add column lives bigint not null default 9';
const ONE_LESS = 'update cats set lives = lives - 1';

test.each([
  // Its lock would wait for ever for another server of the same process.
  ['SQLite', 1, () => Promise.resolve(join(mkdtempSync(join(tmpdir(), 'game-')), 'game.db'))],
  ['Postgres, with four servers that start together,', 4, () => postgres.database()],
])('on %s each change is made once, in order', async (_, servers, place) => {
  const address = await place();
  const old = await openDatabase(address, TABLES, []);
  await old.read("insert into cats (name) values ('mev')");

  const changed = await Promise.all(Array.from({ length: servers }, () => openDatabase(address, TABLES, [ADD_LIVES, ONE_LESS])));
  await old.read("insert into cats (name) values ('luna')");
  const next = await openDatabase(address, TABLES, [ADD_LIVES, ONE_LESS, ONE_LESS]);

  expect(await next.read('select name, lives from cats order by name')).toEqual([
    { name: 'luna', lives: 8 },
    { name: 'mev', lives: 7 },
  ]);
  await Promise.all([old, next, ...changed].map((database: Database) => database.close()));
});

test('a change that fails leaves the database as it was', async () => {
  const address = await postgres.database();
  await expect(openDatabase(address, TABLES, [ADD_LIVES, 'alter table dogs add column lives bigint'])).rejects.toThrow('dogs');
  const database = await openDatabase(address, TABLES, [ADD_LIVES]);
  expect(await database.read('select number from versions')).toEqual([{ number: 1 }]);
  await database.close();
});
