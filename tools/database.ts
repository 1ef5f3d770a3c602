// The database of the server whose settings these are, for tools that work beside it while it runs.
import { existsSync } from 'node:fs';
import { openDatabase, type Database } from '../server/database.ts';
import { databaseOf } from '../server/game.ts';
import { complain, settings } from './settings.ts';

/** Makes nothing and changes nothing: that is the server's. */
export async function serverDatabase(): Promise<Database> {
  const setup = await settings(({ database }) => ({ database }));
  const address = databaseOf(setup);
  if (!setup.database && !existsSync(address)) {
    console.error(`There is no ${address}: set DATA or DATABASE_URL as the server has them.`);
    process.exit(1);
  }
  return openDatabase(address, [], []).catch(complain);
}
