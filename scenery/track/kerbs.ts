// Where the kerbs run, and their red and white blocks.

import type { Site } from '../site.ts';
import type { BySide, KerbStripe, Road, RoadSegment } from './analysis.ts';

export const KERB_COLORS = ['#D3262E', '#F2F2F0'] as const;
/** Metres along the road. */
export const KERB_BLOCK = 1.5;
/** Points of the centreline: gaps that close, and kerbs too short to build. */
const GAP = 6;
const SHORTEST = 5;

export function kerbs(scene: Pick<Site, 'tr'> & Pick<Road, 'faixas'>): { zOn: BySide<Uint8Array>; zBlocos: (KerbStripe[] | null)[] } {
  const { faixas, tr } = scene;
  const zOn = { [-1]: kerbMask(faixas, -1), 1: kerbMask(faixas, 1) };
  const zBlocos: (KerbStripe[] | null)[] = Array.from({ length: tr.n }, () => null);
  const count = 2 * Math.max(1, Math.round(tr.length / 3));
  let i = 0;
  for (let b = 0; b < count; b++) {
    const s0 = (b * tr.length) / count;
    const s1 = ((b + 1) * tr.length) / count;
    while (i + 1 < tr.n && tr.dist[i + 1]! <= (s0 + s1) / 2) i++;
    for (const l of [-1, 1] as const) {
      if (zOn[l][i]) (zBlocos[i] ??= []).push({ s0, s1, l, cor: KERB_COLORS[(b % 2) as 0 | 1] });
    }
  }
  return { zOn, zBlocos };
}

function kerbMask(faixas: readonly RoadSegment[], side: -1 | 1): Uint8Array {
  return suaviza(Uint8Array.from(faixas, (f) => Number(f.dentro === side ? f.zebraDentro : f.zebraFora)));
}

/** Closes short gaps, then drops short kerbs. The gap that holds the first bare point stays open. */
export function suaviza(mask: Uint8Array): Uint8Array {
  const closed = flipRuns(mask, 0, (from, to) => from > 0 && to < mask.length && to - from <= GAP);
  return flipRuns(closed, 1, (from, to) => to - from < SHORTEST);
}

/** Inverts the runs of `value` that are chosen, counted once around the lap from its first 0 on. */
function flipRuns(mask: Uint8Array, value: 0 | 1, chosen: (from: number, to: number) => boolean): Uint8Array {
  const start = mask.indexOf(0);
  if (start < 0) return mask;
  const n = mask.length;
  const at = (k: number): number => mask[(start + k) % n]!;
  const out = mask.slice();
  for (let from = 0, to = 0; from < n; from = to) {
    while (to < n && at(to) === at(from)) to++;
    if (at(from) !== value || !chosen(from, to)) continue;
    for (let k = from; k < to; k++) out[(start + k) % n] = 1 - value;
  }
  return out;
}
