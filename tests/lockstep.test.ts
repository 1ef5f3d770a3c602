// The page's line to a table's race, on a clock that the tests move.
import { expect, test, vi } from 'vitest';
import type { ServerMessage } from '../protocol/table-race.ts';
import { lockstep, type TableHooks } from '../race/table/lockstep.ts';
import { ticksDue } from '../race/table/ticks.ts';
import { RULES_VERSION } from '../sim/header.ts';
import { encodeBytes } from '../sim/input.ts';
import type { VehicleInput } from '../sim/vehicle.ts';

const HANDS_OFF: VehicleInput = { throttle: 0, brake: 0, steer: 0, boost: false, fire: false, drop: false, handbrake: false };
/**
 * Carries no tick, and the race then begins at 0. It names two players, so a batch of ticks needs
 * two lanes.
 */
const START = { t: 'largar', mesa: 'T', track: 'tokyo', seed: 1, humans: ['luna', 'luna'] };

/** A socket without a line behind it. */
class Line extends EventTarget {
  /**
   * 1 is the open state of a WebSocket and 3, set in `say`, the closed one.
   */
  readyState = 1;
  closed = false;
  code: number | undefined;
  readonly sent: Record<string, never>[];

  constructor(sent: Record<string, never>[]) {
    super();
    this.sent = sent;
  }

  send(frame: string): void {
    this.sent.push(JSON.parse(frame));
  }

  /**
   * Only notes the call. No `close` event follows by itself, so a test decides whether and when
   * the page hears of it.
   */
  close(code?: number): void {
    this.closed = true;
    this.code = code;
  }

  say(type: string, what: object = {}): void {
    // Set before the event goes out, so that listeners already find the socket closed.
    if (type === 'close') this.readyState = 3;
    this.dispatchEvent(Object.assign(new Event(type), what));
  }
}

function connect(hooks: TableHooks = {}, server = 'https://game') {
  // Starts off a whole millisecond, so rounding in the tick count has a chance to show.
  const clock = { now: 1000.3 };
  const timers = new Set<{ pause: number; next: number; act(): void }>();
  // Shared by all lines of one connection: after a second `open`, the messages of both stand in
  // this list.
  const sent: Record<string, never>[] = [];
  const lines: Line[] = [];
  const addresses: string[] = [];
  const mesa = lockstep({
    now: () => clock.now,
    every(pause, act) {
      const timer = { pause, next: clock.now + pause, act };
      timers.add(timer);
      // Cancelling takes the timer out of the set, so `timers.size` tells what is still running.
      return () => void timers.delete(timer);
    },
    server: () => server,
    open(address) {
      if (address.includes('closed')) throw new Error('no sockets here');
      addresses.push(address);
      lines.push(new Line(sent));
      return lines.at(-1) as never;
    },
  });
  // Moves the clock from one due timer to the next and sets it to the due time before acting, so
  // callbacks read the right moment. The list is sorted anew each round because a callback may add
  // or cancel timers. A timer due exactly at the end still fires: waiting 100 with a pause of 50
  // runs it twice.
  const wait = (time: number): void => {
    for (const end = clock.now + time; ; ) {
      const next = [...timers].sort((a, b) => a.next - b.next)[0];
      if (!next || next.next > end) return void (clock.now = end);
      clock.now = next.next;
      next.next += next.pause;
      next.act();
    }
  };
  const open = (): void => {
    mesa.conectar({ token: 'secret', mesaId: 'T', ganchos: hooks });
    // There may be no line: without a server address, or when opening throws, nothing was pushed.
    lines.at(-1)?.say('open');
  };
  open();
  const hear = (message: object | string): void =>
    lines.at(-1)!.say('message', { data: typeof message === 'string' ? message : JSON.stringify(message) });
  // Sends a batch of `count` ticks beginning at tick `de`, the same lane for both players.
  const ticks = (de: number, count: number): void => {
    const lane = { i: encodeBytes(Array(count).fill(1)), s: encodeBytes(Array(count).fill(0)) };
    hear({ t: 'ticks', de, j: [lane, lane] });
  };
  // Reduces each command sent to its first tick and the number of ticks it covers.
  const commands = (): [from: number, length: number][] => sent.filter(({ t }) => t === 'cmd').map(({ de, i }) => [de!, (i! as unknown[]).length]);
  return { mesa, clock, timers, sent, lines, addresses, open, hear, wait, ticks, commands };
}

