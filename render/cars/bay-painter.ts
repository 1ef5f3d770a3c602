// The missile bay in the hood of a car that is drawn from its picture.

import { byArt } from '../../content/cars/cars.ts';
import { convexHull } from '../../maths/convex-hull.ts';
import { smoothstep } from '../../maths/numbers.ts';
import { rgba } from '../colors.ts';
import { lazyData } from '../data-file.ts';
import { MISSIL_M, rocketImage, stampRocket } from '../effects/fx-images.ts';
import { lightOf, shine, stamp, type Stops } from '../effects/light.ts';
import { assetUrl, lazyImage } from '../images.ts';
import { disc, strokeLine, trace } from '../shapes.ts';
import { withState, type Context, type Point, type View } from '../view.ts';
import { artKey, pictureAt } from './art.ts';
import { baiaEstado, SMOKE_LIFE } from './bay.ts';
import type { DrawnCar, HoodBayState } from './car-view.ts';
import type { PoseSprite } from './pose.ts';
import { CAR_VIS } from './tune.ts';

type Pair = readonly [x: number, y: number];

/** The bay in one pose, in picture pixels from the anchor: its centre, and one bay unit forward, to the right and up. */
interface HoodBayPose {
  o: Pair;
  f: Pair;
  r: Pair;
  u: Pair;
}

interface HoodBayArt {
  /** Missile size. */
  km: number;
  poses: Record<string, HoodBayPose | undefined>;
}

export const bayTable = lazyData<Record<string, HoodBayArt | undefined>>('cars/baias.json');

const KM_PADRAO = byArt((car) => car.missile);
/** Bay units: least half-length of the opening, missile length, height of a raised missile, depth of the well. */
const BAIA_G = { comp: 0.62, compM: 1.18, sobe: 0.12, fundo: 0.26 };
/** Factors on the opening's length and the missile while the painted compartment shows. */
const BAIA_TOPO = { comp: 0.62, missil: 0.72 };
/** Length of the painted compartment against its width. */
const STRIP = 3.08;
/** Squared screen length of a metre forward and one sideways, summed; the same at every heading. */
const ISO_METRES = 2.5408;

interface Geometry {
  /** The screen point `a` bay units forward, `b` to the right and `h` up. */
  point(a: number, b: number, h: number): Point;
  /** Half the opening's length and width. */
  comp: number;
  meia: number;
  /** Height of a raised missile. */
  top: number;
  km: number;
  sc: number;
  color: string;
  /** The opening: back left, back right, front right, front left. */
  corners: [Point, Point, Point, Point];
}

/** Advances the bay and paints it, last in the body's transform. `chaveArte` names the art that is shown, if not the car's own. */
export function drawBaias(view: View, g: Context, car: DrawnCar, spr: PoseSprite, sc: number, contact: number, chaveArte?: string): void {
  const own = artKey(car);
  const art = bayTable()?.[chaveArte ?? own];
  const pose = art?.poses[spr.idx];
  const state = baiaEstado(car, view.time);
  const [bay] = state.l;
  if (!art || !pose || (bay.p <= 0 && bay.fumo.length === 0)) return;

  const strip = (own !== 'muzzo' && stripImage(`-${own}`)) || stripImage('');
  const km = KM_PADRAO[chaveArte ?? own] ?? KM_PADRAO[own] ?? art.km ?? 1;
  const geo = geometry(pose, sc, km, strip !== null, CAR_VIS[car.cfg.id]?.nitro ?? car.color ?? '#FFC53D');
  if (bay.p > 0) {
    const open = smoothstep(bay.p);
    if (strip) paintStrip(g, strip, geo);
    else paintWell(g, geo, pose);
    if (open < 1) paintHatch(g, geo, pose, spr, contact, open);
    if (!strip) paintFrame(g, geo);
  }
  if (bay.p > 0.98 || bay.s > 0) paintMissile(view, g, geo, pose, spr, state, strip !== null);
  paintLaunch(g, geo, state);
}

