// The ground as the last frame showed it. Most frames only move it on and add what came into view.

import { surface } from '../../../baked.ts';
import { groundOrigin } from '../../../projection.ts';
import type { Context, View } from '../../../view.ts';

/** Where the plane's origin lies on the screen, and pixels per metre. */
export interface Origin {
  x: number;
  y: number;
  ppm: number;
}

/** The frame's place and scale, as the camera left them. */
export interface Framing extends Pick<View, 'W' | 'H' | 'cam' | 'camH'> {
  ppm: number;
  _jx: number;
  _jy: number;
}

/** Pixels of way in a frame from which nobody sees the ground keep to whole pixels. */
const FAST = 4;
/** Pixels by which the frame's edge may lie off the camera's zoom: at most, and as a share of the way. */
const OFF = { most: 3, share: 0.15 };

export function originOf(frame: Readonly<Framing>): Origin {
  const { x, y } = groundOrigin(frame);
  return { x: x + frame._jx, y: y + frame._jy, ppm: frame.ppm };
}

export class ShownGround {
  private at: Origin | null = null;
  private now = surface(1, 1).getContext('2d', { alpha: false })!;
  private before = surface(1, 1).getContext('2d', { alpha: false })!;

  /** The next frame takes nothing over from the last one. */
  forget(): void {
    this.at = null;
  }

  /** Holds the scale of a frame in fast motion and rounds its way, so that the ground can be moved on. */
  settle(frame: Framing): void {
    const { at } = this;
    if (!at) return;
    const { ppm } = frame;
    frame.ppm = at.ppm;
    const { x, y } = originOf(frame);
    const [dx, dy] = [x - at.x, y - at.y];
    const way = Math.hypot(dx, dy);
    const off = Math.abs(ppm / at.ppm - 1) * (frame.W / 2);
    if (way < FAST || off > Math.min(OFF.most, OFF.share * way)) {
      frame.ppm = ppm;
      return;
    }
    frame._jx += Math.round(dx) - dx;
    frame._jy += Math.round(dy) - dy;
  }

  /** Draws the ground of a frame; `paint` fills a part of it that the last one did not show. */
  draw(g: Context, at: Origin, paint: (to: Context, x: number, y: number, w: number, h: number) => void): void {
    const { width, height } = g.canvas;
    [this.now, this.before] = [this.before, this.now];
    const { now, before } = this;
    if (now.canvas.width !== width || now.canvas.height !== height) Object.assign(now.canvas, { width, height });
    const last = this.at;
    this.at = null;
    const same = last?.ppm === at.ppm && before.canvas.width === width && before.canvas.height === height;
    const dx = same ? at.x - last.x : NaN;
    const dy = same ? at.y - last.y : NaN;
    if (isWhole(dx) && isWhole(dy) && Math.abs(dx) < width && Math.abs(dy) < height) {
      const [right, down] = [Math.round(dx), Math.round(dy)];
      now.drawImage(before.canvas, right, down);
      if (right !== 0) paint(now, right > 0 ? 0 : width + right, 0, Math.abs(right), height);
      if (down !== 0) paint(now, 0, down > 0 ? 0 : height + down, width, Math.abs(down));
    } else {
      paint(now, 0, 0, width, height);
    }
    g.drawImage(now.canvas, 0, 0);
    this.at = at;
  }
}

const isWhole = (pixels: number): boolean => Math.abs(pixels - Math.round(pixels)) < 1e-6;
