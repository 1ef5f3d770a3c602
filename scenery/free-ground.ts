// One answer to the question whether ground is free, for everything that wants to stand on it.

import type { Place } from '../content/circuits/scene.ts';
import { ISO_H, ISO_Y } from '../render/projection.ts';
import type { GroundPoint } from '../render/view.ts';
import type { Track } from '../sim/track.ts';
import { contains, groundPoints } from './geometry.ts';
import { cross, type ScreenBox } from './plane.ts';
import { beside } from './track/axis.ts';

interface Wish {
  /** Least metres to the wall of the nearest road. */
  wall?: number;
  /** Metres of open ground around the place. */
  r?: number;
  /** Metres to the top of a thing that may hide neither the road nor a board. */
  h?: number;
}

interface Circle extends GroundPoint {
  r: number;
}

/** Radius from which a thing's rim is tested, too. */
const WIDE = 1;
/** Metres that what a thing hides keeps from the wall, and its ground offset, in x and in z, for each metre of height. */
const HIDDEN = 0.6;
const HIDES = ISO_H / ISO_Y / 2;
/** Metres of a cell of taken places. No two circles reach over more than one. */
const CELL = 24;

export class FreeGround {
  private readonly outlines: (readonly GroundPoint[])[];
  private readonly taken = new Map<string, Circle[]>();
  private readonly boards: ScreenBox[] = [];

  constructor(private readonly tr: Track, built: readonly { p: Place[] }[] = []) {
    this.outlines = built.map(({ p }) => groundPoints(p));
  }

  isFree(at: GroundPoint, { wall = -Infinity, r = 0, h = 0 }: Wish): boolean {
    if (wall > -Infinity && this.fromWall(at) < wall) return false;
    if (this.isTaken(at, r) || (h > 0 && this.hidesBoard(at, r, h))) return false;
    const places = r > WIDE ? [at, ...rim(at, r)] : [at];
    return places.every((p) => {
      if (wall > -Infinity && p !== at && this.fromWall(p) < wall) return false;
      if (h > 0 && this.fromWall({ x: p.x - HIDES * h, z: p.z - HIDES * h }) < HIDDEN) return false;
      return this.isOpen(p);
    });
  }

  /** Metres to the wall of the nearest road, negative within it. */
  fromWall(at: GroundPoint): number {
    return beside(this.tr, at) - this.tr.halfWidth;
  }

  /** Whether neither water nor anything built lies there. */
  isOpen(at: GroundPoint): boolean {
    return !this.outlines.some((outline) => contains(outline, at));
  }

  build(outline: readonly GroundPoint[]): void {
    this.outlines.push(outline);
  }

  /** Keeps others `r` metres away. */
  take({ x, z }: GroundPoint, r: number): void {
    const key = cell(x, z);
    const there = this.taken.get(key);
    if (there) there.push({ x, z, r });
    else this.taken.set(key, [{ x, z, r }]);
  }

  /** Keeps a board in sight. */
  show(board: ScreenBox): void {
    this.boards.push(board);
  }

  private isTaken({ x, z }: GroundPoint, r: number): boolean {
    for (const dx of [-CELL, 0, CELL]) {
      for (const dz of [-CELL, 0, CELL]) {
        for (const other of this.taken.get(cell(x + dx, z + dz)) ?? []) {
          if (Math.hypot(other.x - x, other.z - z) < other.r + r) return true;
        }
      }
    }
    return false;
  }

  private hidesBoard({ x, z }: GroundPoint, r: number, h: number): boolean {
    const u = z - x;
    const v = (x + z) * ISO_Y;
    const thing = { u0: u - r, u1: u + r, v0: v - ISO_H * h, v1: v };
    return this.boards.some((board) => cross(thing, board));
  }
}

const cell = (x: number, z: number): string => `${Math.floor(x / CELL)}_${Math.floor(z / CELL)}`;

function rim({ x, z }: GroundPoint, r: number): GroundPoint[] {
  return Array.from({ length: 8 }, (_, k) => {
    const angle = ((k + 1) * 2 * Math.PI) / 9;
    return { x: x + r * Math.cos(angle), z: z + r * Math.sin(angle) };
  });
}
