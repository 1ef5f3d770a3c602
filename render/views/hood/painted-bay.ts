// The open missile bay on the hood, from its pictures. One compartment fits all cars.

import { lerp, smoothstep } from '../../../maths/numbers.ts';
import type { Picture } from '../../baked.ts';
import type { Bay } from '../../cars/car-view.ts';
import { lazyData } from '../../data-file.ts';
import { lerpP, strokeLine, trace } from '../../shapes.ts';
import { withState, type Context, type Point } from '../../view.ts';
import { arte } from '../interior/art.ts';
import { launcher, launcherImage, paintArm, type Mapping } from '../interior/launcher.ts';
import { lit, type InsidePicture } from '../interior/light.ts';
import { missilTras, tiroPerto } from '../interior/shot.ts';

/** Where a hood's picture lies on the screen: its corner, screen pixels for each of its own, and how much flatter it is drawn. */
export interface HoodPlacement {
  x: number;
  y: number;
  esc: number;
  kv: number;
  w: number;
  h: number;
  picture: Picture;
}

type Pair = readonly [x: number, y: number];

/** In pixels of the hood's picture. */
interface PaintedBayArt {
  /** Where the compartment's picture lies. */
  x: number;
  y: number;
  w: number;
  h: number;
  /** Without a picture of its own: the first car's is fitted in. */
  sem?: boolean;
  /** The opening: front left, front right, rear right, rear left. */
  int: readonly [Pair, Pair, Pair, Pair];
}

export const BCJ = lazyData<Record<string, PaintedBayArt | undefined>>('cars/baia-capo.json');

/** The car whose compartment and launcher all use, and the one with the smallest opening, which sets the launcher's size. */
const MODEL = 'muzzo';
const SMALLEST = 'whale';
/** The launcher: its size about a point of the hood, and pixels that it lies lower with the cradle down and raised. */
const LANC = { k: 0.78, x: 769, y: 724, down: 360, raised: 150 };
/** Pixels that the next missile slides up. */
const RELOAD = 260;
const FLASH = 0.45;

interface Bounds {
  x: number;
  y: number;
  w: number;
  h: number;
}

function boundsOf(corners: PaintedBayArt['int']): Bounds {
  const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  return { x, y, w: Math.max(...xs) - x, h: Math.max(...ys) - y };
}

/** Paints it; false while something for it is missing. */
export function capoPintado(g: Context, T: HoodPlacement, bay: Bay, key: string): boolean {
  const table = BCJ();
  const own = table?.[key];
  const model = table?.[MODEL];
  const compartment = own && model && arte('baia-capo', own.sem ? MODEL : key);
  if (!compartment) return false;
  const shared = arte('baia-capo', MODEL);
  const to = (u: number, v: number): Point => ({ x: T.x + u * T.esc, y: T.y + v * T.esc * T.kv });
  const opening = own.int.map(([u, v]) => to(u, v)) as [Point, Point, Point, Point];
  const [ib, ic] = [boundsOf(model.int), boundsOf(own.int)];
  const fit = key === MODEL ? { sx: 1, sy: 1, ox: 0, oy: 0 } : { sx: ic.w / ib.w, sy: ic.h / ib.h, ox: ic.x - (ib.x * ic.w) / ib.w, oy: ic.y - (ib.y * ic.h) / ib.h };
  const lay = (im: InsidePicture, { x, y, w, h }: Bounds, { sx, sy, ox, oy } = fit): void => {
    const at = to(x * sx + ox, y * sy + oy);
    g.drawImage(lit(im, w * sx * T.esc, true), at.x, at.y, w * sx * T.esc, h * sy * T.esc * T.kv);
  };

  const art = launcher();
  const arm = launcherImage(key, 'vazio');
  const well = launcherImage(key, 'poco');
  if (bay.p > 0) {
    withState(g, () => {
      g.globalAlpha *= Math.min(1, 6 * bay.p);
      if (!own.sem) lay(compartment.im, own, { sx: 1, sy: 1, ox: 0, oy: 0 });
      if (key !== MODEL && shared) lay(shared.im, model);
      if (art && well) lay(well, art.poco);
    });
    if (bay.p < 1) paintPlate(g, T, opening, smoothstep(bay.p));
  }

  const small = boundsOf((table[SMALLEST] ?? own).int);
  const size = Math.min(small.w / ib.w, small.h / ib.h);
  const [left, top] = [ic.x + ic.w / 2 - (ib.x + ib.w / 2) * size, ic.y + ic.h - (ib.y + ib.h) * size];
  const { k } = LANC;
  const launch = (raised: number): Mapping => {
    const off = lerp(LANC.down, LANC.raised, smoothstep(raised));
    return {
      x: (u) => T.x + ((LANC.x + (u - LANC.x) * k) * size + left) * T.esc,
      y: (v) => T.y + ((LANC.y + (v - LANC.y) * k + off) * size + top) * T.esc * T.kv,
      sx: k * size * T.esc,
      sy: k * size * T.esc * T.kv,
    };
  };
  const painted = art && arm && well;
  const simple = simpleCradle(opening);
  if (bay.p > 0.98 || bay.s > 0) {
    withState(g, () => {
      clipAbove(g, opening);
      if (!painted) {
        paintCradle(g, simple, bay);
        return;
      }
      const at = launch(bay.s);
      paintArm(g, art, arm, at, bay);
      const [mx, my, mw] = art.missil;
      const way = bay.c ?? 0;
      if (!bay.m && way > 0) missilTras(g, at.x(mx), at.y(my) + (1 - smoothstep(way)) * RELOAD * at.sy, mw * at.sx, false);
    });
  }
  if (bay.flash < FLASH) {
    const raised = bay.sTiro ?? 1;
    const at = launch(raised);
    const place = painted ? { x: at.x(art.missil[0]), y: at.y(art.missil[1]) } : { x: simple.x, y: simple.rest - simple.rise * raised };
    tiroPerto(g, place, 0.45 * (painted ? art.missil[2] * at.sx : simple.size), bay);
  } else if (bay.fumo.length > 0) {
    tiroPerto(g, { x: simple.x, y: simple.rest - (0.6 / 0.95) * simple.rise }, 0.45 * simple.size, bay);
  }
  return true;
}

