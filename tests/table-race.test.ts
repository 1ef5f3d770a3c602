// Races at a table, from the start message to the last tick: over good lines and bad ones, with fair players and others.
import { expect, test } from 'vitest';
import { content } from '../content/content.ts';
import { ELSEWHERE, readPageMessage, type Alone, type PageMessage } from '../protocol/table-race.ts';
import { Room } from '../server/tables/room.ts';
import { fingerprint } from '../sim/fingerprint.ts';
import { normaliseHeader } from '../sim/header.ts';
import { BIT } from '../sim/input.ts';
import { LOG_MAGIC } from '../sim/recorder.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';
import { attend, Clock, LINES, Page, seatIn, type Delay } from './table-fixture.ts';

/**
 * Seats 0 to 3 are all human here and field is 4 too, so the header alone names no robot: race()
 * tells the room which seats robots take, and changes only the laps.
 */
const header = normaliseHeader({
  track: 'sao-paulo', seed: 5, humans: ['luna', 'luna', 'whale', 'ronin'], field: 4, laps: 1,
  upgradesPorVaga: [{ engine: 5 }, {}, {}, { nitro: 3 }],
});
const GOOD = LINES['no delay']!;
/**
 * One command covers 48 ticks, 0.8 seconds at 60 ticks a second. A guest that sends one every 100
 * ms overlaps its earlier ones many times over.
 */
const FULL = Array<number>(48).fill(1);
const REST = Array<number>(48).fill(0);

/** Robots sit where no page does. */
function race(delays: Delay[], players = delays.length, laps = 1) {
  // With players above the number of pages, a seat is kept for a human who has not come:
  // race([GOOD], 2) gives robots [false, false, true, true], and the room then waits for seat 1
  // until latest, 30 seconds in.
  const clock = new Clock();
  const room = new Room({ table: 'T', header: { ...header, laps }, robots: header.humans!.map((_, slot) => slot >= players), now: 0, latest: 30_000 });
  attend(() => room, clock);
  const pages = delays.map((delay, slot) => new Page(seatIn(() => room, slot, clock), clock, delay));
  return { clock, room, pages };
}

/** What every picture shows at the end, the server's own run, and the race run again from what was confirmed. */
function prints({ room, pages, clock }: ReturnType<typeof race>): string[] {
  // The pages hear of the last ticks later than the room runs them, so their pictures need time to
  // catch up before they are compared.
  clock.wait(3000);
  // Each seat gives a lane, robots too, from tick 0 on. The replay therefore needs nothing but the
  // header and these logs to arrive at the same race.
  const lanes = room.seats.map(({ log }) => ({ n: log.length, ...log.since(0) }));
  const log = { m: LOG_MAGIC, h: header, n: room.tick, p: lanes };
  return [...pages.map((page) => fingerprint(page.race!.race)), fingerprint(room.race), replay.replayMulti(sim, content, log).fingerprint];
}

test.each(Object.entries(LINES))('%s: two pages and the server end with one race', (_, delay) => {
  const table = race([delay, GOOD]);
  table.clock.until(() => table.room.over);
  expect(new Set(prints(table)).size).toBe(1);
  expect(table.pages.map(({ errors }) => errors)).toEqual([[], []]);
  // A press that is over before the next frame still reaches the race, once.
  for (const [seat, { shots }] of table.pages.entries()) {
    // The log is base64 with one byte of buttons for each tick, so the index in this list is the
    // tick.
    const buttons = [...Buffer.from(table.room.seats[seat]!.log.since(0).i, 'base64')].map((byte) => byte & BIT.fire);
    // Counts where a press begins, not how long it is held: 0, 1, 1, 0, 1 makes two shots. At tick
    // 0 the one before is undefined, so a press there counts as well.
    expect(buttons.filter((fires, tick) => fires && !buttons[tick - 1])).toHaveLength(shots);
  }
  expect(table.room.standings()).toMatchObject([{ place: 1, timeMs: expect.any(Number) }, { place: 2 }, { place: 3 }, { place: 4 }]);
});

