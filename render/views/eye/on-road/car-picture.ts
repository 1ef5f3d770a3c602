// Which picture shows a car, and how it is fitted to the height from which one looks.

import { byArt } from '../../../../content/cars/cars.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import { artKey, contactRow, type CarArtFrame } from '../../../cars/art.ts';
import type { DrawnCar } from '../../../cars/car-view.ts';
import { FRAME0_YAW, spriteFor, type PoseSprite } from '../../../cars/pose.ts';
import type { GroundPoint } from '../../../view.ts';
import { cam, dobra } from '../camera.ts';

/** Sets of pictures by the height from which they were painted, in radians; the endings of their keys. */
const NIVEIS = [
  { ending: '_b', from: 0.03 },
  { ending: '_m', from: 0.21 },
  { ending: '', from: 0.36 },
] as const;
/** Radians around the middle of two sets in which a car keeps to the one that it has, and the weights at which it changes. */
const BAND = 0.052;
const CHANGE = { up: 0.7, down: 0.3 };
/** Height of a car against its length, by art. */
const ALTURA_CARRO = byArt((car) => car.height);
/** Metres up to a car's roof. */
export const roofOf = (car: Vehicle): number => 2 * car.cfg.hullHL * (ALTURA_CARRO[artKey(car)] ?? 0.27);
/** The flattest that the top of a car becomes. */
const TOPO_MIN = 0.6;
/** Share of the angle between a car and the middle of the frame by which it isn't turned: more from above, whose pictures are few. */
const FLAT = { above: 0.65, beside: 0.35 };

/** Where a car is seen. */
export interface Seen {
  /** The angle from which the car is shown, and from there to its nose. */
  visto: number;
  delta: number;
  /** The anchor of its picture on the screen. */
  x: number;
  y: number;
  depth: number;
}

/** How a picture from one height stands for a look from another: its roof is pressed flat, its side hardly. */
export interface Fit {
  f: CarArtFrame;
  contato: number;
  /** Screen pixels for each of the picture's. */
  esc: number;
  /** Factors on the height of the side and of the top, and the row between them, 0 for none. */
  kv: number;
  kTopo: number;
  corte: number;
  larg: number;
  alt: number;
}

export interface Level {
  spr: PoseSprite;
  key: string;
  from: number;
  classic: boolean;
}

/** Whence a car is shown: a flat frame shows the backs of cars side by side alike, wherever in it they are. */
export function bearing({ x, z }: GroundPoint): number {
  const seen = Math.atan2(x - cam.x, z - cam.z);
  return seen + (cam.above ? FLAT.above : FLAT.beside) * dobra(cam.yaw - seen);
}

/** The one picture for a look from a height in radians at a car that is turned by `delta` from straight behind. */
export function levelOf(car: DrawnCar, delta: number, height: number): Level | undefined {
  return levelFor(car, levelsOf(artKey(car), FRAME0_YAW + delta, cam.espelho ? undefined : car._pose), height);
}

/** The sets that have a picture ready, the lowest first. */
function levelsOf(key: string, yaw: number, shown: number | undefined): Level[] {
  return NIVEIS.flatMap(({ ending, from }) => {
    const spr = spriteFor(key + ending, yaw, shown, cam.above && !cam.espelho);
    return spr ? [{ spr, key: key + ending, from, classic: ending === '' }] : [];
  });
}

/** One set at a time: two laid over each other would show a car with two roofs. */
function levelFor(car: DrawnCar, levels: readonly Level[], height: number): Level | undefined {
  // From a driver's height even the nearest car is seen from behind, never from above.
  if (!cam.above && levels[0]) return levels[0];
  for (let i = 1; i < levels.length; i++) {
    const [lower, upper] = [levels[i - 1]!, levels[i]!];
    const middle = (lower.from + upper.from) / 2;
    if (height >= middle + BAND) continue;
    if (height <= middle - BAND) {
      car._nivB = undefined;
      return lower;
    }
    const t = (height - middle + BAND) / (2 * BAND);
    const weight = t * t * (3 - 2 * t);
    car._nivB = weight > (car._nivB === undefined ? 0.5 : car._nivB ? CHANGE.down : CHANGE.up);
    return car._nivB ? upper : lower;
  }
  car._nivB = undefined;
  return levels.at(-1);
}

export function geo({ spr: { f }, from }: Level, height: number, pixels: number, metre: number, tall: number): Fit {
  const k = f.k || 1;
  const contato = contactRow(f);
  const esc = pixels * metre * k;
  const seen = Math.max(0.02, height);
  let kv = Math.min(1.08, Math.max(0.94, Math.cos(seen) / Math.cos(from)));
  let kTopo = Math.min(1, Math.max(TOPO_MIN, Math.sin(seen) / Math.sin(from)));
  let corte = 0;
  if (kTopo < 0.985) corte = Math.max(0, contato - (tall * Math.cos(from)) / (metre * k));
  else {
    kTopo = 1;
    if (Math.abs(kv - 1) < 0.02) kv = 1;
  }
  return { f, contato, esc, kv, kTopo, corte, larg: f.w * esc, alt: ((f.h - corte) * kv + corte * kTopo) * esc };
}
