// `npm run forget -- NICKNAME`: deletes a player's sign-up, profile, photo, names and places on boards.
import { forget } from '../server/profiles/forget.ts';
import { serverDatabase } from './database.ts';

const called = process.argv[2];
if (!called) {
  console.error('Whom? npm run forget -- NICKNAME');
  process.exit(1);
}
const database = await serverDatabase();
const found = await forget(database, called);
await database.close();
if (found.length === 1) console.log(`${called} is forgotten.`);
else if (!found.length) console.log(`Nobody is called ${called}.`);
else console.log(`These are called ${called}. Name the one who wants to be forgotten:\n${found.join('\n')}`);
process.exitCode = found.length === 1 ? 0 : 1;
