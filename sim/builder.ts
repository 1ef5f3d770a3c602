// The one place where a race is made from its header: page and server get the same one to the last bit.
import type { Content } from '../content/content.ts';
import type { DriverDef } from '../content/drivers.ts';
import type { TrackDef } from '../content/tracks.ts';
import type { AiDriver } from './ai.ts';
import { abs, atan2, PI } from '../maths/dmath.ts';
import { quoted } from './foreign.ts';
import { normaliseHeader, type HeaderInput, type RaceHeader } from './header.ts';
import type { Race } from './race.ts';
import type { Simulation } from './sim.ts';
import type { Track } from './track.ts';
import type { Vehicle } from './vehicle.ts';

export interface BuiltRace {
  race: Race;
  track: Track;
  /** The first car of the grid: the player's. */
  hero: Vehicle;
  /** All human cars, in the order of the header. */
  heroes: Vehicle[];
  header: RaceHeader;
  def: TrackDef;
}

/** Fields of this size race on a wider road. */
const WIDE_FIELD = 6;
export const WIDENING = 1.25;
/** Metres of asphalt that the outermost cars of the grid keep beside them. */
const GRID_MARGIN = 0.3;
/** Two grid indices are this far apart in the seeds of their AI drivers. */
const AI_SEED_STEP = 7919;

export function buildRace(
  S: Simulation,
  C: Pick<Content, 'TRACKS' | 'DRIVERS'>,
  input: HeaderInput,
): BuiltRace {
  const header = normaliseHeader(input);
  const def = C.TRACKS.find((row) => row.id === header.track);
  if (!def) throw new Error(`unknown track: ${quoted(header.track)}`);
  const field = Math.min(header.field || def.field || 6, C.DRIVERS.length);
  const humans = header.humans ?? [header.driver];
  if (humans.length > field) throw new Error('mais humanos do que vagas na grade');

  const lineup = lineUp(S, C, header.seed, humans, field);

  const track = new S.Track(roadOf(def, field));
  const grid = layGrid(track, maxHalfWidth(S, lineup), lineup.length);
  track.gridS = 0;

  const ais: AiDriver[] = [];
  const seen = new Map<string, number>();
  const cars = lineup.map((driver, index) => {
    const occurrence = (seen.get(driver.id) ?? 0) + 1;
    seen.set(driver.id, occurrence);
    const again = occurrence > 1;
    const isAi = !humans.includes(driver.id);
    const car = new S.Vehicle(track, configure(S, header, driver, index, humans.length), {
      id: again ? `${driver.id}#${index}` : driver.id,
      name: again ? `${driver.name} ${occurrence}` : driver.name,
      driver,
      color: driver.color,
      ai: isAi,
      preLine: true,
      ...grid(index),
    });
    car.accent = driver.accent;
    car.look = driver.look;
    if (isAi) ais.push(new S.AiDriver(car, driver.skill, new S.Rng(header.seed + index * AI_SEED_STEP)));
    return car;
  });

  const race = new S.Race({
    track,
    laps: header.laps || def.laps,
    cars,
    ais,
    pickups: S.buildPickups(track, header.seed),
  });
  return { race, track, hero: cars[0]!, heroes: cars.slice(0, humans.length), header, def };
}

/** Who races, in the order of the grid: the humans, and drivers whom the dice choose. */
export function lineUp(S: Pick<Simulation, 'Rng'>, C: Pick<Content, 'DRIVERS'>, seed: number, humans: readonly string[], field: number): DriverDef[] {
  const rng = new S.Rng(seed);
  const roster = C.DRIVERS.filter((driver) => !humans.includes(driver.id));
  for (let r = roster.length - 1; r > 0; r--) {
    const j = rng.int(r + 1);
    [roster[r], roster[j]] = [roster[j]!, roster[r]!];
  }
  return [...humans.map((id) => driverOf(C, id)), ...roster.slice(0, field - humans.length)];
}

function driverOf(C: Pick<Content, 'DRIVERS'>, id: string): DriverDef {
  const driver = C.DRIVERS.find((row) => row.id === id);
  if (!driver) throw new Error(`unknown driver: ${quoted(id)}`);
  return driver;
}

/** The road on which that many cars race. */
export const roadOf = (def: TrackDef, field: number): TrackDef => (field >= WIDE_FIELD ? widened(def) : def);

/** A full field gets more road; its AI keeps the line of the narrower one. */
function widened(def: TrackDef): TrackDef {
  return {
    ...def,
    halfWidth: def.halfWidth * WIDENING,
    trilhoFolga: 0.6,
    muroNoTrilho: true,
    trilhoEspinho: 0.01,
    linhaIA: def.pista ? def.pista.asfalto : (def.halfWidth * 7) / 6,
    ...(def.pista && { pista: { ...def.pista, asfalto: def.pista.asfalto * WIDENING } }),
  };
}

function configure(S: Simulation, header: RaceHeader, driver: DriverDef, index: number, humans: number) {
  const base = S.CARS[driver.car]!;
  if (header.upgradesPorVaga && index < humans) return S.applyUpgrades(base, header.upgradesPorVaga[index]);
  return driver.id === header.driver ? S.applyUpgrades(base, header.upgrades) : base;
}

function maxHalfWidth(S: Simulation, lineup: DriverDef[]): number {
  return lineup.reduce((widest, driver) => Math.max(widest, S.CARS[driver.car]!.hullHW), 0);
}

/**
 * All cars stand on one straight row behind the line, none ahead of another. How far behind is
 * chosen where the road points most nearly as it does at the line.
 */
function layGrid(track: Track, halfWidth: number, count: number) {
  const line = track.pointAt(0, 0).tan;
  const degrees = (tan: { x: number; z: number }): number => (atan2(tan.x, tan.z) * 180) / PI;
  const direction = degrees(line);
  let setback = 0;
  let lowest = Infinity;
  for (let b = 5.2; b <= 10.01; b += 0.1) {
    let turn = abs(degrees(track.pointAt(track.length - b, 0).tan) - direction);
    if (turn > 180) turn = 360 - turn;
    const score = turn + abs(b - 7) * 0.02;
    if (score >= lowest - 1e-9) continue;
    lowest = score;
    setback = b;
  }

  const width = track.superficies ? (track.lineHalf - halfWidth - GRID_MARGIN) * 2 : track.lineHalf * 1.44;
  const startYaw = atan2(line.x, line.z);
  return (index: number) => {
    const startU = count > 1 ? -width / 2 + index * (width / (count - 1)) : 0;
    const at = track.pointAt(0, startU);
    return {
      startS: track.length - setback,
      startU,
      startYaw,
      startX: at.x - line.x * setback,
      startZ: at.z - line.z * setback,
    };
  };
}
