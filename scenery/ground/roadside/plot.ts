// A stretch of ground behind the guard-rail, and what goes onto it.

import type { GroundPoint } from '../../../render/view.ts';
import type { ScreenBox } from '../../plane.ts';
import type { Rnd } from '../../random.ts';
import type { FreeGround } from '../../free-ground.ts';
import type { Roadside } from '../../../content/circuits/dress.ts';
import { lookFrom, type Spectator } from './people.ts';
import type { Room } from './room.ts';
import type { Solid } from './solids.ts';

/** What stands together. Steps lie under everything else. */
export interface Yard {
  caixa: ScreenBox;
  steps: Solid[];
  things: Solid[];
  people: Spectator[];
}

/** A yard under way. */
export interface Plot extends Omit<Yard, 'caixa'> {
  room: Room;
  rnd: Rnd;
  /** Metres into the lap, and the side of the road. */
  s: number;
  side: -1 | 1;
  /** Metres beyond the wall where things begin. */
  first: number;
  canvas: Roadside['canvas'];
}

/** Metres of road in a plot, and in a step of it. */
export const PLOT = 12;
export const STEP = 3;
/** Metres by which rows overlap at a joint. */
const JOINT = 0.1;

/** Middles of a plot's steps, in metres along the road. */
export function steps(): number[] {
  return Array.from({ length: PLOT / STEP }, (_, k) => (k + 0.5) * STEP);
}

/** Metres of a row beside one step of road: bends stretch what lies outside them. */
export function rowLength({ room, s, side }: Plot, along: number, out: number): number {
  const at = (half: number): GroundPoint => room.place(s + along + half, side, out);
  const [a, b] = [at(-STEP / 2), at(STEP / 2)];
  return Math.hypot(b.x - a.x, b.z - a.z) + JOINT;
}

/** Whether a step of road has open ground beside it, from one distance beyond the wall to another. */
export function isOpen({ room, s, side }: Plot, along: number, from: number, to: number): boolean {
  return [-STEP / 2, STEP / 2].every((half) => [from, to].every((out) => room.ground.isOpen(room.place(s + along + half, side, out))));
}

/** Someone who watches the road. */
export function addPerson({ room, people, s, side }: Plot, { x, z }: GroundPoint, y = 0): void {
  if (!room.isBehindWall({ x, z })) return;
  people.push({ x, z, y, n: Math.round(x * 971 + z * 8933), look: lookFrom({ x, z }, room.place(s + PLOT / 2, side, 0)), d: x + z });
}

/** Metres around someone who stands there. */
const ELBOWS = 0.35;

/** Keeps whoever comes later off the people and things of a yard. */
export function takeYard(ground: FreeGround, { people, things }: Yard): void {
  for (const person of people) ground.take(person, ELBOWS);
  for (const { faces } of things) {
    const corners = faces.flatMap(({ p }) => p);
    const spread = (axis: 'x' | 'z'): { middle: number; half: number } => {
      const places = corners.map((corner) => corner[axis]);
      const [from, to] = [Math.min(...places), Math.max(...places)];
      return { middle: (from + to) / 2, half: (to - from) / 2 };
    };
    const [x, z] = [spread('x'), spread('z')];
    ground.take({ x: x.middle, z: z.middle }, (x.half + z.half) / 2);
  }
}
