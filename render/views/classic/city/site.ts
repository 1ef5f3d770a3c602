// Where a landmark is drawn: its place, its size, and strokes measured in metres.

import { rgba } from '../../../colors.ts';
import { disc, oval, poly, strokeLine } from '../../../shapes.ts';
import type { Context, Point, View } from '../../../view.ts';
import type { CityLandmark } from './plan.ts';

export class Site {
  readonly view: View;
  readonly g: Context;
  /** Pixels per metre. */
  readonly P: number;
  /** Factor on its sizes. */
  readonly sc: number;
  readonly side: number;
  readonly seed: number;
  readonly time: number;
  readonly neon: string;
  readonly neon2: string;
  private readonly place: CityLandmark;

  constructor(view: View, g: Context, place: CityLandmark) {
    this.view = view;
    this.g = g;
    this.place = place;
    this.P = view.ppm;
    this.sc = place.scale;
    this.side = place.side;
    this.seed = place.seed;
    this.time = view.time;
    this.neon = view.pal?.neon ?? '#FFF';
    this.neon2 = view.pal?.neon2 ?? '#FFF';
  }

  /** One of two colours, by the seed. */
  either(a: string, b: string): string {
    return this.seed < 0.5 ? a : b;
  }

  /** The pixel `h` metres up, moved by x and z metres of the world. */
  at(h: number, x = 0, z = 0): Point {
    return this.view.toScreen(this.place.x + x, h, this.place.z + z);
  }

  /** A stroke `metres` wide, at least `least` pixels. */
  line(a: Point, b: Point, color: string, metres: number, least: number): void {
    strokeLine(this.g, a, b, color, Math.max(least, metres * this.P));
  }

  glowLine(a: Point, b: Point, color: string, metres: number, least: number): void {
    strokeLine(this.view.gg, a, b, color, Math.max(least, metres * this.P));
  }

  pole(height: number, color: string, metres: number, least: number): Point {
    const top = this.at(height);
    this.line(this.at(0), top, color, metres, least);
    return top;
  }

  dot({ x, y }: Point, color: string, metres: number, least = 0): void {
    disc(this.g, x, y, Math.max(least, metres * this.P), color);
  }

  glowDot({ x, y }: Point, color: string, alpha: number, metres: number): void {
    disc(this.view.gg, x, y, metres * this.P, rgba(color, alpha));
  }

  /** A disc of light that fades out towards its rim. */
  halo({ x, y }: Point, color: string, alpha: number, metres: number): void {
    const r = metres * this.P;
    const light = this.view.gg.createRadialGradient(x, y, 0, x, y, r);
    light.addColorStop(0, rgba(color, alpha));
    light.addColorStop(1, rgba(color, 0));
    this.view.gg.fillStyle = light;
    this.view.gg.fillRect(x - r, y - r, 2 * r, 2 * r);
  }

  /** An ellipse, its radii in metres of screen. */
  oval({ x, y }: Point, rx: number, ry: number, color: string): void {
    oval(this.g, x, y, rx * this.P, ry * this.P, color);
  }

  shape(points: readonly Point[], color: string): void {
    this.g.fillStyle = color;
    poly(this.g, points);
  }

  /** A body that narrows from `low` to `high`, its half-widths in metres of screen. */
  trapezoid(from: Point, low: number, to: Point, high: number, color: string): void {
    const { P } = this;
    this.shape(
      [
        { x: from.x - low * P, y: from.y },
        { x: from.x + low * P, y: from.y },
        { x: to.x + high * P, y: to.y },
        { x: to.x - high * P, y: to.y },
      ],
      color,
    );
  }
}
