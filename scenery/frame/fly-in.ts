// The flight of the camera down to the grid, while the countdown runs.

import { smoothstep } from '../../maths/numbers.ts';
import type { FlightPose } from '../../render/scenery.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { isFar } from '../plane.ts';
import type { Site } from '../site.ts';

/** Seconds: where the countdown begins, and how long the flight takes. */
const COUNTDOWN = 3.2;
const FLIGHT = 2.1;
/** Metres from the car where it begins: along the lap, and to the side that faces the viewer. */
const AHEAD = 150;
const ASIDE = 16;
const ZOOM = 0.78;

export function voo({ tr }: Pick<Site, 'tr'>, car: Vehicle | null, cd: number, tx: number, tz: number): FlightPose | null {
  const p = Math.max(0, (COUNTDOWN - cd) / FLIGHT);
  if (p >= 1 || !car) return null;
  const e = smoothstep(p);
  const s = (car.s || 0) + (1 - e) * AHEAD;
  const { tan } = tr.pointAt(s, 0);
  const far = isFar(tan, 1) ? 1 : -1;
  const path = tr.pointAt(s, far * (1 - e) * ASIDE);
  return { x: path.x + (tx - path.x) * e, z: path.z + (tz - path.z) * e, zoom: ZOOM, e };
}
