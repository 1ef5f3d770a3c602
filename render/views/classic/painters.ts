// Who paints which kind of thing in the frame.

import { drawCar } from '../../cars/car.ts';
import { Kind, type DrawItem } from '../../draw-item.ts';
import { drawExplosao } from '../../effects/explosion.ts';
import { drawParticle } from '../../effects/particles.ts';
import { drawOrdnance } from '../../items/ordnance.ts';
import { drawPickup } from '../../items/pickup.ts';
import { drawProjectile } from '../../items/projectile.ts';
import type { Context, View } from '../../view.ts';
import { drawBillboard } from './city/billboard.ts';
import { drawPlot } from './city/building.ts';
import { drawLandmark } from './city/landmark.ts';
import type { Painter } from './frame-list.ts';

/**
 * The painters take objects of different types, and `never` lets them share a table. The compiler
 * therefore cannot tell whether a painter suits its kind: a new entry has to match what items of
 * that kind carry in `o`.
 */
const PAINTERS: Partial<Record<Kind, Painter<never>>> = {
  [Kind.building]: drawPlot,
  [Kind.billboard]: drawBillboard,
  [Kind.pickup]: drawPickup,
  [Kind.ordnance]: drawOrdnance,
  [Kind.car]: drawCar,
  [Kind.projectile]: drawProjectile,
  [Kind.particle]: drawParticle,
  [Kind.landmark]: drawLandmark,
  [Kind.explosion]: drawExplosao,
};

export function paintItem(view: View, g: Context, { k, o, f }: DrawItem): void {
  // An item's own function goes before the table and gets no view. A kind without an entry paints
  // nothing.
  if (f) f(g, o as never);
  else PAINTERS[k]?.(view, g, o as never);
}
