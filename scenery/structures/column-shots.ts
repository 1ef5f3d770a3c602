// Columns of the stands as ready pictures. A column is some thirty shapes and rows of people; its picture is one copy.

import { discard, imutavel, reused, whenLost, type Picture } from '../../render/baked.ts';
import { ISO_H, ISO_Y } from '../../render/projection.ts';
import { drawsInSoftware } from '../../render/software.ts';
import { withView, type Context, type Point } from '../../render/view.ts';
import type { Surface } from '../plane.ts';
import type { Air } from '../weather/weather.ts';
import type { StandPiece } from './stand-shape.ts';

interface Shot {
  picture: Picture;
  /** Scale at which it was painted. */
  ppm: number;
  /** Where the column's first corner lies in it. */
  x: number;
  y: number;
  /** Scenery time at which it was last shown. */
  seen: number;
}

/** A moment of the crowd: its name, and the time that its painters are told. */
export interface Moment {
  key: string;
  t: number;
}

/** Pixels kept, pictures painted in one frame, the ratio between two scales, and pixels around a column for raised arms and flags. */
const KEPT = 14e6;
const A_FRAME = 2;
const STEP = 1.16;
const MARGIN = 24;

const shots = new Map<StandPiece, Map<string, Shot>>();
let pixels = 0;
let frame = { t: -1, left: A_FRAME };
let sheet: Context | null = null;

type Paint = (g: Context) => void;

/** Shows a column in a moment; while that has no picture, in another one. False when there is none at all. */
export function showColumn(scene: Surface & Pick<Air, 't'>, g: Context, piece: StandPiece, moment: Moment, paint: Paint): boolean {
  const { R, t } = scene;
  const moments = momentsOf(piece);
  if (moments.get(moment.key)?.ppm !== scaleFor(R.ppm)) take(scene, piece, moment, paint, 0);
  const shot = moments.get(moment.key) ?? moments.values().next().value;
  if (!shot) return false;
  shot.seen = t;
  const corner = R.toScreen(piece.p[0]!.x, 0, piece.p[0]!.z);
  const k = R.ppm / shot.ppm;
  const { picture } = shot;
  const quality = g.imageSmoothingQuality;
  // The scales lie so close that a better one only costs.
  g.imageSmoothingQuality = 'low';
  g.drawImage(picture, corner.x - shot.x * k, corner.y - shot.y * k, picture.width * k, picture.height * k);
  g.imageSmoothingQuality = quality;
  return true;
}

/** Paints a first picture of a column that is about to come into view. */
export function awaitColumn(scene: Surface & Pick<Air, 't'>, piece: StandPiece, moment: Moment, paint: Paint): void {
  if (momentsOf(piece).size === 0) take(scene, piece, moment, paint, 1);
}

function momentsOf(piece: StandPiece): Map<string, Shot> {
  let moments = shots.get(piece);
  if (!moments) shots.set(piece, (moments = new Map()));
  return moments;
}

/** Paints a moment, if this frame has more than `spare` pictures left. */
function take(scene: Surface & Pick<Air, 't'>, piece: StandPiece, { key, t }: Moment, paint: Paint, spare: number): void {
  if (frame.t !== scene.t) frame = { t: scene.t, left: A_FRAME };
  if (frame.left <= spare) return;
  frame.left -= 1;
  const moments = momentsOf(piece);
  drop(moments, key);
  const shot = paintShot(scene, piece, scaleFor(scene.R.ppm), t, paint);
  moments.set(key, shot);
  pixels += shot.picture.width * shot.picture.height;
  if (pixels > KEPT) forgetOldest();
}

/** The scales at which columns are painted, each a whole number of pixels wide. */
function scaleFor(ppm: number): number {
  return Math.round(3 * STEP ** Math.ceil(Math.log(ppm) / Math.log(STEP) - 0.01)) / 3;
}

function paintShot(scene: Surface & Pick<Air, 't'>, piece: StandPiece, ppm: number, t: number, paint: Paint): Shot {
  const { relevo, R } = scene;
  const { o, p, a0, a1 } = piece;
  const depths = p.map(({ x, z }) => (x + z) * ISO_Y);
  const grounds = p.map(({ x, z }) => (relevo ? relevo(x, z) : 0));
  const top = Math.min(...depths) - (o.base + o.h) * ISO_H;
  const bottom = Math.max(...depths.map((depth, i) => depth - Math.min(grounds[i]!, o.base) * ISO_H));
  const W = Math.ceil((a1 - a0) * ppm) + 2 * MARGIN;
  const H = Math.ceil((bottom - top) * ppm) + 2 * MARGIN;
  const toScreen = (x: number, y: number, z: number): Point => ({
    x: (z - x - a0) * ppm + MARGIN,
    y: ((x + z) * ISO_Y - (y + (relevo ? relevo(x, z) : 0)) * ISO_H - top) * ppm + MARGIN,
  });
  const from = (sheet = reused(sheet, W, H, { willReadFrequently: drawsInSoftware() }));
  withView(R, { W, H, ppm, toScreen }, () => withView(scene, { t }, () => paint(from)));
  const picture = imutavel(W, H, (to) => {
    // One pixel more on both sides closes the joints between scaled neighbours.
    for (const side of [-1, 1, 0]) to.drawImage(from.canvas, 0, 0, W, H, side, 0, W, H);
  });
  return { picture, ppm, ...toScreen(p[0]!.x, 0, p[0]!.z), seen: scene.t };
}

function drop(moments: Map<string, Shot>, key: string): void {
  const picture = moments.get(key)?.picture;
  if (!picture) return;
  pixels -= picture.width * picture.height;
  discard(picture);
  moments.delete(key);
}

function forgetOldest(): void {
  const all = [...shots.values()].flatMap((moments) => [...moments].map(([key, { seen }]) => ({ moments, key, seen })));
  all.sort((a, b) => a.seen - b.seen);
  for (const { moments, key } of all.slice(0, all.length / 3)) drop(moments, key);
}

/** Gives back the pictures of the race before. */
export function forgetColumns(): void {
  for (const moments of shots.values()) for (const key of moments.keys()) drop(moments, key);
  shots.clear();
}

whenLost(forgetColumns);
