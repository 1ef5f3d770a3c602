// The player's car as it sounds: engine and tyres all the time, and what follows from its state at the moment it changes.
import { audio } from '../../audio/audio.ts';
import { looksAhead } from '../../render/views/views.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { gearChange } from '../hud/gauge-reading.ts';
import { state } from '../state.ts';

/** Slip angle in radians at which the tyres are loudest. */
const FULL_SLIP = 0.5;
/** m/s at which the wind around the driver is loudest. */
const FULL_WIND = 45;
/** How hard a wall is touched: from here on it is heard, and from here on it is a crash. */
const TOUCH = 0.04;
const CRASH = 0.55;
/** Seconds until the next sound of a wall. */
const AFTER_CRASH = 0.35;
const AFTER_SCRAPE = 0.1;
const FELT_DAMAGE = 0.5;

const fresh = { hp: 0, lap: 0, boost: false, air: false, gear: 0, count: 99, scrape: 0 };
/** What was heard last. `count` is the tone of the countdown, `scrape` the time until a wall may sound again. */
const au = { ...fresh };

export function forgetSounds(): void {
  Object.assign(au, fresh);
}

export function driveAudio(dt: number): void {
  const { race, hero } = state;
  if (!race || !hero) return;
  driveEngine(hero);
  driveTyres(hero);
  touchWall(hero, dt);
  soundChanges(hero);
  countDown(race);
}

function driveEngine(car: Vehicle): void {
  audio.engineState(car.rpm, car.input.throttle, car.boosting, car.gear, car.shiftTime > 0);
  const change = gearChange(au.gear, car);
  if (change !== 0) audio.shift(change > 0);
  au.gear = car.gear;
}

function driveTyres({ vx, vz, yaw, speed, airborne }: Vehicle): void {
  const forward = vx * Math.sin(yaw) + vz * Math.cos(yaw);
  const sideways = vx * Math.cos(yaw) - vz * Math.sin(yaw);
  const slip = Math.abs(Math.atan2(sideways, Math.abs(forward) || 0.001));
  const wind = looksAhead() ? Math.min(1, Math.abs(speed) / FULL_WIND) ** 2 : 0;
  audio.tyreState(Math.min(1, slip / FULL_SLIP), speed, !airborne, wind);
}

function touchWall({ wallHit }: Vehicle, dt: number): void {
  au.scrape -= dt;
  if (wallHit <= TOUCH || au.scrape > 0) return;
  if (wallHit > CRASH) {
    audio.sfx.crash();
    au.scrape = AFTER_CRASH;
  } else {
    audio.sfx.scrape(Math.min(1, wallHit / 0.5));
    au.scrape = AFTER_SCRAPE;
  }
}

function soundChanges({ hp, lap, boosting, airborne }: Vehicle): void {
  if (hp < au.hp - FELT_DAMAGE) audio.sfx.hit();
  // The first lap ends without a chime: the counter also rises at the start.
  if (lap > au.lap && au.lap > 0) audio.sfx.lap();
  if (boosting && !au.boost) audio.sfx.nitro();
  if (airborne && !au.air) audio.sfx.jump();
  au.hp = hp;
  au.lap = Math.max(au.lap, lap);
  au.boost = boosting;
  au.air = airborne;
}

function countDown({ state: phase, countdown }: Race): void {
  const n = Math.ceil(countdown);
  if (phase === 'countdown' && n !== au.count && n >= 0 && n <= 3) {
    audio.sfx.count(n);
    au.count = n;
  } else if (phase === 'racing' && au.count === 1) {
    audio.sfx.count(0);
    au.count = 0;
  }
}