/** The compartment in a car's own colours; the plain one serves until it has loaded. */
const stripImage = (ending: string): HTMLImageElement | null => lazyImage(assetUrl(`cars/baia-faixa-muzzo${ending}.webp`));

function geometry({ o, f, r, u }: HoodBayPose, sc: number, km: number, strip: boolean, color: string): Geometry {
  const point = (a: number, b: number, h: number): Point => ({
    x: (o[0] + a * f[0] + b * r[0] + h * u[0]) * sc,
    y: (o[1] + a * f[1] + b * r[1] + h * u[1]) * sc,
  });
  let comp = Math.max(BAIA_G.comp, 0.53 * BAIA_G.compM * km);
  let meia = Math.max(0.15, 0.12 * BAIA_G.compM * km);
  if (strip) {
    comp *= BAIA_TOPO.comp;
    meia = comp / STRIP;
  }
  const corners: Geometry['corners'] = [point(-comp, -meia, 0), point(-comp, meia, 0), point(comp, meia, 0), point(comp, -meia, 0)];
  return { point, comp, meia, top: BAIA_G.sobe * Math.min(1.25, km / 1.2), km, sc, color, corners };
}

/** The compartment as seen from above, laid into the opening. */
function paintStrip(g: Context, strip: HTMLImageElement, { corners }: Geometry): void {
  const [backLeft, , frontRight, frontLeft] = corners;
  const { naturalWidth: w, naturalHeight: h } = strip;
  withState(g, () => {
    g.transform(
      (frontRight.x - frontLeft.x) / w,
      (frontRight.y - frontLeft.y) / w,
      (backLeft.x - frontLeft.x) / h,
      (backLeft.y - frontLeft.y) / h,
      frontLeft.x,
      frontLeft.y,
    );
    g.drawImage(strip, 0, 0);
  });
}

/** A plain well while there is no picture of it. */
function paintWell(g: Context, { corners, point, comp, color, sc }: Geometry, { f }: HoodBayPose): void {
  const floor = point(0, 0, -BAIA_G.fundo);
  const depth = g.createLinearGradient(corners[2].x, corners[2].y, floor.x, floor.y);
  depth.addColorStop(0, 'rgba(58,63,72,.98)');
  depth.addColorStop(0.45, 'rgba(16,18,22,.99)');
  depth.addColorStop(1, 'rgba(4,5,7,1)');
  withState(g, () => {
    trace(g, corners);
    g.fillStyle = depth;
    g.fill();
    g.clip();
    const { x, y } = point(0, 0, -BAIA_G.fundo / 2);
    const r = Math.max(4, Math.hypot(...f) * sc * comp * 0.9);
    const light = lightOf(`bay ${color}`, [
      [0, color],
      [1, rgba(color, 0)],
    ]);
    g.globalCompositeOperation = 'lighter';
    g.globalAlpha = 0.45;
    g.drawImage(light, x - r, y - r, 2 * r, 2 * r);
  });
}

/** The hood's own paint slides back under the hood. */
function paintHatch(g: Context, geo: Geometry, { f }: HoodBayPose, spr: PoseSprite, contact: number, open: number): void {
  const { point, comp, meia, corners, sc } = geo;
  const back = 2 * comp * open;
  const right = point(comp - back, meia, 0);
  const left = point(comp - back, -meia, 0);
  withState(g, () => {
    trace(g, [corners[0], corners[1], right, left]);
    g.clip();
    const { ax, w, h } = spr.f;
    g.drawImage(pictureAt(spr.im, sc), (-ax - back * f[0]) * sc, (-contact - back * f[1]) * sc, w * sc, h * sc);
  });
  strokeLine(g, right, left, 'rgba(0,0,0,.85)', Math.max(1, 3 * sc));
}

