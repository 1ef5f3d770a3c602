// Things as they were painted a moment ago. Without a graphics card a copy by whole pixels costs a tenth of painting them
// anew, and from frame to frame a car in a fight hardly changes its size.

import { surface, whenLost } from '../../baked.ts';
import { withState, type Context, type Point } from '../../view.ts';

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
  /** Where it is painted, and null until it has looked the same in two frames: one that changes all the time isn't worth keeping. */
  surface: Context | null;
  /** From its own place to the picture's corner, its size on the screen, and pixels of the picture for each of that. */
  x: number;
  y: number;
  w: number;
  h: number;
  fine: number;
}

/** Pixels across of the largest picture. Only soft things are larger: they may be enlarged by whole pixels. */
const LARGEST = 720;
/** Pixels by which a new surface is larger than it must be: to make another costs more than to paint. */
const SPARE = 24;

let kept = new WeakMap<object, Kept>();
whenLost(() => (kept = new WeakMap()));

const alike = (a: Look, b: Look): boolean => a.of === b.of && a.marks.every((mark, i) => Math.abs(mark - b.marks[i]!) < 1);

/** Draws what `paint` paints of a thing that stands at `at`. */
export function drawKept(g: Context, thing: object, look: Look, at: Point, room: Room, paint: (g: Context) => void): void {
  let known = kept.get(thing);
  const same = known !== undefined && alike(known, look);
  if (!known || (!same && !known.surface)) {
    kept.set(thing, { ...look, surface: null, x: 0, y: 0, w: 0, h: 0, fine: 1 });
    paint(g);
    return;
  }
  if (!same || !known.surface) {
    known = { ...look, ...keep(known.surface, at, room, paint) };
    kept.set(thing, known);
  }
  const { surface: from, x, y, w, h, fine } = known;
  g.imageSmoothingEnabled = false;
  g.drawImage(from!.canvas, 0, 0, w * fine, h * fine, Math.round(at.x + x), Math.round(at.y + y), w, h);
  g.imageSmoothingEnabled = true;
}

function keep(old: Context | null, at: Point, { left, top, right, bottom }: Room, paint: (g: Context) => void): Omit<Kept, keyof Look> {
  const [x, y] = [Math.floor(left), Math.floor(top)];
  const [w, h] = [Math.ceil(right) - x, Math.ceil(bottom) - y];
  const fine = Math.min(1, LARGEST / Math.max(w, h));
  const [wide, high] = [Math.ceil(w * fine), Math.ceil(h * fine)];
  const fits = old && old.canvas.width >= wide && old.canvas.height >= high;
  const b = fits ? old : surface(wide + SPARE, high + SPARE).getContext('2d')!;
  b.clearRect(0, 0, b.canvas.width, b.canvas.height);
  withState(b, () => {
    b.scale(fine, fine);
    b.translate(-x, -y);
    paint(b);
  });
  return { surface: b, x: x - at.x, y: y - at.y, w, h, fine };
}
