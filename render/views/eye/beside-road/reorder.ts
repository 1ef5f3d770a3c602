// Buildings are long: what stands before or behind one is told by a look past it, not by how far its middle is.

import { cam, paraCamera, PERTO, prof, tela } from '../camera.ts';
import { Kind, type ViewItem } from '../items.ts';
import { burnsBefore, FORWARD } from '../on-road/fire.ts';

const MOVED: readonly Kind[] = [Kind.piece, Kind.prop, Kind.car, Kind.pickup, Kind.explosion];
/** Metres to either side that a thing may take up, how far behind it one looks, how far it is moved past a building, and what lies between no two things. */
const WIDE = 3;
const BEYOND = 600;
const STEP = 0.02;
const HAIR = 1e-6;
/** Half the metres that an explosion is wide. */
const BLAST = 6;

type Corners = NonNullable<ViewItem['pts']>;

interface Shape {
  item: ViewItem;
  pts: Corners;
  left: number;
  right: number;
}

export function ordemPredios(list: ViewItem[]): void {
  const stands = list.filter(({ k }) => k === Kind.stand).map(shapeOf);
  const houses = list.filter(({ k }) => k === Kind.building);
  if (stands.length > 0) move(houses, stands);
  move(list.filter(({ k }) => MOVED.includes(k)), [...stands, ...houses.map(shapeOf)]);
  const blasts = list.filter(({ k }) => k === Kind.explosion);
  if (blasts.length === 0) return;
  const walls = list.filter(({ k }) => k === Kind.wall).map(shapeOf);
  for (const [i, blast] of blasts.entries()) {
    // Each new hit bursts out of the smoke of those before it.
    for (const { x, z, d } of blasts.slice(0, i)) if (Math.hypot(blast.x! - x!, blast.z! - z!) < 2 * BLAST) blast.d = Math.min(blast.d, d - HAIR);
    bringOut(blast, walls);
    holdBack(list, blast);
  }
  for (const car of list.filter(({ k }) => k === Kind.car)) list.push(...amidst(car, blasts));
}

/** Fire comes out before the wall that was hit, however long a stretch of it is. */
function bringOut(blast: ViewItem, walls: readonly Shape[]): void {
  const p = paraCamera(blast.x!, 0, blast.z!);
  if (p[1] <= PERTO) return;
  const [at, wide] = [tela(p)[0], (cam.F / p[1]) * BLAST];
  // As seen from so far before it.
  const near = 1 - BLAST / Math.max(BLAST, Math.hypot(blast.x! - cam.x, blast.z! - cam.z));
  const [x, z] = [cam.x + (blast.x! - cam.x) * near, cam.z + (blast.z! - cam.z) * near];
  for (const { item, pts, left, right } of walls) {
    const [[ax, az], [bx, bz]] = pts as [Corners[0], Corners[0]];
    // One that ends before the fire may hide it.
    if (item.d > blast.d || Math.max(prof(ax, az), prof(bx, bz)) < depthOf(blast) || at + wide < left || at - wide > right) continue;
    const side = (px: number, pz: number): boolean => (bx - ax) * (pz - az) > (bz - az) * (px - ax);
    if (side(x, z) === side(cam.x, cam.z)) blast.d = item.d - STEP;
  }
}

const depthOf = ({ x, z }: ViewItem): number => prof(x!, z!) - FORWARD;

/** A car comes out before every fire that it isn't wholly behind; the share of each that burns before it is painted once more. */
function amidst(car: ViewItem, blasts: readonly ViewItem[]): ViewItem[] {
  const [aside, ahead] = paraCamera(car.x!, 0, car.z!);
  if (ahead <= PERTO) return [];
  const at = tela([aside, ahead, 0])[0];
  const fires = blasts.flatMap((blast) => {
    const p = paraCamera(blast.x!, 0, blast.z!);
    const apart = Math.abs(at - tela(p)[0]) > cam.F * (BLAST / p[1] + WIDE / ahead);
    return p[1] <= PERTO || apart ? [] : [{ blast, before: burnsBefore(prof(car.x!, car.z!), depthOf(blast)) }];
  });
  car.d = Math.min(car.d, ...fires.filter(({ before }) => before < 1).map(({ blast }) => justBefore(blast, car)));
  return fires
    .filter(({ blast, before }) => before > 0 && blast.d > car.d)
    .map(({ blast, before }) => ({ d: car.d - HAIR, k: Kind.explosion, paint: (g) => blast.part!(g, before) }));
}

/** Smoke and sparks come out of a fire, they don't lie on it. */
function holdBack(list: readonly ViewItem[], { x: fx, z: fz, d }: ViewItem): void {
  for (const bit of list) {
    if (bit.k === Kind.particle && bit.x !== undefined && Math.hypot(bit.x - fx!, bit.z! - fz!) < BLAST / 2) bit.d = Math.max(bit.d, d + STEP);
  }
}

/** Where a thing comes out before another; several keep their order. */
const justBefore = ({ d }: ViewItem, { x, z }: ViewItem): number => d - STEP * (2 - prof(x!, z!) / BEYOND);

/** Each piece behind the buildings that hide it, and before those behind it. */
function move(pieces: readonly ViewItem[], buildings: readonly Shape[]): void {
  for (const piece of pieces) {
    const { x, z } = piece;
    if (x === undefined || z === undefined) continue;
    const p = paraCamera(x, 0, z);
    if (p[1] <= PERTO) continue;
    const at = tela(p)[0];
    const wide = (cam.F / p[1]) * WIDE;
    for (const { item, pts, left, right } of buildings) {
      if (at + wide < left || at - wide > right) continue;
      if (cruza(cam.x, cam.z, x, z, pts)) {
        if (piece.d < item.d) piece.d = item.d + STEP;
      } else if (piece.d > item.d) {
        const far = BEYOND / (Math.hypot(x - cam.x, z - cam.z) || 1);
        if (cruza(x, z, x + (x - cam.x) * far, z + (z - cam.z) * far, pts)) piece.d = justBefore(item, piece);
      }
    }
  }
}

/** A building and the pixel columns between which it stands. */
function shapeOf(item: ViewItem): Shape {
  const pts = item.pts!;
  let [left, right] = [Infinity, -Infinity];
  for (const [x, z] of pts) {
    const p = paraCamera(x, 0, z);
    if (p[1] <= PERTO) return { item, pts, left: -Infinity, right: Infinity };
    const column = tela(p)[0];
    left = Math.min(left, column);
    right = Math.max(right, column);
  }
  return { item, pts, left, right };
}

/** Whether a line on the ground crosses an outline. */
export function cruza(ax: number, az: number, bx: number, bz: number, outline: Corners): boolean {
  const side = (px: number, pz: number, qx: number, qz: number, x: number, z: number): boolean =>
    (qx - px) * (z - pz) - (qz - pz) * (x - px) > 0;
  return outline.some(([px, pz], i) => {
    const [qx, qz] = outline[(i + 1) % outline.length]!;
    return side(ax, az, bx, bz, px, pz) !== side(ax, az, bx, bz, qx, qz) && side(px, pz, qx, qz, ax, az) !== side(px, pz, qx, qz, bx, bz);
  });
}
