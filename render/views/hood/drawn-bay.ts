// The missile bay as plain shapes, while its pictures are missing.

import { byArt } from '../../../content/cars/cars.ts';
import { lerp, smoothstep } from '../../../maths/numbers.ts';
import type { Bay } from '../../cars/car-view.ts';
import { disc, strokeLine, trace } from '../../shapes.ts';
import { withState, type Context, type Point } from '../../view.ts';
import { corNeon, type InteriorCar } from '../interior/car.ts';
import { missilTras, tiroPerto } from '../interior/shot.ts';
import type { HoodPlacement } from './painted-bay.ts';

/**
 * One row per car art, in pixels of the hood's picture: front edge, rear edge, then half the
 * opening's width at each, counted from the middle column.
 */
const BAIA_C = byArt((car) => car.hatch);
/** The middle column of a hood. */
const MIDDLE = 768;
/**
 * Below this value of `bay.flash` the shot is drawn at the missile's row. From it on only leftover
 * smoke is drawn, at a fixed row.
 */
const FLASH = 0.45;

/**
 * Serves when `capoPintado` returns false. Paints from the bottom up: inside, plate, cradle with
 * missile, frame, shot. A key without a row draws nothing.
 */
export function drawnBay(g: Context, hero: InteriorCar, T: HoodPlacement, bay: Bay, key: string): void {
  const row = BAIA_C[key];
  if (!row) return;
  const [front, rear, halfFront, halfRear] = row;
  const e = T.esc;
  const x = T.x + MIDDLE * e;
  // Only rows take the flattening `kv`: at e = 0.5 and kv = 0.78 a front of 100 lies 39 pixels
  // below T.y, while a half width of 100 becomes 50.
  const [yF, yT, wF, wT] = [T.y + front * e * T.kv, T.y + rear * e * T.kv, halfFront * e, halfRear * e];
  const L = yT - yF;
  const color = corNeon(hero);
  /** A point of the opening: 0 in front to 1 behind, −1 left to 1 right. */
  const at = (t: number, side: number): Point => ({ x: x + side * lerp(wF, wT, t), y: yF + L * t });
  const opening = [at(0, -1), at(0, 1), at(1, 1), at(1, -1)];
  const open = smoothstep(bay.p);

  if (bay.p > 0) {
    withState(g, () => {
      trace(g, opening);
      // Cuts the plain rectangles below to the slanting sides of the opening.
      g.clip();
      g.fillStyle = '#07080b';
      g.fillRect(x - wT, yF, 2 * wT, L);
      g.fillStyle = '#3a3f48';
      g.fillRect(x - wF, yF, 2 * wF, 0.34 * L);
      for (const side of [-1, 1]) {
        trace(g, [at(0, side), { x: x + 0.78 * side * wF, y: yF + 0.34 * L }, { x: x + 0.8 * side * wT, y: yT }, at(1, side)]);
        g.fillStyle = '#20242b';
        g.fill();
        const [from, to] = [{ x: x + 0.9 * side * wF, y: yF + 0.119 * L }, { x: x + 0.9 * side * wT, y: yT - 0.06 * L }];
        strokeLine(g, from, to, color, Math.max(3, 8 * e));
        strokeLine(g, from, to, '#fff', Math.max(1, 2 * e));
      }
      for (let n = 1; n <= 6; n++) strokeLine(g, at(0.34 + 0.09 * n, -0.78), at(0.34 + 0.09 * n, 0.78), 'rgba(255,255,255,.07)', Math.max(1, 2 * e));
    });
    // At 1 the plate has slid its whole length and nothing of it is left to draw.
    if (open < 1) paintPlate(g, T, at, open, L, x, yF);
  }
  // How high the missile lies for a place of the cradle.
  const row2 = (s: number): number => yT - 0.45 * L - L * (0.15 + 0.95 * s) + 0.25 * L;
  // The cradle waits until the plate is all but gone, yet stays in sight while it is raised, even
  // if the plate is already moving.
  if (bay.p > 0.98 || bay.s > 0) {
    withState(g, () => {
      g.beginPath();
      // The lower edge of this clip is the rear edge of the opening, so the cradle vanishes
      // beneath the hood there but may stand out far above the front.
      g.rect(x - 1.6 * wT, -1e4, 3.2 * wT, yT + 1e4);
      g.clip();
      const size = 2.05 * wT;
      // From 0.35 L above the rear edge at rest to 1.3 L when raised, which is 0.3 L beyond the
      // front edge.
      const y = row2(smoothstep(bay.s));
      for (const side of [-0.42 * wT, 0.42 * wT]) strokeLine(g, { x: x + side, y: yT }, { x: x + side, y: y + 0.16 * size }, '#8b93a1', Math.max(2, 7 * e));
      trace(g, [
        { x: x - 0.62 * wT, y: y + 0.1 * size }, { x: x + 0.62 * wT, y: y + 0.1 * size },
        { x: x + 0.3 * wT, y: y + 0.3 * size }, { x: x - 0.3 * wT, y: y + 0.3 * size },
      ]);
      g.fillStyle = '#23262c';
      g.fill();
      g.strokeStyle = color;
      g.lineWidth = Math.max(1, 2 * e);
      g.stroke();
      if (bay.m) missilTras(g, x, y, size, bay.s >= 1);
    });
  }
  // Fades in over the first quarter of the opening: p = 0.1 gives an alpha of 0.4.
  if (bay.p > 0) paintFrame(g, opening, at, e, Math.min(1, 4 * bay.p));
  if (bay.flash < FLASH) tiroPerto(g, { x, y: row2(bay.sTiro ?? 1) }, 0.9 * wT, bay);
  else if (bay.fumo.length > 0) tiroPerto(g, { x, y: yT - 0.6 * L }, 0.9 * wT, bay);
}

