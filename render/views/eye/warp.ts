// Lays a picture onto an upright face of the world in perspective: cut into slices, each of which is only stretched and slanted.

import { isTouch } from '../../../ui/page.ts';
import { imutavel, shrunk, whenLost, type Picture } from '../../baked.ts';
import { drawsInSoftware } from '../../software.ts';
import type { Context } from '../../view.ts';
import { projeta, type Place } from './batch.ts';
import { cam, paraCamera, PERTO, tela, type CameraPoint } from './camera.ts';
import { layTexels } from './texels.ts';

export type Photo = HTMLImageElement | Picture;

/** Depth from which on a picture can be laid. */
const NEAREST = 3 * PERTO;
const MOST = 64;
/** Pixels that an edge may step from one slice to the next. */
const STEP = 6;

export const widthOf = (im: Photo): number => ('naturalWidth' in im ? im.naturalWidth : im.width);
export const heightOf = (im: Photo): number => ('naturalHeight' in im ? im.naturalHeight : im.height);

/**
 * The picture's left edge goes to A, its lower edge to the height `y0`; the top edge is moved by (`dzx`, `dzz`) on the
 * ground. Rows `sy0` to `sy1` of it are shown.
 */
export type Placed = readonly [
  ax: number, az: number, bx: number, bz: number, y0: number, y1: number, dzx?: number, dzz?: number, sy0?: number, sy1?: number,
];

export function emPerspectiva(g: Context, im: Photo, ...parts: readonly Placed[]): void {
  if (drawsInSoftware() && layParts(g, im, parts)) return;
  for (const part of parts) laySlices(g, im, ...part);
}

/** As large as the first of them needs it. */
function layParts(g: Context, im: Photo, parts: readonly Placed[]): boolean {
  const [ax, az, bx, bz, y0, y1, , , sy0 = 0, sy1 = heightOf(im)] = parts[0]!;
  const depth = Math.max(NEAREST, Math.min(paraCamera(ax, y0, az)[1], paraCamera(bx, y0, bz)[1]));
  const { picture } = shrunk(im, (cam.F * (y1 - y0)) / depth / (sy1 - sy0));
  const size = heightOf(picture) / heightOf(im);
  const laid = parts.map(([px, pz, qx, qz, low, high, dzx = 0, dzz = 0, top = 0, bottom = heightOf(im)]) => ({
    picture,
    foot: paraCamera(px, low, pz),
    side: paraCamera(qx, low, qz),
    head: paraCamera(px + dzx, high, pz + dzz),
    top: top * size,
    bottom: bottom * size,
    times: 1,
  }));
  return layTexels(g, laid, NEAREST);
}

function laySlices(g: Context, im: Photo, ...[ax, az, bx, bz, y0, y1, dzx = 0, dzz = 0, sy0 = 0, sy1 = heightOf(im)]: Placed): void {
  const [near, far] = [paraCamera(ax, y0, az), paraCamera(bx, y0, bz)];
  const slices = slicesFor(near, far, y1 - y0);
  if (slices === 0) return;
  const depth = Math.max(NEAREST, Math.min(near[1], far[1]));
  const { picture } = shrunk(im, (cam.F * (y1 - y0)) / depth / (sy1 - sy0));
  const size = heightOf(picture) / heightOf(im);
  const width = widthOf(picture);
  const wide = width / slices;
  const top = sy0 * size;
  const tall = (sy1 - sy0) * size;
  const edge = (k: number): { foot: CameraPoint; head: CameraPoint } => {
    const [x, z] = [ax + ((bx - ax) * k) / slices, az + ((bz - az) * k) / slices];
    return { foot: paraCamera(x, y0, z), head: paraCamera(x + dzx, y1, z + dzz) };
  };
  let left = edge(0);
  for (let k = 0; k < slices; k++) {
    const right = edge(k + 1);
    if (Math.min(left.foot[1], left.head[1], right.foot[1], right.head[1]) >= NEAREST) {
      const [lx, ly] = tela(left.foot);
      const [rx, ry] = tela(right.foot);
      const [tlx, tly] = tela(left.head);
      const [trx, tryy] = tela(right.head);
      // All four edges share the error, so that neighbours meet.
      const [ux, uy] = [(lx - tlx + rx - trx) / 2, (ly - tly + ry - tryy) / 2];
      const [vx, vy] = [(rx - lx + trx - tlx) / 2, (ry - ly + tryy - tly) / 2];
      const more = slices > 1 ? Math.min(wide / 2, (0.9 * wide) / (Math.hypot(vx, vy) || 1)) : 0;
      const [mx, my] = [(lx + rx + tlx + trx) / 4, (ly + ry + tly + tryy) / 4];
      lend(g, vx / wide, vy / wide, ux / tall, uy / tall, mx - (ux + vx) / 2, my - (uy + vy) / 2);
      const shown = Math.min(wide + more, width - k * wide);
      // Over what lies below, too: between two strips of a curved board one would see a line.
      const deep = tall + Math.min(heightOf(picture) - top - tall, (0.9 * tall) / (Math.hypot(ux, uy) || 1));
      g.drawImage(picture, k * wide, top, shown, deep, 0, 0, shown, deep);
    }
    left = right;
  }
  giveBack(g);
}

