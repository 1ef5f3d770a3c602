// The cars' lamps at night, over the darkness that lies on the frame: red from behind, white from ahead.

import type { Race } from '../../../../sim/race.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import type { DrawnCar } from '../../../cars/car-view.ts';
import { FRAME0_YAW } from '../../../cars/pose.ts';
import type { Context } from '../../../view.ts';
import { isBehindPanel } from '../beside-road/gantry.ts';
import { cruza } from '../beside-road/reorder.ts';
import { cam, paraCamera, tela } from '../camera.ts';
import { bolha } from '../road/ground-light.ts';
import { mundo } from '../world.ts';
import { seenPast } from './hidden.ts';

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
export function paintCarLamps(g: Context, race: Race, inside: Vehicle | null, strength: number, wet: boolean): void {
  const around = race.cars.filter((car) => car !== inside && !(car.wiped > 0));
  for (const car of around) paintEnd(g, car, around, strength, wet);
}

/** They sit where the car's picture shows them: it is flat, and turned in steps. */
function paintEnd(g: Context, car: DrawnCar, around: readonly Vehicle[], strength: number, wet: boolean): void {
  const { x, y = 0, z, yaw, _pose } = car;
  const middle = paraCamera(x, y, z);
  if (_pose === undefined) return;
  const pose = _pose - FRAME0_YAW;
  if (middle[1] < 2 || middle[1] > REACH || Math.abs(Math.cos(pose)) < SEEN) return;
  const turned = Math.cos(pose);
  const rear = turned > 0;
  const { hullHL, hullHW } = car.cfg;
  const [sin, cos] = [Math.sin(yaw), Math.cos(yaw)];
  const ahead = (rear ? -1 : 1) * PLACE.ahead * hullHL;
  const alpha = strength * (rear && !(car.input.brake > 0.1) ? GLOW.rest : GLOW.brake) * Math.min(1, Math.abs(turned) * 1.4);
  for (const side of [-1, 1]) {
    const aside = side * PLACE.aside * hullHW;
    const [lx, ly, lz] = [x + sin * ahead + cos * aside, y + PLACE.up, z + cos * ahead - sin * aside];
    const lamp = paraCamera(lx, ly, lz);
    const seen = seenPast(around, car, lx, ly, lz);
    if (lamp[1] < 2 || seen === 0 || isBehindPanel(cam.R?.cena ?? null, [lx, ly, lz])) continue;
    if (mundo.predios.some(({ o }) => cruza(cam.x, cam.z, lx, lz, o.p))) continue;
    const metre = cam.F / lamp[1];
    const px = tela(middle)[0] + (ahead * Math.sin(pose) + aside * turned) * metre;
    const py = tela(lamp)[1];
    const r = Math.max(GLOW.least, GLOW.radius * metre);
    const color = rear ? RED : WHITE;
    bolha(g, color, px - r, py - r, 2 * r, 2 * r, alpha * seen, 'lighter');
    // It would lie on a car that covers its end.
    const onRoad = wet ? seenPast(around, car, lx, y - WET.long, lz) : 0;
    if (onRoad === 0) continue;
    const ground = py + PLACE.up * metre;
    bolha(g, color, px - 0.5 * r, ground - 0.2 * metre, r, WET.long * metre, alpha * onRoad * WET.alpha, 'lighter');
  }
}
