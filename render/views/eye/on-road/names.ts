// Drivers' names over their cars.

import type { Vehicle } from '../../../../sim/vehicle.ts';
import { nameLabel } from '../../../cars/name.ts';
import type { Context, Point } from '../../../view.ts';
import { cam, paraCamera, prof, tela } from '../camera.ts';
import { roofOf } from './car-picture.ts';
import { seenPast } from './hidden.ts';

/** Metres from the camera at which a name shows, and from the road to it: from above it would lie on the next car. */
const SEEN = { from: 12, to: 70 };
const OVER = { beside: 3.1, above: 2.2 };
/** Pixels of the page, at a distance of a metre, at least and at most. */
const SIZE = { metre: 380, least: 12, most: 17 };
/** Share of a car's height up to which one must see it, or its name would stand over another. */
const SHOWN = 0.8;

/** `inside` is the car from which one looks, if it is one; `dot` is how many pixels of the frame one of the page has: on a phone they are small. */
export function paintNames(g: Context, cars: readonly Vehicle[], own: Vehicle, inside: Vehicle | null, dot: number): void {
  const around = cars.filter((car) => car !== inside);
  const named = cars
    .map((car) => ({ car, depth: prof(car.x, car.z), at: placeOf(car) }))
    .filter(({ car, depth }) => car !== own && car.name && depth > SEEN.from && depth < SEEN.to && seenPast(around, car, car.x, (car.y || 0) + SHOWN * roofOf(car), car.z) > 0)
    .sort((a, b) => a.depth - b.depth);
  const taken: Point[] = [];
  for (const { car, depth, at: [x, y] } of named) {
    const { label, w, h } = nameLabel(g, car, Math.max(SIZE.least, Math.min(SIZE.most, SIZE.metre / depth)) * dot);
    // Of names over each other only the nearest can be read.
    if (x + w / 2 < 0 || x - w / 2 > cam.W || taken.some((other) => Math.abs(other.x - x) < 0.9 * w && Math.abs(other.y - y) < h)) continue;
    taken.push({ x, y });
    g.drawImage(label, x - w / 2, y - h, w, h);
  }
}

const placeOf = ({ x, y, z }: Vehicle): [number, number] => tela(paraCamera(x, (y || 0) + (cam.above ? OVER.above : OVER.beside), z));
