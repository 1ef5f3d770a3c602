// Runs a race again from its log. The log comes from a stranger: nothing in it is believed but the input.
import type { Content } from '../content/content.ts';
import { buildRace } from './builder.ts';
import { fingerprint } from './fingerprint.ts';
import { quoted } from './foreign.ts';
import { RULES_VERSION } from './header.ts';
import { byteToSteer, decodeBytes, unpackInto } from './input.ts';
import { roundHalfUp, toI32 } from '../maths/numbers.ts';
import type { Race } from './race.ts';
import { LOG_MAGIC, MAX_TICKS, type RaceLog } from './recorder.ts';
import type { Simulation } from './sim.ts';
import type { Vehicle } from './vehicle.ts';

export interface ReplayOptions<Watched> {
  /** Sees the race after every tick; changes nothing. */
  onTick?: (race: Race, watched: Watched, tick: number) => void;
  keepRace?: boolean;
}

export interface CarResult {
  id: string;
  lap: number;
  hp: number;
  wipeouts: number;
  takedowns: number;
  /** Seconds. */
  bestLap: number | null;
}

interface Outcome {
  /** Every car crossed the line. */
  finished: boolean;
  ticks: number;
  fingerprint: string;
  winner: string | null;
  /** Place by car id, from 1, in finishing order. */
  positions: Record<string, number>;
  race?: Race;
}

export interface ReplayResult extends Outcome {
  heroPosition: number | null;
  heroId: string;
  cars: (CarResult & { driftTime: number; muzzoPicked: number; finished: boolean })[];
}

export interface HumanResult {
  /** The car's id on the grid. */
  driver: string;
  piloto: string;
  place: number | null;
  finished: boolean;
  timeMs: number | null;
  bestLapMs: number | null;
  lap: number;
  ticks: number;
  /** The player left before the end. */
  abandonou: boolean;
  takedowns: number;
  wipeouts: number;
  driftTime: number;
  muzzoPicked: number;
}

export interface MultiReplayResult extends Outcome {
  /** At least one human crossed the line. */
  decidida: boolean;
  humanosQueChegaram: number;
  humanos: HumanResult[];
  cars: CarResult[];
}

/** What a stranger sent in place of a log. */
export type LogInput = { readonly [key in keyof RaceLog]?: unknown } | null | undefined;

type Tables = Pick<Content, 'TRACKS' | 'DRIVERS'>;
type Lane = { buttons: number[]; steer: number[] };

/** Re-simulates a race of one human. */
export function replay(S: Simulation, C: Tables, log: LogInput, options: ReplayOptions<Vehicle> = {}): ReplayResult {
  const header = acceptedHeader(log);
  const n = acceptedTicks(log!.n);
  const buttons = decodeBytes(log!.i, n);
  if (typeof log!.s !== 'string') throw new Error('log v3 sem a faixa de direcao');
  const lane = { buttons, steer: decodeBytes(log!.s, n) };

  const { race, hero } = buildRace(S, C, header);
  const ticks = run(race, [hero], [lane], n, (t) => options.onTick?.(race, hero, t));
  const order = finishingOrder(race);
  return {
    finished: race.state === 'finished',
    ticks,
    fingerprint: fingerprint(race),
    winner: order[0]?.id ?? null,
    heroPosition: order.indexOf(hero) + 1 || null,
    heroId: hero.id,
    positions: places(order),
    cars: race.cars.map((car) => ({
      ...carResult(car),
      driftTime: car.driftTime,
      muzzoPicked: car.muzzoPicked,
      finished: car.finished,
    })),
    ...(options.keepRace && { race }),
  };
}

