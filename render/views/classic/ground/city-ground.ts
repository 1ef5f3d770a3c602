// The lowest layer of the ground: the scenery's own, or the streets of the city.

import { rgba, shade } from '../../../colors.ts';
import { roughen } from '../../../grain.ts';
import { quadW, type Quad } from '../../../shapes.ts';
import type { Context } from '../../../view.ts';
import type { CityGrid } from '../city/plan.ts';
import type { GroundView } from './ground-view.ts';

/** Metres around the camera that are painted, and that show the lines of the streets. */
const REACH = 300;
const LINE_REACH = 140;
const PAVEMENT = 2.5;
const LINE_HALF = 0.28;

/**
 * A scenery paints its own ground instead. Otherwise the layers go from street to pavement to
 * block to street lines, each over the last. Without a grid or a palette nothing is painted.
 */
export function drawCityGround(view: GroundView, g: Context): void {
  if (view.cena) {
    view.cena.chao(g);
    return;
  }
  const grid = view.cityGrid;
  const pal = view.pal;
  if (!grid || !pal) return;
  const { x: cx, z: cz } = view.cam;
  const { pitch, block } = grid;
  // Starting on a grid line keeps the blocks fixed to the world while the camera moves.
  const xa = lineBefore(grid.x0, pitch, cx - REACH);
  const za = lineBefore(grid.z0, pitch, cz - REACH);

  g.fillStyle = shade(pal.ground, 1, 17);
  quadW(view, g, box(xa, za, cx + REACH, cz + REACH), -0.2);
  // The first pass paints whole blocks, the second the same blocks drawn in by PAVEMENT, which
  // leaves a rim 2.5 metres wide.
  for (const [inset, height, add] of [
    [0, -0.19, 41],
    [PAVEMENT, -0.18, 60],
  ] as const) {
    g.fillStyle = shade(pal.ground, 1, add);
    for (let x = xa; x < cx + REACH; x += pitch) {
      for (let z = za; z < cz + REACH; z += pitch) {
        // Only the middle of a block is tested, so the margin of 30 metres keeps blocks whose edge
        // alone is in view.
        if (!view.onScreen(view.toScreen(x + block / 2, 0, z + block / 2), 30 * view.ppm)) continue;
        quadW(view, g, box(x + inset, z + inset, x + block - inset, z + block - inset), height);
      }
    }
  }
  g.fillStyle = rgba(pal.roadEdge || '#4A4A5A', 0.5);
  drawStreetLines(view, g, grid);
  roughen(view, g, 0.4, () => g.fillRect(0, 0, view.W, view.H));
}

function drawStreetLines(view: GroundView, g: Context, { x0, z0, pitch, block }: CityGrid): void {
  const { x: cx, z: cz } = view.cam;
  // A block begins on its grid line and the street fills the rest of the pitch. Half a street
  // before the line is therefore the middle of the street: 2.25 metres for one of 4.5.
  const half = (pitch - block) / 2;
  for (let x = lineBefore(x0, pitch, cx - LINE_REACH); x < cx + LINE_REACH; x += pitch) {
    const street = x - half;
    quadW(view, g, box(street - LINE_HALF, cz - LINE_REACH, street + LINE_HALF, cz + LINE_REACH), -0.17);
  }
  for (let z = lineBefore(z0, pitch, cz - LINE_REACH); z < cz + LINE_REACH; z += pitch) {
    const street = z - half;
    quadW(view, g, box(cx - LINE_REACH, street - LINE_HALF, cx + LINE_REACH, street + LINE_HALF), -0.17);
  }
}

/**
 * The last grid line at or before `at`. Rounding down also holds left of the origin: origin 10,
 * pitch 40 and at -25 give -30.
 */
function lineBefore(origin: number, pitch: number, at: number): number {
  return Math.floor((at - origin) / pitch) * pitch + origin;
}

function box(x0: number, z0: number, x1: number, z1: number): Quad {
  return [
    { x: x0, z: z0 },
    { x: x1, z: z0 },
    { x: x1, z: z1 },
    { x: x0, z: z1 },
  ];
}
