// `node tools/run.mjs bench-server`: two hundred ranked races that finish at once, and boards with a million players. Takes
// some minutes.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { DT } from '../maths/numbers.ts';
import { readArcadeBoard } from '../protocol/boards.ts';
import type { Sent } from '../protocol/call.ts';
import { readProfile } from '../protocol/profile.ts';
import { issueRace, sendRace } from '../protocol/ranked.ts';
import { openApi, type Api } from '../server/api.ts';
import { rankOf } from '../server/boards/standings.ts';
import type { Query } from '../server/database.ts';
import { drive, Player } from '../tests/player.ts';
import { freePort, startPostgres } from '../tests/postgres.ts';
import { from, startServer } from '../tests/running-server.ts';

const RACES = 200;
const PLAYERS = 1_000_000;
/**
 * Rows to one insert statement, so a million players take a thousand statements for each table.
 */
const ROWS = 1000;

/**
 * Writes the number in base 9 with letters for digits, then fills up with '2', which is not among
 * the letters, so two numbers can't give the same wallet. For example 10 is 11 in base 9 and
 * becomes '1BB222…', 40 characters long.
 */
const walletOf = (n: number): string => `1${n.toString(9).replace(/\d/g, (digit) => 'ABCDEFGHJ'[Number(digit)]!)}`.padEnd(40, '2');
const pause = (time: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, time));
const sum = (numbers: number[]): number => numbers.reduce((total, number) => total + number, 0);
const seconds = (time: number): string => `${(time / 1000).toFixed(1)} s`;
/**
 * Takes the element at the rounded-down position: of 200 numbers, 0.95 gives index 190 of the
 * sorted copy. The share must be below 1 and the list not empty, or there is no such element.
 */
const quantile = (numbers: number[], share: number): number => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length * share)]!;

/**
 * Source for a worker, run as CommonJS, hence `require` and the async wrapper. One time covers all
 * the addresses together, bodies included, and the loop runs until the worker is terminated.
 */
const ASK = `
  const { parentPort, workerData } = require('node:worker_threads');
  (async () => {
    for (;;) {
      const started = performance.now();
      for (const address of workerData) await (await fetch(address)).text();
      parentPort.postMessage(performance.now() - started);
      await new Promise((next) => setTimeout(next, 20));
    }
  })();`;

console.error('The first figures take three minutes: the server refuses a race before it can be over.');
const folder = mkdtempSync(join(tmpdir(), 'bench-'));
const postgres = await startPostgres();
// One database after the other, so that neither slows the other's figures. The functions used here
// are hoisted, but the constants above must be set before these lines run.
for (const [name, database] of [['SQLite', ''], ['Postgres', await postgres.database()]] as const) await finishAtOnce(name, database);
for (const [name, database] of [['SQLite', join(folder, 'million.db')], ['Postgres', await postgres.database()]] as const) await readBoards(name, database);
await postgres.stop();
rmSync(folder, { recursive: true });

/** Every log comes twice, as from a page that lost patience. */
async function finishAtOnce(name: string, database: string): Promise<void> {
  const data = mkdtempSync(join(folder, 'data-'));
  const { api, address, process: server } = await startServer({ PORT: String(await freePort()), DATA: data, DATABASE_URL: database, PROXIES: '1' });
  const driven: { player: Player; home: Api; sent: Sent<typeof sendRace> }[] = [];
  for (let n = 0; n < RACES; n++) {
    // Each player comes from an address of their own. The number is its last part, so `RACES`
    // can't grow beyond 256.
    const home = from(api, `203.0.113.${n}`);
    const player = await Player.race(home, `Racer${n}`);
    const race = await player.ask(home, issueRace, { track: 'sao-paulo', driver: 'luna' });
    // The race is driven here, before the clock starts, so that the figures hold only the sending
    // and the server's work.
    driven.push({ player, home, sent: { raceId: race.raceId, log: drive(race).log } });
  }
  // The server takes no race that can't be over yet.
  const idle = await serving(address, pause(1000 * DT * Math.max(...driven.map(({ sent }) => sent.log.n))));
  const started = performance.now();
  const waits: number[] = [];
  // All waits count from the common start, so they include the time spent queueing. A refused log
  // throws before the push and leaves no time behind.
  const send = async ({ player, home, sent }: (typeof driven)[number]): Promise<number> => {
    const { pontos } = await player.ask(home, sendRace, sent);
    waits.push(performance.now() - started);
    return pontos;
  };
  // Not awaited yet: `serving` has to measure while the 400 logs are on their way, and it ends
  // when they are settled.
  const sending = Promise.allSettled([...driven, ...driven].map(send));
  const busy = await serving(address, sending);
  const answers = await sending;
  const counted = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []));
  // Only refusals as already sent are counted. Any other failure is in neither number, so counted
  // and refused then add up to less than 400.
  const refused = answers.filter((answer) => answer.status === 'rejected' && answer.reason.code === 'JA_ENVIADA').length;
  // Read after all answers, as a cross-check: if each race counts exactly once, the profiles hold
  // 200 races and the same points as the accepted answers.
  const profiles = await Promise.all(driven.map(({ player }) => player.ask(api, readProfile, { wallet: player.wallet })));
  const [races, points] = [sum(profiles.map(({ arcade }) => arcade.corridas)), sum(profiles.map(({ arcade }) => arcade.pontos))];
  server.kill();
  console.log(`\n${name}: ${RACES} races sent twice at once, answered after ${seconds(quantile(waits, 0.5))}, the last after ${seconds(Math.max(...waits))}`);
  console.log(`  ${counted.length} counted with ${sum(counted)} points, ${refused} refused as sent before; the profiles have ${races} races and ${points} points`);
  console.log(`  a page and a board meanwhile: ${busy}; at rest: ${idle}`);
}

