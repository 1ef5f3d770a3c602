// `npm run suspend -- BOARD`: ends what is rented on a board, because its art breaks the advertising policy. Without a board
// it lists what is rented now, by whom, and where the art is to be seen.
import { ART } from '../server/sponsors/offer.ts';
import { liveBoards, suspend } from '../server/sponsors/suspend.ts';
import { serverDatabase } from './database.ts';

const { GAME_SERVER, GAME_ADDRESS, PORT = '8787' } = process.env;
const server = GAME_SERVER || GAME_ADDRESS || `http://localhost:${PORT}`;

const board = process.argv[2];
const database = await serverDatabase();
if (board) {
  const ended = await suspend(database, board);
  console.log(ended ? `${board} is free again, and its picture deleted.` : `Nobody rents ${board} now.`);
  process.exitCode = ended ? 0 : 1;
} else {
  const boards = await liveBoards(database);
  for (const { board: id, wallet, art, ends_at } of boards) {
    console.log(`${id}  until ${new Date(ends_at!).toISOString().slice(0, 10)}  ${wallet}  ${art ? new URL(ART + art, server).href : 'no picture'}`);
  }
  if (!boards.length) console.log('Nobody rents a board now.');
}
await database.close();
