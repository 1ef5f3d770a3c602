// One wheel: tread, sidewall and what turns inside, drawn in the wheel's own plane.

import { baked, isBaked, type Picture } from '../baked.ts';
import type { Context } from '../view.ts';
import type { Pair, Wheel2d, Wheel2dTable, WheelTexCells } from './wheel-data.ts';

export interface WheelLook {
  /** Art key of the car. */
  key: string;
  tex: HTMLImageElement | ImageBitmap;
  cells: WheelTexCells;
  table: Wheel2dTable;
  /** Angle of the rim. */
  psi: number;
  /** 0 standing still, 1 a blur. */
  blur: number;
  /** Screen pixels for each of the picture's. */
  scale: number;
}

/** Treads narrower than this are not seen, and grooves not on narrower ones than the second; in tyre radii. */
const TREAD = 0.015;
const GROOVED = 0.18;

/**
 * Steering turns a wheel about the vertical: its forward half-diameter `F` swings towards the axle `N`,
 * the upward one stays. From here on the tyre is the unit circle.
 */
export function desenhaRoda2d(g: Context, wheel: Wheel2d, look: WheelLook, steer: number): void {
  const { c, F, Z, N, W, k, rho, so } = wheel;
  const { Wp } = look.table;
  // A painted tyre isn't steered, and at speed the rim fills it.
  const angle = so ? steer * (1 - look.blur) : steer;
  const cos = Math.cos(angle);
  const sin = k * Math.sin(angle);
  const f: Pair = [F[0] * cos + (W / Wp) * sin * N[0], F[1] * cos + (W / Wp) * sin * N[1]];
  const det = f[0] * Z[1] - f[1] * Z[0];
  if (Math.abs(det) < 1e-6) return;
  const n: Pair = [W * N[0] * cos - Wp * sin * F[0], W * N[1] * cos - Wp * sin * F[1]];
  const w: Pair = [(Z[1] * n[0] - Z[0] * n[1]) / det, (f[0] * n[1] - f[1] * n[0]) / det];
  const depth = so ? 0 : Math.hypot(...w);

  g.save();
  g.transform(f[0], f[1], Z[0], Z[1], c[0], c[1]);
  if (depth > TREAD) paintTread(g, w, depth);
  const blurred = look.blur > 0.999 && blurredFace(look, rho, so === 1, Math.max(Math.hypot(...f), Math.hypot(...Z)) * look.scale);
  if (blurred) {
    g.imageSmoothingQuality = 'low';
    g.drawImage(blurred, -1, -1, 2, 2);
  } else paintFace(g, look, rho, so === 1, det > 0);
  if (!so) sombraRoda2d(g, f, Z, det, w, depth);
  g.restore();
}

/** A wheel that isn't steered looks the same in every frame at speed: then it is one picture, which has `k` pixels for each of the car's. */
export function drawRearWheel(g: Context, wheel: Wheel2d, look: WheelLook, pose: number, k: number): void {
  const { b } = wheel;
  const key = `rear wheel ${look.key} ${pose}`;
  if (!b || look.blur < 0.999 || !mayPaint(key)) return desenhaRoda2d(g, wheel, look, 0);
  const [left, top, w, h] = b;
  const picture = baked(key, Math.ceil(w * k), Math.ceil(h * k), (own) => {
    own.scale(k, k);
    own.translate(-left, -top);
    own.imageSmoothingQuality = 'high';
    desenhaRoda2d(own, wheel, { ...look, scale: k }, 0);
  }, look.tex);
  g.drawImage(picture, 0, 0, w * k, h * k, left, top, w, h);
}

/** Share of a tyre's radius: its letters lie within, its tread outside. */
const LETTERS = 0.94;

/**
 * All that is seen of a wheel from the side, as the unit circle. `rimOnly` leaves the tyre to the picture below,
 * but hides its letters at speed: they would stand still.
 */
