// Blocks, tents and canopies in flat colours. The camera never turns, so each keeps only the faces that it shows.

import { shade } from '../../../render/colors.ts';
import { ISO_H, ISO_Y } from '../../../render/projection.ts';
import { poly } from '../../../render/shapes.ts';
import type { Context, GroundPoint } from '../../../render/view.ts';
import { casca } from '../../geometry.ts';
import { LUZ, norm3, SOMBRA, type Surface } from '../../plane.ts';
import type { Site } from '../../site.ts';
import { padrao } from '../pattern.ts';
import { floor } from '../plants.ts';
import type { Spot } from './room.ts';

export interface Corner extends GroundPoint {
  y: number;
}

interface Face {
  p: Corner[];
  color: string;
}

export interface Solid {
  faces: Face[];
  shadow: GroundPoint[];
  /** Clipped from bushes. */
  leafy?: boolean;
  /** Depth of its middle. */
  d: number;
}

/** The camera looks from x 1, z 1 and this height. */
const UP = (2 * ISO_Y) / ISO_H;

/** Brightness of a face in the shade, what full sun adds, and what a face to the right loses. */
const LIGHT = { least: 0.76, sun: 0.34, right: 0.07 };

/** Metres along the road and across it. */
type Size = readonly [along: number, across: number];

/** A block between two heights. A smaller top makes a tent of it: down to a ridge or a point. */
export function block({ x, z, ax, az }: Spot, [along, across]: Size, y0: number, y1: number, color: string, top: Size = [along, across]): Solid {
  const ring = ([l, w]: Size, y: number): Corner[] =>
    ([[-1, -1], [1, -1], [1, 1], [-1, 1]] as const).map(([i, j]) => ({
      x: x + (ax * i * l - az * j * w) / 2,
      y,
      z: z + (az * i * l + ax * j * w) / 2,
    }));
  return { ...prism(ring([along, across], y0), ring(top, y1), color), d: x + z };
}

/** What lies between two outlines, the upper one flat. */
export function prism(low: readonly Corner[], high: readonly Corner[], color: string): Solid {
  const n = low.length;
  const sides = low.map((_, i) => [low[i]!, low[(i + 1) % n]!, high[(i + 1) % n]!, high[i]!]);
  const faces = [...sides, [...high]].flatMap((p) => {
    const up = normal(p);
    if (up.x + up.y * UP + up.z <= 0.01) return [];
    return { p, color: shade(color, LIGHT.least + LIGHT.sun * (up.x * LUZ.x + up.y * LUZ.y + up.z * LUZ.z) - LIGHT.right * Math.max(0, up.x)) };
  });
  const cast = (list: readonly Corner[]): GroundPoint[] => list.map((p) => ({ x: p.x + SOMBRA.x * p.y, z: p.z + SOMBRA.z * p.y }));
  return { faces, shadow: casca([...cast(low), ...cast(high)]), d: low[0]!.x + low[0]!.z };
}

/** Across the diagonals: either side may end in a point. */
function normal(face: readonly Corner[]): ReturnType<typeof norm3> {
  const [a, b, c, d] = face as [Corner, Corner, Corner, Corner];
  const [px, py, pz] = [c.x - a.x, c.y - a.y, c.z - a.z];
  const [qx, qy, qz] = [d.x - b.x, d.y - b.y, d.z - b.z];
  return norm3(qy * pz - qz * py, qz * px - qx * pz, qx * py - qy * px);
}

export function paintSolid(scene: Surface & Pick<Site, 'def'>, g: Context, { faces, leafy }: Solid): void {
  const { R } = scene;
  const leaves = leafy ? padrao(scene.R, g, floor(scene)) : null;
  for (const { p, color } of faces) {
    g.fillStyle = color;
    poly(g, p.map(({ x, y, z }) => R.toScreen(x, y, z)));
    // No ground between two faces.
    g.strokeStyle = color;
    g.lineWidth = 1;
    g.stroke();
    if (!leaves) continue;
    g.globalAlpha = 0.5;
    g.fillStyle = leaves;
    g.fill();
    g.globalAlpha = 1;
  }
}