/** One for a face seen straight on, more the longer and the more slanting it is. */
function slicesFor(a: CameraPoint, b: CameraPoint, tall: number): number {
  if (a[1] < NEAREST && b[1] < NEAREST) return 0;
  if (a[1] <= PERTO || b[1] <= PERTO) return 20;
  const w = Math.abs(tela(b)[0] - tela(a)[0]);
  if (w < 1) return 0;
  const slant = Math.abs(a[1] - b[1]) / (a[1] + b[1]);
  // Slanting edges step from slice to slice.
  const steps = (cam.F * tall * Math.abs(1 / a[1] - 1 / b[1]) * cam.fino) / STEP;
  return Math.min(MOST, Math.max(1, Math.ceil(Math.max(steps, Math.sqrt(2.4 * w * slant)))));
}

/** A transform within the world's own, which shakes. */
function lend(g: Context, a: number, b: number, c: number, d: number, e: number, f: number): void {
  const m = cam.M;
  if (cam.Mid || !m) {
    g.setTransform(a, b, c, d, e, f);
    return;
  }
  g.setTransform(m.a * a + m.c * b, m.b * a + m.d * b, m.a * c + m.c * d, m.b * c + m.d * d, m.a * e + m.c * f + m.e, m.b * e + m.d * f + m.f);
}

/** Puts the world's own transform back, also after a painter that left none. */
export function giveBack(g: Context): void {
  if (cam.Mid || !cam.M) g.resetTransform();
  else g.setTransform(cam.M);
}

/** A photo repeated from A to B, cut to the outline of a polygon in the world. */
export function texFace(g: Context, im: Photo, outline: readonly Place[], ax: number, az: number, bx: number, bz: number, y0: number, y1: number): void {
  const shape = projeta(outline);
  if (!shape) return;
  if (drawsInSoftware()) {
    modules(g, im, ax, az, bx, bz, y0, y1, shape);
    return;
  }
  g.save();
  g.beginPath();
  for (const p of shape) g.lineTo(...p);
  g.clip();
  modules(g, im, ax, az, bx, bz, y0, y1);
  g.restore();
}

/** A photo repeated along a face, always the right way round for the viewer. Without a graphics card it can be cut to a shape on the screen. */
export function modules(
  g: Context, im: Photo, ax: number, az: number, bx: number, bz: number, y0: number, y1: number, outline?: readonly (readonly [x: number, y: number])[],
): void {
  const a = paraCamera(ax, y0, az);
  const b = paraCamera(bx, y0, bz);
  const turned = a[1] > PERTO && b[1] > PERTO && tela(b)[0] < tela(a)[0];
  const [fx, fz, tx, tz] = turned ? [bx, bz, ax, az] : [ax, az, bx, bz];
  const count = Math.max(1, Math.round((Math.hypot(tx - fx, tz - fz) * heightOf(im)) / ((y1 - y0) * widthOf(im))));
  const depth = Math.max(NEAREST, Math.min(a[1], b[1]));
  const { picture } = shrunk(im, (cam.F * (y1 - y0)) / depth / heightOf(im));
  // Without a graphics card plain pixels cost a third.
  g.imageSmoothingEnabled = !drawsInSoftware();
  if (drawsInSoftware()) {
    const [foot, side, head] = [paraCamera(fx, y0, fz), paraCamera(tx, y0, tz), paraCamera(fx, y1, fz)];
    const laid = layTexels(g, [{ picture, foot, side, head, top: 0, bottom: heightOf(picture), times: count, outline }], NEAREST);
    g.imageSmoothingEnabled = true;
    if (laid || outline) return;
  }
  const most = Math.max(1, Math.floor((isTouch() ? WIDEST.phone : WIDEST.desktop) / widthOf(picture)));
  // A row of them costs hardly more than one.
  for (let k = 0; k < count; k += most) {
    const n = Math.min(most, count - k);
    const at = (j: number): [number, number] => [fx + ((tx - fx) * j) / count, fz + ((tz - fz) * j) / count];
    laySlices(g, n > 1 ? row(picture, n) : picture, ...at(k), ...at(k + n), y0, y1);
  }
  g.imageSmoothingEnabled = true;
}

/** Pixels: the widest row of photos side by side. Phones have no memory for rows of large ones. */
const WIDEST = { desktop: 2048, phone: 1024 };
let rows = new WeakMap<object, Picture[]>();
whenLost(() => (rows = new WeakMap()));

function row(im: Photo, n: number): Picture {
  const known = rows.get(im) ?? [];
  rows.set(im, known);
  const [w, h] = [widthOf(im), heightOf(im)];
  return (known[n] ??= imutavel(n * w, h, (b) => {
    for (let i = 0; i < n; i++) b.drawImage(im, i * w, 0);
  }));
}