test('comes in with its token in the first message, and hands on what the server says', () => {
  const hooks = { sala: vi.fn(), largar: vi.fn(), fim: vi.fn(), erro: vi.fn(), fechou: vi.fn() };
  const { mesa, hear, sent, lines, addresses, timers } = connect(hooks);
  expect(addresses[0]).toBe('wss://game/ws/mesa');
  // Neither an input nor the end of a race may go out before a race has started. The exact list of
  // sent messages below proves that both were dropped.
  mesa.enviarEntrada(HANDS_OFF);
  mesa.avisarFim();
  hear('no JSON');
  hear({ t: 'unknown' });
  hear({ t: 'sala', jogadores: [{ ligado: true }, { ligado: false }] });
  mesa.pronto();
  expect(sent).toEqual([{ t: 'entrar', token: 'secret', mesa: 'T', regras: RULES_VERSION }, { t: 'pronto' }]);
  hear({ ...START, tick: 90 });
  expect(mesa.estado()).toMatchObject({ fase: 'correndo', mesa: 'T', tick: 90, confirmados: 90, rtt: null });
  mesa.avisarFim();
  mesa.avisarFim();
  expect(sent.filter(({ t }) => t === 'fim')).toHaveLength(1);
  hear({ t: 'fim', resultado: null, erro: 'nobody came' });
  expect(mesa.estado()).toMatchObject({ fase: 'fim', resultado: null, erro: 'nobody came' });
  lines[0]!.say('close', { code: 1000, reason: '' });
  expect(lines[0]!.closed).toBe(true);
  expect(timers.size).toBe(0);
  // In the order of `hooks`. The error inside `fim` and the close that follows it reach neither
  // `erro` nor `fechou`: a line that ends after the result is no failure.
  expect(Object.values(hooks).map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1, 0, 0]);
});

test.each([0, 1, 90, 12_345])('after a start at tick %i the first window has six ticks, wherever the clock stands', (tick) => {
  // Shifts the clock in steps of 0.01 ms before the start, each time on a fresh connection. A
  // careless rounding would give five or seven ticks at some of them.
  for (let fraction = 0; fraction < 1; fraction += 0.01) {
    const { mesa, hear, clock, commands } = connect();
    clock.now += fraction;
    hear({ ...START, tick });
    mesa.enviarEntrada(HANDS_OFF);
    expect(commands()).toEqual([[tick, 6]]);
  }
});

test('without batches the window grows with the clock up to 48 ticks', () => {
  const { mesa, hear, wait, commands } = connect();
  hear(START);
  mesa.enviarEntrada(HANDS_OFF);
  // The input is given once; the later windows come from the timer alone.
  const lengthAfter = (time: number): number => {
    wait(time);
    return commands().at(-1)![1];
  };
  // Six ticks ahead plus the time gone by at 60 a second: 100.1 ms are 6 ticks, so 12; 500.1 ms
  // are 30, so 36; 750.1 ms are 45, which would make 51 and is held at 48.
  expect([lengthAfter(100.1), lengthAfter(400), lengthAfter(250), lengthAfter(3000)]).toEqual([12, 36, 48, 48]);
});

test('a new command goes at once, the same one every 30 ms at most, and not at all when nothing is new', () => {
  const { mesa, hear, wait, ticks, commands, sent } = connect();
  hear(START);
  const input = { ...HANDS_OFF };
  mesa.enviarEntrada(input);
  wait(17);
  mesa.enviarEntrada(input);
  expect(commands()).toEqual([[0, 6]]);
  // The same object is changed in place, so the change is found only if the values last sent are
  // compared, not the reference.
  mesa.enviarEntrada(Object.assign(input, { throttle: 1, steer: -1 }));
  expect(commands()).toEqual([[0, 6], [0, 7]]);
  // 17 ms have added one tick to the window. Nothing was confirmed yet, so it starts at 0 again
  // and carries the new command for all seven.
  expect(sent.at(-1)).toEqual({ t: 'cmd', de: 0, i: Array(7).fill(5), s: Array(7).fill(129) });
  wait(1000);
  // 1000 ms at one command per 30 ms are 33, besides the two already sent.
  expect(commands().length).toBeLessThan(36);
  // The server is ahead of this page's clock: there is nothing to say.
  const before = commands().length;
  // After 1017 ms the page's own window reaches about tick 67, and 100 ms later about 73. With 80
  // confirmed, both lie in the past.
  ticks(0, 80);
  wait(100);
  expect(commands()).toHaveLength(before);
  // It stays so: the start message was long on its way, and the clock with it.
  ticks(80, 40);
  wait(25);
  // By its own count the page would be near tick 68 here. A window from 120 with the usual six
  // ticks shows that its clock was moved up to the server's.
  expect(commands().at(-1)).toEqual([120, 6]);
});

