// The description of a race, from which page and server build the same one.
import { QUEIMA } from '../content/prices.ts';
import { clamp, toI32, toU32 } from '../maths/numbers.ts';
import { toText } from './foreign.ts';

/** Raised with every change that can change a race's outcome; logs of other versions are refused. */
export const RULES_VERSION = 20;

export interface UpgradeLevels {
  engine: number;
  tires: number;
  armor: number;
  nitro: number;
}

export interface RaceHeader {
  v: number;
  track: string;
  seed: number;
  /** The first human's driver. */
  driver: string;
  /** Cars on the grid; 0 takes the track's. */
  field: number;
  /** 0 takes the track's. */
  laps: number;
  upgrades: UpgradeLevels;
  /** Drivers of the human cars in grid order. */
  humans?: string[];
  /** Levels of each human car, in the same order. */
  upgradesPorVaga?: UpgradeLevels[];
}

/** A header as a page, a server or a stranger hands it in. */
export type HeaderInput = { readonly [key in keyof RaceHeader]?: unknown };

/** The one shape that builder, log and server checks use. Never fails; clean headers pass unchanged. */
export function normaliseHeader(input: HeaderInput): RaceHeader {
  const humans = Array.isArray(input.humans) && input.humans.length > 0 ? input.humans.map(toText) : null;
  const header: RaceHeader = {
    v: RULES_VERSION,
    track: toText(input.track),
    seed: toU32(input.seed),
    driver: humans?.[0] ?? toText(input.driver),
    field: toI32(input.field),
    laps: toI32(input.laps),
    // A table's cars start equal; what its players bought stands per seat.
    upgrades: upgradeLevels(humans && humans.length > 1 ? null : input.upgrades),
  };
  if (humans) {
    header.humans = humans;
    const seats = input.upgradesPorVaga;
    if (Array.isArray(seats)) header.upgradesPorVaga = humans.map((_, seat) => upgradeLevels(seats[seat]));
  }
  return header;
}

function upgradeLevels(input: unknown): UpgradeLevels {
  const level = (key: keyof UpgradeLevels): number => clamp(rawLevel(input, key), 0, QUEIMA.maxNivel);
  return { engine: level('engine'), tires: level('tires'), armor: level('armor'), nitro: level('nitro') };
}

/** A level as it was sent; 0 where there is none. */
export function rawLevel(levels: unknown, key: keyof UpgradeLevels): number {
  return toI32((levels as Partial<UpgradeLevels> | null | undefined)?.[key]);
}