function paintFace(g: Context, look: WheelLook, rho: number, rimOnly: boolean, left = false): void {
  const alpha = g.globalAlpha;
  if (rimOnly) g.globalAlpha *= look.blur;
  g.fillStyle = gradLateral(g, rho);
  circle(g, rimOnly ? LETTERS : 1);
  g.fill();
  g.globalAlpha = alpha;
  paintTurning(g, look, rho, left);
}

/** Ratio between the sizes in which a blurred wheel is painted: each is copied hardly smaller than it is. */
const STEP = 1.3;
/** Milliseconds from one such picture to the next: after the start all cars get fast at once. */
const PAUSE = 30;
let painted = -PAUSE;

/** Whether a picture is there, or may be painted now. */
function mayPaint(key: string): boolean {
  if (isBaked(key)) return true;
  const now = performance.now();
  if (now - painted < PAUSE) return false;
  painted = now;
  return true;
}

/** At speed nothing on a wheel seems to move, so one picture serves for all wheels of about this radius. Null while others are painted. */
function blurredFace(look: WheelLook, rho: number, rimOnly: boolean, size: number): Picture | null {
  const half = Math.ceil(STEP ** Math.ceil(Math.log(Math.max(4, size)) / Math.log(STEP)));
  const paint = (g: Context): void => {
    g.translate(half, half);
    g.scale(half, half);
    g.imageSmoothingQuality = 'high';
    paintFace(g, { ...look, psi: 0 }, rho, rimOnly);
  };
  const key = `wheel ${look.key} ${rho.toFixed(2)} ${rimOnly} ${half}`;
  return mayPaint(key) ? baked(key, 2 * half, 2 * half, paint, look.tex) : null;
}

function circle(g: Context, radius = 1): void {
  g.beginPath();
  g.arc(0, 0, radius, 0, 2 * Math.PI);
}

/** Traces the tyre swept along its tread. */
function band(g: Context, w: Pair): void {
  const from = Math.atan2(w[0], -w[1]);
  g.moveTo(Math.cos(from), Math.sin(from));
  g.arc(0, 0, 1, from, from + Math.PI);
  g.arc(w[0], w[1], 1, from + Math.PI, from + 2 * Math.PI);
  g.closePath();
}

function paintTread(g: Context, w: Pair, depth: number): void {
  g.beginPath();
  band(g, w);
  g.save();
  g.transform(w[0], w[1], -w[1], w[0], 0, 0);
  g.fillStyle = treadShade(g);
  g.fill();
  g.restore();
  if (depth <= GROOVED) return;
  g.lineWidth = 0.03;
  g.strokeStyle = `rgba(0,0,0,${Math.min(0.55, (depth - GROOVED) * 2.2).toFixed(3)})`;
  const from = Math.atan2(w[0], -w[1]) + Math.PI;
  for (const share of [0.25, 0.5, 0.75]) {
    g.beginPath();
    g.arc(w[0] * share, w[1] * share, 1, from, from + Math.PI);
    g.stroke();
  }
}

/**
 * Lettering, disc, caliper and rim. Rim and disc turn into their blurred pictures as they get faster.
 * The cells show a wheel of the car's right side; on the left it stands mirrored, and only the letters must not.
 */
function paintTurning(g: Context, { tex, cells, table, psi, blur }: WheelLook, rho: number, left: boolean): void {
  const { rt, ts } = table;
  const cell = (at: Pair | undefined, radius: number, angle: number, share: number, flip = 1): void => {
    if (!at || share < 0.001) return;
    g.save();
    g.rotate(angle);
    // Cells hang upright, the wheel's own axis points up.
    g.scale((flip * radius) / rt, -radius / rt);
    g.globalAlpha *= share;
    g.drawImage(tex, at[0], at[1], ts, ts, -ts / 2, -ts / 2, ts, ts);
    g.restore();
  };
  if (blur < 0.95) cell(cells.pneu, 1, -psi, 1 - blur, left ? -1 : 1);
  if (cells.disco) {
    cell(blur < 0.999 ? cells.disco : undefined, rho, -psi, 1);
    cell(cells.discob, rho, -psi, blur);
    cell(cells.pinca, rho, 0, 1);
  }
  cell(cells.aro, rho, -psi, Number(blur < 0.999));
  // It hides what lies behind it, and its light stays where it is.
  cell(cells.arob, rho, 0, blur);
  if (!cells.disco) cell(cells.pinca, rho, 0, 1);
}

