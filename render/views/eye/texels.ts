// Lays pictures onto flat faces of the world pixel by pixel. Without a graphics card that costs less than slices that are
// stretched and slanted, and nothing steps.

import { surface, whenLost } from '../../baked.ts';
import { pixelsOf } from '../../pixels.ts';
import type { Context } from '../../view.ts';
import { cam, type CameraPoint } from './camera.ts';

interface Texels {
  data: Int32Array;
  w: number;
  h: number;
}

/** Pixels for which the exact place in the picture is worked out; between them it moves on evenly. */
const SPAN = 16;
/** Places in a picture are whole numbers of this part of a pixel. */
const ONE = 65536;
/** Pixels by which surfaces grow: a few sizes serve all faces. */
const STEP = 64;

let known = new WeakMap<object, Texels | null>();
whenLost(() => (known = new WeakMap()));

/** Null where a picture may not be read. */
function texelsOf(picture: Source): Texels | null {
  let texels = known.get(picture);
  if (texels === undefined) {
    const { width: w, height: h } = picture;
    const b = surface(w, h).getContext('2d', { willReadFrequently: true })!;
    b.drawImage(picture, 0, 0);
    const pixels = pixelsOf(b, w, h);
    texels = null;
    if (pixels) {
      // One more: the last pixel has a neighbour, too.
      const data = new Int32Array(w * h + 1);
      data.set(new Int32Array(pixels.data.buffer));
      bleed(data, w);
      texels = { data, w, h };
    }
    known.set(picture, texels);
  }
  return texels;
}

/** Gives clear pixels the colour of a neighbour: between two pixels edges would turn dark. */
function bleed(data: Int32Array, w: number): void {
  const beside = [-1, 1, -w, w];
  for (let i = 0; i < data.length; i++) {
    if (data[i]! >>> 24) continue;
    for (let k = 0; k < 4; k++) {
      const color = data[i + beside[k]!]!;
      if (!(color >>> 24)) continue;
      data[i] = color & 0xff_ffff;
      break;
    }
  }
}

interface Sheet {
  g: Context;
  w: number;
  h: number;
  taken: boolean;
}

/** Surfaces of this frame and of earlier ones: one that has been copied is left alone until the next frame. */
let sheets: Sheet[] = [];
let buffer = new ArrayBuffer(0);
/** Frames after which surfaces that the last one didn't need are given up. */
const KEPT = 600;
let frames = 0;

/** To be called before each frame. */
export function freeSheets(): void {
  if (++frames % KEPT === 0) sheets = sheets.filter(({ taken }) => taken);
  for (const sheet of sheets) sheet.taken = false;
}

function sheetFor(w: number, h: number): Sheet {
  let best: Sheet | null = null;
  for (const sheet of sheets) {
    if (!sheet.taken && sheet.w >= w && sheet.h >= h && (!best || sheet.w * sheet.h < best.w * best.h)) best = sheet;
  }
  if (!best) {
    const [wide, tall] = [w, h].map((size) => Math.ceil(size / STEP) * STEP) as [number, number];
    best = { g: surface(wide, tall).getContext('2d', { willReadFrequently: true })!, w: wide, h: tall, taken: false };
    sheets.push(best);
  }
  best.taken = true;
  return best;
}

type Vector = CameraPoint;

const cross = (a: Vector, b: Vector): Vector => [a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]];
const minus = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];

type Source = CanvasImageSource & { width: number; height: number };

/** Where a part of a picture goes: three corners as the camera sees them, its first and last row, and how often it stands there side by side. */
export interface Laid {
  picture: Source;
  foot: Vector;
  side: Vector;
  head: Vector;
  top: number;
  bottom: number;
  times: number;
  /** On the screen: only what lies within is filled. */
  outline?: Outline | undefined;
}

type Outline = readonly (readonly [x: number, y: number])[];

/** Fills faces with parts of pictures, the nearest first, where they are deeper than `nearest`. False where that can't be done. */
export function layTexels(g: Context, parts: readonly Laid[], nearest: number): boolean {
  const texels = parts.map(({ picture }) => texelsOf(picture));
  if (texels.includes(null)) return false;
  const outlines = parts.map((part) => part.outline ?? outlineOf(part, nearest));
  const corners = outlines.flat();
  const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
  const [x0, y0] = [Math.max(0, Math.floor(Math.min(...xs))), Math.max(0, Math.floor(Math.min(...ys)))];
  const w = Math.min(cam.W, Math.ceil(Math.max(...xs))) - x0;
  const h = Math.min(cam.H, Math.ceil(Math.max(...ys))) - y0;
  if (!(w > 0 && h > 0)) return true;

  if (buffer.byteLength < 4 * w * h) buffer = new ArrayBuffer(4 * w * h);
  const out = new Int32Array(buffer, 0, w * h);
  out.fill(0);
  for (const [i, part] of parts.entries()) paint(out, w, h, x0, y0, outlines[i]!, part, texels[i]!, g.imageSmoothingEnabled);

  const sheet = sheetFor(w, h);
  sheet.g.putImageData(new ImageData(new Uint8ClampedArray(buffer, 0, 4 * w * h), w, h), 0, 0);
  g.drawImage(sheet.g.canvas, 0, 0, w, h, x0, y0, w, h);
  return true;
}

