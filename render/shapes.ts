// Shapes that many painters need.

import { rgba } from './colors.ts';
import type { Context, GroundPoint, Point, View } from './view.ts';

/** Traces the closed polygon through screen points; the caller fills, strokes or clips it. */
export function trace(g: Context, points: readonly Readonly<Point>[]): void {
  g.beginPath();
  for (const p of points) g.lineTo(p.x, p.y);
  g.closePath();
}

export function poly(g: Context, points: readonly Readonly<Point>[]): void {
  trace(g, points);
  g.fill();
}

export function lerpP(a: Readonly<Point>, b: Readonly<Point>, t: number): Point {
  return { x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t };
}

/** Fills the quadrilateral with a gradient that runs from `a` to `d`. */
export function gradQuad(g: Context, a: Point, b: Point, c: Point, d: Point, colorA: string, colorD: string): void {
  const fill = g.createLinearGradient(a.x, a.y, d.x, d.y);
  fill.addColorStop(0, colorA);
  fill.addColorStop(1, colorD);
  g.fillStyle = fill;
  poly(g, [a, b, c, d]);
}

export type Quad = readonly [GroundPoint, GroundPoint, GroundPoint, GroundPoint];

/** Fills four ground points, lifted to `y` metres. */
export function quadW(view: View, g: Context, q: Quad, y: number): void {
  quadsW(view, g, [q], y);
}

/** Fills neighbouring quadrilaterals as one shape, without seams between them. What lies outside the view costs only the look. */
export function quadsW(view: View, g: Context, quads: readonly Quad[], y: number): void {
  g.beginPath();
  for (const q of quads) {
    const a = view.toScreen(q[0].x, y, q[0].z);
    const b = view.toScreen(q[1].x, y, q[1].z);
    const c = view.toScreen(q[2].x, y, q[2].z);
    const d = view.toScreen(q[3].x, y, q[3].z);
    if (Math.max(a.x, b.x, c.x, d.x) < 0 || Math.min(a.x, b.x, c.x, d.x) > view.W) continue;
    if (Math.max(a.y, b.y, c.y, d.y) < 0 || Math.min(a.y, b.y, c.y, d.y) > view.H) continue;
    g.moveTo(a.x, a.y);
    g.lineTo(b.x, b.y);
    g.lineTo(c.x, c.y);
    g.lineTo(d.x, d.y);
    g.closePath();
  }
  g.fill();
}

/** A neon tube between two screen points, `w` pixels wide, with its glow. */
export function neonLine(view: View, g: Context, a: Readonly<Point>, b: Readonly<Point>, color: string, w: number): void {
  strokeLine(g, a, b, rgba(color, 0.9), Math.max(1.2, w));
  strokeLine(view.gg, a, b, rgba(color, 0.75), Math.max(2, 3 * w));
}

export function strokeLine(g: Context, a: Readonly<Point>, b: Readonly<Point>, style: string | CanvasGradient, width: number): void {
  g.strokeStyle = style;
  g.lineWidth = width;
  g.beginPath();
  g.moveTo(a.x, a.y);
  g.lineTo(b.x, b.y);
  g.stroke();
}

export function disc(g: Context, x: number, y: number, r: number, fill: string | CanvasGradient): void {
  g.fillStyle = fill;
  g.beginPath();
  g.arc(x, y, r, 0, 2 * Math.PI);
  g.fill();
}

/** An upright ellipse by its radii. */
export function oval(g: Context, x: number, y: number, rx: number, ry: number, fill: string | CanvasGradient): void {
  g.fillStyle = fill;
  g.beginPath();
  g.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
  g.fill();
}

/** Traces a rectangle with round corners; the caller fills or strokes it. */
export function roundRect(g: Context, x: number, y: number, w: number, h: number, r: number): void {
  g.beginPath();
  g.moveTo(x + r, y);
  g.lineTo(x + w - r, y);
  g.quadraticCurveTo(x + w, y, x + w, y + r);
  g.lineTo(x + w, y + h - r);
  g.quadraticCurveTo(x + w, y + h, x + w - r, y + h);
  g.lineTo(x + r, y + h);
  g.quadraticCurveTo(x, y + h, x, y + h - r);
  g.lineTo(x, y + r);
  g.quadraticCurveTo(x, y, x + r, y);
  g.closePath();
}
