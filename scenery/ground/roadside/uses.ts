// What people make of a plot behind the guard-rail.

import { shade } from '../../../render/colors.ts';
import { hash } from '../../random.ts';
import type { Use } from '../../../content/circuits/dress.ts';
import { addPerson, isOpen, PLOT, rowLength, STEP, steps, type Plot } from './plot.ts';
import type { Spot } from './room.ts';
import { block } from './solids.ts';

/** Metres beyond the wall that the last row stays within. */
const LAST = 10.5;
/** Metres between people in a row, and from row to row. */
const SEAT = 0.92;
const ROW = 1.05;
/** Metres of a row below which the inside of a bend has no room for more. */
const SHORTEST = 1.5;
/** Metres from one row's floor up to the next, share of empty places, and metres that people stand out of line. */
const ON_GRASS = { rise: 0, empty: 0.2, sway: 0.5 };
const ON_STEPS = { rise: 0.38, empty: 0.08, sway: 0.1 };

/** Metres from tent to tent, and those of a tent: its floor, its height, its top. */
const PITCH = { along: 4.6, out: 4.2 };
const RIDGE_TENT = { floor: [3.4, 2.8], h: 1.9, top: [0.2, 2.2] } as const;
const DOME_TENT = { floor: [2.8, 3], h: 1.7, top: [1, 1.1] } as const;
/** Metres from canopy to canopy, of its side, and of its heights: posts, edge, peak. */
const CANOPY = { apart: 4.8, wide: 3.9, posts: 1.9, edge: 2.3, peak: 3.3 };

/** Lines painted on the pit lane: metres beyond the wall, size and colour. */
const LANE = [
  [4.1, [STEP, 0.16], '#E6E6E0'],
  [7.6, [STEP, 0.16], '#E6E6E0'],
  [9, [0.16, 2.6], '#D9B93A'],
] as const;
const MECHANICS = 5;

const CONCRETE = ['#C0BCB2', '#B4B0A6'];
const PIT_WALL = '#D6D4CC';
const TEAM_STAND = '#3B3F47';
const POSTS = '#D9DCDD';
const HEDGE = '#5C8A3C';
const STRAW = '#D9BC6A';
const STICKS = '#A58C66';

export const USES: Record<Use, (plot: Plot) => void> = { bank, terrace, camp, stalls, hedge, bales, fences };

function bank(plot: Plot): void {
  crowd(plot, ON_GRASS);
}

/** Nobody builds steps for a handful of people. */
export function terrace(plot: Plot): void {
  const { room, s, side, first } = plot;
  const free = steps().filter((along) => room.at(s + along, side, first, 0.2));
  if (free.length > 2) crowd(plot, ON_STEPS);
}

function crowd(plot: Plot, { rise, empty, sway }: typeof ON_STEPS): void {
  const { room, s, side, first } = plot;
  for (const along of steps()) {
    for (let row = 0; first + row * ROW < LAST; row++) {
      const out = first + row * ROW;
      const floor = room.at(s + along, side, out, 0.2);
      const long = rowLength(plot, along, out);
      if (!floor || long < SHORTEST || !isOpen(plot, along, out, out + ROW / 2)) break;
      const y = rise * (row + 1);
      if (y > 0) plot.steps.push(block(floor, [long, ROW], 0, y, CONCRETE[row % 2]!));
      const seats = Math.floor(long / SEAT);
      for (let seat = 0; seat < seats; seat++) {
        const n = Math.round((s + along) * 10) * 131 + row * 7 + seat * 17 + side;
        if (hash(n) < empty) continue;
        const shift = ((seat + 0.5) / seats - 0.5) * long + 0.3 * (hash(n + 2) - 0.5);
        const back = sway * (hash(n + 3) - 0.5);
        addPerson(plot, { x: floor.x + floor.ax * shift - floor.az * back, z: floor.z + floor.az * shift + floor.ax * back }, y);
      }
    }
  }
}

function camp(plot: Plot): void {
  const { room, rnd, s, side, first, canvas } = plot;
  for (let along = 1.5; along < PLOT; along += PITCH.along) {
    for (let out = first + 1.4; out < LAST + 2; out += PITCH.out) {
      const at = room.at(s + along + rnd.range(-0.7, 0.7), side, out + rnd.range(-0.5, 0.5), 1.8);
      if (!at) continue;
      room.ground.take(at, 1.5);
      const color = rnd.pick(canvas);
      const { floor, h, top } = rnd.next() < 0.6 ? RIDGE_TENT : DOME_TENT;
      plot.things.push(block(at, floor, 0, h, color, top));
      const camper = room.at(s + along + 2.4, side, out - 0.4, 0.3);
      if (camper && rnd.next() < 0.7) addPerson(plot, camper);
    }
  }
}