test('a player comes back into the race as it is, also in another window', () => {
  const table = race([GOOD, LINES['100 ms there and back']!]);
  const { clock, room, pages: [first, second] } = table;
  clock.wait(15_000);
  second!.line.cut();
  expect(second!.errors).toEqual(['a conexao caiu', 'conexao encerrada']);
  clock.wait(5000);
  const before = room.tick;
  second!.join();
  clock.wait(1000);
  // The start message of somebody who returns carries the tick the race has reached, not 0.
  expect(second!.start!.tick).toBeGreaterThanOrEqual(before);
  // 825 ticks must have gone by after 20 seconds, five of them without the second page. Were the
  // race still at 0, the line above would prove nothing.
  expect(before).toBeGreaterThan(15 * 55);

  const window = new Page(seatIn(() => room, 0, clock), clock, GOOD);
  clock.wait(1000);
  expect(first!.errors).toEqual(['This race goes on in another window.']);
  clock.until(() => room.over);
  // The first page stopped when the new window took its seat, so its picture is old. The window
  // stands in for it when the pictures are compared.
  table.pages[0] = window;
  expect(new Set(prints(table)).size).toBe(1);
  expect(room.left()).toEqual([]);
});

// commands is null if the first page never said it was ready, 0 if it did but sent no command, and
// otherwise how many it sent, 100 ms apart. silence is what passes after that. An undefined second
// page stands for the player's own wish, and takes the seat even from one that drives. Of a
// driving page, 900 ms of silence are borne and 1100 are not.
test.each<[string, first: Alone, second: Alone | undefined, commands: number | null, silence: number, takes: boolean]>([
  ['waits for the start on show, as the new one does', 'visivel', 'visivel', null, 0, false],
  ['waits for the start unseen, as the new one does', 'oculta', 'oculta', null, 0, false],
  ['waits for the start unseen, and the new one is on show', 'oculta', 'visivel', null, 0, true],
  ['waits for the start, and the player asks for the new one', 'visivel', undefined, null, 0, true],
  ['builds the race', 'visivel', 'visivel', 0, 1500, false],
  ['never began to race, since nobody sees it', 'oculta', 'visivel', 0, 1500, true],
  ['drives', 'oculta', 'visivel', 100, 900, false],
  ['drives, and the player asks for the new one', 'visivel', undefined, 100, 0, true],
  ['has lost its line', 'visivel', 'oculta', 100, 1100, true],
])('another page of a player whose first one %s', (_, first, second, commands, silence, takes) => {
  // No page and one human: seats 1 to 3 are robots, so the race waits for nobody but the guest
  // made here by hand.
  const { clock, room } = race([], 1);
  const pages = [first, second].map((alone) => ({ alone, told: [] as unknown[] }));
  const join = ({ alone, told }: (typeof pages)[0]): boolean =>
    room.join(0, { send: () => undefined, close: (reason) => void told.push(reason) }, clock.now, alone);
  expect(join(pages[0]!)).toBe(true);
  if (commands !== null) {
    room.hear(0, { t: 'pronto' }, clock.now);
    clock.wait(100);
    for (let i = 0; i < commands; i++) {
      clock.wait(100);
      room.hear(0, { t: 'cmd', de: room.tick, i: FULL, s: REST }, clock.now);
    }
  }
  clock.wait(silence);
  expect(join(pages[1]!)).toBe(takes);
  // One of the two is told to go, never both: the old one if the seat is taken over, the new one
  // if it is refused.
  expect(pages.map(({ told }) => told)).toEqual(takes ? [[ELSEWHERE], []] : [[], [ELSEWHERE]]);
});

test('whoever quits is waited for by nobody, and keeps what was won by then', () => {
  const { clock, room, pages: [first, second, third] } = race([GOOD, GOOD, GOOD]);
  clock.wait(10_000);
  // Leaving on purpose counts within 100 ms, whereas the closed window further down leaves its
  // player in the race.
  second!.mesa.desligar();
  clock.wait(100);
  expect(room.left()).toEqual([1]);
  clock.until(() => room.seats[0]!.car.finished);
  first!.mesa.desligar();
  clock.wait(100);
  // left() names seat 0 although its car has finished. The standings below still give it a time
  // and do not call it left, because it went after its finish.
  expect(room.left()).toEqual([0, 1]);
  // The window of the last one is closed, which may be a reload.
  third!.line.close(1001);
  clock.wait(100);
  // Seat 2 still has a race to finish and may come back, so its silence must not end the race yet.
  expect([room.left(), room.over]).toEqual([[0, 1], false]);
  third!.join();
  clock.until(() => room.seats[2]!.car.finished);
  clock.until(() => room.over, 3000);
  const standings = new Map(room.standings().map(({ slot, timeMs, left }) => [slot, [timeMs !== null, left]]));
  expect([0, 1, 2].map((slot) => standings.get(slot))).toEqual([[true, false], [false, true], [true, false]]);
});

