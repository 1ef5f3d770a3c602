// A table's race as the server runs it: numbers the ticks, gathers everybody's commands, confirms both, and sees who wins.
// It knows neither sockets nor money nor the time of day, so tests play it without waiting.
import { content } from '../../content/content.ts';
import { Rng } from '../../maths/numbers.ts';
import {
  AHEAD, BEHIND, builtFrom, ELSEWHERE, HZ, LEAD, LEFT, type Alone, type Lane, type PageMessage, type SentByServer,
} from '../../protocol/table-race.ts';
import { AiDriver } from '../../sim/ai.ts';
import { buildRace } from '../../sim/builder.ts';
import type { RaceHeader } from '../../sim/header.ts';
import { byteToSteer, packInput, steerToByte, unpackInto } from '../../sim/input.ts';
import type { Race } from '../../sim/race.ts';
import { MAX_TICKS } from '../../sim/recorder.ts';
import { finishingOrder } from '../../sim/resimulate.ts';
import { sim } from '../../sim/sim.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { Guest } from '../answers.ts';
import { LaneLog } from './lane.ts';

/** Milliseconds. */
export const TIMES = {
  /** Between two batches of ticks. */
  batch: 50,
  /** After a tick of the countdown, for the command of a late seat. */
  late: 120,
  /** In which all others may have waited for one seat. */
  held: 1500,
  /** Whoever sent nothing for so long isn't there. */
  silent: 1000,
  /** Until the first command of a page on show that was told to start: it builds the race first. */
  build: 5000,
  /** Nobody counts on whoever is away for so long: the race may end without them. */
  away: 60_000,
  /** For which the last one home still sees the car roll on. */
  rollOn: 2000,
  /** What this process itself may be late by: more is lost to the race, and nobody's fault. */
  hiccup: 250,
};
const ROUNDING = 1e-6;

export interface Standing {
  slot: number;
  place: number;
  /** Null for a car that did not cross the line: it wins nothing. */
  timeMs: number | null;
  left: boolean;
}

interface Seat {
  car: Vehicle;
  /** Drives robots, and whoever has finished. */
  pilot: AiDriver | null;
  robot: boolean;
  guest: Guest | null;
  /** That player's page was on show when it came, and since when it knows of the start. */
  shown: boolean;
  toldAt: number;
  ready: boolean;
  /** Commands that came ahead of their ticks, and for which tick each is; by tick modulo AHEAD. */
  ahead: { tick: Int32Array; buttons: Uint8Array; steer: Uint8Array };
  /** The last command that counted. */
  buttons: number;
  steer: number;
  log: LaneLog;
  /** The last command, and the last sign of life at all. */
  heardAt: number;
  seenAt: number;
  held: number;
  /** Away for long, or for good. */
  left: boolean;
  quit: boolean;
}

interface Options {
  table: string;
  header: RaceHeader;
  /** By seat. */
  robots: readonly boolean[];
  now: number;
  /** When it starts without those who are missing. */
  latest: number;
}

export class Room {
  readonly race: Race;
  readonly seats: Seat[];
  /** The next one to be confirmed. */
  tick = 0;
  over = false;
  /** A fault of ours ended it: nobody has won. */
  broken = false;
  readonly #options: Options;
  #started = false;
  /** When tick 0 was, had nobody ever been waited for. */
  #origin = 0;
  #confirmedAt = 0;
  #sentAt = 0;
  #steppedAt: number;
  #waiting = false;
  /** Tick at which the first car came home, and the last at which anybody was on the way. */
  #firstHome = Infinity;
  #lastPlayed = 0;

  constructor(options: Options) {
    this.#options = options;
    this.#steppedAt = options.now;
    const { race, heroes, header } = buildRace(sim, content, options.header);
    this.race = race;
    this.seats = heroes.map((car, slot) => {
      const robot = options.robots[slot] === true;
      return {
        car,
        pilot: robot ? pilotOf(car, header.seed + slot) : null,
        robot,
        guest: null,
        shown: false,
        toldAt: -Infinity,
        ready: robot,
        ahead: { tick: new Int32Array(AHEAD).fill(-1), buttons: new Uint8Array(AHEAD), steer: new Uint8Array(AHEAD) },
        buttons: 0,
        steer: 0,
        log: new LaneLog(),
        heardAt: -Infinity,
        seenAt: options.now,
        held: 0,
        left: false,
        quit: false,
      };
    });
  }

  get id(): string {
    return this.#options.table;
  }