/** Canopies with people in front. */
function stalls(plot: Plot): void {
  const { room, rnd, s, side, first, canvas } = plot;
  for (let along = CANOPY.apart / 2; along < PLOT; along += CANOPY.apart) {
    const at = room.at(s + along, side, first + 2.6, 2);
    if (!at) continue;
    room.ground.take(at, 2.1);
    addCanopy(plot, at, rnd.pick(canvas));
    for (const shift of [-1.3, 0.2, 1.5]) {
      const guest = room.at(s + along + shift, side, first + 0.1, 0.3);
      if (guest) addPerson(plot, guest);
    }
  }
}

function addCanopy({ things }: Plot, at: Spot, color: string): void {
  const { wide, posts, edge, peak } = CANOPY;
  const corner = 0.46 * wide;
  for (const [i, j] of [[-1, -1], [1, -1], [-1, 1], [1, 1]] as const) {
    const x = at.x + (at.ax * i - at.az * j) * corner;
    const z = at.z + (at.az * i + at.ax * j) * corner;
    things.push(block({ ...at, x, z }, [0.12, 0.12], 0, posts, POSTS));
  }
  // Over everybody below.
  const d = at.x + at.z + wide;
  things.push(
    { ...block(at, [wide, wide], posts, edge, shade(color, 0.86)), d },
    { ...block(at, [wide, wide], edge, peak, color, [0.2, 0.2]), d: d + 0.01 },
  );
}

function hedge(plot: Plot): void {
  const { room, things, s, side, first } = plot;
  for (const along of steps()) {
    const at = room.at(s + along, side, first + 0.8, 0.6);
    if (!at) continue;
    const long = rowLength(plot, along, first + 0.8);
    things.push({ ...block(at, [long, 1.6], 0, 1.3, HEDGE, [long, 1.3]), leafy: true });
  }
}

function bales({ room, rnd, things, s, side, first }: Plot): void {
  for (let i = 0; i < 3; i++) {
    const at = room.at(s + rnd.range(0, PLOT), side, first + rnd.range(1, 6), 1.2);
    if (!at) continue;
    room.ground.take(at, 1);
    things.push(block(at, [2.1, 1.2], 0, 0.95, STRAW));
  }
}

/** Rows of sticks that hold the sand. */
function fences({ room, rnd, things, s, side, first }: Plot): void {
  for (let along = 0; along < PLOT; along += 0.62) {
    const at = room.at(s + along, side, first + 2 + 1.6 * Math.sin((s + along) / 5), 0.3);
    if (at) things.push(block(at, [0.16, 0.12], 0, rnd.range(0.8, 1.15), STICKS));
  }
}

/** The pit wall and the lane behind it, a team's stand, and its crew. */
export function pits(plot: Plot): void {
  const { room, rnd, s, side } = plot;
  for (const along of steps()) {
    const wall = room.at(s + along, side, 1.2, 0.2);
    if (wall) plot.steps.push(block(wall, [rowLength(plot, along, 1.2), 0.5], 0, 1, PIT_WALL));
    for (const [out, size, color] of LANE) {
      // Boards stand on posts above the lines.
      const line = room.at(s + along, side, out, -Infinity);
      if (line && isOpen(plot, along, out, out)) plot.steps.push(block(line, size, 0, 0.01, color));
    }
  }
  addTeamStand(plot);
  for (let i = 0; i < MECHANICS; i++) {
    const mechanic = room.at(s + rnd.range(0, PLOT), side, rnd.range(8.2, 10), 0.4);
    if (mechanic) addPerson(plot, mechanic);
  }
}

function addTeamStand({ room, things, s, side, canvas }: Plot): void {
  const at = room.at(s + 4, side, 2.5, 1);
  if (!at) return;
  room.ground.take(at, 1.8);
  const roof = block(at, [4.8, 1.8], 2.2, 2.45, canvas[Math.floor(s / PLOT) % canvas.length]!);
  things.push(block(at, [4.2, 1.2], 0, 2.2, TEAM_STAND), { ...roof, d: roof.d + 3 });
}
