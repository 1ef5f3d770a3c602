// Cars and the fires that they drive through: each burns before some cars, behind others, and a little of both where one is in it.

import { clamp } from '../../../maths/numbers.ts';
import type { Vehicle } from '../../../sim/vehicle.ts';
import { drawCar, drawCarShade } from '../../cars/car.ts';
import { Kind, type DrawItem } from '../../draw-item.ts';
import { burnsBefore, paintBlast } from '../../effects/explosion.ts';
import type { Explosion, Stage } from '../../effects/stage.ts';
import { depth } from '../../projection.ts';
import { withState, type Context, type GroundPoint } from '../../view.ts';

/** Metres from a fire to the middle of a car that it doesn't touch on the screen, and of one that it may cover; what lies between no two things. */
const TOUCHES = { not: 14, fully: 10 };
const HAIR = 1e-6;
/** Depth by which a fire counts as nearer than its middle. */
const FORWARD = 0.6;

interface Fire {
  blast: Explosion;
  /** Where it is painted, and the share that is painted once more over each car that it touches. */
  d: number;
  before: ReadonlyMap<Vehicle, number>;
}

export function listCars(view: Stage, cars: readonly Vehicle[]): DrawItem[] {
  const fires = [...view.explosoes].reverse().map((blast) => fireAmong(view, cars, blast));
  return [
    ...cars.flatMap((car) => listCar(view, car, fires.filter(({ d, before }) => before.has(car) && d < depth(car.x, car.z)))),
    ...fires.map(({ blast, d }) => ({ d, k: Kind.explosion, o: blast })),
  ];
}

/** A fire lies under every car that isn't wholly behind it. */
function fireAmong(view: Stage, cars: readonly Vehicle[], blast: Explosion): Fire {
  const own = depth(blast.x, blast.z) + FORWARD;
  const far = ({ x, z }: GroundPoint): number => Math.hypot(x - blast.x, z - blast.z);
  const spares = view.hero ? clamp((TOUCHES.not - far(view.hero)) / (TOUCHES.not - TOUCHES.fully), 0, 1) : 0;
  const shareBefore = (d: number): number => burnsBefore((own - d) / Math.SQRT2, d >= view.heroDepth ? spares : 0);
  const before = new Map(cars.filter((car) => far(car) < TOUCHES.not).map((car) => [car, shareBefore(depth(car.x, car.z))]));
  const over = [...before].filter(([, share]) => share < 1).map(([{ x, z }]) => depth(x, z) - HAIR);
  return { blast, d: Math.min(own, ...over), before };
}

/** A car over such fires. Its shade stays on the road beneath them. */
function listCar(view: Stage, car: Vehicle, under: readonly Fire[]): DrawItem[] {
  const d = depth(car.x, car.z);
  if (under.length === 0) return [{ d, k: Kind.car, o: car }];
  return [
    { d: Math.min(...under.map((fire) => fire.d)) - HAIR, k: Kind.car, o: car, f: (g) => drawCarShade(view, g, car) },
    { d, k: Kind.car, o: car, f: (g) => drawCar(view, g, car, true) },
    ...under.filter(({ before }) => before.get(car)! > 0).map(({ blast, before }) => ({ d: d + HAIR, k: Kind.explosion, o: blast, f: paintShare(view, blast, before.get(car)!) })),
  ];
}

const paintShare = (view: Stage, blast: Explosion, share: number) => (g: Context): void =>
  withState(g, () => {
    g.globalAlpha *= share;
    paintBlast(view, g, blast);
  });
