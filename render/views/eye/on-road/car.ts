// A car from its pictures: the one for the angle at which it is seen, as large as its distance makes it, on its lowest tyre.

import { clamp } from '../../../../maths/numbers.ts';
import type { Vehicle } from '../../../../sim/vehicle.ts';
import { shrunk } from '../../../baked.ts';
import { artKey, pictureAt, SPRITES } from '../../../cars/art.ts';
import { drawBaias } from '../../../cars/bay-painter.ts';
import { baiaEstado } from '../../../cars/bay.ts';
import type { DrawnCar } from '../../../cars/car-view.ts';
import { emblema2d } from '../../../cars/emblem.ts';
import { bocaisDe } from '../../../cars/outlets.ts';
import type { PoseSprite } from '../../../cars/pose.ts';
import { rimBlur, rodas2d, steerLimit, type RowMap } from '../../../cars/wheels.ts';
import { lightOf } from '../../../effects/light.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, withView, type Context, type View } from '../../../view.ts';
import { cam, dobra, paraCamera, PERTO, tela, type CameraPoint } from '../camera.ts';
import { fogoNitro } from './car-flame.ts';
import { bearing, geo, levelOf, roofOf, type Fit, type Level, type Seen } from './car-picture.ts';
import { drawKept } from './kept.ts';
import { keystone } from './keystone.ts';
import { turningWheels } from './turning-wheels.ts';

/** The tyres in halves of the hull: forward and to the right. */
const RODAS_AB = [[0.62, 0.78], [0.62, -0.78], [-0.64, 0.78], [-0.64, -0.78]] as const;
/** Pixels up to which a car is kept from frame to frame: of a larger one much lies outside of the frame. */
const KEPT = 640;
/** Metres over the road from which on a car has no shadow on it. */
const LIFTED = 0.3;
/** Pixels: narrower cars keep the wheels of their picture, as all in mirrors do. */
const WHEELS_FROM = 64;

/** Metres up to the middle of a car's side, and to its top. */
const WAIST = 0.6;
const TOP = 1.25;
/** What nobody sees; more without a graphics card, where upright pictures cost half. */
const UPRIGHT = { fast: 0.01, slow: 0.08 };
/** The most that a car slants in a mirror: one close behind would lie on its side. */
const MIRRORED = 0.1;
/** Up to here a car reaches with what burns and smokes on it, in its own heights. */
const ABOVE = 1.6;
/** Pixels by which one side of a car is taller than the other before it is bent, not only slanted. */
const BENT = 9;
/** Pixels of the widest car for which that is fast enough without a graphics card. */
const WIDEST = 420;

/**
 * How much a car's picture slants `up` metres over the road, down for each pixel to the right: a picture looks at the
 * middle of the car, and beside the middle of the frame the ground runs towards the camera on one side of it.
 */
const slantAt = ([right, ahead]: CameraPoint, up: number): number => ((cam.y - up) * right) / (right * right + ahead * ahead);