/** Shade from the arch above and the road below, upright on screen whatever the wheel does. */
function sombraRoda2d(g: Context, f: Pair, Z: Pair, det: number, w: Pair, depth: number): void {
  const half = Math.hypot(f[1], Z[1]);
  const drop = f[1] * w[0] + Z[1] * w[1];
  const top = Math.min(0, drop) - half;
  const bottom = Math.max(0, drop) + half;
  /** The wheel's coordinates of a point above or below the hub on screen. */
  const upright = (y: number): Pair => [(-Z[0] * y) / det, (f[0] * y) / det];
  const from = upright(top);
  const to = upright(bottom);
  const a: Pair = [to[0] - from[0], to[1] - from[1]];
  if (a[0] ** 2 + a[1] ** 2 < 1e-10) return;
  circle(g);
  if (depth > TREAD) band(g, w);
  g.transform(a[0], a[1], -a[1], a[0], from[0], from[1]);
  g.fillStyle = archShade(g);
  g.fill();
}

type Stop = readonly [place: number, color: string];

/** Gradients live in a wheel's own unit circle, so each is made once and stretched by the transform. */
const gradients = new Map<string, CanvasGradient>();

function gradient(name: string, make: () => CanvasGradient, stops: () => Stop[]): CanvasGradient {
  let made = gradients.get(name);
  if (!made) {
    made = make();
    for (const [place, color] of stops()) made.addColorStop(place, color);
    gradients.set(name, made);
  }
  return made;
}

const along = (g: Context) => (): CanvasGradient => g.createLinearGradient(0, 0, 1, 0);

/** The sidewall: a bright edge at the rim, round in the middle, dark at the tread. */
const gradLateral = (g: Context, rho: number): CanvasGradient =>
  gradient(
    `side ${Math.round(rho * 1000)}`,
    () => g.createRadialGradient(0, 0, 0, 0, 0, 1),
    () => {
      const edge = [0, 0.006, 0.012, 0.02].map((beyond) => rho + beyond);
      const wall = Array.from({ length: 9 }, (_, i) => rho + 0.03 + ((0.97 - rho) * i) / 8);
      const tone = (r: number): string => corPneu(tomLateral(r, rho));
      return [[0, tone(rho)], ...[...edge, ...wall].map((r): Stop => [Math.min(1, r), tone(r)])];
    },
  );

/** The tread from the wheel's face to its inner edge. */
const treadShade = (g: Context): CanvasGradient =>
  gradient('tread', along(g), () => Array.from({ length: 11 }, (_, i) => [i / 10, corPneu(tomBanda(i / 10))]));

/** From the top of the wheel to the road. */
const archShade = (g: Context): CanvasGradient =>
  gradient('arch', along(g), () => ARCH.map(([place, alpha]) => [place, `rgba(0,0,0,${alpha})`]));
const ARCH = [[0, 0.52], [0.3, 0.14], [0.5, 0], [0.86, 0], [1, 0.34]] as const;

/** Grey levels, 0 to 255, across the tread and from the rim outwards. */
const tomBanda = (t: number): number => 30 - 18 * t + 9 * Math.exp(-(((t - 0.18) / 0.12) ** 2));

function tomLateral(r: number, rho: number): number {
  const u = Math.max(0, Math.min(1, (r - rho) / (1 - rho)));
  const round = Math.max(0, Math.sin(Math.PI * Math.min(1, 1.05 * u)));
  return 24 + 20 * round ** 1.3 + 22 * Math.exp(-(((r - rho) / 0.012) ** 2));
}

function corPneu(level: number): string {
  const grey = Math.round(level);
  return `rgb(${grey},${grey},${Math.min(255, Math.round(1.05 * level))})`;
}
