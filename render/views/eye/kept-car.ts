// A car as it was painted a moment ago. Without a graphics card a copy by whole pixels costs a tenth of painting it anew,
// and from frame to frame a car in a fight hardly changes its size.

import type { Vehicle } from '../../../sim/vehicle.ts';
import { discard, imutavel, whenLost, type Picture } from '../../baked.ts';
import type { Context, Point } from '../../view.ts';

/** What a car looks like: its picture, and numbers that nobody sees change by less than 1. */
export interface Look {
  of: unknown;
  marks: readonly number[];
}

/** The pixels that it may touch. */
export interface Room {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface Kept extends Look {
  /** Null until the car has looked the same in two frames: one that changes all the time isn't worth keeping. */
  picture: Picture | null;
  /** From the car's own place to the picture's corner. */
  x: number;
  y: number;
}

let kept = new WeakMap<Vehicle, Kept>();
whenLost(() => (kept = new WeakMap()));

const alike = (a: Look, b: Look): boolean => a.of === b.of && a.marks.every((mark, i) => Math.abs(mark - b.marks[i]!) < 1);

/** Draws what `paint` paints of a car that stands at `at`. */
export function drawKept(g: Context, car: Vehicle, look: Look, at: Point, { left, top, right, bottom }: Room, paint: (g: Context) => void): void {
  let known = kept.get(car);
  const same = known !== undefined && alike(known, look);
  if (!known || (!same && !known.picture)) {
    kept.set(car, { ...look, picture: null, x: 0, y: 0 });
    paint(g);
    return;
  }
  if (!same || !known.picture) {
    discard(known.picture ?? undefined);
    const [x, y] = [Math.floor(left), Math.floor(top)];
    const picture = imutavel(Math.ceil(right) - x, Math.ceil(bottom) - y, (b) => {
      b.translate(-x, -y);
      paint(b);
    });
    known = { ...look, picture, x: x - at.x, y: y - at.y };
    kept.set(car, known);
  }
  g.drawImage(known.picture!, Math.round(at.x + known.x), Math.round(at.y + known.y));
}