export function carro(g: Context, car: DrawnCar, p: CameraPoint, R: View): void {
  const visto = bearing(car);
  const delta = dobra(car.yaw - visto);
  const height = Math.atan2(cam.y, Math.hypot(car.x - cam.x, car.z - cam.z));
  const level = levelOf(car, delta, height);
  if (level && !cam.espelho) car._pose = level.spr.frameYaw;
  const profile = SPRITES.atlas?.[artKey(car)]?.frames[4];
  if (!level || !profile) return;

  const { hullHL: HL, hullHW: HW } = car.cfg;
  const y = car.y || 0;
  const reach = Math.abs(Math.cos(delta)) * HL + Math.abs(Math.sin(delta)) * HW;
  const near = paraCamera(car.x - Math.sin(visto) * 0.88 * reach, y, car.z - Math.cos(visto) * 0.88 * reach);
  if (near[1] < 2 * PERTO || p[1] < 1.3 * HL) return;
  const metre = (2 * HL) / (profile.w * (profile.k || 1));
  const fit = geo(level, height, cam.F / (0.7 * near[1] + 0.3 * p[1]), metre, roofOf(car));
  const ground = groundRow(car, y) ?? tela(near)[1];
  const at: Seen = { visto, delta, x: tela(p)[0], y: ground + 0.012 * fit.alt, depth: p[1] };
  const [low, waist, high] = [y, y + WAIST, y + TOP].map((up) => slantAt(p, up)) as [number, number, number];
  const lean = 0.6 * fit.larg * Math.max(...[low, waist, high].map(Math.abs));
  // Beneath a camera over the road a car is several frames large, and nobody sees it.
  if (cam.above && ground - ABOVE * fit.alt - lean > cam.H) return;
  const bent = !cam.espelho && Math.abs(low - high) * fit.larg > BENT && (fit.larg < WIDEST || !drawsInSoftware());
  const slant = Math.abs(waist) < (drawsInSoftware() ? UPRIGHT.slow : UPRIGHT.fast) ? 0 : cam.espelho ? clamp(waist, -MIRRORED, MIRRORED) : waist;
  const left = at.x - fit.f.ax * fit.esc;
  const inPerspective = (to: Context, paint: (to: Context) => void): void => {
    if (bent) keystone(to, left, fit.larg, { x: at.x, ground, tall: fit.alt, low, high }, paint);
    else {
      withState(to, () => {
        to.transform(1, slant, 0, 1, 0, -slant * at.x);
        paint(to);
      });
    }
  };
  const { under, still, over } = layersOf(car, level, fit, at, ground, R);
  // What moves on a bent car must be bent with it.
  if (!drawsInSoftware() || cam.espelho || car.wiped > 0 || fit.larg > KEPT || (bent && (under || over))) {
    inPerspective(g, (to) => [under, still, over].forEach((paint) => paint?.(to)));
    return;
  }
  if (under) inPerspective(g, under);
  const room = { left: left - 0.1 * fit.larg, right: left + 1.1 * fit.larg, top: ground - 1.1 * fit.alt - lean, bottom: ground + 0.1 * fit.alt + lean };
  const turn = rimBlur(car, R.time) > 0.999 ? 0 : (car._giro ?? 0);
  // Shares of its size, pixels that it leans by, and radians of rims and steering.
  const marks = [Math.log(fit.larg) / 0.008, Math.log(fit.alt) / 0.008, (low * fit.larg) / 3, (high * fit.larg) / 3, turn / 0.05, (car.steerSmooth * steerLimit(car)) / 0.06, Number(y <= LIFTED), Number(bent)];
  drawKept(g, car, { of: pictureAt(level.spr.im, fit.larg / level.spr.im.naturalWidth), marks }, { x: at.x, y: ground }, room, (to) => inPerspective(to, still));
  if (over) inPerspective(g, over);
}

type Paint = (g: Context) => void;

/** A car from the road up: what looks the same in the next frame, and what moves under and over it. */
function layersOf(car: DrawnCar, level: Level, fit: Fit, at: Seen, ground: number, R: View): { under: Paint | null; still: Paint; over: Paint | null } {
  const { y = 0, cfg } = car;
  const { delta, depth } = at;
  const wiped = car.wiped > 0;
  const outlets = level.classic && bocaisDe(artKey(car), level.spr.idx) !== null;
  const flameOver = outlets || Math.cos(delta) > 0.3;
  const flame = car.boosting && !wiped ? (g: Context): void => fogoNitro(g, car, level.spr, R, at, fit, outlets) : null;
  const [bay] = baiaEstado(car, R.time).l;
  const hatch = !wiped && !cam.espelho && fit.kTopo > 0.8 && (bay.p > 0 || bay.fumo.length > 0);
  const alpha = wiped ? 0.4 * Math.min(1, Math.max(0, (depth - 2 * cfg.hullHL) / (5 * cfg.hullHL))) : 1;
  const still = (g: Context): void => {
    if (y <= LIFTED) contactShadow(g, at.x - fit.f.ax * fit.esc + fit.larg / 2, ground - 0.01 * fit.alt, fit);
    if (alpha <= 0.01) return;
    withState(g, () => {
      g.globalAlpha *= alpha;
      paintBody(g, level.spr, fit, at);
    });
    if (!wiped) paintDetails(g, car, level, fit, at, R);
  };
  const over = (g: Context): void => {
    if (hatch) onCar(g, fit, at, () => drawBaias(R, g, car, level.spr, fit.esc, fit.contato, level.key));
    if (flameOver) flame?.(g);
  };
  // Behind a car that follows, the glass shows none.
  return { under: flameOver || cam.espelho ? null : flame, still, over: hatch || (flameOver && flame) ? over : null };
}