/** Re-simulates a race between humans, one lane each, as the one race that they shared. */
export function replayMulti(
  S: Simulation,
  C: Tables,
  log: LogInput,
  options: ReplayOptions<Vehicle[]> = {},
): MultiReplayResult {
  const header = acceptedHeader(log);
  const humans = Array.isArray(header.humans) ? header.humans.length : 1;
  const sent: unknown[] = Array.isArray(log!.p) ? log!.p : [];
  if (sent.length !== humans) throw new Error(`o log tem ${sent.length} faixas para ${humans} humanos`);
  const n = acceptedTicks(log!.n);
  const lanes = sent.map((lane, k) => acceptedLane(lane, k, n));

  const { race, heroes } = buildRace(S, C, header);
  const ticks = run(race, heroes, lanes, n, (t) => options.onTick?.(race, heroes, t));
  const order = finishingOrder(race);
  const arrived = heroes.filter((car) => car.finished).length;
  return {
    finished: race.state === 'finished',
    decidida: arrived > 0,
    humanosQueChegaram: arrived,
    ticks,
    fingerprint: fingerprint(race),
    winner: order[0]?.id ?? null,
    positions: places(order),
    humanos: heroes.map((car, k) => ({
      driver: car.id,
      piloto: car.driver?.id ?? car.id,
      place: order.indexOf(car) + 1 || null,
      finished: car.finished,
      timeMs: car.finished && car.finishTime ? roundHalfUp(car.finishTime * 1000) : null,
      bestLapMs: car.bestLap ? roundHalfUp(car.bestLap * 1000) : null,
      lap: car.lap,
      ticks: lanes[k]!.buttons.length,
      abandonou: lanes[k]!.buttons.length < ticks,
      takedowns: car.takedowns,
      wipeouts: car.wipeouts,
      driftTime: car.driftTime,
      muzzoPicked: car.muzzoPicked,
    })),
    cars: race.cars.map(carResult),
    ...(options.keepRace && { race }),
  };
}

function acceptedHeader(log: LogInput): Record<string, unknown> {
  if (log?.m !== LOG_MAGIC) throw new Error('not a ZNK input log');
  const header = log.h as Record<string, unknown> | null | undefined;
  if (header?.['v'] !== RULES_VERSION) {
    throw new Error(`log was recorded under rules v${quoted(header?.['v'])}, this build is v${RULES_VERSION}`);
  }
  return header;
}

function acceptedTicks(sent: unknown): number {
  const n = toI32(sent);
  if (n < 1 || n > MAX_TICKS) throw new Error(`implausible tick count: ${quoted(sent)}`);
  return n;
}

function acceptedLane(sent: unknown, k: number, ticks: number): Lane {
  const lane = (sent ?? {}) as { n?: unknown; i?: unknown; s?: unknown };
  const n = toI32(lane.n);
  if (n < 0 || n > ticks) throw new Error(`faixa ${k} com tamanho impossível`);
  if (typeof lane.s !== 'string') throw new Error(`faixa ${k} sem direção`);
  return { buttons: decodeBytes(lane.i, n), steer: decodeBytes(lane.s, n) };
}

/** Drives each car by its lane until the flag or the last tick. Returns the ticks run. */
function run(race: Race, cars: Vehicle[], lanes: Lane[], ticks: number, onTick: (tick: number) => void): number {
  for (let t = 0; t < ticks; t++) {
    for (let k = 0; k < cars.length; k++) {
      const { buttons, steer } = lanes[k]!;
      const input = cars[k]!.input;
      // A car whose player left rolls to a stop.
      const playing = t < buttons.length;
      unpackInto(input, playing ? buttons[t]! : 0);
      input.steer = playing ? byteToSteer(steer[t]!) : 0;
    }
    race.tick();
    onTick(t);
    if (race.state === 'finished') return t + 1;
  }
  return ticks;
}

/** By finish time, not by distance: a car that has finished keeps rolling and gains distance. */
export function finishingOrder(race: Race): Vehicle[] {
  return [...race.cars].sort((a, b) => {
    if (a.finished !== b.finished) return a.finished ? -1 : 1;
    if (a.finished) return a.finishTime - b.finishTime;
    return b.lap - a.lap || b.progress - a.progress;
  });
}

function places(order: Vehicle[]): Record<string, number> {
  return Object.fromEntries(order.map((car, index) => [car.id, index + 1]));
}

function carResult(car: Vehicle): CarResult {
  return {
    id: car.id,
    lap: car.lap,
    hp: roundHalfUp(car.hp),
    wipeouts: car.wipeouts,
    takedowns: car.takedowns,
    bestLap: car.bestLap || null,
  };
}
