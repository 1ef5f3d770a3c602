// The figures of a race against the computer, for its results and the ceremony over them.
import { content } from '../../content/content.ts';
import type { DriverDef } from '../../content/drivers.ts';
import { championshipPoints } from '../../content/points.ts';
import type { TrackDef } from '../../content/tracks.ts';
import type { Race } from '../../sim/race.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import type { PlayerCar, Racer } from '../identity.ts';
import { ordIdioma, type PayBreakdown } from '../pay.ts';
import { profile } from '../profile.ts';
import { state } from '../state.ts';

export interface ResultRow {
  car: PlayerCar;
  id: string;
  name: string;
  color: string;
  /** The player's own. */
  me: boolean;
  finished: boolean;
  /** Seconds; the best lap is 0 when none was timed. */
  time: number;
  best: number;
  drift: number;
  take: number;
  wipe: number;
  laps: number;
  foto: string;
}

export interface ChampionshipRow {
  car: Racer;
  id: string;
  name: string;
  color: string;
  pts: number;
  me: boolean;
  /** Places gained by this race. */
  delta: number;
}

export interface SoloFigures {
  order: ResultRow[];
  eu: ResultRow;
  place: number;
  pay: PayBreakdown;
  camp: ChampionshipRow[];
  treino: boolean;
  pista: string;
  sub: string;
  ord: (place: number) => string;
  /** Rank points: won now, before and after. */
  ganho: number;
  rpAntes: number;
  rpDepois: number;
  /** The token prize, ready to read, or empty. */
  premio: string;
  lojaGanho: number;
  lojaSaldo: number;
  muzzoColetado: number;
  muzzoPago: string | null;
  /** Nobody pays for what was collected. */
  withoutBonus: boolean;
}

interface Outcome {
  race: Race;
  hero: Vehicle;
  def: TrackDef;
  pay: PayBreakdown;
  treino: boolean;
  withoutBonus: boolean;
  premio: string;
  lojaGanho: number;
}

/** Call it when the profile already counts the race. */
export function soloFigures({ race, hero, def, pay, treino, withoutBonus, premio, lojaGanho }: Outcome): SoloFigures {
  const order = race.order.map((car) => resultRow(car, car === hero));
  return {
    order,
    eu: order.find((row) => row.me) ?? order[0]!,
    place: hero.pos,
    pay,
    camp: championship(race, hero),
    treino,
    pista: def.name,
    sub: def.subtitle,
    ord: ordIdioma,
    ganho: pay.total,
    rpAntes: Math.max(0, profile.rankPts - pay.total),
    rpDepois: profile.rankPts,
    premio,
    lojaGanho,
    lojaSaldo: profile.coins,
    muzzoColetado: hero.muzzoPicked,
    muzzoPago: state.bonusPendente?.qtdMuzzo ?? null,
    withoutBonus,
  };
}

/** The player's nickname in capitals, else the name of cat or car. */
export const displayName = (car: PlayerCar): string => car.perfilNick?.toUpperCase() ?? car.driver?.name ?? car.name;

function resultRow(car: PlayerCar, me: boolean): ResultRow {
  return {
    car,
    id: car.id,
    name: displayName(car),
    color: car.color,
    me,
    finished: car.finished,
    time: car.finishTime,
    best: car.bestLap,
    drift: car.driftTime,
    take: car.takedowns,
    wipe: car.wipeouts,
    laps: car.lapsLed,
    foto: car.fotoUrl ?? '',
  };
}

/** The championship now, and how many places each driver owes to this race. */
function championship(race: Race, hero: PlayerCar): ChampionshipRow[] {
  const points = ({ id }: DriverDef): number => profile.champ[id] ?? 0;
  const won = ({ id }: DriverDef): number => {
    const place = race.order.findIndex((car) => car.id === id) + 1;
    return place && championshipPoints(place, race.cars.length);
  };
  const ranked = (by: (driver: DriverDef) => number): DriverDef[] => [...content.DRIVERS].sort((a, b) => by(b) - by(a));
  const before = ranked((driver) => points(driver) - won(driver));
  return ranked(points).map((driver, index) => {
    const me = driver.id === state.driver;
    return {
      car: race.cars.find((car) => car.id === driver.id) ?? { id: driver.id, driver },
      id: driver.id,
      name: (me && hero.perfilNick?.toUpperCase()) || driver.name,
      color: driver.color,
      pts: points(driver),
      me,
      delta: before.indexOf(driver) - index,
    };
  });
}
