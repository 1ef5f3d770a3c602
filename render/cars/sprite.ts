// The body of a car from its picture, with all that moves on it.

import { clamp, wrapAngle } from '../../maths/numbers.ts';
import { surface } from '../baked.ts';
import { withState, type Context, type View } from '../view.ts';
import { artKey, contactRow, pictureAt } from './art.ts';
import { drawBaias } from './bay-painter.ts';
import { burnsNitro, type DrawnCar, type SupportPoint } from './car-view.ts';
import { emblema2d } from './emblem.ts';
import { drawArtFlame } from './flames.ts';
import { bocaisDe } from './outlets.ts';
import { screenAxis, tailFacing, type PoseSprite } from './pose.ts';
import { shearOf } from './stance.ts';
import { TUNE } from './tune.ts';
import { wheelTable } from './wheel-data.ts';
import { rodas2d } from './wheels.ts';

/** Tail to the camera by this much, a flame comes over the body and not from under it. */
const FLAME_OVER = 0.3;
/** Radians between a car's heading and its picture that count. */
const POSE_REACH = 0.42;
/** Share of its size from which on a picture is shrunk only a little. */
const LITTLE = 0.6;
/** Share of the picture's size by which wheels and emblem may reach beyond it. */
const OVERHANG = 0.08;

export function paintSprite(view: View, g: Context, spr: PoseSprite, car: DrawnCar, at: SupportPoint): void {
  const { sc } = at;
  const contact = contactRow(spr.f);
  const slant = -((car._lean ?? 0) + spr.resid) * TUNE.rollShear;
  view.placed = { x: at.x, y: at.y, sc, contact, rot: 0, shear: slant };
  withState(g, () => {
    g.translate(at.x, at.y);
    g.transform(1, 0, slant, 1, 0, 0);
    g.transform(1, poseShear(car, spr), 0, 1, 0, 0);
    const { m, px } = shearOf(car, spr);
    g.transform(1, m, 0, 1, 0, -m * px * sc);
    g.scale(1, landing(car));

    const measured = bocaisDe(artKey(car), spr.idx) !== null;
    const flameOver = measured || tailFacing(spr.frameYaw) >= FLAME_OVER;
    const burns = burnsNitro(car);
    if (burns && !flameOver) drawArtFlame(view, g, car, spr, sc, contact, false);
    if (g.globalAlpha < 0.99 && wheelTable()) spriteTranslucido(view, g, spr, car, sc, contact);
    else paintBody(view, g, spr, car, sc, contact);
    if (burns && flameOver) drawArtFlame(view, g, car, spr, sc, contact, measured);
    drawBaias(view, g, car, spr, sc, contact);
  });
}

function paintBody(view: View, g: Context, spr: PoseSprite, car: DrawnCar, sc: number, contact: number): void {
  const { f, im } = spr;
  const picture = pictureAt(im, sc);
  const quality = g.imageSmoothingQuality;
  // Enough for a picture that is hardly shrunk, and twice as fast.
  if (picture === im._race && f.w * sc > LITTLE * picture.width) g.imageSmoothingQuality = 'low';
  g.drawImage(picture, -f.ax * sc, -contact * sc, f.w * sc, f.h * sc);
  g.imageSmoothingQuality = quality;
  rodas2d(view, g, car, spr, sc, contact);
  emblema2d(g, car, spr, sc, contact);
}

/** A car that comes down from a jump is pressed flat for a moment. */
const landing = ({ landHit }: DrawnCar): number => 1 - Math.min(1, landHit || 0) * TUNE.squashOnLand;

/** What the picture lacks of the car's own heading, as a slant. */
function poseShear(car: DrawnCar, spr: PoseSprite): number {
  const turn = wrapAngle(screenAxis(car.yaw) - screenAxis(spr.frameYaw));
  return clamp(Math.tan(clamp(turn, -POSE_REACH, POSE_REACH)) * TUNE.poseShear, -TUNE.poseShearMax, TUNE.poseShearMax);
}

/** One for each car: a surface that is painted anew in the same frame is first copied. */
const layers = new WeakMap<DrawnCar, HTMLCanvasElement>();

/**
 * The body through a layer of its own, so that a blinking car fades as one piece: part by part,
 * the painted wheels would show through the turning ones.
 */
function spriteTranslucido(view: View, g: Context, spr: PoseSprite, car: DrawnCar, sc: number, contact: number): void {
  const { f } = spr;
  const to = g.getTransform();
  const more = OVERHANG * Math.max(f.w, f.h) * sc;
  const [left, top] = [-f.ax * sc - more, -contact * sc - more];
  const [right, bottom] = [left + f.w * sc + 2 * more, top + f.h * sc + 2 * more];
  const corners = [[left, top], [right, top], [left, bottom], [right, bottom]].map(([x, y]) => to.transformPoint({ x, y }));
  const xs = corners.map((p) => p.x);
  const ys = corners.map((p) => p.y);
  const x = Math.max(0, Math.floor(Math.min(...xs)));
  const y = Math.max(0, Math.floor(Math.min(...ys)));
  const w = Math.min(g.canvas.width, Math.ceil(Math.max(...xs))) - x;
  const h = Math.min(g.canvas.height, Math.ceil(Math.max(...ys))) - y;
  if (w <= 0 || h <= 0) return;

  let layer = layers.get(car);
  if (!layer || layer.width < w || layer.height < h) {
    layer = surface(Math.max(w, layer?.width ?? 0), Math.max(h, layer?.height ?? 0));
    layers.set(car, layer);
  }
  const own = layer.getContext('2d')!;
  own.setTransform(1, 0, 0, 1, 0, 0);
  own.clearRect(0, 0, w, h);
  own.imageSmoothingEnabled = g.imageSmoothingEnabled;
  own.imageSmoothingQuality = g.imageSmoothingQuality;
  own.setTransform(to.a, to.b, to.c, to.d, to.e - x, to.f - y);
  paintBody(view, own, spr, car, sc, contact);
  withState(g, () => {
    g.setTransform(1, 0, 0, 1, 0, 0);
    g.drawImage(own.canvas, 0, 0, w, h, x, y, w, h);
  });
}