/** The face on the screen, without what is nearer than `nearest`. */
function outlineOf({ foot, side, head }: Laid, nearest: number): [x: number, y: number][] {
  const corners = [foot, side, side.map((v, i) => v + head[i]! - foot[i]!) as Vector, head];
  return corners.flatMap((a, i): [number, number][] => {
    const b = corners[(i + 1) % 4]!;
    const seen: Vector[] = a[1] >= nearest ? [a] : [];
    if (a[1] >= nearest !== b[1] >= nearest) {
      const t = (nearest - a[1]) / (b[1] - a[1]);
      seen.push(a.map((v, k) => v + (b[k]! - v) * t) as Vector);
    }
    return seen.map(([x, depth, y]) => [cam.cx + (cam.F * x) / depth, cam.cy - (cam.F * y) / depth]);
  });
}

function paint(
  out: Int32Array, w: number, h: number, x0: number, y0: number, outline: Outline,
  { foot, side, head, top, bottom, times }: Laid, { data, w: width, h: height }: Texels, smooth: boolean,
): void {
  // What a ray is multiplied with: the second and third by the first are the shares of the face's two sides at which it meets it.
  const size = cross(minus(side, foot), minus(head, foot));
  const along = cross(minus(head, foot), foot);
  const up = cross(foot, minus(side, foot));
  const { F, cx, cy } = cam;
  const [size1, along1, up1] = [size[0] / F, along[0] / F, up[0] / F];
  const wide = width * ONE;
  // Neighbours to the right and below are needed, too.
  const rim = smooth ? 1.01 : 0.01;
  const middle = smooth ? ONE / 2 : 0;
  const farthest = times * wide - rim * ONE;
  const lowest = (height - rim) * ONE;
  for (let row = 0; row < h; row++) {
    const y = y0 + row + 0.5;
    let [left, right] = [Infinity, -Infinity];
    for (let i = 0, j = outline.length - 1; i < outline.length; j = i++) {
      const [ax, ay] = outline[j]!;
      const [bx, by] = outline[i]!;
      if (ay > y === by > y) continue;
      const x = ax + ((bx - ax) * (y - ay)) / (by - ay);
      if (x < left) left = x;
      if (x > right) right = x;
    }
    const from = Math.max(0, Math.ceil(left - x0 - 0.5));
    const to = Math.min(w, Math.ceil(right - x0 - 0.5));
    if (from >= to) continue;

    // All three change evenly along a row.
    const rise = (cy - y) / F;
    const start = (x0 + 0.5 - cx) / F;
    const size0 = size[0] * start + size[1] + size[2] * rise;
    const along0 = along[0] * start + along[1] + along[2] * rise;
    const up0 = up[0] * start + up[1] + up[2] * rise;
    let x = from;
    let u0 = 0;
    let v0 = 0;
    for (let end = from; ; end = Math.min(to, end + SPAN)) {
      const depth = size0 + size1 * end;
      const u = Math.max(0, Math.min(farthest, ((along0 + along1 * end) / depth) * times * wide - middle));
      const v = Math.max(0, Math.min(lowest, (bottom - ((up0 + up1 * end) / depth) * (bottom - top)) * ONE - middle));
      const stepU = ((u - u0) / (end - x)) | 0;
      const stepV = ((v - v0) / (end - x)) | 0;
      let across = (u0 % wide) | 0;
      let down = v0 | 0;
      const stop = row * w + end;
      if (!smooth && (across + stepU * (end - x)) >>> 0 < wide) {
        for (let i = row * w + x; i < stop; i++) {
          out[i] = data[(down >> 16) * width + (across >> 16)]!;
          across += stepU;
          down += stepV;
        }
      } else for (let i = row * w + x; i < stop; i++) {
        const before = out[i]!;
        if (before >>> 24 !== 255) {
          const at = (down >> 16) * width + (across >> 16);
          const color = smooth ? between(data, at, width, (across >> 12) & 15, (down >> 12) & 15) : data[at]!;
          out[i] = before >>> 24 ? over(before, color) : color;
        }
        across += stepU;
        if (across >= wide) across -= wide;
        else if (across < 0) across += wide;
        down += stepV;
      }
      if (end === to) break;
      x = end;
      u0 = u;
      v0 = v;
    }
  }
}

/** Two of a pixel's four channels, so that both are counted at once. */
const PAIR = 0xff00ff;

/** The mixture of four neighbours, by sixteenths of a pixel. */
function between(data: Int32Array, at: number, width: number, right: number, down: number): number {
  const [a, b, c, d] = [data[at]!, data[at + 1]!, data[at + width]!, data[at + width + 1]!];
  const [ka, kb, kc, kd] = [(16 - right) * (16 - down), right * (16 - down), (16 - right) * down, right * down];
  const { imul } = Math;
  const even = imul(a & PAIR, ka) + imul(b & PAIR, kb) + imul(c & PAIR, kc) + imul(d & PAIR, kd);
  const odd = imul((a >>> 8) & PAIR, ka) + imul((b >>> 8) & PAIR, kb) + imul((c >>> 8) & PAIR, kc) + imul((d >>> 8) & PAIR, kd);
  return ((even >>> 8) & PAIR) | (odd & ~PAIR);
}

/** A colour that is seen through, over another. */
function over(color: number, under: number): number {
  const [a, b] = [color >>> 24, under >>> 24];
  // Edges are thin: what is clear there takes the sum of both.
  const [ka, kb] = [a, 255 - a];
  const even = Math.imul(color & PAIR, ka) + Math.imul(under & PAIR, kb);
  const green = Math.imul((color >>> 8) & 255, ka) + Math.imul((under >>> 8) & 255, kb);
  return ((even >>> 8) & PAIR) | (green & 0xff00) | (Math.min(255, a + b) << 24);
}
