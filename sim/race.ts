// One race, a sixtieth of a second at a time: countdown, drivers, cars, weapons, contacts, standings.
import type { AiDriver } from './ai.ts';
import type { CarConfig } from './cars.ts';
import { collide } from './collisions.ts';
import { nearestBehind, nearestInCone } from './near.ts';
import { DT } from '../maths/numbers.ts';
import type { Pickup, PickupKind } from './pickups.ts';
import type { Track } from './track.ts';
import { resolveWeapons, updateLock } from './trigger.ts';
import type { Vehicle } from './vehicle.ts';
import type { Ordnance, Projectile } from './weapons.ts';

type RaceState = 'countdown' | 'racing' | 'finished';

export type DamageCause = 'wall' | 'pit' | 'missile' | 'mine' | 'ram' | 'hit';

interface RaceEventData {
  fire: { car: Vehicle; weapon: CarConfig['weapon']; locked: boolean };
  drop: { car: Vehicle; weapon: CarConfig['drop'] };
  pickup: { car: Vehicle; kind: PickupKind };
  hit: { car: Vehicle; by: Vehicle | null; amount: number; cause: DamageCause };
  wipeout: { car: Vehicle; by: Vehicle | null; cause: DamageCause };
  armorgone: { car: Vehicle };
  unstuck: { car: Vehicle };
  /** Place 1 is the first car home. */
  finish: { car: Vehicle; place: number };
}

type RaceEventType = keyof RaceEventData;

/** What happened, for the page to tell. `t` is the race time. */
export type RaceEvent = { [K in RaceEventType]: { t: number; type: K; data: RaceEventData[K] } }[RaceEventType];

interface EffectPlace {
  x: number;
  z: number;
  t: number;
}

/** What there is to see of it, for the renderer to draw and take away. */
export type RaceEffect = EffectPlace & (
  | { type: 'boom' | 'ramp' | 'shielded' }
  | { type: 'wipeout'; color: string }
  | { type: 'pickup'; kind: PickupKind }
  | { type: 'muzzle'; yaw: number }
);

export interface RaceOptions {
  track: Track;
  laps?: number;
  cars: Vehicle[];
  ais?: AiDriver[];
  pickups?: Pickup[];
}

const MAX_EVENTS = 64;
const MAX_TICKS_AT_ONCE = 8;
/** Two minutes: a car that can't finish must not hang a page. */
const MOST_PLAYED_OUT = 7200;

export class Race {
  readonly track: Track;
  readonly laps: number;
  /** Seconds since the green light. */
  time = 0;
  state: RaceState = 'countdown';
  countdown = 3.2;
  /** Grid order, humans first: the order of everything that happens car by car. */
  readonly cars: Vehicle[];
  readonly ais: AiDriver[];
  readonly projectiles: Projectile[] = [];
  readonly ordnance: Ordnance[] = [];
  readonly pickups: Pickup[];
  /** Outputs only: the race never reads them back. */
  fx: RaceEffect[] = [];
  events: RaceEvent[] = [];
  /** Cars in the order in which they finished. */
  readonly results: Vehicle[] = [];
  /** Real time owed to the race. */
  acc = 0;
  ticks = 0;
  /** The standings. */
  readonly order: Vehicle[];
  /** Run before each tick, whoever calls it: recorders and painters look at the cars here. */
  readonly beforeTick: ((race: Race) => void)[] = [];

  constructor(opts: RaceOptions) {
    this.track = opts.track;
    this.laps = opts.laps || opts.track.laps;
    this.cars = opts.cars;
    this.ais = opts.ais ?? [];
    this.pickups = opts.pickups ?? [];
    this.order = [...opts.cars];
  }

  event<K extends RaceEventType>(type: K, data: RaceEventData[K]): void {
    this.events.push({ t: this.time, type, data } as RaceEvent);
    if (this.events.length > MAX_EVENTS) this.events.shift();
  }

