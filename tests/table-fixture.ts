// Pages at a table: the real client and the real room, with a line between them that is as bad as a test wants, on a clock
// that runs as fast as the machine can.
import { content } from '../content/content.ts';
import { Rng } from '../maths/numbers.ts';
import { readPageMessage, ticksOf, type ConfirmedTick, type TableEndMessage, type TableStartMessage } from '../protocol/table-race.ts';
import { Controls } from '../race/table/controls.ts';
import { lockstep, type Line, type TableLink } from '../race/table/lockstep.ts';
import { command, ticksDue } from '../race/table/ticks.ts';
import type { Guest, Listener } from '../server/answers.ts';
import { CLOSED } from '../server/lines.ts';
import type { Room } from '../server/tables/room.ts';
import { AiDriver } from '../sim/ai.ts';
import { quantSteer } from '../sim/input.ts';
import { replay } from '../sim/replay.ts';
import { sim } from '../sim/sim.ts';

/** Milliseconds. */
const FRAME = 1000 / 60;
const BEAT = 17;

/** What a page and its line need of a clock. */
export interface Time {
  readonly now: number;
  after(pause: number, act: () => void): void;
  every(pause: number, act: () => void): () => void;
}

/** The machine's own, or what a test makes of it. */
export const clock: Time = {
  get now() {
    return performance.now();
  },
  // What is due may have been due a moment ago.
  after: (pause, act) => void setTimeout(act, Math.max(0, pause)),
  every(pause, act) {
    const timer = setInterval(act, pause);
    return () => clearInterval(timer);
  },
};

export class Clock implements Time {
  now = 0;
  readonly #due: { at: number; act(): void }[] = [];

  after(pause: number, act: () => void): void {
    const at = this.now + pause;
    const later = this.#due.findIndex((other) => other.at > at);
    this.#due.splice(later < 0 ? this.#due.length : later, 0, { at, act });
  }

  every = (pause: number, act: () => void): (() => void) => {
    let on = true;
    const again = (): void => {
      if (!on) return;
      act();
      this.after(pause, again);
    };
    this.after(pause, again);
    return () => void (on = false);
  };

  /** Runs until something is so. */
  until(reached: () => boolean, longest = 15 * 60_000): void {
    const end = this.now + longest;
    while (!reached()) {
      const next = this.#due.shift();
      if (!next || next.at > end) throw new Error(`nothing came of it in ${this.now} ms`);
      this.now = next.at;
      next.act();
    }
  }

