// Things as they were painted a moment ago. Without a graphics card a copy by whole pixels costs a tenth of painting them
// anew, and from frame to frame a car in a fight hardly changes its size.

import { surface, whenLost } from '../../../baked.ts';
import { withState, type Context, type Point } from '../../../view.ts';

/** What a thing looks like: its picture, and numbers that nobody sees change by less than 1. */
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
  /** Where it is painted, and whether it is: one that changes in every frame isn't worth keeping. */
  surface: Context | null;
  painted: boolean;
  /** Whether it looked the same in the last frame. */
  calm: boolean;
  /** From its own place to the picture's corner, and its size. */
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Pixels by which a new surface is larger than it must be: to make another costs more than to paint. */
const SPARE = 24;

let kept = new WeakMap<object, Kept>();
whenLost(() => (kept = new WeakMap()));

const alike = (a: Look, b: Look): boolean => a.of === b.of && a.marks.every((mark, i) => Math.abs(mark - b.marks[i]!) < 1);

/** Draws what `paint` paints of a thing that stands at `at`. */
export function drawKept(g: Context, thing: object, look: Look, at: Point, room: Room, paint: (g: Context) => void): void {
  let known = kept.get(thing);
  const same = known !== undefined && alike(known, look);
  if (!known || (!same && !known.calm)) {
    kept.set(thing, { ...look, surface: known?.surface ?? null, painted: false, calm: false, x: 0, y: 0, w: 0, h: 0 });
    paint(g);
    return;
  }
  if (!same || !known.painted) {
    known = { ...look, ...keep(known.surface, at, room, paint), painted: true, calm: same };
    kept.set(thing, known);
  } else known.calm = true;
  const { surface: from, x, y, w, h } = known;
  g.drawImage(from!.canvas, 0, 0, w, h, Math.round(at.x + x), Math.round(at.y + y), w, h);
}

function keep(old: Context | null, at: Point, { left, top, right, bottom }: Room, paint: (g: Context) => void): Omit<Kept, keyof Look | 'painted' | 'calm'> {
  const [x, y] = [Math.floor(left), Math.floor(top)];
  const [w, h] = [Math.ceil(right) - x, Math.ceil(bottom) - y];
  const fits = old && old.canvas.width >= w && old.canvas.height >= h;
  const b = fits ? old : surface(w + SPARE, h + SPARE).getContext('2d')!;
  b.clearRect(0, 0, b.canvas.width, b.canvas.height);
  withState(b, () => {
    b.translate(-x, -y);
    paint(b);
  });
  return { surface: b, x: x - at.x, y: y - at.y, w, h };
}
