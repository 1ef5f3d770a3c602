// How the road bends, where the cars run on it and where they brake.

import type { Site } from '../site.ts';

/** Points ahead of a tight bend in which cars brake. */
const BRAKING = 26;
/** 1/m: a radius of 60 m. */
const TIGHT = 1 / 60;

export function racingLine({ tr, pista0 }: Pick<Site, 'tr' | 'pista0'>): { curv: Float32Array; linha: Float32Array; freio: Float32Array } {
  const { n } = tr;
  const curv = blur(tr.curv, n, 8, 30);
  const inside = Float64Array.from(curv, (c) => (c > 0 ? 1 : -1) * Math.min(1, 55 * Math.abs(c)) * (pista0.asfalto - 1.6));
  const limit = pista0.asfalto - 1.4;
  const linha = blur(inside, n, 14, 60).map((u) => Math.max(-limit, Math.min(limit, 1.6 * u)));

  const freio = new Float32Array(n);
  for (let i = 0; i < n; i++) {
    if (Math.abs(curv[i]!) < TIGHT) continue;
    for (let k = 1; k <= BRAKING; k++) {
      const before = (((i - k) % n) + n) % n;
      freio[before] = Math.max(freio[before]!, 1 - k / (BRAKING + 1));
    }
  }
  return { curv, linha, freio };
}

/** Weighted mean around each value of a lap, `reach` values to either side. */
function blur(values: ArrayLike<number>, n: number, reach: number, spread: number): Float32Array {
  const weights = Array.from({ length: 2 * reach + 1 }, (_, k) => Math.exp(-((k - reach) ** 2) / spread));
  const total = weights.reduce((a, b) => a + b);
  return Float32Array.from({ length: n }, (_, i) => {
    let sum = 0;
    for (let k = -reach; k <= reach; k++) sum += values[(((i + k) % n) + n) % n]! * weights[k + reach]!;
    return sum / total;
  });
}