  /** Seats whose players nobody counts on. */
  left(): number[] {
    return this.seats.flatMap(({ left }, slot) => (left ? slot : []));
  }

  /**
   * A second line that the player asked for takes the first one's place; one that opened by itself (`alone`) only where nobody
   * plays. As long as the race runs, whoever didn't quit may come back. False when it was refused.
   */
  join(slot: number, guest: Guest, now: number, alone?: Alone): boolean {
    const seat = this.seats[slot]!;
    const refusal = seat.quit ? LEFT : alone && this.#isPlayed(seat, alone, now) && ELSEWHERE;
    if (refusal) {
      guest.close(refusal);
      return false;
    }
    seat.guest?.close(ELSEWHERE);
    Object.assign(seat, { guest, shown: alone !== 'oculta', seenAt: now, heardAt: -Infinity, left: false });
    if (this.#started) this.#sendStart(slot);
    else this.#tellWhoIsHere();
    return true;
  }

  /** Of two pages that wait for the start the one on show races; of two on show, the first. */
  #isPlayed({ guest, shown, toldAt, heardAt }: Seat, alone: Alone, now: number): boolean {
    if (!guest) return false;
    if (!this.#started) return shown || alone === 'oculta';
    return now - heardAt <= TIMES.silent || (shown && now - toldAt < TIMES.build);
  }

  /** Who quits has left for good: nobody waits for that player any more. */
  leave(slot: number, guest: Guest, now: number, quits: boolean): void {
    const seat = this.seats[slot]!;
    if (seat.guest !== guest) return;
    // Pages hang up in the same way after the end.
    const quit = quits && !this.over;
    Object.assign(seat, { guest: null, seenAt: now, ready: false, left: quit, quit });
    if (!this.#started) this.#tellWhoIsHere();
  }

  hear(slot: number, message: PageMessage, now: number): void {
    const seat = this.seats[slot]!;
    seat.seenAt = now;
    if (message.t === 'pronto') seat.ready = true;
    if (message.t === 'ping') this.#send(seat, { t: 'pong', n: message.n });
    // That a car is home is seen here, not heard: "fim" changes nothing.
    if (message.t !== 'cmd' || !this.#started || seat.pilot || seat.left) return;
    seat.heardAt = now;
    const { de, i, s } = message;
    // One that comes too late for its ticks still sets hands and pedals, from now on.
    if (de + i.length <= this.tick) Object.assign(seat, { buttons: i.at(-1), steer: s.at(-1) });
    const end = Math.min(de + i.length, this.tick + AHEAD);
    for (let tick = Math.max(de, this.tick); tick < end; tick++) {
      const at = tick % AHEAD;
      seat.ahead.tick[at] = tick;
      seat.ahead.buttons[at] = i[tick - de]!;
      seat.ahead.steer[at] = s[tick - de]!;
    }
  }

  /** Call it often: it does what is due. */
  step(now: number): void {
    if (this.over) return;
    const passed = now - this.#steppedAt;
    this.#steppedAt = now;
    const lost = Math.max(0, passed - TIMES.hiccup);
    this.#origin += lost;
    for (const seat of this.seats) {
      seat.heardAt += lost;
      seat.seenAt += lost;
      if (now - seat.seenAt > TIMES.away && !seat.pilot && !seat.left) {
        seat.left = true;
        // A page that is still there comes back on a new line.
        seat.guest?.close();
        seat.guest = null;
      }
    }
    if (!this.#started) {
      if (now < this.#options.latest && !this.seats.every(({ ready, left }) => ready || left)) return;
      this.#start(now);
    }
    if (now - this.#sentAt < TIMES.batch && !this.#waiting) return;

    const from = this.tick;
    const due = Math.floor(((now - this.#origin) * HZ) / 1000 + ROUNDING);
    this.#waiting = false;
    while (this.tick < due && !this.over) {
      const late = this.seats.filter((seat) => this.#isAwaited(seat, now));
      if (late.length && now - this.#confirmedAt < TIMES.late) {
        // Time that was waited for is never made up: nobody's race runs faster than the clock.
        const waited = now - (this.tick * 1000) / HZ - this.#origin;
        this.#origin += waited;
        this.#waiting = true;
        for (const seat of late) seat.held += waited;
        break;
      }
      this.#confirm();
      this.#confirmedAt = now;
    }
    if (this.tick === from) return;
    // In its own time, also after a hiccup: else all tables would be due at once from then on.
    this.#sentAt += Math.floor((now - this.#sentAt) / TIMES.batch) * TIMES.batch;
    this.#tellAll(() => ({ t: 'ticks', de: from, j: this.#lanes(from) }));
  }

  /** In finishing order. Nobody has won where the first one has no time. */
  standings(): Standing[] {
    const order = finishingOrder(this.race).filter((car) => this.seats.some((seat) => seat.car === car));
    return order.map((car, index) => {
      const slot = this.seats.findIndex((seat) => seat.car === car);
      const timeMs = car.finished ? Math.round(car.finishTime * 1000) : null;
      return { slot, place: index + 1, timeMs, left: this.seats[slot]!.left && timeMs === null };
    });
  }

  /** The last word to everybody. */
  end(message: SentByServer): void {
    this.over = true;
    this.#tellAll(() => message);
    for (const { guest } of this.seats) guest?.close();
  }

  /** The pages' clocks may agree until the green light. From then on whoever is late drives late, and slows nobody down. */
  #isAwaited(seat: Seat, now: number): boolean {
    if (this.race.state !== 'countdown' || seat.pilot || seat.left || !seat.guest) return false;
    if (seat.held > TIMES.held || now - seat.heardAt > TIMES.silent) return false;
    return seat.ahead.tick[this.tick % AHEAD] !== this.tick;
  }

  #start(now: number): void {
    this.#started = true;
    this.#origin = this.#confirmedAt = this.#sentAt = now;
    for (const slot of this.seats.keys()) this.#sendStart(slot);
  }

  /** Runs one tick with what everybody commands for it. */
  #confirm(): void {
    const { race, tick } = this;
    const leader = Math.max(0, ...race.cars.map((car) => car.progress));
    for (const seat of this.seats) {
      const { car, ahead } = seat;
      if (seat.pilot) {
        if (race.state === 'racing') seat.pilot.think(race.time, leader, race);
        seat.buttons = packInput(car.input);
        seat.steer = steerToByte(car.input.steer);
      } else if (seat.left) {
        seat.buttons = seat.steer = 0;
      } else if (ahead.tick[tick % AHEAD] === tick) {
        seat.buttons = ahead.buttons[tick % AHEAD]!;
        seat.steer = ahead.steer[tick % AHEAD]!;
      }
      unpackInto(car.input, seat.buttons);
      car.input.steer = byteToSteer(seat.steer);
      seat.log.add(seat.buttons, seat.steer);
    }
    race.tick();
    this.tick++;
    // For painters, of which there are none here.
    race.fx.length = 0;
    if (race.results.length) this.#firstHome = Math.min(this.#firstHome, tick);
    for (const seat of this.seats) {
      // Nobody plays after the flag: the car is kept on the road.
      if (seat.car.finished) seat.pilot ??= pilotOf(seat.car, this.#options.header.seed + tick);
    }
    if (this.seats.some(({ car, left }) => !car.finished && !left)) this.#lastPlayed = tick;
    const secondsSince = (then: number): number => (tick - then) / HZ;
    this.over =
      secondsSince(this.#lastPlayed) * 1000 > TIMES.rollOn ||
      secondsSince(this.#firstHome) > BEHIND ||
      this.tick >= MAX_TICKS;
  }

  #sendStart(slot: number): void {
    const seat = this.seats[slot]!;
    seat.toldAt = this.#steppedAt;
    this.#send(seat, {
      t: 'largar', mesa: this.id, ...builtFrom(this.#options.header), voce: slot, hz: HZ, tick: this.tick, atraso: LEAD,
      ...(this.tick && { historico: this.#lanes(0) }),
    });
  }

  #lanes(from: number): Lane[] {
    return this.seats.map(({ log }) => log.since(from));
  }

  #tellWhoIsHere(): void {
    const jogadores = this.seats.map(({ robot, guest }) => ({ ligado: robot || guest !== null }));
    this.#tellAll(() => ({ t: 'sala', jogadores, corrida: builtFrom(this.#options.header) }));
  }

  /** Written once for all, and not at all for nobody. */
  #tellAll(message: () => SentByServer): void {
    const guests = this.seats.flatMap(({ guest }) => guest ?? []);
    if (!guests.length) return;
    const frame = JSON.stringify(message());
    for (const guest of guests) guest.send(frame);
  }

  #send({ guest }: Seat, message: SentByServer): void {
    guest?.send(JSON.stringify(message));
  }
}

function pilotOf(car: Vehicle, seed: number): AiDriver {
  return new AiDriver(car, car.driver?.skill ?? 1, new Rng(seed));
}
