// The six cars: equal on the road, different in looks and in the box that touches things.
import type { CarRecord } from '../content/cars/car.ts';
import { GARAGE } from '../content/cars/cars.ts';
import { QUEIMA, UPGRADE_KEYS } from '../content/prices.ts';
import type { UpgradeLevels } from './header.ts';

/** Speeds in m/s, lengths in metres, angles in radians. */
export interface CarConfig {
  id: string;
  name: string;
  klass: string;
  weaponName: string;
  dropName: string;
  visHalfLength: number;
  visHalfWidth: number;
  visWheelbase: number;

  topSpeed: number;
  /** Drive at standstill, m/s². */
  accel: number;
  /** Exponent by which the drive fades towards the top speed. */
  accelFalloff: number;
  brake: number;
  /** Front wheel angle at full lock and zero speed; it shrinks with speed by `steerFalloff`. */
  steerLow: number;
  steerFalloff: number;
  /** Lateral speed that the tyres take away in a second. */
  grip: number;
  driftGrip: number;
  /** Lateral slip above which a drift can start, and below which it ends. */
  driftEnter: number;
  driftExit: number;
  handbrakeGrip: number;
  yawAssist: number;
  yawGain: number;
  /** The largest slip angle. */
  driftMax: number;
  boostAccel: number;
  boostTop: number;
  /** Parts of the tank spent, and won back by drifting, in a second. */
  boostDrain: number;
  boostFromDrift: number;
  wheelbase: number;
  /** The body for road edge, kerb, projectiles and mines; contact uses the box below. */
  halfWidth: number;
  halfLength: number;
  mass: number;
  armor: number;
  ammoMax: number;
  dropMax: number;
  weapon: 'missile' | 'dumb' | 'spread';
  drop: 'mine' | 'slick';

  /** The collision box: half-length, half-width and half-diagonal. */
  hullHL: number;
  hullHW: number;
  hullR: number;
}

/** Factor on the sizes of drawing and collision box alike. */
const CAR_ESCALA = 1.12;

const BASE_CARRO = {
  topSpeed: 45.54,
  accel: 21.85,
  accelFalloff: 1.30,
  brake: 25,
  steerLow: 1.08308,
  steerFalloff: 0.058,
  grip: 19,
  driftGrip: 8.6,
  driftEnter: 2.6,
  driftExit: 1.1,
  handbrakeGrip: 0.20,
  yawAssist: 4.6,
  yawGain: 1.78057,
  driftMax: 0.52,
  boostAccel: 1.46,
  boostTop: 6.785,
  boostDrain: 0.34,
  boostFromDrift: 0.34,
  wheelbase: 3.05,
  halfWidth: 1.02,
  halfLength: 2.35,
  mass: 1.0,
  armor: 110,
  ammoMax: 6,
  dropMax: 4,
  weapon: 'missile',
  drop: 'mine',
} as const;

function carro({ id, name, klass, weaponName, dropName, drawn, hull: [length, width] }: CarRecord): CarConfig {
  const hullHL = length * CAR_ESCALA;
  const hullHW = width * CAR_ESCALA;
  return {
    id, name, klass, weaponName, dropName,
    visHalfLength: drawn.halfLength * CAR_ESCALA,
    visHalfWidth: drawn.halfWidth * CAR_ESCALA,
    visWheelbase: drawn.wheelbase * CAR_ESCALA,
    ...BASE_CARRO,
    hullHL, hullHW, hullR: Math.sqrt(hullHL * hullHL + hullHW * hullHW),
  };
}

export const CARS: Record<string, CarConfig> = Object.fromEntries(GARAGE.map((car) => [car.id, carro(car)]));

interface UpgradeDef {
  field: ('topSpeed' | 'accel' | 'grip' | 'driftGrip' | 'armor' | 'boostTop' | 'boostDrain')[];
  /** Fraction of the base value that a level adds, field by field. */
  step: number[];
  max: number;
  cost: number;
}

export const UPGRADE: Record<keyof UpgradeLevels, UpgradeDef> = {
  engine: { field: ['topSpeed', 'accel'], step: [0.045, 0.05], max: QUEIMA.maxNivel, cost: 240 },
  tires: { field: ['grip', 'driftGrip'], step: [0.05, 0.04], max: QUEIMA.maxNivel, cost: 210 },
  armor: { field: ['armor'], step: [0.14], max: QUEIMA.maxNivel, cost: 260 },
  nitro: { field: ['boostTop', 'boostDrain'], step: [0.08, -0.06], max: QUEIMA.maxNivel, cost: 200 },
};

/** A copy of the car with its upgrades built in. */
export function applyUpgrades(base: CarConfig, levels?: Partial<UpgradeLevels> | null): CarConfig {
  const out = { ...base };
  for (const key of UPGRADE_KEYS) {
    const level = levels?.[key] || 0;
    if (!level) continue;
    const { field, step } = UPGRADE[key];
    field.forEach((name, i) => {
      out[name] = base[name] * (1 + step[i]! * level);
    });
  }
  return out;
}
