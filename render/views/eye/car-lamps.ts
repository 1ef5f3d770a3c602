// The cars' lamps at night, over the darkness that lies on the frame: red from behind, white from ahead.

import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import type { Context } from '../../view.ts';
import { cam, dobra, paraCamera, tela } from './camera.ts';
import { bolha } from './ground-light.ts';

/** Metres up to which they are seen; where they sit, in halves of the hull and in metres up; the metres that they shine around them. */
const REACH = 190;
const PLACE = { ahead: 0.95, aside: 0.66, up: 0.72 };
const GLOW = { radius: 0.6, least: 2.2, rest: 0.5, brake: 1 };
/** On a wet road they are seen once more, drawn out towards the viewer: metres, and how clear. */
const WET = { long: 2.6, alpha: 0.4 };
/** Cosine of the angle under which a car's end is seen. */
const SEEN = 0.25;
const RED = '255,36,30';
const WHITE = '255,240,214';

/** `inside` is the car from which one looks, if it is one. */
export function lampadas(g: Context, race: Race, inside: Vehicle | null, strength: number, wet: boolean): void {
  const cars = race.cars
    .filter((car) => car !== inside && !(car.wiped > 0))
    .map((car) => ({ car, p: paraCamera(car.x, car.y || 0, car.z) }))
    .filter(({ p }) => p[1] > 4 && p[1] < REACH);
  for (const { car, p } of cars) {
    // A nearer car stands before them.
    const hidden = cars.some((other) => other.p[1] < p[1] - 3 && Math.abs(other.p[0] / other.p[1] - p[0] / p[1]) < other.car.cfg.hullHW / other.p[1]);
    if (!hidden) paintEnd(g, car, strength, wet);
  }
}

function paintEnd(g: Context, car: Vehicle, strength: number, wet: boolean): void {
  const turned = Math.cos(dobra(car.yaw - Math.atan2(car.x - cam.x, car.z - cam.z)));
  if (Math.abs(turned) < SEEN) return;
  const rear = turned > 0;
  const { hullHL, hullHW } = car.cfg;
  const [sin, cos] = [Math.sin(car.yaw), Math.cos(car.yaw)];
  const ahead = (rear ? -1 : 1) * PLACE.ahead * hullHL;
  const alpha = strength * (rear && !(car.input.brake > 0.1) ? GLOW.rest : GLOW.brake) * Math.min(1, Math.abs(turned) * 1.4);
  for (const side of [-1, 1]) {
    const aside = side * PLACE.aside * hullHW;
    const lamp = paraCamera(car.x + sin * ahead + cos * aside, (car.y || 0) + PLACE.up, car.z + cos * ahead - sin * aside);
    if (lamp[1] < 2) continue;
    const [x, y] = tela(lamp);
    const metre = cam.F / lamp[1];
    const r = Math.max(GLOW.least, GLOW.radius * metre);
    const color = rear ? RED : WHITE;
    bolha(g, color, x - r, y - r, 2 * r, 2 * r, alpha, 'lighter');
    if (!wet) continue;
    const ground = y + PLACE.up * metre;
    bolha(g, color, x - 0.5 * r, ground - 0.2 * metre, r, WET.long * metre, alpha * WET.alpha, 'lighter');
  }
}
