// The rubber that sliding tyres leave on the road.

import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { rearTyres } from '../cars/on-car.ts';
import type { GroundPoint } from '../view.ts';

/** A straight piece of a tyre's way. */
interface SkidMark {
  tyre: Tyre;
  x1: number;
  z1: number;
  x2: number;
  z2: number;
  /** Seconds left, and at birth. */
  life: number;
  max: number;
  /** 0 to 1: how hard the tyre worked. */
  heat: number;
}

/** A rear tyre where the last frame had it, and the mark that still grows with it. */
interface Tyre extends GroundPoint {
  mark: SkidMark | null;
}

export interface SkidStore {
  /** Oldest first. */
  skids: SkidMark[];
  /** The rear tyres by car id. */
  carState: Map<string, [left: Tyre, right: Tyre]>;
}

const MAX_MARKS = 1600;
const LIFE = 9;
/** Metres to which a mark grows before the next one begins. */
const PIECE = 1.5;
/** m/s. */
const SLOWEST = 5;

export function updateSkids({ skids, carState }: SkidStore, race: Race, dt: number): void {
  for (const car of race.cars) {
    const places = rearTyres(car);
    const tyres = carState.get(car.id);
    if (!tyres) {
      carState.set(car.id, [{ ...places[0], mark: null }, { ...places[1], mark: null }]);
      continue;
    }
    const heat = slides(car) ? Math.min(1, (car.drift + (car.input.handbrake ? 0.5 : 0)) * 1.2) : null;
    tyres.forEach((tyre, i) => roll(skids, tyre, places[i]!, heat));
  }
  age(skids, dt);
}

export function slides(car: Vehicle): boolean {
  const loose = car.driftActive || car.input.handbrake || car.slickTime > 0;
  return loose && car.speed > SLOWEST && !car.airborne && car.wiped <= 0;
}

/** Moves a tyre on; with heat it leaves rubber on the way. */
function roll(skids: SkidMark[], tyre: Tyre, { x, z }: GroundPoint, heat: number | null): void {
  if (heat === null) {
    tyre.mark = null;
  } else {
    let { mark } = tyre;
    if (!mark || Math.hypot(x - mark.x1, z - mark.z1) > PIECE) {
      mark = { tyre, x1: tyre.x, z1: tyre.z, x2: x, z2: z, life: LIFE, max: LIFE, heat };
      tyre.mark = mark;
      skids.push(mark);
    }
    mark.x2 = x;
    mark.z2 = z;
  }
  tyre.x = x;
  tyre.z = z;
}

function age(skids: SkidMark[], dt: number): void {
  let kept = 0;
  for (const mark of skids) {
    mark.life -= dt;
    if (mark.life > 0) skids[kept++] = mark;
  }
  skids.length = kept;
  if (kept > MAX_MARKS) skids.splice(0, kept - MAX_MARKS);
}
