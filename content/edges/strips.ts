// What lies flat or stands beside the asphalt, for drawing only: ground strips, kerb blocks, tyre stacks.
import { hypot } from '../../maths/dmath.ts';
import { clamp, lastAtOrBelow, roundHalfUp } from '../../maths/numbers.ts';
import type { Point } from '../circuitos.ts';
import type { EdgeLine } from './finish.ts';
import type { EdgeFrame, Side } from './frame.ts';
import { trechosMascara, type Mask, type MaskRun } from './masks.ts';

/** Metres from the centreline, positive to the left: fixed, or by lap distance. */
export type Offset = number | ((s: number) => number);

export interface KerbBlock {
  p: Point[];
  cor: string;
  lado: Side;
  /** Lap distances of its ends, unwrapped. */
  s0: number;
  s1: number;
}

export interface TyreStack extends Point {
  s: number;
  /** Its place along the line, counting those left empty. */
  k: number;
}

/** Metres between two measurements along a kerb. */
const KERB_STEP = 0.25;

/** The ground between two lap distances and two offsets, as a closed polygon. */
export function faixa(frame: EdgeFrame, s0: number, s1: number, ua: Offset, ub: Offset, passo?: number): Point[] {
  const m = Math.max(1, Math.ceil((s1 - s0) / (passo || 1)));
  const edge = (u: Offset): Point[] =>
    Array.from({ length: m + 1 }, (_, k) => {
      const s = s0 + ((s1 - s0) * k) / m;
      return frame.Pc(s, typeof u === 'number' ? u : u(s));
    });
  return [...edge(ua), ...edge(ub).reverse()];
}

/** Where a run of samples starts and ends along the lap, unwrapped. */
export function sTrecho({ dist, n, L }: EdgeFrame, { i0, len }: MaskRun): { s0: number; s1: number } {
  const end = i0 + len;
  return { s0: dist[i0]!, s1: end <= n ? dist[end]! : dist[end - n]! + L };
}

/** Kerbs cut into an odd number of equally long blocks, so that each begins and ends in the first colour. */
export function zebras(
  frame: EdgeFrame,
  zOn: Record<Side, Mask>,
  uIn: number,
  uOut: number,
  BL: number,
  cores: readonly string[],
): KerbBlock[] {
  const blocks: KerbBlock[] = [];
  for (const lado of [-1, 1] as const) {
    for (const run of trechosMascara(zOn[lado], frame.n)) {
      const kerb = measureKerb(frame, run, (lado * (uIn + uOut)) / 2);
      const count = oddCount(kerb.length / BL);
      for (let b = 0; b < count; b++) {
        const s0 = kerb.lapDistanceAt((kerb.length * b) / count);
        const s1 = kerb.lapDistanceAt((kerb.length * (b + 1)) / count);
        blocks.push({ p: faixa(frame, s0, s1, lado * uIn, lado * uOut, 0.5), cor: cores[b % 2]!, lado, s0, s1 });
      }
    }
  }
  return blocks;
}

/** The odd number nearest to `wanted`, the lower one half-way. */
function oddCount(wanted: number): number {
  const count = Math.max(1, roundHalfUp(wanted));
  if (count % 2) return count;
  return wanted > count ? count + 1 : count - 1;
}

/** A kerb's length along its middle line, and the way back from there to the lap distance. */
function measureKerb(frame: EdgeFrame, run: MaskRun, u: number) {
  const { s0, s1 } = sTrecho(frame, run);
  const steps = Math.max(2, Math.ceil((s1 - s0) / KERB_STEP));
  const lap = [s0];
  const along = [0];
  let from = frame.Pc(s0, u);
  for (let k = 1; k <= steps; k++) {
    lap.push(s0 + ((s1 - s0) * k) / steps);
    const to = frame.Pc(lap[k]!, u);
    along.push(along[k - 1]! + hypot(to.x - from.x, to.z - from.z));
    from = to;
  }
  const lapDistanceAt = (length: number): number => {
    const lo = lastAtOrBelow(along, length, steps);
    const f = (length - along[lo]!) / Math.max(along[lo + 1]! - along[lo]!, 1e-9);
    return lap[lo]! + (lap[lo + 1]! - lap[lo]!) * clamp(f, 0, 1);
  };
  return { length: along[steps]!, lapDistanceAt };
}

/** Tyre stacks every `esp` metres along the lines, `recuo` nearer to the track, where the mask is set. */
export function pneus(
  frame: EdgeFrame,
  linhas: readonly EdgeLine[],
  mascara: Mask,
  esp: number,
  recuo: number,
): TyreStack[] {
  const stacks: TyreStack[] = [];
  for (const { p, fechada, comp } of linhas) {
    const last = p.length - 1;
    const end = fechada ? { ...p[0]!, s: p[0]!.s + frame.L, d: comp } : p[last]!;
    let j = 0;
    for (let d = esp / 2, k = 0; d < comp; d += esp, k++) {
      while (j < last && p[j + 1]!.d < d) j++;
      const a = p[j]!;
      const b = j < last ? p[j + 1]! : end;
      const f = clamp((d - a.d) / Math.max(b.d - a.d, 1e-9), 0, 1);
      const s = frame.wrap(a.s + (b.s - a.s) * f);
      if (!mascara[frame.trecho(s)]) continue;
      const x = a.x + (b.x - a.x) * f;
      const z = a.z + (b.z - a.z) * f;
      const length = hypot(b.x - a.x, b.z - a.z) || 1;
      const nx = -(b.z - a.z) / length;
      const nz = (b.x - a.x) / length;
      const centre = frame.P(s, 0);
      const setBack = (centre.x - x) * nx + (centre.z - z) * nz < 0 ? -recuo : recuo;
      stacks.push({ x: x + nx * setBack, z: z + nz * setBack, s, k });
    }
  }
  return stacks;
}
