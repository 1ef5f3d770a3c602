// What makes each car's engine sound like itself.
import type { EngineProfile } from '../content/cars/car.ts';
import { GARAGE } from '../content/cars/cars.ts';

export type { EngineProfile };

export const PERFIS: Record<string, EngineProfile> = Object.fromEntries(GARAGE.map((car) => [car.id, car.engine]));
