// Lays out the ground behind the guard-rail: who stands there, what they brought, and the pits beside the start.

import { shade } from '../../../render/colors.ts';
import type { GroundPoint } from '../../../render/view.ts';
import { isFar, type ScreenBox } from '../../plane.ts';
import { hash, Rnd } from '../../random.ts';
import type { Cenario } from '../../scenery.ts';
import { roadsideOf, type Roadside, type Use } from './circuits.ts';
import { lookFrom, type Spectator } from './people.ts';
import { Room, type Spot } from './room.ts';
import { block, type Solid } from './solids.ts';

/** What stands on a plot. Steps lie under everything else. */
export interface Yard {
  caixa: ScreenBox;
  steps: Solid[];
  things: Solid[];
  people: Spectator[];
}

/** A stretch of ground under way. */
interface Plot extends Omit<Yard, 'caixa'> {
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
const PLOT = 12;
const STEP = 3;
/** Metres beyond the wall: behind the catch fence of the far side, on the near side, and the last row. */
const FIRST = { far: 4, near: 1.7 };
const LAST = 10.5;
/** Metres between people in a row, from row to row, and from one row's floor up to the next. */
const SEAT = 0.92;
const ROW = 1.05;
const RISE = 0.38;
/** Metres of the start zone behind the line and ahead of it. */
const START = { behind: 46, ahead: 40 };
/** Metres of the screen plane above the ground that everything stays below. */
const TALLEST = 7;

export function layOut(scene: Cenario): Yard[] {
  const { tr, def } = scene;
  const { canvas, plots } = roadsideOf(def.cena);
  const room = new Room(scene);
  const rnd = new Rnd(4711);
  const count = Math.floor(tr.length / PLOT);
  const yards: Yard[] = [];
  for (const side of [-1, 1] as const) {
    for (let k = 0; k < count; k++) {
      const s = (k * tr.length) / count;
      const first = isFar(tr.pointAt(s).tan, side) ? FIRST.far : FIRST.near;
      const plot: Plot = { steps: [], things: [], people: [], room, rnd, s, side, first, canvas };
      const fromLine = s > tr.length / 2 ? s - tr.length : s;
      if (fromLine > -START.behind && fromLine < START.ahead) {
        if (side === room.outside) terrace({ ...plot, first: FIRST.near + 0.4 });
        else pits(plot);
      } else {
        // The same for two or three plots on end.
        const use = draw(plots, hash(31 * Math.floor(k / 2.5) + (side + 2) * 977));
        if (use) USES[use](plot);
      }
      const { steps, things, people } = plot;
      const points = [...[...steps, ...things].flatMap(({ shadow }) => shadow), ...people];
      if (points.length > 0) yards.push({ steps, things, people, caixa: scene.caixa(points, TALLEST) });
    }
  }
  return yards;
}

function draw(plots: Roadside['plots'], at: number): Use | null {
  let sum = 0;
  for (const [use, share] of Object.entries(plots)) {
    sum += share;
    if (at < sum) return use as Use;
  }
  return null;
}

const USES: Record<Use, (plot: Plot) => void> = { bank, terrace, camp, stalls, hedge, bales, fences };

/** People standing on the grass. */
function bank(plot: Plot): void {
  crowd(plot, 0);
}

/** People on steps of concrete. Nobody builds them for a handful. */
function terrace(plot: Plot): void {
  const { room, s, side, first } = plot;
  const free = steps().filter((along) => room.at(s + along, side, first, 0.2));
  if (free.length > 2) crowd(plot, RISE);
}

function crowd(plot: Plot, rise: number): void {
  const { room, s, side, first } = plot;
  for (const along of steps()) {
    for (let row = 0; first + row * ROW < LAST; row++) {
      const out = first + row * ROW;
      const floor = room.at(s + along, side, out, 0.2);
      if (!floor) break;
      const long = length(plot, along, out);
      const y = rise * (row + 1);
      if (rise > 0) plot.steps.push(block(floor, [long, ROW], 0, y, row % 2 ? '#B4B0A6' : '#C0BCB2'));
      const seats = Math.floor(long / SEAT);
      for (let seat = 0; seat < seats; seat++) {
        const n = Math.round((s + along) * 10) * 131 + row * 7 + seat * 17 + side;
        if (hash(n) < (rise > 0 ? 0.08 : 0.2)) continue;
        const shift = ((seat + 0.5) / seats - 0.5) * long + 0.3 * (hash(n + 2) - 0.5);
        const sway = (rise > 0 ? 0.1 : 0.5) * (hash(n + 3) - 0.5);
        person(plot, { x: floor.x + floor.ax * shift - floor.az * sway, z: floor.z + floor.az * shift + floor.ax * sway }, y);
      }
    }
  }
}

function camp(plot: Plot): void {
  const { room, rnd, s, side, first, canvas } = plot;
  for (let along = 1.5; along < PLOT; along += 4.6) {
    for (let out = first + 1.4; out < LAST + 2; out += 4.2) {
      const at = room.at(s + along + rnd.range(-0.7, 0.7), side, out + rnd.range(-0.5, 0.5), 1.8);
      if (!at) continue;
      room.take(at, 1.5);
      const color = rnd.pick(canvas);
      plot.things.push(rnd.next() < 0.6 ? block(at, [3.4, 2.8], 0, 1.9, color, [0.2, 2.2]) : block(at, [2.8, 3], 0, 1.7, color, [1, 1.1]));
      const camper = room.at(s + along + 2.4, side, out - 0.4, 0.3);
      if (camper && rnd.next() < 0.7) person(plot, camper);
    }
  }
}

/** Canopies with people in front. */
function stalls(plot: Plot): void {
  const { room, rnd, s, side, first, canvas } = plot;
  for (let along = 2.4; along < PLOT; along += 4.8) {
    const at = room.at(s + along, side, first + 2.6, 2);
    if (!at) continue;
    room.take(at, 2.1);
    canopy(plot, at, 3.9, rnd.pick(canvas));
    for (const shift of [-1.3, 0.2, 1.5]) {
      const guest = room.at(s + along + shift, side, first + 0.1, 0.3);
      if (guest) person(plot, guest);
    }
  }
}

function canopy({ things }: Plot, at: Spot, wide: number, color: string): void {
  for (const [i, j] of [[-1, -1], [1, -1], [-1, 1], [1, 1]]) {
    const x = at.x + (at.ax * i - at.az * j) * 0.46 * wide;
    const z = at.z + (at.az * i + at.ax * j) * 0.46 * wide;
    things.push(block({ ...at, x, z }, [0.12, 0.12], 0, 1.9, '#D9DCDD'));
  }
  const d = at.x + at.z + wide;
  things.push(
    { ...block(at, [wide, wide], 1.9, 2.3, shade(color, 0.86)), d },
    { ...block(at, [wide, wide], 2.3, 3.3, color, [0.2, 0.2]), d: d + 0.01 },
  );
}

function hedge(plot: Plot): void {
  const { room, things, s, side, first } = plot;
  for (const along of steps()) {
    const at = room.at(s + along, side, first + 0.8, 0.6);
    if (!at) continue;
    const long = length(plot, along, first + 0.8);
    things.push({ ...block(at, [long, 1.6], 0, 1.3, '#5C8A3C', [long, 1.3]), leafy: true });
  }
}

function bales({ room, rnd, things, s, side, first }: Plot): void {
  for (let i = 0; i < 3; i++) {
    const at = room.at(s + rnd.range(0, PLOT), side, first + rnd.range(1, 6), 1.2);
    if (!at) continue;
    room.take(at, 1);
    things.push(block(at, [2.1, 1.2], 0, 0.95, '#D9BC6A'));
  }
}

/** Rows of sticks that hold the sand. */
function fences({ room, rnd, things, s, side, first }: Plot): void {
  for (let along = 0; along < PLOT; along += 0.62) {
    const at = room.at(s + along, side, first + 2 + 1.6 * Math.sin((s + along) / 5), 0.3);
    if (at) things.push(block(at, [0.16, 0.12], 0, rnd.range(0.8, 1.15), '#A58C66'));
  }
}

/** The pit wall with a team's stand on it, the lane with its lines, and the crew. */
function pits(plot: Plot): void {
  const { room, rnd, s, side, canvas } = plot;
  for (const along of steps()) {
    const wall = room.at(s + along, side, 1.2, 0.2);
    if (wall) plot.steps.push(block(wall, [length(plot, along, 1.2), 0.5], 0, 1, '#D6D4CC'));
    for (const [out, size, color] of [[4.1, [STEP, 0.16], '#E6E6E0'], [7.6, [STEP, 0.16], '#E6E6E0'], [9, [0.16, 2.6], '#D9B93A']] as const) {
      // Boards stand on posts above the lines.
      const line = room.at(s + along, side, out, -Infinity);
      if (line) plot.steps.push(block(line, size, 0, 0.01, color));
    }
  }
  const stand = room.at(s + 4, side, 2.5, 1);
  if (stand) {
    room.take(stand, 1.8);
    const roof = block(stand, [4.8, 1.8], 2.2, 2.45, canvas[Math.floor(s / PLOT) % canvas.length]);
    plot.things.push(block(stand, [4.2, 1.2], 0, 2.2, '#3B3F47'), { ...roof, d: roof.d + 3 });
  }
  for (let i = 0; i < 5; i++) {
    const mechanic = room.at(s + rnd.range(0, PLOT), side, rnd.range(8.2, 10), 0.4);
    if (mechanic) person(plot, mechanic);
  }
}

/** Middles of a plot's steps, in metres along the road. */
function steps(): number[] {
  return Array.from({ length: PLOT / STEP }, (_, k) => (k + 0.5) * STEP);
}

/** Metres of a row beside one step of road, with a little for the joint: bends stretch what lies outside them. */
function length({ room, s, side }: Plot, along: number, out: number): number {
  const [a, b] = [-STEP / 2, STEP / 2].map((half) => room.place(s + along + half, side, out));
  return Math.hypot(b.x - a.x, b.z - a.z) + 0.1;
}

/** Someone who watches the road. */
function person({ room, people, s, side }: Plot, { x, z }: GroundPoint, y = 0): void {
  if (!room.isBehindWall({ x, z })) return;
  people.push({ x, z, y, n: Math.round(x * 971 + z * 8933), look: lookFrom({ x, z }, room.place(s + PLOT / 2, side, 0)), d: x + z });
}