function paintFrame(g: Context, { corners, sc }: Geometry): void {
  trace(g, corners);
  g.lineJoin = 'round';
  g.strokeStyle = 'rgba(0,0,0,.9)';
  g.lineWidth = Math.max(1.5, 5 * sc);
  g.stroke();
  g.strokeStyle = 'rgba(190,198,210,.55)';
  g.lineWidth = Math.max(1, 1.8 * sc);
  g.stroke();
  g.lineJoin = 'miter';
  corners.forEach(({ x, y }, i) => disc(g, x, y, Math.max(1.2, 4 * sc), i % 2 === 0 ? '#f2c200' : '#111'));
}

const READY: Stops = [
  [0, 'rgb(255,60,40)'],
  [1, 'rgba(255,40,20,0)'],
];

/** The cradle with its missile. What is still under the hood shows only through the opening. */
function paintMissile(view: View, g: Context, geo: Geometry, pose: HoodBayPose, spr: PoseSprite, { l }: HoodBayState, strip: boolean): void {
  const { point, corners, top, km, sc, color } = geo;
  const [bay] = l;
  const { fundo, compM } = BAIA_G;
  const lowest = -fundo - 0.5;
  const height = lowest + (top - lowest) * smoothstep(bay.s);
  const reach = Math.min(1.5, km);
  withState(g, () => {
    const up = corners.map(({ x, y }) => ({ x: x + 4 * pose.u[0] * sc, y: y + 4 * pose.u[1] * sc }));
    trace(g, convexHull([...corners, ...up], ({ x, y }) => [x, y]));
    g.clip();
    const tail = point(-0.25 * reach, 0, height - 0.08);
    const nose = point(0.28 * reach, 0, height - 0.08);
    g.lineCap = 'round';
    strokeLine(g, tail, nose, '#3a404a', Math.max(2, 7 * sc));
    strokeLine(g, tail, nose, color, Math.max(1, 2.2 * sc));
    const unit = Math.sqrt((Math.hypot(...pose.f) ** 2 + Math.hypot(...pose.r) ** 2) / ISO_METRES) * sc;
    const ppm = (compM * km * unit * (strip ? BAIA_TOPO.missil : 1)) / MISSIL_M;
    const missile = bay.m && rocketImage(spr.frameYaw, ppm);
    if (!missile) return;
    stampRocket(g, missile, point(0.05, 0, height), ppm);
    if (bay.s < 1) return;
    const tip = point(0.05 + 0.59 * km, 0, height);
    const r = Math.max(3, 14 * sc);
    stamp(g, lightOf('bay ready', READY), tip.x - r, tip.y - r, 2 * r, 2 * r, 0.55 * (0.5 + 0.5 * Math.sin(9 * view.time)));
  });
}

const FLASH_TIME = 0.28;
const FLASH: Stops = [
  [0, 'rgba(255,250,225,0.95)'],
  [0.35, 'rgba(255,170,60,0.7)'],
  [1, 'rgba(255,60,20,0)'],
];

function paintLaunch(g: Context, { point, top, km, sc }: Geometry, { l }: HoodBayState): void {
  const [{ flash, fumo }] = l;
  if (flash < FLASH_TIME) {
    const left = 1 - flash / FLASH_TIME;
    const { x, y } = point(-0.59 * km, 0, top);
    const r = Math.max(6, 90 * sc * (0.6 + 0.6 * (1 - left)));
    shine(g, lightOf('bay flash', FLASH), x - r, y - r, 2 * r, 2 * r, left);
  }
  for (const { t, a, v, r } of fumo) {
    const age = t / SMOKE_LIFE;
    const { x, y } = point(-0.6 - 1.6 * age * v, 0.25 * age * Math.cos(a), top + 0.7 * age * v);
    disc(g, x, y, Math.max(3, 40 * sc * (r + 0.5 * age)), `rgba(190,186,196,${0.42 * (1 - age)})`);
  }
}
