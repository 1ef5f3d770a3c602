// An oval with two long straights, and cars on it.
import type { Point } from '../content/circuitos.ts';
import { content } from '../content/content.ts';
import type { TrackDef } from '../content/tracks.ts';
import { CARS } from '../sim/cars.ts';
import { DT } from '../maths/numbers.ts';
import { Race, type RaceOptions } from '../sim/race.ts';
import { Track } from '../sim/track.ts';
import { Vehicle, type VehicleOptions } from '../sim/vehicle.ts';

const STRAIGHT = 1200;
const RADIUS = 100;

/** The lap starts in the middle of a straight, at the origin, and leads along +z. */
function oval(): Point[] {
  const half = STRAIGHT / 2;
  const points: Point[] = [];
  for (let z = 0; z <= half; z += 40) points.push({ x: 0, z });
  for (let a = 20; a < 180; a += 20) points.push(onBend(half, a));
  for (let z = half; z >= -half; z -= 40) points.push({ x: 2 * RADIUS, z });
  for (let a = 200; a < 360; a += 20) points.push(onBend(-half, a));
  for (let z = -half; z < 0; z += 40) points.push({ x: 0, z });
  return points;
}

function onBend(z: number, degrees: number): Point {
  const a = (degrees / 180) * Math.PI;
  return { x: RADIUS - RADIUS * Math.cos(a), z: z + RADIUS * Math.sin(a) };
}

/** Without surfaces: the wall stands 17.2 m to either side. Rows may leave more out than tables do. */
export function ovalTrack(changes: { [key in keyof TrackDef]?: unknown } = {}): Track {
  const row = { ...content.TRACKS[0], control: oval(), pista: undefined, boostPads: [], ...changes };
  return new Track(row as unknown as TrackDef);
}

export function carAt(track: Track, s: number, opts: VehicleOptions = {}): Vehicle {
  return new Vehicle(track, CARS.revolto!, { startS: s, id: `at ${s}`, ...opts });
}

/** A race whose light is already green. */
export function greenRace(cars: Vehicle[], opts: Partial<RaceOptions> = {}): Race {
  const race = new Race({ track: cars[0]!.track, cars, ...opts });
  race.state = 'racing';
  return race;
}

/** Steps until the condition holds; returns how many steps that took. */
export function stepsUntil(step: (dt: number) => void, done: () => boolean, limit = 5000): number {
  for (let n = 1; n <= limit; n++) {
    step(DT);
    if (done()) return n;
  }
  return Infinity;
}
