// Roofs of small houses: tiles that rise from all four sides to a ridge.

import { shade, type Triple } from '../../render/colors.ts';
import { poly } from '../../render/shapes.ts';
import type { Context, GroundPoint, Point } from '../../render/view.ts';
import { cortaColuna } from '../geometry.ts';
import { LUZ, norm3 } from '../plane.ts';
import type { HouseRoof, SceneBuilding, ScenePiece } from './piece.ts';

/** Metres: the largest house, and the rise of its roof for each metre of its half depth. */
const LARGEST = { h: 9, side: 20 } as const;
const PITCH = 0.55;
const TILES: readonly Triple[] = [[186, 92, 62], [168, 80, 56], [150, 96, 74], [128, 84, 70]];

/** The tiled roof of a building, null when it has a flat one. */
export function houseRoof({ p, h, tipo, semente }: Omit<SceneBuilding, 'tiles'>): HouseRoof | null {
  if (tipo !== 'predio' || p.length !== 4 || h > LARGEST.h) return null;
  const corner = (i: number): GroundPoint => p[i % 4]!;
  const side = (i: number): number => Math.hypot(corner(i + 1).x - corner(i).x, corner(i + 1).z - corner(i).z);
  const [long, short] = side(0) >= side(1) ? [0, 1] : [1, 0];
  if (side(long) > LARGEST.side) return null;

  const half = side(short) / 2;
  const top = Math.min(half * PITCH, 0.4 * h);
  const [a, b, c, d] = [corner(long), corner(long + 1), corner(long + 2), corner(long + 3)];
  // The ridge ends half a depth before the narrow sides.
  const t = Math.min(0.5, half / side(long));
  const between = (from: GroundPoint, to: GroundPoint, share: number): GroundPoint => ({
    x: from.x + (to.x - from.x) * share,
    z: from.z + (to.z - from.z) * share,
  });
  const [left, right] = [between(a, d, 0.5), between(b, c, 0.5)];
  const [r0, r1] = [between(left, right, t), between(left, right, 1 - t)];
  const tiles = TILES[semente % TILES.length]!;
  const outlines: [GroundPoint, GroundPoint, GroundPoint, ...GroundPoint[]][] = [[a, b, r1, r0], [b, c, r1], [c, d, r0, r1], [d, a, r0]];
  return {
    eaves: h - top,
    faces: outlines.map((outline) => {
      const [e0, e1] = outline;
      const length = Math.hypot(e1.x - e0.x, e1.z - e0.z) || 1;
      // Towards the inside of the house.
      const nx = (e0.z - e1.z) / length;
      const nz = (e1.x - e0.x) / length;
      const inside = (q: GroundPoint): number => (q.x - e0.x) * nx + (q.z - e0.z) * nz;
      const slope = top / (inside(outline[2]) || 1);
      const normal = norm3(-nx * slope, 1, -nz * slope);
      const light = normal.x * LUZ.x + normal.y * LUZ.y + normal.z * LUZ.z;
      return { p: outline, rise: (q) => inside(q) * slope, color: shade(tiles, 0.45 + 0.72 * Math.max(0, light)) };
    }),
  };
}

/** The part of the roof over one column; `lift` gives the pixel of a point over the eaves. */
export function paintHouseRoof(g: Context, { faces }: HouseRoof, { a0, a1 }: ScenePiece, ppm: number, lift: (p: GroundPoint, rise: number) => Point): void {
  for (const { p, rise, color } of faces) {
    const part = cortaColuna(p, a0, a1);
    if (part.length < 3) continue;
    g.fillStyle = color;
    g.strokeStyle = color;
    g.lineWidth = Math.max(0.6, 0.02 * ppm);
    poly(g, part.map((q) => lift(q, rise(q))));
    g.stroke();
  }
}
