// Moves each circuit's start line to its straightest stretch, and everything measured from the line with it.
// Every sum and rounding here decides races.

import { roundExact } from '../maths/numbers.ts';
import type { CircuitDef, CircuitTable, Point } from './circuitos.ts';

const FEWEST_POINTS = 40;

/** Metres before and after the line that should point the same way. */
const WINDOW = { back: 14, ahead: 45 };

/** Where even the best start bends by more than this, a chord replaces the road around it. */
const BEND_ALLOWED = 0.002;

/** Metres before and after the line where the chord ends. */
const CHORD = { back: 25, ahead: 55 };

/** Hidden mark on a registry whose start lines have been moved. */
const DONE = '__largadaFeita';

export function giraLargada(circuits: CircuitTable): void {
  if (DONE in circuits) return;
  Object.defineProperty(circuits, DONE, { value: true });
  for (const circuit of Object.values(circuits)) {
    if (circuit.control.length >= FEWEST_POINTS) moveStart(circuit);
  }
}

/** A lap fraction of the stored lap, counted from the moved start line. */
export function lapFractionFrom(start: number, s: number): number {
  const moved = (s - start) % 1;
  return roundExact(moved < 0 ? moved + 1 : moved, 4);
}

function moveStart(circuit: CircuitDef): void {
  const { control, elev, curvas, setores } = circuit;
  const count = control.length;
  const step = (circuit.comprimento || 5 * count) / count;
  const { index, bend } = straightestStart(control, step);
  const start = index / count;
  circuit.largadaF = start;
  circuit.largadaDesvio = roundExact(bend, 5);

  const moved = [...control.slice(index), ...control.slice(0, index)];
  if (bend > BEND_ALLOWED) {
    straighten(moved, step);
    circuit.largadaReta = true;
  } else if (index === 0) {
    return;
  }
  circuit.control = moved;
  circuit.elev = elev.map((_, i) => heightAt(elev, i + start * elev.length));
  circuit.curvas = curvas
    .map(({ nome, s }) => ({ nome, s: lapFractionFrom(start, s) }))
    .sort((a, b) => a.s - b.s);
  circuit.setores = [0, ...setores.slice(1).map((s) => lapFractionFrom(start, s))].sort((a, b) => a - b);
}

/** Unit directions of a centreline's intervals. */
interface Road {
  x: Float64Array;
  z: Float64Array;
  /** Intervals before and after a start line that should point the same way. */
  back: number;
  ahead: number;
}

export function headings(control: readonly Point[], step: number): Road {
  const count = control.length;
  const x = new Float64Array(count);
  const z = new Float64Array(count);
  for (let i = 0; i < count; i++) {
    const from = control[i]!;
    const to = control[(i + 1) % count]!;
    const dx = to.x - from.x;
    const dz = to.z - from.z;
    const length = Math.sqrt(dx * dx + dz * dz) || 1;
    x[i] = dx / length;
    z[i] = dz / length;
  }
  return { x, z, back: Math.round(WINDOW.back / step), ahead: Math.round(WINDOW.ahead / step) };
}

/** How far the road turns away around a start: 1 less the cosine of the widest angle. Stops looking at `enough`. */
export function bendAround({ x, z, back, ahead }: Road, start: number, enough = Infinity): number {
  let bend = 0;
  for (let i = ahead; i >= -back && bend < enough; i--) {
    const other = (start + i + x.length) % x.length;
    const turn = 1 - (x[other]! * x[start]! + z[other]! * z[start]!);
    if (turn > bend) bend = turn;
  }
  return bend;
}

function straightestStart(control: readonly Point[], step: number): { index: number; bend: number } {
  const road = headings(control, step);
  let best = { index: -1, bend: 1e9 };
  for (let index = 0; index < control.length; index++) {
    const bend = bendAround(road, index, best.bend);
    if (bend < best.bend - 1e-12) best = { index, bend };
  }
  return best;
}

/** Lays the points around the start of the line, its first point, on a chord. */
function straighten(line: Point[], step: number): void {
  const count = line.length;
  const back = Math.ceil(CHORD.back / step);
  const ahead = Math.ceil(CHORD.ahead / step);
  const from = line[(count - back) % count]!;
  const to = line[ahead % count]!;
  for (let i = -back; i <= ahead; i++) {
    const t = (i + back) / (back + ahead);
    line[(i + count) % count] = { x: from.x + (to.x - from.x) * t, z: from.z + (to.z - from.z) * t };
  }
}

function heightAt(elev: number[], place: number): number {
  const whole = Math.floor(place);
  const from = elev[whole % elev.length]!;
  const to = elev[(whole + 1) % elev.length]!;
  return roundExact(from + (to - from) * (place - whole), 2);
}
