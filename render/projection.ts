// The isometric projection: x and z on the ground, y up, all in metres.

import type { Point, View } from './view.ts';

/** Screen metres across for each metre of z − x. */
export const ISO_X = 1.0;
/** Screen metres down for each metre of x + z. */
export const ISO_Y = 0.52;
/** Screen metres up for each metre of height. */
export const ISO_H = 0.86;

export function iso(x: number, y: number, z: number): Point {
  return { x: (z - x) * ISO_X, y: (x + z) * ISO_Y - y * ISO_H };
}

/** Share of a frame's height at which the camera's own place lies. */
export const HORIZON = 0.56;

/** The pixel of the ground's zero point, before the camera trembles. */
export function groundOrigin({ W, H, cam, camH, ppm }: Pick<View, 'W' | 'H' | 'cam' | 'camH' | 'ppm'>): Point {
  const { x, y } = iso(-cam.x, -camH, -cam.z);
  return { x: W / 2 + x * ppm, y: HORIZON * H + y * ppm };
}

/** How near the camera a ground point is; larger is painted later. */
export function depth(x: number, z: number): number {
  return x + z;
}

/** Towards the light that shades meshes: up, and away from the camera's side. */
export const LIGHT = unit(-0.42, 0.8, -0.43);

function unit(x: number, y: number, z: number): Readonly<{ x: number; y: number; z: number }> {
  const length = Math.hypot(x, y, z);
  return { x: x / length, y: y / length, z: z / length };
}
