// The race simulation as pages and game servers know it.
import { AiDriver } from './ai.ts';
import { applyUpgrades, CARS, UPGRADE } from './cars.ts';
import { fingerprint } from './fingerprint.ts';
import { clamp, DT, lerp, Rng, wrapAngle } from '../maths/numbers.ts';
import { buildPickups, Pickup } from './pickups.ts';
import { Race } from './race.ts';
import { Track } from './track.ts';
import { Vehicle } from './vehicle.ts';
import { Ordnance, Projectile, WEAPON } from './weapons.ts';

/**
 * One object holding the simulation's classes, tables and helpers, so that replay and replayMulti
 * can take it as an argument. Simulation is inferred from it: an entry added or removed here
 * changes what they accept.
 */
export const sim = {
  DT,
  Rng, clamp, lerp, wrapAngle,
  Track, Vehicle, AiDriver, Race,
  Projectile, Ordnance, Pickup,
  CARS, UPGRADE, applyUpgrades,
  WEAPON, buildPickups,
  fingerprint,
};

export type Simulation = typeof sim;
