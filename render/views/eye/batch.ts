// Flat polygons of the world, clipped where they pass the camera; those of one colour are filled as one.

import type { Context } from '../../view.ts';
import { cam, PERTO } from './camera.ts';

/** A place in the world: x, height, z. */
export type Place = readonly [x: number, y: number, z: number];

/** Corners of the polygon under way: to the right, ahead and up, as the camera sees them. */
const side: number[] = [];
const ahead: number[] = [];
const up: number[] = [];
let corners = 0;
/** The same on the screen, without what lies behind. */
const xs: number[] = [];
const ys: number[] = [];
let seen = 0;

/** Adds a corner; `fill` ends the polygon. Nothing is allocated: a frame has thousands of them. */
export function corner(x: number, y: number, z: number): void {
  const dx = x - cam.x;
  const dz = z - cam.z;
  const d = dx * cam.fx + dz * cam.fz;
  const h = y - cam.y;
  side[corners] = dx * cam.rx + dz * cam.rz;
  ahead[corners] = d * cam.cp - h * cam.sp;
  up[corners] = d * cam.sp + h * cam.cp;
  corners += 1;
}

function emit(right: number, depth: number, height: number): void {
  xs[seen] = cam.cx + (cam.F * right) / depth;
  ys[seen] = cam.cy - (cam.F * height) / depth;
  seen += 1;
}

/** Projects the polygon, cut off at the near plane. False when nothing of it is in the frame. */
function project(): boolean {
  const n = corners;
  corners = 0;
  seen = 0;
  for (let i = 0; i < n; i++) {
    const j = i + 1 === n ? 0 : i + 1;
    const a = ahead[i]!;
    const b = ahead[j]!;
    if (a >= PERTO) emit(side[i]!, a, up[i]!);
    if (a >= PERTO !== b >= PERTO) {
      const t = (PERTO - a) / (b - a);
      emit(side[i]! + (side[j]! - side[i]!) * t, PERTO, up[i]! + (up[j]! - up[i]!) * t);
    }
  }
  return seen > 2 && onFrame();
}

/** Pixels around the frame that a shake may bring into it. */
const EDGE = 40;

function onFrame(): boolean {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (let i = 0; i < seen; i++) {
    left = Math.min(left, xs[i]!);
    right = Math.max(right, xs[i]!);
    top = Math.min(top, ys[i]!);
    bottom = Math.max(bottom, ys[i]!);
  }
  return right > -EDGE && left < cam.W + EDGE && bottom > -EDGE && top < cam.H + EDGE;
}

/** The screen polygon of a closed world polygon, null when it can't be seen. */
export function projeta(points: readonly Place[]): [x: number, y: number][] | null {
  for (const [x, y, z] of points) corner(x, y, z);
  return project() ? Array.from({ length: seen }, (_, i) => [xs[i]!, ys[i]!]) : null;
}

/** The open batch: a path for each colour, in the order of their first use. */
let batch: { g: Context; paths: Map<string, Path2D> } | null = null;

/** From here on polygons of one colour are gathered. They lose their order: only what lies in one plane may be. */
export function abreLote(g: Context): void {
  batch = { g, paths: new Map() };
}

export function fechaLote(): void {
  const closed = batch;
  batch = null;
  for (const [color, path] of closed?.paths ?? []) {
    closed!.g.fillStyle = color;
    closed!.g.fill(path);
  }
}

/** Fills the polygon of the last corners. */
export function fill(g: Context, color: string | CanvasGradient): void {
  if (!project()) return;
  if (batch?.g === g && typeof color === 'string') {
    let path = batch.paths.get(color);
    if (!path) batch.paths.set(color, (path = new Path2D()));
    addClockwise(path);
    return;
  }
  g.fillStyle = color;
  g.beginPath();
  for (let i = 0; i < seen; i++) g.lineTo(xs[i]!, ys[i]!);
  g.closePath();
  g.fill();
}

/** Polygons of one path must turn the same way, or they cut holes into each other. */
function addClockwise(path: Path2D): void {
  let sum = 0;
  for (let i = 0, j = seen - 1; i < seen; j = i++) sum += xs[j]! * ys[i]! - xs[i]! * ys[j]!;
  for (let i = 0; i < seen; i++) {
    const k = sum >= 0 ? i : seen - 1 - i;
    if (i === 0) path.moveTo(xs[k]!, ys[k]!);
    else path.lineTo(xs[k]!, ys[k]!);
  }
  path.closePath();
}

/** Polygons on the ground as one path; null when none of them can be seen. */
export function groundPath(polygons: readonly (readonly Foot[])[]): Path2D | null {
  let path: Path2D | null = null;
  for (const polygon of polygons) {
    for (const [x, z] of polygon) corner(x, 0, z);
    if (project()) addClockwise((path ??= new Path2D()));
  }
  return path;
}

export function pinta(g: Context, points: readonly Place[], color: string | CanvasGradient): void {
  for (const [x, y, z] of points) corner(x, y, z);
  fill(g, color);
}

/** A place on the ground. */
export type Foot = readonly [x: number, z: number];

/** An upright face between two heights, over the line from one ground point to another. */
export function quad(g: Context, a: Foot, b: Foot, y0: number, y1: number, color: string | CanvasGradient): void {
  corner(a[0], y0, a[1]);
  corner(b[0], y0, b[1]);
  corner(b[0], y1, b[1]);
  corner(a[0], y1, a[1]);
  fill(g, color);
}
