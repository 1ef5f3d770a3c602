// Where there is room beside the road: behind the wall, clear of everything that the circuit already has there.

import type { GroundPoint } from '../../../render/view.ts';
import { contains, groundPoints, outerSide } from '../../geometry.ts';
import type { Cenario } from '../../scenery.ts';

/** A place beside the road, and the direction in which the road runs there. */
export interface Spot extends GroundPoint {
  ax: number;
  az: number;
}

type Side = -1 | 1;

/** Metres around a trunk. */
const TRUNK = 1.2;
/** Metres that everybody keeps from the wall of any stretch of road. */
const WALL = 0.6;

/** Metres by which the inside of a bend may be nearer to another stretch. */
const BEND = 0.4;

export class Room {
  /** The side of the road on which the lap doesn't lie. */
  readonly outside: Side;
  private readonly built: GroundPoint[][];
  private readonly taken: (GroundPoint & { r: number })[];

  constructor(private readonly scene: Cenario) {
    const { d, arqs, anuncios, arvores, tr } = scene;
    this.outside = outerSide(tr.pts);
    this.built = [...[...d.predios, ...d.agua].map(({ p }) => groundPoints(p)), ...arqs.map(({ poly }) => poly)];
    this.taken = [...anuncios.map(({ cx, cz, w }) => ({ x: cx, z: cz, r: w / 2 })), ...arvores.map(({ x, z }) => ({ x, z, r: TRUNK }))];
  }

  /** The place `out` metres beyond the wall, if it has `r` metres of open ground around it and no other stretch of road is nearer. */
  at(s: number, side: Side, out: number, r: number): Spot | null {
    const { x, z, ax, az } = this.place(s, side, out);
    if (this.scene.folgaEixo(x, z) < this.scene.tr.halfWidth + out - BEND) return null;
    if (this.taken.some((other) => Math.hypot(other.x - x, other.z - z) < other.r + r)) return null;
    const edge = r > 1 ? [{ x: x - r, z }, { x: x + r, z }, { x, z: z - r }, { x, z: z + r }] : [{ x, z }];
    return edge.every((p) => this.isOpen(p)) ? { x, z, ax, az } : null;
  }

  /** Whether neither water nor anything built lies there. */
  isOpen(p: GroundPoint): boolean {
    return !this.built.some((outline) => contains(outline, p));
  }

  /** Whatever stands there. */
  place(s: number, side: Side, out: number): Spot {
    const { tr } = this.scene;
    const { x, z, tan } = tr.pointAt((s + tr.length) % tr.length, side * (tr.halfWidth + out));
    return { x, z, ax: tan.x, az: tan.z };
  }

  /** Keeps others `r` metres away. */
  take({ x, z }: GroundPoint, r: number): void {
    this.taken.push({ x, z, r });
  }

  isBehindWall({ x, z }: GroundPoint): boolean {
    return this.scene.folgaEixo(x, z) > this.scene.tr.halfWidth + WALL;
  }
}
