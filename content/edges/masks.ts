// Per-sample masks of a lap: one entry per centreline point, read circularly.

/** One entry per centreline point; any entry that isn't zero is set. */
export type Mask = ArrayLike<number>;

/** `len` consecutive samples from `i0` on; may run past the last sample into the next lap. */
export interface MaskRun {
  i0: number;
  len: number;
}

/** The runs of set samples. */
export function trechosMascara(on: Mask, n: number): MaskRun[] {
  let start = 0;
  while (start < n && on[start]) start++;
  if (start === n) return [{ i0: 0, len: n }];
  const runs: MaskRun[] = [];
  for (let c = 1; c <= n; c++) {
    const i0 = (start + c) % n;
    if (!on[i0]) continue;
    let len = 1;
    while (on[(i0 + len) % n]) len++;
    runs.push({ i0, len });
    c += len;
  }
  return runs;
}

/** A copy with gaps of at most `buraco` samples closed, then runs shorter than `minimo` removed. */
export function suavizaMascara(a: Mask, n: number, buraco: number, minimo: number): Uint8Array {
  const mask = Uint8Array.from({ length: n }, (_, i) => (a[i] ? 1 : 0));
  const paint = (runs: MaskRun[], tooShort: (len: number) => boolean, value: number) => {
    for (const { i0, len } of runs) {
      if (len < n && tooShort(len)) for (let k = 0; k < len; k++) mask[(i0 + k) % n] = value;
    }
  };
  paint(trechosMascara(mask.map((v) => 1 - v), n), (len) => len <= buraco, 1);
  paint(trechosMascara(mask, n), (len) => len < minimo, 0);
  return mask;
}
