// Paints a car's mesh into the isometric frame, lit by the one key light.

import type { Vehicle } from '../../sim/vehicle.ts';
import { css, mix, rgba, shade } from '../colors.ts';
import { LIGHT, depth } from '../projection.ts';
import { poly } from '../shapes.ts';
import type { Context, Point, View } from '../view.ts';
import type { CarMesh, MeshFace, Point3 } from './mesh.ts';

/** Turns a car-local point: roll lifts the right side, pitch lowers the nose, yaw runs from +z to +x. */
export function rot3v(
  p: Readonly<Point3>,
  sinYaw: number,
  cosYaw: number,
  sinRoll: number,
  cosRoll: number,
  sinPitch: number,
  cosPitch: number,
): Point3 {
  // Roll and pitch come before yaw, so they tilt the car about its own axes whatever its heading.
  // The yaw step is the same turn as in `onCar`, which keeps the mesh and its lights together.
  const x = p.x * cosRoll - p.y * sinRoll;
  const rolled = p.x * sinRoll + p.y * cosRoll;
  const y = rolled * cosPitch - p.z * sinPitch;
  const z = rolled * sinPitch + p.z * cosPitch;
  return { x: x * cosYaw + z * sinYaw, y, z: -x * sinYaw + z * cosYaw };
}

/**
 * A face that passed the visibility test: its turned normal, its screen corners and its place in
 * the painting order.
 */
interface LitFace {
  face: MeshFace;
  n: Point3;
  key: number;
  at: Point[];
}

/**
 * There is no depth buffer: faces are collected, sorted from far to near and painted over each
 * other.
 */
export function paintMesh(view: View, g: Context, mesh: CarMesh, car: Vehicle, yaw: number, roll: number, pitch: number): void {
  const [sy, cy, sr, cr] = [Math.sin(yaw), Math.cos(yaw), Math.sin(roll), Math.cos(roll)];
  const [sp, cp] = [Math.sin(pitch), Math.cos(pitch)];
  const turn = (p: Point3): Point3 => rot3v(p, sy, cy, sr, cr, sp, cp);
  const faces: LitFace[] = [];
  for (const face of mesh.faces) {
    const n = turn(face.n);
    // Only what looks up or towards the camera can be seen.
    if (n.y < 0.02 && n.x + n.z <= 0.02) continue;
    const at: Point[] = [];
    let near = 0;
    for (const corner of face.p) {
      const p = turn(corner);
      near += depth(p.x, p.z) + 0.02 * p.y;
      at.push(view.toScreen(car.x + p.x, car.y + p.y, car.z + p.z));
    }
    // The mean makes a ten-cornered hub comparable with a four-cornered panel. Height counts as
    // slightly nearer, and wheels are set back by 0.02 so that body parts at the same depth cover
    // them.
    faces.push({ face, n, at, key: near / face.p.length - (face.key === 'wheel' ? 0.02 : 0) });
  }
  faces.sort((a, b) => a.key - b.key);
  for (const { face, n, at } of faces) {
    // Faces turned away from the light get 0, never less.
    const light = Math.max(0, n.x * LIGHT.x + n.y * LIGHT.y + n.z * LIGHT.z);
    g.fillStyle = faceColor(face, n, light, mesh.look.rim);
    poly(g, at);
    if (face.id !== 'top') continue;
    g.strokeStyle = rgba(mesh.look.rim, 0.28 + 0.4 * light);
    g.lineWidth = Math.max(1, 0.06 * view.ppm);
    // This strokes the outline that `poly` has just left as the current path, so no other path may
    // begin in between.
    g.stroke();
  }
}

function faceColor(face: MeshFace, n: Point3, light: number, rim: string): string {
  if (face.key === 'canopy' || face.key === 'cabin') {
    const up = Math.max(0, n.y);
    // Glass ignores the key light and takes on the rim colour by how far it looks up: 0.55 when
    // level, 0.275 at 45 degrees, none when upright.
    return css(mix(face.c, rim, 0.55 * up * up));
  }
  if (face.key === 'wheel') return shade(face.c, 0.55 + 0.5 * light);
  // The last term stays 0 up to a light of 0.7 and reaches 27 at 1, so only faces turned well to
  // the light get it.
  return shade(face.c, 0.42 + 0.82 * light, 90 * Math.max(0, light - 0.7));
}