/** The pixel row of the lowest tyre. */
function groundRow({ x, z, yaw, cfg }: Vehicle, y: number): number | null {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  let lowest = -Infinity;
  for (const [a, b] of RODAS_AB) {
    const [ahead, aside] = [a * cfg.hullHL, b * cfg.hullHW];
    const p = paraCamera(x + sin * ahead + cos * aside, y, z + cos * ahead - sin * aside);
    if (p[1] > PERTO) lowest = Math.max(lowest, tela(p)[1]);
  }
  return lowest > -Infinity ? lowest : null;
}

function contactShadow(g: Context, x: number, y: number, { larg, alt }: Fit): void {
  const shade = lightOf('car on the road', [
    [0, 'rgba(0,0,0,0.5)'],
    [0.7, 'rgba(0,0,0,0.32)'],
    [1, 'rgba(0,0,0,0)'],
  ]);
  const w = 0.47 * larg;
  const h = Math.max(2, 0.07 * alt);
  g.drawImage(shade, x - w, y - h, 2 * w, 2 * h);
}

function paintBody(g: Context, { im }: PoseSprite, { f, contato, esc, kv, kTopo, corte, larg }: Fit, { x, y }: Seen): void {
  const left = x - f.ax * esc;
  const seen = pictureAt(im, larg / im.naturalWidth);
  const { picture } = shrunk(seen, larg / seen.width);
  if (corte === 0) {
    g.drawImage(picture, left, y - contato * esc * kv, larg, f.h * esc * kv);
    return;
  }
  const cut = y - (contato - corte) * esc * kv;
  const { width: w, height: h } = picture;
  const row = (corte * h) / f.h;
  // Half a pixel of overlap leaves no seam.
  g.drawImage(picture, 0, row, w, h - row, left, cut - 0.5, larg, (f.h - corte) * esc * kv + 0.5);
  g.drawImage(picture, 0, 0, w, row, left, cut - corte * esc * kTopo, larg, corte * esc * kTopo);
}

/** Wheels and badge, painted as in the view from above; from eye level the picture has both, and only lacks the blur of a wheel that turns. */
function paintDetails(g: Context, car: DrawnCar, { spr, classic }: Level, fit: Fit, at: Seen, R: View): void {
  const { esc, contato, larg } = fit;
  if (!classic) {
    if (larg < WHEELS_FROM || cam.espelho || fit.corte > 0) return;
    onCar(g, fit, at, () => {
      g.translate(-fit.f.ax * esc, -contato * esc);
      g.scale(esc, esc);
      turningWheels(g, artKey(car), spr.idx, rimBlur(car, R.time));
    });
    return;
  }
  // Fine wheels cost half a car without a graphics card.
  const fine = drawsInSoftware() ? { quality: 0 as const } : {};
  if (larg >= WHEELS_FROM && !cam.espelho) onCar(g, fit, at, () => withView(R, fine, () => rodas2d(R, g, car, spr, esc, contato, rowMap(spr, fit))));
  onCar(g, fit, at, () => emblema2d(g, car, spr, esc, contato));
}

function onCar(g: Context, { kv }: Fit, at: Seen, paint: () => void): void {
  try {
    withState(g, () => {
      g.translate(at.x, at.y);
      g.scale(1, kv);
      paint();
    });
  } catch {
    // The car is drawn without it.
  }
}

/** Where rows of the picture are drawn, when its top is pressed flat: a wheel turns inside its own tyre. */
function rowMap({ im }: PoseSprite, { f, contato, esc, kv, kTopo, corte }: Fit): RowMap | undefined {
  if (corte === 0) return undefined;
  const k = (f.w * esc) / (im.naturalWidth || f.w);
  return (row) => {
    const r = (row * f.h) / (im.naturalHeight || f.h);
    if (r >= corte) return [row, 1];
    const s = esc * ((corte - contato) * kv - (corte - r) * kTopo);
    return [(s / kv + contato * esc) / k, kTopo / kv];
  };
}
