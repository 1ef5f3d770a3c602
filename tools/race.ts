// `npm run race`: a race of AI cars in the terminal, its log, and the check of a log.
import { readFileSync, writeFileSync } from 'node:fs';
import { parseArgs } from 'node:util';
import { content } from '../content/content.ts';
import type { Race } from '../sim/race.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import type { Vehicle } from '../sim/vehicle.ts';
import { fmtTime } from '../ui/format.ts';
import { scriptedRace } from './scripted-race.ts';

/** The ids are older than the circuits, and stored races know them. */
const TRACKS = content.TRACKS.map(({ id, name }) => `${id.padEnd(13)}${name}`);

/**
 * The 17 spaces put each further track under the first, which starts after the 17 characters of "
 * --track ID     ".
 */
const HELP = `npm run race -- [options]
  --track ID     ${TRACKS.join(`\n${' '.repeat(17)}`)}
  --driver ID    ${content.DRIVERS.map((row) => row.id).join(', ')}
  --field N      cars on the grid, 1 to ${content.DRIVERS.length}
  --laps N       --seed N
  --log FILE     writes the race's log; the first car then drives by recorded input
  --check FILE   runs a log again and prints its result`;

/** Ticks between two looks at the race. */
const REPORT = 600;

// Runs as soon as the module loads. The functions below are hoisted, but constants such as HELP
// and REPORT have to stand above this block. Errors thrown further down end up in the catch, which
// prints the message alone, so their messages are worded for whoever typed the command.
try {
  const { values } = parseArgs({
    args: process.argv.slice(2),
    options: {
      track: { type: 'string', default: 'los-angeles' },
      driver: { type: 'string', default: 'muzzo' },
      field: { type: 'string', default: '6' },
      laps: { type: 'string', default: '3' },
      seed: { type: 'string', default: '1' },
      log: { type: 'string' },
      check: { type: 'string' },
      help: { type: 'boolean', default: false },
    },
  });
  // Help wins over a check, and a check over a race; the options for a race are then ignored, not
  // even tested.
  if (values.help) console.log(HELP);
  else if (values.check !== undefined) check(values.check);
  else drive(values);
} catch (error) {
  console.error((error as Error).message);
  // Setting exitCode instead of calling exit lets pending output be written first.
  process.exitCode = 2;
}

type Words = { track: string; driver: string; field: string; laps: string; seed: string; log?: string };

/**
 * The words are all tested before a race is made, so a wrong one costs no waiting. The log is
 * written only after the race has ended: one that runs into the tick limit leaves no file.
 */
function drive(words: Words): void {
  const header = {
    track: oneOf('track', words.track, content.TRACKS),
    driver: oneOf('driver', words.driver, content.DRIVERS),
    field: whole('field', words.field, 1, content.DRIVERS.length),
    laps: whole('laps', words.laps, 1, 99),
    seed: whole('seed', words.seed, 0, 2 ** 32 - 1),
  };
  const { race, recorder, pressKeys } = scriptedRace(header);
  // At the front, so that the keys are pressed before the hooks already in the list get their
  // turn.
  race.beforeTick.unshift(pressKeys);
  runToEnd(race);
  print(race, race.order);
  if (words.log) {
    writeFileSync(words.log, JSON.stringify(recorder.stop().toLog()));
    console.log(`log          ${words.log}`);
  }
}

function check(file: string): void {
  const log = readLog(file);
  // keepRace is asked for because print needs the cars and the final state, not just the result.
  const result = replay.replay(sim, content, log, { keepRace: true });
  const race = result.race!;
  // The keys of positions are read as the finishing order. JavaScript keeps string keys as
  // inserted, but moves those that look like whole numbers to the front, so car ids must not be
  // bare numbers.
  const order = Object.keys(result.positions).map((id) => race.cars.find((car) => car.id === id)!);
  print(race, order);
  console.log(result.finished ? 'the log holds the whole race' : 'the log ends before the flag');
}

function readLog(file: string): object {
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as object;
  } catch (error) {
    // File system errors carry a code such as ENOENT, while a SyntaxError from JSON.parse has
    // none: that tells a file that can't be read from one that isn't JSON.
    const missing = (error as NodeJS.ErrnoException).code;
    throw new Error(missing ? `cannot read ${file} (${missing})` : `${file} is not a race log`, { cause: error });
  }
}

function runToEnd(race: Race): void {
  const started = performance.now();
  while (race.state !== 'finished') {
    // Keeps a race that never finishes from looping for ever. The message has the limit in words,
    // so it must be changed along with MAX_TICKS.
    if (race.ticks >= replay.MAX_TICKS) throw new Error('the race has not finished within twelve minutes');
    race.tick();
    // Progress goes to stderr, and only on a terminal, so redirected results hold none of it. The
    // carriage return writes over the old line and \x1b[K clears what a longer one left behind.
    if (process.stderr.isTTY && race.ticks % REPORT === 0) {
      const [first] = race.order;
      // lap counts from 0 here, and may be below it: -1 and 0 both show as lap 1, and 1 shows as
      // lap 2.
      process.stderr.write(`\r${fmtTime(race.time)}  lap ${Math.max(1, first!.lap + 1)}/${race.laps}  ${first!.name}\x1b[K`);
    }
  }
  if (process.stderr.isTTY) process.stderr.write('\r\x1b[K');
  const seconds = (performance.now() - started) / 1000;
  console.log(`${race.track.name}, ${race.laps} laps, ${race.cars.length} cars; ran in ${(seconds * 1000).toFixed(0)} ms`);
}

function print(race: Race, order: Vehicle[]): void {
  console.log(`\n   driver         time      best lap  takedowns  wipeouts`);
  order.forEach((car, index) => {
    // The widths match the heading above; change them together. A car that hasn't finished shows
    // its lap, at least 0, in place of a time, and one without a best lap a dash.
    const cells = [
      String(index + 1).padStart(2),
      car.name.padEnd(14),
      (car.finished ? fmtTime(car.finishTime) : `lap ${Math.max(0, car.lap)}`).padEnd(9),
      (car.bestLap ? fmtTime(car.bestLap) : '–').padEnd(9),
      String(car.takedowns).padStart(9),
      String(car.wipeouts).padStart(9),
    ];
    console.log(cells.join(' '));
  });
  // Both drive and check end here, so the fingerprint of a race can be compared with that of its
  // log.
  console.log(`\nfingerprint  ${sim.fingerprint(race)}`);
}

function oneOf(what: string, id: string, rows: readonly { id: string }[]): string {
  if (rows.some((row) => row.id === id)) return id;
  throw new Error(`unknown ${what} "${id}"; there are ${rows.map((row) => row.id).join(', ')}`);
}

function whole(what: string, text: string, from: number, to: number): number {
  const value = Number(text);
  // Number('') is 0, so blank text has to be refused first or it would pass as a seed. "2.5" and
  // "abc" fail as no integers; "1e1" passes as 10.
  if (text.trim() !== '' && Number.isInteger(value) && value >= from && value <= to) return value;
  throw new Error(`--${what} takes a whole number from ${from} to ${to}, not "${text}"`);
}
