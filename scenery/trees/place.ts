// Where the trees of a circuit stand, and their shadows.

import { caixa, SOMBRA, type ScreenBox, type Terrain } from '../plane.ts';
import { Rnd } from '../random.ts';
import type { Site } from '../site.ts';
import { ARVORE_PPM, type TreeKinds } from './art.ts';

export interface SceneTree {
  x: number;
  z: number;
  /** Scale. */
  e: number;
  /** Index in `arvTipos`. */
  tipo: number;
  /** Sway, in radians. */
  fase: number;
  d: number;
}

/** In the order of the trees. */
export interface TreeShadow {
  x: number;
  z: number;
  /** Metres: its radius, and the height whose shadow its middle is. */
  r: number;
  h: number;
  caixa: ScreenBox;
}

/** Metres that a trunk keeps from the wall. */
const ROOM = 2.5;

export function placeTrees(scene: Pick<Site, 'd' | 'relevo' | 'free'> & TreeKinds): { arvores: SceneTree[]; sombrasArv: TreeShadow[] } {
  const { d, free } = scene;
  const rnd = new Rnd(31_337);
  const arvores: SceneTree[] = [];
  for (const [x, z, scale] of d.arvores ?? []) {
    if (free.fromWall({ x, z }) < ROOM) continue;
    const tree = { x, z, e: scale || 1, tipo: drawKind(rnd), fase: rnd.next() * 2 * Math.PI, d: x + z };
    // Found out only now: a tree that is left out must not change the draws of the others.
    if (free.isOpen(tree)) arvores.push(tree);
  }
  return { arvores, sombrasArv: arvores.map((tree) => shadowOf(scene, tree)) };
}

function drawKind(rnd: Rnd): number {
  const draw = rnd.next();
  if (draw < 0.08) return 3;
  if (draw < 0.13) return 4;
  if (draw < 0.22) return 2;
  if (Math.trunc(10 * draw) % 2 === 0) return 1;
  return rnd.next() < 0.3 ? 5 : 0;
}

function shadowOf(scene: Terrain & TreeKinds, { x, z, e, tipo }: SceneTree): TreeShadow {
  const art = scene.arvTipos[tipo]!;
  const r = (art.cv.width / ARVORE_PPM) * 0.32 * e;
  const h = art.alt * e * 0.62;
  const middle = { x: x + SOMBRA.x * h, z: z + SOMBRA.z * h };
  const corners = ([[-r, -r], [r, -r], [r, r], [-r, r]] as const).map(([dx, dz]) => ({ x: middle.x + dx, z: middle.z + dz }));
  return { ...middle, r, h, caixa: caixa(scene, corners) };
}
