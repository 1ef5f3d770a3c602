// A car as a lit mesh: what is driven until its art has arrived.

import type { CarLook } from '../../content/drivers.ts';
import type { CarConfig } from '../../sim/cars.ts';
import type { Vehicle } from '../../sim/vehicle.ts';
import { css, mix } from '../colors.ts';
import { DETAILS, STYLES, type Solid } from './mesh-recipes.ts';
import { drawnSize } from './on-car.ts';

/** Car-local metres: x to the right, y up from the road, z forward. */
export interface Point3 {
  x: number;
  y: number;
  z: number;
}

export interface MeshFace {
  p: Point3[];
  c: string;
  id: 'front' | 'back' | 'top' | 'right' | 'left' | 'tread' | 'hub';
  /** Part of the car, "wheel" on every wheel face. */
  key: string;
  /** Unit normal, out of the part. */
  n: Point3;
}

export interface CarMesh {
  faces: MeshFace[];
  look: CarLook;
}

const WHEEL = { radius: 0.37, radiusShare: 0.165, halfWidth: 0.17, front: 0.62, rear: -0.66, segments: 10, hub: 0.9 };

export function buildMesh(cfg: CarConfig, look: CarLook): MeshFace[] {
  const { L, W } = drawnSize({ cfg });
  const solids = [...(STYLES[look.style] ?? STYLES.hyper), ...DETAILS];
  const r = Math.min(WHEEL.radius, WHEEL.radiusShare * L);
  const wheels = [WHEEL.front, WHEEL.rear].flatMap((axle) =>
    ([-1, 1] as const).flatMap((side) => wheelFaces(side * W, r, axle * L, r, WHEEL.halfWidth * W, side, look)),
  );
  return [...solids.flatMap((solid) => solidFaces(solid, L, W, look)), ...wheels];
}

/** The five faces of a box that can be seen; nobody looks at a car from below. */
function solidFaces(solid: Solid, L: number, W: number, look: CarLook): MeshFace[] {
  const [key, paint, z0, z1, w0, w1, floor0, roof0, floor1, roof1, shift = 0] = solid;
  const corner = (side: number, y: number, z: number): Point3 => ({ x: (side + shift) * W, y, z: z * L });
  const a = [corner(-w0, floor0, z0), corner(w0, floor0, z0), corner(w0, roof0, z0), corner(-w0, roof0, z0)] as const;
  const b = [corner(-w1, floor1, z1), corner(w1, floor1, z1), corner(w1, roof1, z1), corner(-w1, roof1, z1)] as const;
  const c = paint.startsWith('#') ? paint : look[paint as 'body' | 'body2' | 'trim' | 'glass'];
  const face = (id: MeshFace['id'], ...p: Point3[]): MeshFace => ({ p, c, id, key, n: normalOf(p) });
  return [
    face('front', ...b),
    face('back', a[1], a[0], a[3], a[2]),
    face('top', b[3], b[2], a[2], a[3]),
    face('right', a[1], a[2], b[2], b[1]),
    face('left', b[0], b[3], a[3], a[0]),
  ];
}

/** Tread and outer hub of a wheel about an axle along x; `outward` is its side of the car. */
function wheelFaces(
  cx: number,
  cy: number,
  cz: number,
  r: number,
  halfWidth: number,
  outward: -1 | 1,
  look: CarLook,
): MeshFace[] {
  const rim = (i: number, x: number, radius: number): Point3 => {
    const angle = (i / WHEEL.segments) * 2 * Math.PI;
    return { x, y: cy + radius * Math.sin(angle), z: cz + radius * Math.cos(angle) };
  };
  const segments = Array.from({ length: WHEEL.segments }, (_, i) => i);
  const treads = segments.map((i): MeshFace => {
    const p = [
      rim(i, cx - halfWidth, r),
      rim(i, cx + halfWidth, r),
      rim(i + 1, cx + halfWidth, r),
      rim(i + 1, cx - halfWidth, r),
    ];
    return { p, c: '#101017', id: 'tread', key: 'wheel', n: normalOf(p) };
  });
  const hub = segments.map((i) => rim(i, cx + outward * halfWidth, WHEEL.hub * r));
  if (outward > 0) hub.reverse();
  const c = css(mix('#6A6A7C', look.trim, 0.35));
  return [...treads, { p: hub, c, id: 'hub', key: 'wheel', n: normalOf(hub) }];
}

/** Unit normal of the plane through the first three corners. */
function normalOf(p: readonly Readonly<Point3>[]): Point3 {
  const [a, b, c] = p as [Point3, Point3, Point3];
  const ux = b.x - a.x;
  const uy = b.y - a.y;
  const uz = b.z - a.z;
  const vx = c.x - a.x;
  const vy = c.y - a.y;
  const vz = c.z - a.z;
  const n = { x: uy * vz - uz * vy, y: uz * vx - ux * vz, z: ux * vy - uy * vx };
  const length = Math.hypot(n.x, n.y, n.z) || 1;
  return { x: n.x / length, y: n.y / length, z: n.z / length };
}

const meshes = new Map<string, CarMesh>();

/** The mesh of a car, built once for each car model, body style and body colour. */
export function meshFor(car: Pick<Vehicle, 'cfg' | 'look' | 'color'>): CarMesh {
  const look = car.look ?? plainLook(car.color);
  const key = `${car.cfg.id}|${look.style}|${look.body}`;
  let mesh = meshes.get(key);
  if (!mesh) {
    mesh = { faces: buildMesh(car.cfg, look), look };
    meshes.set(key, mesh);
  }
  return mesh;
}

function plainLook(color: string): CarLook {
  return { style: 'hyper', body: color, body2: color, neon: color, trim: '#FFFFFF', glass: '#22222E', rim: '#FFFFFF' };
}