test('whoever was away for long drives on in a race that still runs', () => {
  // Three laps, so that the race is still running after the 80 seconds that pass before the player
  // returns.
  const { clock, room, pages: [, second] } = race([GOOD, GOOD], 2, 3);
  clock.wait(10_000);
  second!.line.cut();
  clock.wait(70_000);
  // 70 seconds without a line put the seat on the list of those who left. Joining again takes it
  // off.
  expect([room.left(), room.over]).toEqual([[1], false]);
  const { car } = room.seats[1]!;
  const before = car.progress;
  second!.join();
  clock.wait(10_000);
  expect(room.left()).toEqual([]);
  expect(car.progress - before).toBeGreaterThan(100);
});

test('it starts with everybody, or half a minute after the last entry; who comes later joins', () => {
  const { clock, room, pages } = race([GOOD], 2);
  clock.wait(29_900);
  expect(room.tick).toBe(0);
  clock.wait(5100);
  // 35 seconds are over and the start was due at 30, which makes about 300 ticks; ten are left as
  // slack.
  expect(room.tick).toBeGreaterThan(290);
  const late = new Page(seatIn(() => room, 1, clock), clock, GOOD);
  clock.wait(1000);
  expect(late.race!.race.ticks).toBeGreaterThan(350);
  expect(pages[0]!.start!.tick).toBe(0);
});

/** Answers for one tick after the other, each time as late as a server might wait for it. */
function dawdle({ room, clock }: ReturnType<typeof race>): void {
  room.join(1, { send: () => undefined, close: () => undefined }, 0);
  room.hear(1, { t: 'pronto' }, 0);
  let last = { tick: -1, at: 0 };
  clock.every(1, () => {
    // Notes when the room last moved on, so that the answers below can be timed by how long it has
    // stood still.
    if (room.tick !== last.tick) last = { tick: room.tick, at: clock.now };
    // For 20 seconds this guest sends plenty. After that it gives a single tick, and only once the
    // room has not moved for over 100 ms; a room that waited for it each time would crawl.
    if (clock.now < 20_000) room.hear(1, { t: 'cmd', de: room.tick, i: FULL, s: REST }, clock.now);
    else if (clock.now - last.at > 100) room.hear(1, { t: 'cmd', de: room.tick, i: [1], s: [0] }, clock.now);
  });
}

// The delays depend on the clock: the silent line takes a minute from second 20 on, longer than
// the test lasts, and the worsening one takes 500 ms at second 20 and 700 from second 28.
test.each<[string, Delay | typeof dawdle]>([
  ['drives well', GOOD],
  ['falls silent', (now: number) => (now < 20_000 ? 50 : 60_000)],
  ['has a line that gets worse and worse', (now: number) => Math.min(now / 40, 700)],
  ['answers late on purpose', dawdle],
])('nobody slows the race down: not who %s', (_, how) => {
  // dawdle sits in seat 1 itself, so only one page is made for it, yet two humans are expected in
  // either case.
  const table = race(how === dawdle ? [GOOD] : [GOOD, how as Delay], 2);
  if (how === dawdle) dawdle(table);
  const { clock, room } = table;
  clock.wait(20_000);
  for (let second = 0; second < 10; second++) {
    const before = room.tick;
    clock.wait(1000);
    // Measured second by second, at least 57 of 60 ticks: an average over ten seconds would hide a
    // short halt.
    expect(room.tick - before).toBeGreaterThan(56);
  }
  // Nor may the race run ahead of the clock to make up for lost time: 30 seconds are 1800 ticks,
  // and at most three more are allowed.
  expect(room.tick).toBeLessThan(30 * 60 + 4);
  expect(room.tick).toBeGreaterThan(28 * 60);
});

test('whoever comes back over a slow line drives on: the race began long before its start message was heard', () => {
  let slowUntil = 0;
  const { clock, pages: [, page] } = race([GOOD, (now) => (now < slowUntil ? 1200 : 25)], 2, 3);
  for (let times = 0; times < 3; times++) {
    clock.wait(15_000);
    page!.line.cut();
    // The line is slow just while the page joins, so the start message comes over a second late;
    // everything after that is quick again.
    slowUntil = clock.now + 1300;
    page!.join();
    clock.wait(5000);
    const before = page!.delays.length;
    clock.wait(9000);
    // Only what was measured after the first five seconds counts, since the slow join spoils the
    // values before.
    expect(page!.delays.slice(before).filter((delay) => delay < 150)).toHaveLength(6);
  }
});

