// The mesh of a car under the lights of the showroom, over its reflection.

import { css, mix, rgba, shade } from '../colors.ts';
import { depth, LIGHT } from '../projection.ts';
import { oval, poly } from '../shapes.ts';
import { withState, type Context, type Point } from '../view.ts';
import type { CarMesh, MeshFace, Point3 } from './mesh.ts';
import { rot3v } from './paint-mesh.ts';
import { project, type Camera } from './showroom-stage.ts';

/** The reflection is flatter than the car, and faint. */
const MIRRORED = -0.55;
const MIRROR_ALPHA = 0.22;

/**
 * The order of the calls is the layering: the reflection lies under the dark oval and the upright
 * car covers both. The alpha is set inside `withState` so that only the reflection is faint.
 */
export function paintShowroomMesh(g: Context, camera: Camera, mesh: CarMesh, yaw: number): void {
  const { x, y, ppm } = camera;
  withState(g, () => {
    g.globalAlpha = MIRROR_ALPHA;
    paintFaces(g, camera, mesh, yaw, MIRRORED);
  });
  oval(g, x, y, 1.9 * ppm, 0.68 * ppm, 'rgba(0,0,0,0.5)');
  paintFaces(g, camera, mesh, yaw, 1);
}

function paintFaces(g: Context, camera: Camera, { faces, look }: CarMesh, yaw: number, heights: number): void {
  const sin = Math.sin(yaw);
  const cos = Math.cos(yaw);
  const turn = (p: Point3): Point3 => rot3v(p, sin, cos, 0, 1, 0, 1);
  const list: { face: MeshFace; n: Point3; near: number; at: Point[] }[] = [];
  for (const face of faces) {
    const n = turn(face.n);
    // Skips faces of the upright car that look neither up nor towards the viewer, who is on the
    // side of growing x + z: a turned normal of (-1, 0, 0) sums to -1 and goes, a roof with n.y =
    // 1 stays. The reflection keeps them all and relies on the sort.
    if (heights > 0 && n.y < 0.02 && n.x + n.z <= 0.02) continue;
    const corners = face.p.map(turn);
    const near = corners.reduce((sum, p) => sum + depth(p.x, p.z) + 0.02 * p.y, 0) / corners.length;
    list.push({ face, n, near, at: corners.map((p) => project(camera, p.x, p.y * heights, p.z)) });
  }
  // Ascending, so that faces with a larger `near` are painted last and cover the others.
  list.sort((a, b) => a.near - b.near);
  for (const { face, n, at } of list) {
    const lit = Math.max(0, n.x * LIGHT.x + n.y * LIGHT.y + n.z * LIGHT.z);
    g.fillStyle = heights > 0 ? colorOf(face, n, lit, look.rim) : shade(face.c, 0.55 * (0.78 + 0.95 * lit));
    poly(g, at);
    // The edge light belongs to the upright car's top faces alone. It strokes the path that `poly`
    // has just left, so no other path may come between.
    if (heights < 0 || face.id !== 'top') continue;
    g.strokeStyle = rgba(look.rim, 0.3 + 0.45 * lit);
    g.lineWidth = 1;
    g.stroke();
  }
}

function colorOf({ c, key }: MeshFace, n: Point3, lit: number, rim: string): string {
  if (key === 'canopy' || key === 'cabin') return css(mix(c, rim, 0.6 * Math.max(0, n.y) ** 2));
  if (key === 'wheel') return shade(c, 0.7 + 0.6 * lit);
  // The third argument adds a gloss only above 0.6: at `lit` 0.9 it is 120 * 0.3 = 36, at 0.5 it
  // is 0.
  return shade(c, 0.78 + 0.95 * lit, 120 * Math.max(0, lit - 0.6));
}