/**
 * Redraws the hood's own picture, moved down and enlarged, inside what the plate still covers. At
 * `open` = 0 it matches the hood exactly; at 0.5 it fills the rear half, shifted by L / 2 and
 * 1.125 times as large.
 */
function paintPlate(g: Context, T: HoodPlacement, at: (t: number, side: number) => Point, open: number, L: number, x: number, yF: number): void {
  const [left, right] = [at(open, -1), at(open, 1)];
  withState(g, () => {
    trace(g, [left, right, at(1, 1), at(1, -1)]);
    // Clipped before the transform, because the corners are in screen pixels.
    g.clip();
    g.translate(x, yF + L * open);
    g.scale(1 + 0.25 * open, 1 + 0.25 * open);
    g.drawImage(T.picture, T.x - x, T.y - yF, T.w, T.h);
  });
  g.fillStyle = 'rgba(0,0,0,.4)';
  g.fillRect(left.x, left.y - 0.08 * L, right.x - left.x, 0.08 * L);
  strokeLine(g, left, right, '#c3c9d3', Math.max(1.5, 2.5 * T.esc));
}

/** Rim, bolts, and hazard marks in its corners. */
function paintFrame(g: Context, opening: readonly Point[], at: (t: number, side: number) => Point, e: number, alpha: number): void {
  withState(g, () => {
    // Multiplied, so that a fade already set on the canvas is kept.
    g.globalAlpha *= alpha;
    g.lineJoin = 'round';
    trace(g, opening);
    g.strokeStyle = '#0b0c10';
    g.lineWidth = Math.max(4, 9 * e);
    g.stroke();
    // The same path again, narrower: the dark stroke stays visible as a border on both sides.
    g.strokeStyle = '#8b93a1';
    g.lineWidth = Math.max(1.5, 3 * e);
    g.stroke();
    for (const side of [-1, 1]) {
      for (let b = 0; b <= 6; b++) {
        const p = at(b / 6, side);
        disc(g, p.x + 6 * e * side, p.y, Math.max(1.2, 2.2 * e), '#c3c9d3');
      }
      // `down` turns the rear marks upwards, so that all four triangles point into the opening.
      for (const [t, leg, down] of [[0, 12 * e, 1], [1, 18 * e, -1]] as const) {
        const p = at(t, side);
        trace(g, [p, { x: p.x - leg * side, y: p.y }, { x: p.x, y: p.y + 0.7 * leg * down }]);
        g.fillStyle = '#f2c200';
        g.fill();
        strokeLine(g, { x: p.x - 0.5 * leg * side, y: p.y }, { x: p.x, y: p.y + 0.35 * leg * down }, '#111', Math.max(1, 3 * e));
      }
    }
  });
}
