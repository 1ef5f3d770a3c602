// The shade in which a car stands: its outline on the road, soft and then dark, and a patch under each tyre.

import type { Vehicle } from '../../sim/vehicle.ts';
import { baked, type Picture } from '../baked.ts';
import { lightOf, stamp, type Stops } from '../effects/light.ts';
import { ISO_H, ISO_X, ISO_Y } from '../projection.ts';
import type { Context, Point, View } from '../view.ts';
import { artKey, contactRow } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import { drawnSize } from './on-car.ts';
import type { PoseSprite } from './pose.ts';
import { shearOf, TRACK, type SupportPoint } from './stance.ts';
import { TUNE } from './tune.ts';
import { contactsOf, wheelTable, type Contact } from './wheel-data.ts';

/** Sine of the height from which the cars were painted: they see the road flatter than the frame does. */
const ART_SLOPE = Math.sin(0.36);
/** How far the shade reaches beyond the body and towards the camera, in metres, and how dark it is. */
const SOFT = { beyond: 0.35, near: 0.3, alpha: TUNE.shadowAlpha };
const CORE = { beyond: 0.05, near: 0.1, alpha: TUNE.shadowCore };

type Layer = Readonly<Record<'beyond' | 'near' | 'alpha', number>>;

const PATCH: Stops = [
  [0, '#000'],
  [0.55, 'rgba(0,0,0,0.6)'],
  [1, 'rgba(0,0,0,0)'],
];

const SLAB = { size: 128, edge: 16, corner: 18, blur: 12 };

/** A soft dark slab, its sides three quarters of the way from the middle to the rim. */
function slab(): Picture {
  const { size, edge, corner, blur } = SLAB;
  return baked('car shade', size, size, (g) => {
    // Only the shadow of a shape beyond the picture falls into it: every browser blurs that.
    g.shadowColor = '#000';
    g.shadowBlur = blur;
    g.shadowOffsetX = size;
    g.beginPath();
    g.roundRect(edge - size, edge, size - 2 * edge, size - 2 * edge, corner);
    g.fill();
  });
}

/** `ground` is the car's centre on the road; `shrink` what its height above the road leaves of the shade. */
export function paintShadow(view: View, g: Context, spr: PoseSprite, car: DrawnCar, ground: Point, shrink: number): void {
  const at = car._ap!;
  const road = at.y + car.y * ISO_H * view.ppm;
  // The near tyres stand where the frame has them; from there back the picture's own slope holds.
  const middle = { x: at.x, y: road - ((road - ground.y) * ART_SLOPE) / ISO_Y };
  for (const layer of view.minimo ? [CORE] : [SOFT, CORE]) paintFootprint(view, g, spr, car, middle, layer, shrink);
  if (!view.minimo) sombraDosPneus(view, g, spr, car, at, road, shrink);
}

/** The car's outline on the road. */
function paintFootprint(
  { ppm }: View,
  g: Context,
  { frameYaw }: PoseSprite,
  { cfg }: DrawnCar,
  middle: Point,
  { beyond, near, alpha }: Layer,
  shrink: number,
): void {
  const L = ((cfg.hullHL + beyond) * ppm) / 0.75;
  const W = ((cfg.hullHW + beyond) * ppm) / 0.75;
  const across = Math.cos(frameYaw) - Math.sin(frameYaw);
  const down = Math.sin(frameYaw) + Math.cos(frameYaw);
  g.save();
  g.transform(across * L, down * ART_SLOPE * L, -down * W, across * ART_SLOPE * W, middle.x, middle.y + near * ppm);
  stamp(g, slab(), -1, -1, 2, 2, alpha * shrink);
  g.restore();
}

/** The patches under the tyres and the pool between them; `road` is the row of the contact line. */
function sombraDosPneus(
  view: View,
  g: Context,
  spr: PoseSprite,
  car: DrawnCar,
  at: SupportPoint,
  road: number,
  shrink: number,
): void {
  const tyres = tyresOf(car, spr);
  if (!tyres) return;
  const { m, px } = shearOf(car, spr);
  const onRoad = ({ x, y, size }: Contact): Contact => {
    const right = x - spr.f.ax;
    return { x: at.x + right * at.sc, y: road + (y - contactRow(spr.f) + m * (right - px)) * at.sc, size: size * at.sc };
  };
  const rear = onRoad(tyres.r);
  const front = onRoad(tyres.f);
  const far = farSide(view, car);
  const farRear = { ...rear, x: rear.x + far.x, y: rear.y + far.y };
  const farFront = { ...front, x: front.x + far.x, y: front.y + far.y };
  const all = [rear, front, farRear, farFront];

  const patch = (x: number, y: number, rx: number, ry: number, strength: number): void => {
    if (strength > 0.01 && rx >= 0.5) stamp(g, lightOf('car patch', PATCH), x - rx, y - ry, 2 * rx, 2 * ry, strength * shrink);
  };
  const span = (axis: 'x' | 'y'): number =>
    Math.max(Math.abs(front[axis] - farRear[axis]), Math.abs(rear[axis] - farFront[axis])) / 2;
  const mean = (axis: 'x' | 'y'): number => all.reduce((sum, p) => sum + p[axis], 0) / 4;
  patch(mean('x'), mean('y'), span('x') + 0.6 * rear.size, span('y') + 0.25 * rear.size, 0.3);
  for (const { x, y, size } of [farRear, farFront]) patch(x, y - 0.12 * size, 0.95 * size, 0.34 * size, 0.55);
  for (const { x, y, size } of [rear, front]) patch(x, y - 0.14 * size, 0.95 * size, 0.3 * size, 0.85);
  if (globalThis.ZNK_GROUNDING) car._apoio = all;
}

/** The painted wheels tell best where they stand. */
function tyresOf(car: Vehicle, { f, idx, im }: PoseSprite): { r: Contact; f: Contact } | null {
  const key = artKey(car);
  const wheels = wheelTable()?.carros[key]?.[idx];
  if (!wheels) return contactsOf(key, idx);
  const scale = f.w / (im.naturalWidth || f.w);
  const contact = ([x, y, size]: readonly number[]): Contact => ({ x: x * scale, y: y * scale, size: size * scale });
  return { r: contact(wheels.r.chao), f: contact(wheels.f.chao) };
}

/** The way on screen from the near tyres to the far ones. */
function farSide(view: View, car: Vehicle): Point {
  const track = 2 * drawnSize(car).W * TRACK * view.ppm;
  const sin = Math.sin(car.yaw);
  const cos = Math.cos(car.yaw);
  const down = (cos - sin) * ISO_Y * track;
  const away = down > 0 ? -1 : 1;
  return { x: away * (-sin - cos) * ISO_X * track, y: away * down };
}