  wait(time: number): void {
    const end = this.now + time;
    this.until(() => (this.#due[0]?.at ?? Infinity) > end);
    this.now = end;
  }
}

/** How long a frame takes at a time, in milliseconds. Frames never overtake each other. */
export type Delay = (now: number, rng: Rng) => number;

export const LINES: Record<string, Delay> = {
  'no delay': () => 0,
  '100 ms there and back': () => 50,
  '400 ms there and back': () => 200,
  jitter: (_, rng) => 30 + 120 * rng.next() ** 3,
  'a second of silence now and then': (now) => 40 + Math.max(0, 1000 - (now % 20_000)),
};

/** Who is at the other end. */
export type Server = (guest: Guest) => Listener;

/** A room by itself, whose players are all known. */
export const seatIn = (room: () => Room, slot: number, clock: Time): Server => (guest) => ({
  hear(frame) {
    const message = readPageMessage(frame);
    if (message?.t === 'entrar') room().join(slot, guest, clock.now, message.sozinha);
    else if (message) room().hear(slot, message, clock.now);
  },
  gone: (code) => room().leave(slot, guest, clock.now, code === CLOSED),
});

function lineTo(server: Server, clock: Time, delay: Delay): Line & { cut(): void } {
  const rng = new Rng(1);
  const arrived = [0, 0];
  const waiting: (() => void)[][] = [[], []];
  const carry = (way: 0 | 1, act: () => void): void => {
    const at = Math.max(clock.now + delay(clock.now, rng), arrived[way]!);
    arrived[way] = at;
    // A machine's timers that end at the same moment may come in any order.
    waiting[way]!.push(act);
    clock.after(at - clock.now, () => waiting[way]!.shift()!());
  };
  class Socket extends EventTarget {
    readyState = 0;
    readonly listener = server({
      send: (frame) => carry(1, () => this.say('message', { data: frame })),
      close: (reason) => carry(1, () => this.end(reason === undefined ? 1000 : 1008, reason ?? '')),
    });
    say(type: string, what = {}): void {
      if (this.readyState === 1) this.dispatchEvent(Object.assign(new Event(type), what));
    }
    end(code: number, reason: string): void {
      if (this.readyState === 3) return;
      this.say('close', { code, reason });
      this.readyState = 3;
    }
    send(frame: string): void {
      carry(0, () => this.listener.hear(frame));
    }
    close(code = CLOSED): void {
      if (this.readyState === 3) return;
      this.readyState = 3;
      carry(0, () => this.listener.gone(code));
    }
    /** The line breaks: the page learns it at once, the server too. */
    cut(): void {
      this.listener.gone(1006);
      this.say('error');
      this.end(1006, '');
    }
  }
  const socket = new Socket();
  clock.after(0, () => {
    socket.readyState = 1;
    socket.say('open');
  });
  return socket as never;
}

/** What the page does with its line, frame by frame; a computer presses the keys by what the picture shows. */
export class Page {
  readonly mesa: TableLink;
  start: TableStartMessage | null = null;
  end: TableEndMessage | null = null;
  errors: string[] = [];
  race: ReturnType<typeof replay.buildRace> | null = null;
  /** Presses of a trigger, each shorter than a frame. */
  shots = 0;
  /** Milliseconds from a key to the tick that shows it, and those between two pictures without a new tick. */
  readonly delays: number[] = [];
  stalls = 0;
  line!: ReturnType<typeof lineTo>;
  readonly #clock: Time;
  readonly #stop: () => void;
  readonly #entry: { token: string; mesaId: string };
  #pilot: AiDriver | null = null;
  readonly #controls = new Controls();
  readonly #wishes = { ...this.#controls.input };
  readonly #pace = { accT: 0 };
  #pressed: { at: number; boost: boolean } | null = null;
  #lastTickAt = 0;

  constructor(server: Server, clock: Time, delay: Delay, entry = { token: '', mesaId: 'T' }) {
    this.#clock = clock;
    this.#entry = entry;
    this.mesa = lockstep({
      now: () => clock.now,
      every: clock.every,
      server: () => 'http://game',
      open: () => (this.line = lineTo(server, clock, delay)),
    });
    this.join();
    this.#stop = clock.every(FRAME, () => this.#frame());
  }

  /** Closes the window. */
  close(): void {
    this.#stop();
    this.line.close(1001);
    this.mesa.desligar();
  }

  join(): void {
    this.mesa.conectar({
      ...this.#entry,
      ganchos: {
        sala: () => this.mesa.pronto(),
        largar: (message) => this.#build(message),
        fim: (message) => void (this.end = message),
        erro: (reason) => void this.errors.push(reason),
      },
    });
  }

  get hero() {
    return this.race!.heroes[this.start!.voce!]!;
  }

  #build(message: TableStartMessage): void {
    this.start = message;
    this.race = replay.buildRace(sim, content, message);
    for (const tick of ticksOf(message.historico ?? [])) this.#apply(tick);
    this.#pilot = new AiDriver(this.hero, 0.9, new Rng(7));
  }

  #frame(): void {
    if (!this.race || this.end) return;
    this.#drive();
    this.#controls.follow(this.#wishes, this.#clock.now, FRAME / 1000);
    this.mesa.enviarEntrada(this.#controls.input);
    const count = ticksDue(this.#pace, this.mesa.estado().atrasoFila, FRAME / 1000);
    if (count <= 0) return;
    this.mesa.consumir((tick) => this.#apply(tick), Math.min(count, 10));
    if (this.#clock.now - this.#lastTickAt > 100) this.stalls++;
    this.#lastTickAt = this.#clock.now;
  }

  /** The computer's own wishes stay apart from the car's input, which belongs to the confirmed ticks. */
  #drive(): void {
    const { race } = this.race!;
    this.#wishes.fire = !this.hero.finished && Math.floor(this.#clock.now / FRAME) % 90 === 0;
    if (this.#wishes.fire) this.shots++;
    if (race.state !== 'racing') return;
    const { input } = this.hero;
    const applied = { ...input };
    this.#pilot!.think(race.time, Math.max(0, ...race.cars.map((car) => car.progress)), race);
    const steer = quantSteer(input.steer);
    // A second of boost now and then: its way to the picture is measured.
    const boost = Math.floor(this.#clock.now / 1000) % 3 === 0;
    if (boost !== this.#wishes.boost) this.#pressed = { at: this.#clock.now, boost };
    const { fire } = this.#wishes;
    Object.assign(this.#wishes, input, { throttle: Number(input.throttle > 0.5), brake: Number(input.brake > 0.5), steer, boost, fire });
    Object.assign(input, applied);
  }

  #apply(tick: ConfirmedTick): void {
    const { race, heroes } = this.race!;
    command(heroes, tick);
    this.#controls.carried(this.hero.input);
    if (this.#pressed && this.hero.input.boost === this.#pressed.boost && !this.hero.finished) {
      this.delays.push(this.#clock.now - this.#pressed.at);
      this.#pressed = null;
    }
    race.tick();
  }
}

/** Runs a room on a clock. */
export function attend(room: () => Room, clock: Clock): void {
  clock.every(BEAT, () => room().step(clock.now));
}