  /** Runs the ticks that real time has earned. Time beyond eight ticks stays for the next call. */
  advance(realDt: number): number {
    this.acc += Math.min(realDt, 0.25);
    let ran = 0;
    while (this.acc >= DT && ran < MAX_TICKS_AT_ONCE) {
      this.tick();
      this.acc -= DT;
      ran += 1;
    }
    return ran;
  }

  tick(): void {
    for (const hook of this.beforeTick) hook(this);
    this.ticks += 1;
    if (this.state === 'countdown') this.countDown();
    else if (this.state === 'racing') this.run();
  }

  /** Plays it to its end at once, so that every car gets its time. */
  playOut(): void {
    for (let i = 0; this.state !== 'finished' && i < MOST_PLAYED_OUT; i++) this.tick();
  }

  /** The nearest car in play within `maxDist` metres of a place and 0.6 rad of a heading. */
  nearestAhead(self: Vehicle, x: number, z: number, yaw: number, maxDist: number): Vehicle | null {
    return nearestInCone(this.cars, self, x, z, yaw, maxDist, 0.6, true);
  }

  nearestBehind(self: Vehicle, maxDist: number): Vehicle | null {
    return nearestBehind(this.cars, self, maxDist);
  }

  updateLock(car: Vehicle, dt: number): void {
    updateLock(this, car, dt);
  }

  resolveWeapons(car: Vehicle): void {
    resolveWeapons(this, car);
  }

  collide(): void {
    collide(this);
  }

  private countDown(): void {
    this.countdown -= DT;
    for (const car of this.cars) {
      const { input } = car;
      input.throttle = 0;
      input.brake = 0;
      input.steer = 0;
      input.fire = false;
      input.drop = false;
      car.step(this.time, DT, this);
    }
    if (this.countdown > 0) return;
    this.state = 'racing';
    this.time = 0;
    for (const car of this.cars) car.lapStart = 0;
  }

  private run(): void {
    this.time += DT;
    let leader = 0;
    for (const car of this.cars) leader = Math.max(leader, car.progress);
    for (const ai of this.ais) ai.think(this.time, leader, this);

    for (const car of this.cars) car.lockedBy = null;
    for (const car of this.cars) this.runCar(car);
    stepAll(this.projectiles, this);
    stepAll(this.ordnance, this);
    for (const pickup of this.pickups) pickup.step(DT, this);
    this.collide();
    this.rank();
    if (this.results.length === this.cars.length) this.state = 'finished';
  }

  private runCar(car: Vehicle): void {
    if (car.finished) {
      // A finished car keeps cruising.
      car.input.throttle = 0.4;
      car.input.brake = 0;
      car.input.fire = false;
      car.input.drop = false;
    }
    this.updateLock(car, DT);
    if (car.lockOn && car.lockProgress > 0.45) car.lockOn.lockedBy = car;
    this.resolveWeapons(car);
    car.step(this.time, DT, this);
    if (!car.finished && car.lap >= this.laps) {
      car.finished = true;
      car.finishTime = this.time;
      this.results.push(car);
      this.event('finish', { car, place: this.results.length });
    }
  }

  /** Sorts the standings in place; equal cars keep the order of the grid. */
  private rank(): void {
    const { cars, order } = this;
    for (let i = 0; i < cars.length; i++) {
      let place = i;
      for (; place > 0 && leads(cars[i]!, order[place - 1]!); place--) order[place] = order[place - 1]!;
      order[place] = cars[i]!;
    }
    for (let i = 0; i < order.length; i++) order[i]!.pos = i + 1;
  }
}

function leads(a: Vehicle, b: Vehicle): boolean {
  if (a.finished !== b.finished) return a.finished;
  return a.finished ? a.finishTime < b.finishTime : a.progress > b.progress;
}

/** From the last to the first, so that what is spent can go at once. */
function stepAll(things: (Projectile | Ordnance)[], race: Race): void {
  for (let i = things.length - 1; i >= 0; i--) {
    things[i]!.step(DT, race);
    if (things[i]!.dead) things.splice(i, 1);
  }
}
