// The shade in which a car stands: its own silhouette laid flat, a dark core, and a patch under each tyre.

import type { Vehicle } from '../../sim/vehicle.ts';
import { baked, type Picture } from '../baked.ts';
import { lightOf, stamp, type Stops } from '../effects/light.ts';
import { ISO_H, ISO_X, ISO_Y } from '../projection.ts';
import { withState, type Context, type Point, type View } from '../view.ts';
import { artKey, contactRow, type CarArtFrame, type PoseImage } from './art.ts';
import type { DrawnCar } from './car-view.ts';
import { drawnSize } from './on-car.ts';
import type { PoseSprite } from './pose.ts';
import { shearOf, TRACK, type SupportPoint } from './stance.ts';
import { TUNE } from './tune.ts';
import { contactsOf, wheelTable, type Contact } from './wheel-data.ts';

/** Picture pixels around a silhouette, and how far it is blurred. */
const PAD = 8;
const BLUR = 5;
/** A blurred shape keeps all it has at a quarter of its size. */
const SILHOUETTE_SCALE = 0.25;

const CORE: Stops = [
  [0, '#000'],
  [0.5, 'rgba(0,0,0,0.67)'],
  [1, 'rgba(0,0,0,0)'],
];
const PATCH: Stops = [
  [0, '#000'],
  [0.55, 'rgba(0,0,0,0.6)'],
  [1, 'rgba(0,0,0,0)'],
];

/** A pose in soft black. */
export function silhouetteFor(key: string, pose: number, frame: CarArtFrame, image: PoseImage): Picture {
  const size = (length: number): number => Math.ceil((length + 2 * PAD) * SILHOUETTE_SCALE);
  const paint = (g: Context): void => {
    g.scale(SILHOUETTE_SCALE, SILHOUETTE_SCALE);
    g.imageSmoothingQuality = 'high';
    g.filter = `blur(${BLUR * SILHOUETTE_SCALE}px)`;
    g.drawImage(image, PAD, PAD, frame.w, frame.h);
    g.filter = 'none';
    g.globalCompositeOperation = 'source-in';
    g.fillRect(0, 0, frame.w + 2 * PAD, frame.h + 2 * PAD);
  };
  return baked(`silhouette ${key} ${pose}`, size(frame.w), size(frame.h), paint, image);
}

/** `shrink` is what the car's height above the road leaves of the shade. */
export function paintShadow(view: View, g: Context, spr: PoseSprite, car: DrawnCar, at: SupportPoint, shrink: number): void {
  const { f, idx, im } = spr;
  const { sc } = at;
  const road = at.y + car.y * ISO_H * view.ppm;
  const width = (f.w + 2 * PAD) * sc;
  const height = (f.h + 2 * PAD) * sc;
  const middle = ((f.w / 2 - f.ax) * sc) / TUNE.shadowWidth;
  withState(g, () => {
    const low = road + (f.h - contactRow(f)) * sc;
    g.translate(at.x, low + height * TUNE.shadowSquash * TUNE.shadowDrop);
    g.transform(1, 0, -((car._lean ?? 0) * TUNE.shadowRoll + spr.resid) * TUNE.rollShear, 1, 0, 0);
    if (!view.minimo) {
      g.save();
      g.scale(TUNE.shadowWidth * 1.06, TUNE.shadowSquash * 1.25);
      g.imageSmoothingQuality = 'low';
      const shape = silhouetteFor(artKey(car), idx, f, im);
      stamp(g, shape, middle - width / 2, -height, width, height, TUNE.shadowAlpha * 0.85 * shrink);
      g.restore();
    }
    const across = width * TUNE.shadowCore;
    const down = 0.3 * across;
    stamp(g, lightOf('car core', CORE), middle - across / 2, -0.92 * down, across, down, 0.82 * shrink);
  });
  if (!view.minimo) sombraDosPneus(view, g, spr, car, at, road, shrink);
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
