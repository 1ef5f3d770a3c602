// What stands on the ground in one frame, from the farthest to the nearest.

import { clamp } from '../../../maths/numbers.ts';
import type { Race } from '../../../sim/race.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { Kind, type DrawItem } from '../../draw-item.ts';
import { burnsBefore, paintBlast } from '../../effects/explosion.ts';
import type { Explosion, Stage } from '../../effects/stage.ts';
import { depth } from '../../projection.ts';
import { withState, type Context, type GroundPoint, type View } from '../../view.ts';
import type { CityBillboard, CityBuilding, CityLandmark } from './city/plan.ts';

export type Painter<Thing> = (view: View, g: Context, thing: Thing) => void;

/** Metres from the camera beyond which no building is looked at closely. */
const CITY_REACH = 130;
/** Metres from a fire to the middle of a car that it doesn't touch on the screen, and of one that it may cover; what lies between no two things. */
const TOUCHES = { not: 14, fully: 10 };
const HAIR = 1e-6;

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
  for (const c of race.cars) add(Kind.car, c.x + c.z, c);
  for (const p of race.projectiles) add(Kind.projectile, p.x + p.z, p);
  for (const p of view.particles) add(Kind.particle, p.x + p.z + 0.2, p);
  for (const e of [...view.explosoes].reverse()) list.push(...fireAmidst(view, race.cars, e));
  return list;
}

/** A fire lies under every car that isn't wholly behind it; the share of it that burns before each is painted once more. */
function fireAmidst(view: CityView, cars: readonly Vehicle[], blast: Explosion): DrawItem[] {
  const own = depth(blast.x, blast.z) + 0.6;
  const far = (thing: GroundPoint): number => Math.hypot(thing.x - blast.x, thing.z - blast.z);
  const spares = view.hero ? clamp((TOUCHES.not - far(view.hero)) / (TOUCHES.not - TOUCHES.fully), 0, 1) : 0;
  const near = cars.filter((car) => far(car) < TOUCHES.not).map((car) => {
    const d = depth(car.x, car.z);
    return { d, before: burnsBefore((own - d) / Math.SQRT2, d >= view.heroDepth ? spares : 0) };
  });
  const under = Math.min(own, ...near.filter(({ before }) => before < 1).map(({ d }) => d - HAIR));
  const again = (before: number) => (g: Context): void =>
    withState(g, () => {
      g.globalAlpha *= before;
      paintBlast(view, g, blast);
    });
  const over = near.filter(({ d, before }) => before > 0 && d > under);
  return [{ d: under, k: Kind.explosion, o: blast }, ...over.map(({ d, before }) => ({ d: d + HAIR, k: Kind.explosion, o: blast, f: again(before) }))];
}
