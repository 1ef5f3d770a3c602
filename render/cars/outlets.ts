// Where the exhausts end in a car's pictures.

import type { Outlets } from '../../content/cars/car.ts';
import { byArt } from '../../content/cars/cars.ts';
import { SPRITES } from './art.ts';

const BOCAIS = byArt((car) => car.outlets);

/** The outlets that a pose shows, or null. */
export function bocaisDe(key: string, pose: number): Outlets | null {
  return SPRITES.atlas?.[key]?.frames[pose]?.bocais ?? BOCAIS[key]?.[pose] ?? null;
}
