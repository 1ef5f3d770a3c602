// What the painted icons share: metals, glows and outlines.

import type { Context } from '../view.ts';

export type XY = readonly [x: number, y: number];

export const INK = '#07060B';
export const GOLD = ['#FFF4C2', '#FFD45A', '#C98A12', '#7A4A05', '#E8B13A'];
export const STEEL = ['#0C0D12', '#3A3F4E', '#9AA3B8', '#4A5062', '#14161D'];

/** Evenly spaced colours from one point to another. */
export function along(g: Context, from: XY, to: XY, colors: readonly string[]): CanvasGradient {
  const fill = g.createLinearGradient(...from, ...to);
  colors.forEach((color, i) => fill.addColorStop(i / (colors.length - 1), color));
  return fill;
}

/** What follows glows; blur is not scaled with the drawing, so it is told the icon's size in pixels. */
export function glow(g: Context, color: string, blur: number, size: number): void {
  g.shadowColor = color;
  g.shadowBlur = blur * size;
}

export function noGlow(g: Context): void {
  g.shadowBlur = 0;
  g.shadowColor = 'transparent';
}

export function outline(g: Context, points: readonly XY[], closed = true): void {
  g.beginPath();
  for (const [x, y] of points) g.lineTo(x, y);
  if (closed) g.closePath();
}

export function ellipse(g: Context, x: number, y: number, rx: number, ry: number): void {
  g.beginPath();
  g.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
}

export function fillStroke(g: Context, fill: string | CanvasGradient, stroke: string, width: number): void {
  g.fillStyle = fill;
  g.fill();
  g.strokeStyle = stroke;
  g.lineWidth = width;
  g.stroke();
}

/** The house's crown, by its middle and its size. */
export function crown(g: Context, x: number, y: number, w: number, h: number): void {
  outline(g, [
    [x - w / 2, y + h / 2], [x - w / 2, y - h / 3], [x - w / 4, y + h / 8], [x, y - h / 2],
    [x + w / 4, y + h / 8], [x + w / 2, y - h / 3], [x + w / 2, y + h / 2],
  ]);
}
