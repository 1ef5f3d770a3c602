// The screen plane: where a place of the ground lies on the screen, in metres, whatever the camera looks at.

import { HORIZON, ISO_H, ISO_Y } from '../render/projection.ts';
import type { Context, GroundPoint, View } from '../render/view.ts';
import type { SceneView } from './view.ts';

/** What every painter of the ground tests before it draws: u grows to the right, v downwards, in metres. */
export interface ScreenBox {
  u0: number;
  u1: number;
  v0: number;
  v1: number;
}

/** Height of the terrain in metres. */
export type Relief = (x: number, z: number) => number;

/** What lifts things on the screen; null where the circuit has no heights. */
export interface Terrain {
  readonly relevo: Relief | null;
}

/** What is painted on, frame or ground tile, and the terrain under it. */
export interface Surface extends Terrain {
  readonly R: SceneView;
}

/** Ground offset of the sun's shadow for each metre of height. */
export const SOMBRA = { x: 0.1, z: 0.46 } as const;

/** Towards the sun, for shading terrain and stands. */
export const LUZ = norm3(-0.45, 0.8, -0.4);

export function norm3(x: number, y: number, z: number): Readonly<{ x: number; y: number; z: number }> {
  const length = Math.hypot(x, y, z) || 1;
  return { x: x / length, y: y / length, z: z / length };
}

/** Whether a side of the road (-1 right, 1 left) points up the screen, away from the camera; `tan` is the direction of travel. */
export function isFar(tan: Readonly<GroundPoint>, side: number): boolean {
  return side * (tan.x - tan.z) < 0;
}

export function uv({ relevo }: Terrain, x: number, z: number): { u: number; v: number } {
  const height = relevo ? relevo(x, z) : 0;
  return { u: z - x, v: (x + z) * ISO_Y - height * ISO_H };
}

/** The box of what stands on these points; `folgaV` is its height in metres of the plane. */
export function caixa(scene: Terrain, points: readonly GroundPoint[], folgaV = 0): ScreenBox {
  const box: ScreenBox = { u0: Infinity, u1: -Infinity, v0: Infinity, v1: -Infinity };
  for (const p of points) {
    const { u, v } = uv(scene, p.x, p.z);
    if (u < box.u0) box.u0 = u;
    if (u > box.u1) box.u1 = u;
    if (v < box.v0) box.v0 = v;
    if (v > box.v1) box.v1 = v;
  }
  return { u0: box.u0 - 1, u1: box.u1 + 1, v0: box.v0 - 1 - folgaV, v1: box.v1 + 1 };
}

/** What the surface shows that is being painted: a ground tile or the frame. */
export function janela({ R, relevo }: Surface): ScreenBox {
  const { cam, W, H, ppm } = R;
  const u = cam.z - cam.x;
  const v = (cam.x + cam.z) * ISO_Y - (relevo ? R.camH || 0 : 0) * ISO_H;
  return {
    u0: u - W / (2 * ppm) - 2,
    u1: u + W / (2 * ppm) + 2,
    v0: v - (HORIZON * H) / ppm - 2,
    v1: v + ((1 - HORIZON) * H) / ppm + 2,
  };
}

/** Whether two boxes have more than an edge in common. */
export function cross(a: ScreenBox, b: ScreenBox): boolean {
  return a.u0 < b.u1 && b.u0 < a.u1 && a.v0 < b.v1 && b.v0 < a.v1;
}

export function dentro(box: ScreenBox, window: ScreenBox): boolean {
  return box.u1 >= window.u0 && box.u0 <= window.u1 && box.v1 >= window.v0 && box.v0 <= window.v1;
}

/** Traces a closed polygon of ground points, `y` metres above the terrain; the caller fills it. */
export function poli(view: View, g: Context, points: readonly GroundPoint[], y = 0): void {
  g.beginPath();
  addPolygon(view, g, points, y);
}

/** Adds one more closed polygon to the path under way. */
export function addPolygon(view: View, g: Context, points: readonly GroundPoint[], y = 0): void {
  for (let i = 0; i < points.length; i++) {
    const p = points[i]!;
    const at = view.toScreen(p.x, y, p.z);
    if (i === 0) g.moveTo(at.x, at.y);
    else g.lineTo(at.x, at.y);
  }
  g.closePath();
}

/** Whether a thing at depth `d` hides the player's car; the rectangle is in pixels. */
export function cobreHeroi(view: View, d: number, xs0: number, xs1: number, ytopo: number, ybase: number): boolean {
  const hero = view.heroScreen;
  if (!hero || d < view.heroDepth) return false;
  const m = 2.2 * view.ppm;
  return hero.x > xs0 - m && hero.x < xs1 + m && hero.y > ytopo - m && hero.y < ybase + m;
}