/** The hood's own plate slides towards the camera and under the hood. */
function paintPlate(g: Context, T: HoodPlacement, [frontLeft, frontRight, rearRight, rearLeft]: readonly [Point, Point, Point, Point], open: number): void {
  const edge = (t: number): [Point, Point] => [lerpP(frontLeft, rearLeft, t), lerpP(frontRight, rearRight, t)];
  const [a0, a1] = edge(open);
  const long = rearLeft.y - frontLeft.y;
  const middle = (frontLeft.x + frontRight.x) / 2;
  withState(g, () => {
    trace(g, [a0, a1, rearRight, rearLeft]);
    g.clip();
    g.translate(middle, frontLeft.y + long * open);
    g.scale(1 + 0.18 * open, 1 + 0.18 * open);
    g.drawImage(T.picture, T.x - middle, T.y - frontLeft.y, T.w, T.h);
  });
  const shadow = g.createLinearGradient(0, a0.y - 0.1 * long, 0, a0.y);
  shadow.addColorStop(0, 'rgba(0,0,0,0)');
  shadow.addColorStop(1, 'rgba(0,0,0,.6)');
  const [b0, b1] = edge(Math.max(0, open - 0.1));
  trace(g, [b0, b1, a1, a0]);
  g.fillStyle = shadow;
  g.fill();
  strokeLine(g, a0, a1, 'rgba(214,220,230,.85)', Math.max(1.5, 3 * T.esc));
}

/** Things under the hood show only through the opening, and whole above it. */
function clipAbove(g: Context, [frontLeft, frontRight, rearRight, rearLeft]: readonly [Point, Point, Point, Point]): void {
  const middle = (frontLeft.x + frontRight.x) / 2;
  const far = 3 * (rearRight.x - rearLeft.x);
  const up = { x: 0, y: -1e4 };
  trace(g, [
    rearLeft, frontLeft, { x: middle - far, y: frontLeft.y }, { x: middle - far, y: up.y }, { x: middle + far, y: up.y }, { x: middle + far, y: frontRight.y },
    frontRight, rearRight,
  ]);
  g.clip();
}

/** A plain cradle, while the launcher's pictures are missing. */
interface Cradle {
  x: number;
  /** Rows of its foot and of the missile at rest, and how far it rises. */
  foot: number;
  rest: number;
  rise: number;
  wide: number;
  size: number;
}

function simpleCradle([frontLeft, frontRight, rearRight, rearLeft]: readonly [Point, Point, Point, Point]): Cradle {
  const long = rearLeft.y - frontLeft.y;
  const wide = rearRight.x - rearLeft.x;
  return { x: (frontLeft.x + frontRight.x) / 2, foot: rearLeft.y, rest: rearLeft.y - 0.22 * long, rise: 0.95 * long, wide, size: 0.5 * wide };
}

function paintCradle(g: Context, { x, foot, rest, rise, wide, size }: Cradle, bay: Bay): void {
  const y = rest - rise * smoothstep(bay.s);
  if (bay.s > 0) {
    for (const side of [-0.36 * wide, 0.36 * wide]) strokeLine(g, { x: x + side, y: foot }, { x: x + side, y: y + 0.2 * size }, '#8b93a1', Math.max(2, 0.03 * wide));
    trace(g, [
      { x: x - 0.42 * wide, y: y + 0.12 * size },
      { x: x + 0.42 * wide, y: y + 0.12 * size },
      { x: x + 0.16 * wide, y: y + 0.34 * size },
      { x: x - 0.16 * wide, y: y + 0.34 * size },
    ]);
    g.fillStyle = '#23262c';
    g.fill();
  }
  if (bay.m) missilTras(g, x, y, size, bay.s >= 1);
}
