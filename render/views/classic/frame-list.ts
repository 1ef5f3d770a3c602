// What stands on the ground in one frame, from the farthest to the nearest.

import type { Race } from '../../../sim/race.ts';
import { Kind, type DrawItem } from '../../draw-item.ts';
import type { Stage } from '../../effects/stage.ts';
import type { Context, View } from '../../view.ts';
import { listCars } from './cars-in-fire.ts';
import type { CityBillboard, CityBuilding, CityLandmark } from './city/plan.ts';

export type Painter<Thing> = (view: View, g: Context, thing: Thing) => void;

/** Metres from the camera beyond which no building is looked at closely. */
const CITY_REACH = 130;

export interface CityView extends Stage {
  readonly buildings: readonly CityBuilding[];
  readonly billboards: readonly CityBillboard[];
  readonly landmarks: readonly CityLandmark[];
}

/** Everything of the renderer's own in this frame. Among equal depths the earlier is painted first. */
export function listFrame(view: CityView, race: Race): DrawItem[] {
  const list: DrawItem[] = [];
  const { ppm, cam } = view;
  const add = (k: Kind, d: number, o: unknown): void => {
    list.push({ d, k, o });
  };
  const seen = (thing: { x: number; z: number }, margin?: number): boolean =>
    view.onScreen(view.toScreen(thing.x, 0, thing.z), margin);

  for (const b of view.buildings) {
    const far = (b.x - cam.x) ** 2 + (b.z - cam.z) ** 2 > CITY_REACH ** 2;
    if (!far && seen(b, 22 * ppm)) add(Kind.building, b.depth, b);
  }
  for (const b of view.billboards) if (seen(b, 22 * ppm)) add(Kind.billboard, b.depth + 0.4, b);
  for (const l of view.landmarks) if (seen(l, 16 * ppm)) add(Kind.landmark, l.depth + 0.2, l);
  for (const p of race.pickups) if (!(p.cool > 0) && seen(p)) add(Kind.pickup, p.x + p.z, p);
  for (const o of race.ordnance) add(Kind.ordnance, o.x + o.z, o);
  list.push(...listCars(view, race.cars));
  for (const p of race.projectiles) add(Kind.projectile, p.x + p.z, p);
  for (const p of view.particles) add(Kind.particle, p.x + p.z + 0.2, p);
  return list;
}
