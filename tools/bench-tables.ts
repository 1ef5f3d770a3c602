// `node tools/run.mjs bench-tables`: two hundred tables of four robots at once, in one process, by the clock.
import { content } from '../content/content.ts';
import { Room } from '../server/tables/room.ts';
import { normaliseHeader } from '../sim/header.ts';

const TABLES = 200;
const SEATS = 4;
/** Milliseconds. */
const STEP = 1000 / 60;
const SECONDS = 60;

const quantile = (numbers: number[], share: number): number => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length * share)]!;
/**
 * `gc` exists only when Node is started with `--expose-gc`; otherwise the figure includes garbage
 * not yet collected.
 */
const megabytes = (): number => {
  globalThis.gc?.();
  return process.memoryUsage().rss / 1e6;
};

const empty = megabytes();
const rooms = Array.from({ length: TABLES }, (_, number) => {
  // The drivers move on by one with each table: table 0 has the first four, table 1 the second to
  // the fifth, and the list wraps round at its end.
  const humans = Array.from({ length: SEATS }, (_, seat) => content.DRIVERS[(number + seat) % content.DRIVERS.length]!.id);
  const track = content.TRACKS[number % content.TRACKS.length]!.id;
  const header = normaliseHeader({ track, seed: number, humans, field: SEATS });
  const room = new Room({ table: String(number), header, robots: humans.map(() => true), now: performance.now(), latest: 0 });
  // Somebody has to be told: batches are written for players alone.
  room.join(0, { send: (frame) => void (sent += frame.length), close: () => undefined }, performance.now());
  return room;
});
/**
 * The rooms' `send` callbacks add to this, so none may run before this line: joining must not send
 * at once.
 */
let sent = 0;
const built = megabytes();

const steps: number[] = [];
/** What the processor worked for a round: on a busy machine it also waits. */
const works: number[] = [];
const late: number[] = [];
let due = performance.now();
const begun = due;
const cpu = process.cpuUsage();
while (performance.now() - begun < SECONDS * 1000) {
  // Counted from the previous due time, not from now, so delays don't shift the beat. After a
  // round of 20 ms the next was due 3.3 ms ago and starts without a pause.
  due += STEP;
  await new Promise((next) => setTimeout(next, Math.max(0, due - performance.now())));
  const started = performance.now();
  late.push(started - due);
  const before = process.cpuUsage();
  // They begin one after the other, as tables do.
  for (const room of rooms.slice(0, (started - begun) / 5)) room.step(started);
  // In the first second this covers fewer tables, as one joins every 5 ms: after 500 ms a round
  // steps 100 of the 200.
  steps.push(performance.now() - started);
  const { user, system } = process.cpuUsage(before);
  works.push((user + system) / 1000);
}
const ticks = rooms.reduce((sum, { tick }) => sum + tick, 0);
const busy = process.cpuUsage(cpu);
const time = steps.reduce((sum, step) => sum + step, 0);

console.log(`${TABLES} tables of ${SEATS} robots for ${SECONDS} s`);
console.log(`  ticks a second and table   ${(ticks / TABLES / SECONDS).toFixed(1)}`);
// `time` is in milliseconds, hence the factor for microseconds.
console.log(`  a table's tick             ${((time / ticks) * 1000).toFixed(1)} µs`);
console.log(`  a round over all tables    ${quantile(steps, 0.5).toFixed(1)} ms, ${quantile(steps, 0.99).toFixed(1)} ms in the worst 1 %, of ${STEP.toFixed(1)} ms`);
console.log(`  of it the processor's work ${quantile(works, 0.5).toFixed(1)} ms, ${quantile(works, 0.99).toFixed(1)} ms in the worst 1 %`);
console.log(`  a round begins late by     ${quantile(late, 0.5).toFixed(1)} ms, ${quantile(late, 0.99).toFixed(1)} ms in the worst 1 %`);
// Microseconds to per cent: a core busy for all 60 s gives 6e7 / 1e4 / 60 = 100.
console.log(`  of one core                ${((busy.user + busy.system) / 1e4 / SECONDS).toFixed(0)} %`);
console.log(`  memory                     ${empty.toFixed(0)} MB before, ${built.toFixed(0)} MB with all tables, ${megabytes().toFixed(0)} MB at the end`);
// Only seat 0 of each table was joined, so dividing by the tables gives one player's share.
console.log(`  sent to one player         ${(sent / TABLES / SECONDS / 1000).toFixed(1)} kB a second`);
