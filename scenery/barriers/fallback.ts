// Barrier lines for a page without the track edges: offsets of the centreline, joined where they break.

import type { Context, GroundPoint } from '../../render/view.ts';
import { caixa, dentro, isFar, type ScreenBox, type Surface } from '../plane.ts';
import type { Site } from '../site.ts';
import type { Road } from '../track/analysis.ts';
import { folgaEixo } from '../track/axis.ts';
import { paintFence, paintRails, type Piece } from './looks.ts';

interface OffsetPoint extends GroundPoint {
  /** Point of the centreline that it belongs to. */
  i: number;
  /** Metres along its line. */
  d: number;
}
export type OffsetLine = OffsetPoint[];
export type OffsetLines = Record<string, OffsetLine[]>;

/** Metres over which two runs join directly, and over which their extensions may meet. */
const GAP = 10;
const REACH = 70;

interface Offsets extends Pick<Site, 'tr' | 'relevo'>, Pick<Road, 'ponto'> {
  _lin?: OffsetLines;
}

/** The lines `D` metres beside the centreline, without the folds inside tight bends. */
export function linhaOffset(scene: Offsets, lado: -1 | 1, D: number): OffsetLine[] {
  const lines = (scene._lin ??= {});
  return (lines[`${lado}_${D}`] ??= offsetLines(scene, lado, D));
}

function offsetLines(scene: Offsets, lado: -1 | 1, D: number): OffsetLine[] {
  const clear = (p: GroundPoint, slack: number): boolean => folgaEixo(scene.tr, p.x, p.z) >= D - slack;
  const runs: OffsetLine[] = [];
  let run: OffsetLine = [];
  const end = (): void => {
    if (run.length > 1) runs.push(run);
    run = [];
  };
  for (let i = 0; i < scene.tr.n; i += 2) {
    const p = scene.ponto(i, lado * D);
    const last = run.at(-1);
    if (clear(p, 0.3) && (!last || gap(last, p) <= GAP)) run.push({ ...p, i, d: 0 });
    else end();
  }
  end();

  const lines: OffsetLine[] = [];
  for (const next of runs) {
    const line = lines.at(-1);
    const link = line && join(line, next, clear);
    if (link) line.push(...link, ...next);
    else lines.push([...next]);
  }
  if (lines.length > 1) {
    const last = lines.at(-1)!;
    const link = join(last, lines[0]!, clear);
    if (link) {
      lines.pop();
      lines[0] = [...last, ...link, ...lines[0]!];
    }
  }
  return lines.map((line) => measured(rounded(rounded(line))));
}

type Clear = (p: GroundPoint, slack: number) => boolean;
/** No run is shorter. */
type Two = [OffsetPoint, OffsetPoint];

/** What connects the end of one line to the start of the next: nothing, or a corner; null when they stay apart. */
function join(line: OffsetLine, next: OffsetLine, clear: Clear): OffsetPoint[] | null {
  const [before, end] = line.slice(-2) as Two;
  const [start, after] = next as Two;
  if (gap(end, start) <= GAP) return linkIsClear(end, start, clear) ? [] : null;
  const d1 = direction(before, end);
  const d2 = direction(after, start);
  const cross = d1.x * d2.z - d1.z * d2.x;
  if (Math.abs(cross) < 1e-6) return null;
  const dx = start.x - end.x;
  const dz = start.z - end.z;
  const t1 = (dx * d2.z - dz * d2.x) / cross;
  const t2 = (d1.x * dz - d1.z * dx) / cross;
  if (t1 <= 0 || t1 >= REACH || t2 <= 0 || t2 >= REACH) return null;
  const corner = { x: end.x + d1.x * t1, z: end.z + d1.z * t1, i: end.i, d: 0 };
  return clear(corner, 1) && linkIsClear(end, corner, clear) && linkIsClear(corner, start, clear) ? [corner] : null;
}

function linkIsClear(a: GroundPoint, b: GroundPoint, clear: Clear): boolean {
  const steps = Math.ceil(gap(a, b) / 1.5);
  for (let k = 1; k < steps; k++) {
    const t = k / steps;
    if (!clear({ x: a.x + (b.x - a.x) * t, z: a.z + (b.z - a.z) * t }, 1)) return false;
  }
  return true;
}

function gap(a: GroundPoint, b: GroundPoint): number {
  return Math.hypot(b.x - a.x, b.z - a.z);
}

function direction(a: GroundPoint, b: GroundPoint): GroundPoint {
  const length = gap(a, b) || 1;
  return { x: (b.x - a.x) / length, z: (b.z - a.z) / length };
}

/** Cuts every corner; the ends stay. */
function rounded(line: OffsetLine): OffsetLine {
  const between = (a: OffsetPoint, b: OffsetPoint, t: number, i: number): OffsetPoint => ({
    x: a.x + (b.x - a.x) * t,
    z: a.z + (b.z - a.z) * t,
    i,
    d: 0,
  });
  const cut = line.slice(1).flatMap((b, k) => {
    const a = line[k]!;
    return [between(a, b, 0.25, a.i), between(a, b, 0.75, b.i)];
  });
  return [line[0]!, ...cut, line.at(-1)!];
}

function measured(line: OffsetLine): OffsetLine {
  let d = 0;
  return line.map((p, k) => ({ ...p, d: (d += k > 0 ? gap(line[k - 1]!, p) : 0) }));
}

export function cercaContinua(scene: Surface & Offsets, g: Context, window: ScreenBox): void {
  const pieces = piecesIn(scene, scene.tr.halfWidth + 3, window, 8, (i, side) => isFar(scene.tr.tan[i]!, side));
  paintFence(scene.R, g, pieces);
}

export function trilhoContinuo(scene: Surface & Offsets & Pick<Site, 'rua'> & Pick<Road, 'temPit'>, g: Context, window: ScreenBox): void {
  if (scene.rua) return;
  for (const far of [true, false]) {
    const seen = (i: number, side: number): boolean => scene.temPit[i] !== side && isFar(scene.tr.tan[i]!, side) === far;
    paintRails(scene.R, g, piecesIn(scene, scene.tr.halfWidth, window, 4, seen), !far);
  }
}

function piecesIn(scene: Surface & Offsets, D: number, window: ScreenBox, tall: number, wanted: (i: number, side: number) => boolean): Piece[] {
  return ([-1, 1] as const).flatMap((side) =>
    linhaOffset(scene, side, D).flatMap((line) =>
      line.slice(1).flatMap((b, k) => {
        const a = line[k]!;
        const seen = wanted(a.i, side) && dentro(caixa(scene, [a, b], tall), window);
        return seen ? [{ a, b, d0: a.d, d1: b.d }] : [];
      }),
    ),
  );
}