test('ticks come once and in order, ten for a picture', () => {
  const { mesa, hear, ticks } = connect();
  hear(START);
  ticks(0, 8);
  // Ticks 4 to 7 are known already, so just 8 to 11 are added. The next batch, 2 to 4, brings
  // nothing, which leaves 12 in all.
  ticks(4, 8);
  ticks(2, 3);
  const rows: unknown[] = [];
  expect(mesa.consumir((row) => rows.push(row))).toBe(10);
  expect(mesa.estado()).toMatchObject({ tick: 10, confirmados: 12, atrasoFila: 2 });
  // The tick whose callback throws is used up all the same: of the two left, one goes here and the
  // next call finds a single one.
  expect(() => mesa.consumir(() => { throw new Error('broken'); })).toThrow('broken');
  expect(mesa.consumir((row) => rows.push(row), 3)).toBe(1);
  expect(rows).toEqual(Array.from({ length: 11 }, () => [[1, 0], [1, 0]]));
});

test('the way there and back is smoothed; old pings are forgotten', () => {
  const { mesa, hear, wait, ticks } = connect();
  hear(START);
  wait(100);
  hear({ t: 'pong', n: 1 });
  expect(mesa.estado().rtt).toBe(100);
  wait(2100);
  hear({ t: 'pong', n: 2 });
  hear({ t: 'pong', n: 2 });
  // The second ping left 2000 ms after the first and took 200 ms: 100 + 0.3 × (200 − 100) = 130.
  // The repeated answer must not count again.
  expect(mesa.estado().rtt).toBe(130);
  for (let ping = 0; ping < 9; ping++) {
    wait(2000);
    // Keeps the line from being given up as dead while the third ping grows old.
    ticks(ping, 1);
  }
  hear({ t: 'pong', n: 3 });
  expect(mesa.estado().rtt).toBe(130);
});

test.each([
  ['no server', '', () => undefined, ['servidor nao configurado']],
  ['no sockets', 'http://closed', () => undefined, ['nao deu para abrir a conexao']],
  ['a refusal', 'http://game', (line: Line) => line.say('close', { code: 1008, reason: 'not paid' }), ['not paid', 1008]],
  ['a refusal without words', 'http://game', (line: Line) => line.say('close', { code: 1008, reason: '' }), ['recusado', 1008]],
  ['a race that was taken to another window', 'http://game', (line: Line) => {
    // A refusal is told in the server's words even when a race is already running.
    line.say('message', { data: JSON.stringify(START) });
    line.say('close', { code: 1008, reason: 'elsewhere' });
  }, ['elsewhere', 1008]],
  ['a broken line', 'http://game', (line: Line) => {
    // Both events are told, the error first and then the close with its code.
    line.say('error');
    line.say('close', { code: 1006, reason: '' });
  }, ['a conexao caiu', 'conexao encerrada', 1006]],
  ['a batch that nobody can read', 'http://game', (line: Line) => {
    line.say('message', { data: JSON.stringify(START) });
    // One lane for two players, and no steering in it, makes the batch invalid. The page ends the
    // line itself, so no closing code is told.
    line.say('message', { data: '{"t":"ticks","de":0,"j":[{"i":"AAAA"}]}' });
  }, ['lote invalido do servidor']],
])('tells of %s', (_, server, happens, words) => {
  const told: unknown[] = [];
  // Both hooks write to one list, so the order between them is checked too.
  const { lines, wait } = connect({ erro: (reason) => told.push(reason), fechou: ({ code }) => told.push(code) }, server);
  if (lines[0]) happens(lines[0]);
  // A minute more would bring out a report that comes late or twice.
  wait(60_000);
  expect(told).toEqual(words);
});

