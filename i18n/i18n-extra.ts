// The words beyond the engine's own, by subject.
import { circuits } from './extra/circuits.ts';
import { driverLines } from './extra/driver-lines.ts';
import { menus } from './extra/menus.ts';
import { raceWords } from './extra/race-words.ts';
import { dictionaries } from './words.ts';

export const extra = dictionaries({ ...menus, ...raceWords, ...circuits, ...driverLines });
