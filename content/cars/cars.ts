// All cars: a new one is a file beside this one, a line here, and a row in engines.ts.

import { aurum } from './aurum.ts';
import { blade } from './blade.ts';
import type { CarRecord } from './car.ts';
import { phantom } from './phantom.ts';
import { revolto } from './revolto.ts';
import { ronin } from './ronin.ts';
import { vice } from './vice.ts';

export const GARAGE: readonly CarRecord[] = [revolto, phantom, blade, vice, ronin, aurum];

/** A table of one thing that each car has, by car id; and by the name of its pictures. */
export const byCar = <T>(of: (car: CarRecord) => T): Record<string, T | undefined> =>
  Object.fromEntries(GARAGE.map((car) => [car.id, of(car)]));
export const byArt = <T>(of: (car: CarRecord) => T): Record<string, T | undefined> =>
  Object.fromEntries(GARAGE.map((car) => [car.art, of(car)]));