/** How long a page and a board take, asked one after the other until something is over; by a thread that has nothing else to do. */
async function serving(address: string, until: Promise<unknown>): Promise<string> {
  const asking = new Worker(ASK, { eval: true, workerData: [`${address}/`, `${address}${readArcadeBoard.path}?n=50`] });
  const times: number[] = [];
  asking.on('message', (time: number) => times.push(time));
  await until;
  await asking.terminate();
  return `${quantile(times, 0.5).toFixed(0)} ms, ${quantile(times, 0.95).toFixed(0)} ms in the slowest 5 %, at most ${Math.max(...times).toFixed(0)} ms`;
}

/**
 * Here the API runs in this process and is called directly, so the times hold no network.
 */
async function readBoards(name: string, database: string): Promise<void> {
  const api = await openApi({ database });
  await api.game.database.atomic(async (query) => {
    for (let from = 0; from < PLAYERS; from += ROWS) await enter(query, from);
  });
  // Postgres plans by statistics, which a table filled a moment ago may not have yet.
  if (name === 'Postgres') await api.game.database.atomic((query) => query('analyze'));
  console.log(`\n${name}, a board of ${PLAYERS} players`);
  console.log(`  50 rows of the board           ${await timed(api, `${readArcadeBoard.path}?n=50`)}`);
  // The middle of the numbering, not of the board: the standings are random.
  console.log(`  the profile of one in the middle ${await timed(api, `${readProfile.path}?wallet=${walletOf(PLAYERS / 2)}`)}`);
  // Written out here, so the plan below belongs to this text; a change to the server's own query
  // doesn't show in it by itself.
  const board = `select player, points, wins, races, won, nick, country, photo from championships left join profiles on wallet = player
    where board = $1 and rank > '' order by rank limit $2`;
  const plan = await api.game.database.atomic((query) => query(`${name === 'Postgres' ? 'explain' : 'explain query plan'} ${board}`, 'arcade', 50));
  // SQLite names the column `detail`, Postgres `QUERY PLAN`.
  for (const row of plan) console.log(`  | ${row['detail'] ?? row['QUERY PLAN']}`);
  await api.close();
}

/** Most race a few times, some for ever. */
async function enter(query: Query, from: number): Promise<void> {
  const players = Array.from({ length: ROWS }, (_, index) => from + index);
  const standings = players.map((n) => {
    // A random 0.5 gives 1 + floor(1.98) = 2 races, 0 gives the most, 334, and values near 1 give
    // a single race.
    const races = 1 + Math.floor(1 / (Math.random() + 0.003));
    // Between 1 and three times the races. As wins are an eighth of the points, they stay below
    // the number of races.
    const points = 1 + Math.floor(races * 3 * Math.random());
    const wins = Math.floor(points / 8);
    const player = walletOf(n);
    // The insert names no columns, so the values must keep the table's order. The rank comes from
    // the server's own function, because the board is sorted by that column.
    return `('arcade', '${player}', ${points}, ${wins}, ${wins}, ${races}, '0', '${rankOf({ player, points, wins, races })}')`;
  });
  await query(`insert into championships values ${standings.join()}`);
  await query(`insert into profiles values ${players.map((n) => `('${walletOf(n)}', 'Racer${n}', 'BR', null, ${n}, null, null)`).join()}`);
}

async function timed(api: Api, path: string): Promise<string> {
  const times: number[] = [];
  for (let round = 0; round < 200; round++) {
    const started = performance.now();
    await (await api.fetch(new Request(`http://game.test${path}`))).text();
    times.push(performance.now() - started);
  }
  // `quantile` sorts a copy, so the first element is still the first request, which met cold
  // caches.
  return `${quantile(times, 0.5).toFixed(1)} ms, ${quantile(times, 0.95).toFixed(1)} ms in the slowest 5 %; the first time ${times[0]!.toFixed(0)} ms`;
}
