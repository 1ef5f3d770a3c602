// Vehicles and gear beside the road. A box is folded from two photos: the side that one sees, and the front or the back.

import { clamp } from '../../../../maths/numbers.ts';
import { shrunk } from '../../../baked.ts';
import { lazyData } from '../../../data-file.ts';
import { lightOf, shine } from '../../../effects/light.ts';
import { assetUrl, lazyImage } from '../../../images.ts';
import type { RoadsideThing } from '../../../scenery.ts';
import { drawsInSoftware } from '../../../software.ts';
import { withState, type Context } from '../../../view.ts';
import { pinta, type Place } from '../batch.ts';
import { cam, paraCamera, prof, tela } from '../camera.ts';
import { emPerspectiva } from '../warp.ts';
import { mundo } from '../world.ts';

/** A post that reaches over the road, and has no shadow on the ground; the steps of all others' shadows, by the share of their size. */
const LAMP = 'poste';
const SHADE = [[0.92, 'rgba(0,0,0,0.16)'], [0.8, 'rgba(0,0,0,0.2)']] as const;
/** What is no box stands there in one of its five views, or the mirror image of one. */
const WHOLE = new Set(['satVan', 'guincho', 'carrinho', 'tenda', 'telao', 'grua', 'torreCam', 'torreLuz', LAMP, 'cones', 'pneus', 'extintor']);
/** The photos of a thing, its nose to the left: front, left side and back; between them two that a box hasn't got. */
const FRONT = 0;
const SIDE = 2;
const BACK = 4;
/** Pixels around the thing in its photo. */
const EDGE = 3;
/** Metres from the camera within which nothing is drawn, and up to which it is seen through more and more. */
const NEAREST = 2;
const CLEAR = { from: 4, over: 12, least: 0.15 };
/** Share of a face's length that it must turn to the camera. */
const SLIM = 0.06;

const photos = lazyData<Record<string, readonly ({ w: number; h: number } | null)[] | undefined>>('visao/props.json');

type Axis = readonly [x: number, z: number];

/** Where a thing's nose points: along the road, half of them each way. Street lamps reach over it. */
const axes = new WeakMap<RoadsideThing, Axis>();

function axisOf(thing: RoadsideThing): Axis {
  let axis = axes.get(thing);
  if (!axis) {
    const { u, tan } = mundo.track.project(thing.x, thing.z);
    const way = thing.flip === u < 0 ? 1 : -1;
    axis = thing.t === LAMP ? [-tan.z * Math.sign(u), tan.x * Math.sign(u)] : [tan.x * way, tan.z * way];
    axes.set(thing, axis);
  }
  return axis;
}

/** False where there are no photos, or not yet. */
export function propVisao(g: Context, thing: RoadsideThing): boolean {
  const { t, P, x, z } = thing;
  const views = photos()?.[t];
  const side = views && photo(t, SIDE);
  if (!side) return false;
  const away = prof(x, z);
  if (away < NEAREST) return true;

  const scale = globalThis.ZNK_AMB_VIS?.props ?? 1;
  const [front, flank] = [views[FRONT]!, views[SIDE]!];
  const pixels = P.W === undefined ? Math.max(front.h, flank.h) : Math.max(front.w, flank.w);
  const metre = ((P.W ?? P.H ?? 0) * scale) / (pixels - 2 * EDGE);
  const long = flank.w * metre;
  const high = flank.h * metre;
  const wide = Math.max(0.6, (front.w - 2 * EDGE) * metre);
  const [ax, az] = axisOf(thing);
  /** A ground point so far ahead of the thing's middle, and to its right. */
  const at = (ahead: number, right: number): [number, number] => [x + ax * ahead + az * right, z + az * ahead - ax * right];

  const [dx, dz] = [cam.x - x, cam.z - z];
  const far = Math.hypot(dx, dz);
  const facing = (dx * ax + dz * az) / far;
  const beside = (dx * az - dz * ax) / far;
  const [end, right] = [Math.sign(facing) || 1, Math.sign(beside) || 1];
  const alpha = g.globalAlpha;
  g.globalAlpha = alpha * Math.min(1, Math.max(CLEAR.least, (away - CLEAR.from) / CLEAR.over));

  for (const [share, color] of t === LAMP ? [] : SHADE) {
    const [l, w] = [0.55 * long * share, 0.6 * wide * share];
    pinta(g, [at(l, w), at(l, -w), at(-l, -w), at(-l, w)].map(([px, pz]): Place => [px, 0, pz]), color);
  }
  if (WHOLE.has(t)) {
    const view = Math.round((4 * Math.acos(clamp(facing, -1, 1))) / Math.PI);
    stand(g, photo(t, view) ?? side, x, z, metre, right > 0);
    g.globalAlpha = alpha;
    return true;
  }
  const face = (im: HTMLImageElement | null, from: [number, number], to: [number, number]): void => {
    if (im) emPerspectiva(g, im, [...from, ...to, -EDGE * metre, high - EDGE * metre]);
  };
  const flat = long / 2 - EDGE * metre;
  const paintSide = (): void => face(side, at(long / 2, (right * wide) / 2), at(-long / 2, (right * wide) / 2));
  const paintEnd = (): void => {
    const half = (end * front.w * metre) / 2;
    face(photo(t, end > 0 ? FRONT : BACK), at(end * flat, half), at(end * flat, -half));
  };
  const faces = [...(Math.abs(beside) > SLIM ? [paintSide] : []), ...(Math.abs(facing) > SLIM ? [paintEnd] : [])];
  // The farther one first.
  if (prof(...at(0, (right * wide) / 2)) < prof(...at(end * flat, 0))) faces.reverse();
  for (const paint of faces) paint();
  if (t === 'ambulancia') beacon(g, [...at(0.2 * long, 0)], 0.95 * high, Math.sin(9 * cam.tempo + thing.fase) > 0);
  g.globalAlpha = alpha;
  return true;
}

/** A picture upright on the ground, or its mirror image. */
function stand(g: Context, im: HTMLImageElement, x: number, z: number, metre: number, mirrored: boolean): void {
  const p = paraCamera(x, 0, z);
  const [px, py] = tela(p);
  const { picture, scale } = shrunk(im, (metre * cam.F) / p[1]);
  const [w, h] = [picture.width * scale, picture.height * scale];
  withState(g, () => {
    g.translate(px, py);
    if (mirrored) g.scale(-1, 1);
    g.imageSmoothingEnabled = !drawsInSoftware();
    g.drawImage(picture, -w / 2, (EDGE * metre * cam.F) / p[1] - h, w, h);
  });
}

const photo = (t: string, view: number): HTMLImageElement | null => lazyImage(assetUrl(`visao/props/${t}_${view}.webp`));

function beacon(g: Context, [x, z]: number[], y: number, lit: boolean): void {
  const p = paraCamera(x!, y, z!);
  if (p[1] < 1) return;
  const [px, py] = tela(p);
  const r = Math.max(3, (0.6 * cam.F) / p[1]);
  const light = lightOf('beacon', [[0, 'rgba(255,40,40,1)'], [1, 'rgba(255,40,40,0)']]);
  shine(g, light, px - r, py - r, 2 * r, 2 * r, lit ? 0.8 : 0.3);
}