test('a process that stood still makes nobody drive blind', () => {
  const { clock, room, pages } = race([GOOD, GOOD]);
  clock.wait(10_000);
  const before = room.tick;
  const step = room.step.bind(room);
  // The clock and the lines go on while the room makes no tick, as if the process hung. The real
  // step was bound beforehand and is put back below.
  room.step = () => undefined;
  clock.wait(5000);
  room.step = step;
  clock.wait(100);
  // Five seconds would be 300 ticks to catch up on. They are dropped instead, since the players
  // could not have steered through them.
  expect(room.tick - before).toBeLessThan(30);
  clock.until(() => room.over);
  expect(pages.map((page) => fingerprint(page.race!.race))).toContain(fingerprint(room.race));
});

// Each message is made anew from the room's current tick, so the first case stays a whole second
// ahead however far the race gets.
test.each<[string, (tick: number) => PageMessage]>([
  ['commands from far ahead', (tick) => ({ t: 'cmd', de: tick + 60, i: FULL, s: REST })],
  ['a flag that nobody saw', () => ({ t: 'fim' })],
  ['another name', () => ({ t: 'entrar', token: 'of somebody else', mesa: 'T', regras: 0 })],
])('%s change nothing', (_, message) => {
  const { clock, room } = race([GOOD], 2);
  const sent: string[] = [];
  const guest = { send: (frame: string) => void sent.push(frame), close: () => undefined };
  room.join(1, guest, 0);
  room.hear(1, { t: 'pronto' }, 0);
  clock.every(200, () => room.hear(1, message(room.tick), clock.now));
  clock.wait(30_000);
  const { log, car } = room.seats[1]!;
  // Thirty seconds of such messages leave no button in the log, the car in its first lap and the
  // race open.
  expect([Buffer.from(log.since(0).i, 'base64').every((buttons) => buttons === 0), car.lap, room.over]).toEqual([true, 0, false]);
  expect(room.tick).toBeGreaterThan(1500);
});

test('a command that comes too late for its ticks sets hands and pedals from then on', () => {
  const { clock, room } = race([GOOD], 2);
  room.join(1, { send: () => undefined, close: () => undefined }, 0);
  room.hear(1, { t: 'pronto' }, 0);
  clock.wait(10_000);
  const { tick } = room;
  // This covers tick - 60 to tick - 13, all of them already run.
  room.hear(1, { t: 'cmd', de: tick - 60, i: FULL, s: REST }, clock.now);
  clock.wait(2000);
  const buttons = [...Buffer.from(room.seats[1]!.log.since(0).i, 'base64')];
  // The log before tick stays as it was, because the race has been computed from it. The command's
  // last state holds from tick on.
  expect([new Set(buttons.slice(0, tick)), new Set(buttons.slice(tick))]).toEqual([new Set([0]), new Set([1])]);
});

test('a command moves its sender alone, whatever seat it names', () => {
  const { clock, room } = race([GOOD], 2);
  room.join(1, { send: () => undefined, close: () => undefined }, 0);
  room.hear(1, { t: 'pronto' }, 0);
  // The extra fields do not belong to a command, so this goes in as raw text through the reader,
  // as a page's message would. Only the seat given to hear may decide who brakes.
  const said = () => JSON.stringify({ t: 'cmd', de: room.tick, i: FULL.map(() => BIT.handbrake), s: REST, slot: 0, voce: 0, mesa: 'T' });
  clock.every(100, () => room.hear(1, readPageMessage(said())!, clock.now));
  clock.wait(10_000);
  const brakes = room.seats.map(({ log }) => [...Buffer.from(log.since(0).i, 'base64')].some((byte) => byte & BIT.handbrake));
  expect(brakes).toEqual([false, true, false, false]);
});

test('nobody plays after the flag', () => {
  const { clock, room } = race([GOOD], 2);
  clock.until(() => room.seats[0]!.car.finished);
  const from = room.tick;
  // Both weapon bits at once, 32 + 64, serve as a mark: found in the log after the finish, they
  // could only have come from the player.
  clock.every(50, () => room.hear(0, { t: 'cmd', de: room.tick, i: Array(48).fill(96), s: REST }, clock.now));
  clock.wait(3000);
  const buttons = [...Buffer.from(room.seats[0]!.log.since(from).i, 'base64')];
  // Without enough ticks after the finish the next check would pass on an empty list.
  expect(buttons.length).toBeGreaterThan(100);
  // The server keeps the car on the road: it never holds both weapons' buttons.
  expect(buttons.some((byte) => (byte & 96) === 96)).toBe(false);
  // The other one never came: the race ends without that car.
  clock.until(() => room.over, 70_000);
  expect(room.standings().find(({ slot }) => slot === 1)).toMatchObject({ timeMs: null, left: true });
});