test.each<[string, first: object, seconds: number]>([
  ['a race', START, 16],
  ['a room, which may wait for players', { t: 'sala', jogadores: [] }, 40],
])('a line that dies without a word is given up in %s', (_, first, seconds) => {
  const erro = vi.fn();
  const { mesa, hear, wait, lines, timers } = connect({ erro });
  hear(first);
  // No ping is answered, but something comes.
  for (let word = 0; word < 9; word++) {
    // Each silence stops one second short of the limit, and whatever message arrives starts the
    // count again. In the race case the room message must not bring the longer limit of a room
    // with it.
    wait((seconds - 1) * 1000);
    hear({ t: 'sala', jogadores: [] });
  }
  wait((seconds - 1) * 1000);
  expect([erro.mock.calls, lines[0]!.closed]).toEqual([[], false]);
  // The silence is now two seconds past the limit, which leaves room for a check that runs only at
  // intervals.
  wait(3000);
  expect([erro.mock.calls, lines[0], timers.size]).toMatchObject([[['conexao encerrada']], { closed: true, code: 1000 }, 0]);
  expect(mesa.estado().erro).toBe('conexao encerrada');
});

// Leaving on purpose closes without a code, while a line that the page replaces or gives up ends
// with 1000.
test.each<[string, (connected: ReturnType<typeof connect>) => void, code: number | undefined]>([
  ['has quit', ({ mesa }) => mesa.desligar(), undefined],
  ['comes in once more', ({ open }) => open(), 1000],
  ['could not read the race', ({ hear }) => hear({ t: 'ticks', de: 0, j: [{ i: 'AAAA' }] }), 1000],
])('the server knows a player who %s by the code that ends the line', (_, act, code) => {
  const connected = connect();
  connected.hear(START);
  act(connected);
  expect(connected.lines[0]).toMatchObject({ closed: true, code });
});

test('a new race begins with nothing of the old one; a hook that breaks breaks nothing', () => {
  const silent = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const heard: ServerMessage[] = [];
  const { mesa, open, hear, lines, ticks, timers } = connect({
    largar(message) {
      heard.push(message);
      throw new Error('no such track');
    },
  });
  hear(START);
  ticks(0, 5);
  open();
  expect(lines[0]!.closed).toBe(true);
  // The old line can still speak after it was replaced. Its events must change nothing, so `heard`
  // stays at one.
  lines[0]!.say('error');
  lines[0]!.say('message', { data: JSON.stringify(START) });
  expect(heard).toHaveLength(1);
  // It watches its own line alone.
  expect(timers.size).toBe(1);
  // The five waiting ticks of the first race are gone; played in the new one, they would spoil it
  // from the start.
  expect(mesa.estado()).toMatchObject({ fase: 'sala', atrasoFila: 0, confirmados: 0 });
  expect(mesa.consumir(() => undefined)).toBe(0);
  hear(START);
  expect(heard).toHaveLength(2);
  // The hook has thrown again, yet the race runs: the phase does not depend on the hook coming
  // through.
  expect(mesa.estado().fase).toBe('correndo');
  silent.mockRestore();
});

test.each([
  ['few wait', [5, 5], [1, 1], [0.15, 0.3]],
  ['none does', [0, 0], [0, 0], [0.9, 1]],
  // Ten of them were played, and the next frame rests.
  ['many do', [25, 15], [22, -19], [-20.4, 0.2]],
])('ticks are played evenly when %s', (_, waiting, due, left) => {
  // Kept from frame to frame: `accT` holds the part of a tick that is owed, or a debt when it is
  // negative.
  const pace = { accT: 0 };
  for (const [frame, queue] of waiting.entries()) {
    expect(ticksDue(pace, queue, 1 / 60)).toBe(due[frame]);
    // With five waiting, a frame adds 1.15 and plays one, leaving 0.15 and then 0.3. With none,
    // 0.9 is kept and the next frame stops at 1. With 25, 1.6 − 22 leaves −20.4; the next frame
    // adds 1.6, and −18.8 rounds down to −19 and leaves 0.2, a negative count that plays nothing.
    expect(pace.accT).toBeCloseTo(left[frame]!);
  }
});
